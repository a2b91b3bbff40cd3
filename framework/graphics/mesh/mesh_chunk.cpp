/*
 * Stores triangles as corners and indices, and lets recorded primitives be taken out again later.
 * Add returns the place that a DrawRecorder remembers, RemoveAll only marks those places, and
 * Compact closes the gaps and corrects the remaining ranges. Compact therefore needs every
 * recorder that holds ranges of the chunk, as ranges it is not given would keep their old places.
 */
#include "framework/graphics/mesh/mesh_chunk.h"

#include <algorithm>

namespace heron {

size_t MeshChunk::Add(std::span<const engine::Vertex> corners,
                      std::span<const uint32_t> cornerIndices, float z) {
    // Taken before the corners go in: with 4 corners present, the indices 0, 1, 2 are stored as 4,
    // 5, 6.
    const auto base = static_cast<uint32_t>(vertices.size());
    const size_t start = indices.size();
    for (const engine::Vertex& corner : corners) {
        vertices.push_back(corner);
        vertices.back().z = z;
    }
    for (const uint32_t index : cornerIndices) {
        indices.push_back(base + index);
    }
    return start;
}

void MeshChunk::Clear() {
    vertices.clear();
    indices.clear();
    removed.clear();
}

void MeshChunk::MarkRemoved(size_t start, size_t count) {
    // Primitives added since the last marking have no flags yet; they start as not removed.
    removed.resize(indices.size());
    for (size_t i = start; i < std::min(start + count, removed.size()); ++i) {
        removed[i] = true;
    }
}

void MeshChunk::Compact(std::span<const std::shared_ptr<DrawRecorder>> recorders) {
    if (removed.empty()) {
        return;
    }
    removed.resize(indices.size());
    std::vector<bool> isGone(vertices.size());
    for (size_t i = 0; i < indices.size(); ++i) {
        // Add gives each primitive its own corners, so a corner of a removed one is not needed by
        // the others.
        isGone[indices[i]] = isGone[indices[i]] || removed[i];
    }
    std::vector<uint32_t> newVertex(vertices.size());
    uint32_t vertexCount = 0;
    for (size_t i = 0; i < vertices.size(); ++i) {
        newVertex[i] = vertexCount;
        if (!isGone[i]) {
            // Moving down in place works because the write position never passes the read
            // position.
            vertices[vertexCount++] = vertices[i];
        }
    }
    vertices.resize(vertexCount);

    std::vector<size_t> newPlace(indices.size());
    size_t indexCount = 0;
    for (size_t i = 0; i < indices.size(); ++i) {
        newPlace[i] = indexCount;
        if (!removed[i]) {
            // If the first of two quads with 4 corners and 6 indices each goes, index 4 becomes 0
            // and the second quad's range moves from 6 to 0.
            indices[indexCount++] = newVertex[indices[i]];
        }
    }
    indices.resize(indexCount);

    for (const auto& recorder : recorders) {
        std::erase_if(recorder->ranges, [&](const DrawRecorder::Range& range) {
            // Ranges still hold old places here, which is why the flags are cleared last.
            return range.chunk.get() == this && removed[range.start];
        });
        for (DrawRecorder::Range& range : recorder->ranges) {
            range.start = range.chunk.get() == this ? newPlace[range.start] : range.start;
        }
    }
    removed.clear();
}

void DrawRecorder::Record(std::shared_ptr<MeshChunk> chunk, size_t start, size_t count) {
    ranges.push_back({std::move(chunk), start, count});
}

void DrawRecorder::Append(const DrawRecorder& other) {
    ranges.insert(ranges.end(), other.ranges.begin(), other.ranges.end());
}

// Extends and returns a itself, leaving b unchanged. When a is null the result is b, not a copy,
// and null when both are.
std::shared_ptr<DrawRecorder> DrawRecorder::Combine(std::shared_ptr<DrawRecorder> a,
                                                    const std::shared_ptr<DrawRecorder>& b) {
    if (a && b) {
        a->Append(*b);
    }
    return a ? a : b;
}

bool DrawRecorder::RemoveAll() {
    for (const Range& range : ranges) {
        // The ranges stay recorded until Compact drops them, so a second call before that marks
        // the same places again.
        range.chunk->MarkRemoved(range.start, range.count);
    }
    return !ranges.empty();
}

}  // namespace heron
