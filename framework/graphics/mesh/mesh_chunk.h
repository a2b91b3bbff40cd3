#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <vector>

#include "platform/engine/device.h"

namespace heron {

class DrawRecorder;

// Triangles that are painted with one material and belong to one layer key.
class MeshChunk {
  public:
    // A full chunk takes no further primitive. The last one may reach beyond the limit.
    static constexpr size_t FullVertices = 60000;
    static constexpr size_t FullIndices = 55000;
    bool IsFull() const { return vertices.size() >= FullVertices || indices.size() >= FullIndices; }

    // The indices count from the first of the added corners, which get the distance z. Returns
    // where the indices lie in the chunk.
    size_t Add(std::span<const engine::Vertex> corners, std::span<const uint32_t> cornerIndices,
               float z);
    void Clear();

    // Removed primitives stay until Compact takes them out, with their corners. It moves the
    // recorded ranges of all others along.
    void MarkRemoved(size_t start, size_t count);
    bool HasRemoved() const { return !removed.empty(); }
    void Compact(std::span<const std::shared_ptr<DrawRecorder>> recorders);

    const std::vector<engine::Vertex>& GetVertices() const { return vertices; }
    const std::vector<uint32_t>& GetIndices() const { return indices; }

  private:
    std::vector<engine::Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<bool> removed;  // by place in `indices`; empty while nothing is removed
};

// Remembers which primitives were drawn while it was installed, so that they can be taken out of a
// layer again without drawing the rest anew.
class DrawRecorder {
  public:
    struct Range {
        std::shared_ptr<MeshChunk> chunk;
        size_t start, count;  // in its indices
    };

    void Record(std::shared_ptr<MeshChunk> chunk, size_t start, size_t count);
    void Append(const DrawRecorder& other);
    // The first one with what the second has; either may be null.
    static std::shared_ptr<DrawRecorder> Combine(std::shared_ptr<DrawRecorder> a,
                                                 const std::shared_ptr<DrawRecorder>& b);
    void Clear() { ranges.clear(); }

    // Removes all recorded primitives. False when there were none.
    bool RemoveAll();

    std::vector<Range> ranges;
};

}  // namespace heron
