#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "framework/graphics/mesh/material_cache.h"
#include "framework/graphics/mesh/mesh_chunk.h"

namespace heron {

class DrawTarget;

// Collects the primitives of one material, a list of chunks for each layer key.
class MeshBatcher {
  public:
    MeshBatcher(DrawTarget& owner, std::shared_ptr<MaterialEntry> itsMaterial);

    // Each primitive comes to lie a little nearer than the one before.
    void Add(std::span<const engine::Vertex> corners, std::span<const uint32_t> indices);

    // Empties the chunks and keeps their memory.
    void Reset();

    size_t TriangleCount() const;
    size_t VertexCount() const;
    bool HasRemoved() const;
    MaterialEntry& GetMaterial() const { return *material; }

  private:
    friend class DrawTarget;
    struct ChunkList {
        std::vector<std::shared_ptr<MeshChunk>> chunks;
        size_t current = 0;

        size_t IndexCount() const;
    };

    const std::shared_ptr<MeshChunk>& CurrentChunk();
    void Compact(std::span<const std::shared_ptr<DrawRecorder>> recorders);

    DrawTarget& target;
    const std::shared_ptr<MaterialEntry> material;
    std::map<int, ChunkList> layers;
    int idleSweeps = 0;
};

// What a context that collects draws into; y is negative, 0 being the top. It keeps the primitives
// until Clear, so that a layer which does not change is not drawn again, and paints them sorted:
// first by layer key, then by distance.
//
// A depth level says how near a thing is: what has a higher one covers the others. Things drawn
// without any cover one another in the order of drawing. So do things of one level, but only while
// each is a single picture or all are from one sheet: else their parts mix.
class DrawTarget {
  public:
    MeshBatcher& GetBatcher(const std::shared_ptr<MaterialEntry>& material);

    void SetDepth(int level);
    void SetDepthFromFar(int level) { SetDepth(level + FarthestLevel - 1); }  // from 1 on
    static constexpr int FarthestLevel = -749999;
    static constexpr int NearestLevel = 750000;
    // What follows lies in front of everything so far.
    void RestoreDepth();

    // Everything with a higher key lies in front of everything with a lower one.
    void SetLayerKey(int key) { layerKey = key; }
    int LayerKey() const { return layerKey; }

    // Empties the target; key and depth are as at the start.
    void Clear();
    // Some picture is gone: what was drawn with it must be drawn anew.
    bool HasInvalidMaterial() const;

    // Remembers what is drawn from now on, until StopRecording answers it.
    void StartRecording();
    std::shared_ptr<DrawRecorder> StopRecording();
    // Something was taken out by a recorder; SweepAndPrepare will close the gaps.
    bool NeedsRebuild() const;

    // Puts the content in order for painting. Materials that have not been used for long are
    // dropped.
    void SweepAndPrepare();

    // One material's part of one layer key.
    struct DrawEntry {
        MaterialEntry* material;
        const std::vector<std::shared_ptr<MeshChunk>>* chunks;
        int layerKey;
        int sortKey;
        size_t number;  // decides between equal keys
    };
    std::span<const DrawEntry> GetEntries() const { return entries; }

    // Paints the content into the device's target, or pixel by pixel into the window.
    void Render(const engine::Matrix4x4& matrix) const;
    void RenderImmediate() const;
    static void RenderEntry(const DrawEntry& entry, const engine::Matrix4x4& matrix);

    // Changes whenever batchers go away.
    uint32_t GetGeneration() const { return generation; }

  private:
    friend class MeshBatcher;
    static constexpr float FarDepth = 1498976;  // where drawing without a depth level begins

    void Drop(const std::vector<MeshBatcher*>& dropped);

    std::unordered_map<const MaterialEntry*, MeshBatcher*> batchers;
    std::vector<std::unique_ptr<MeshBatcher>> ordered;  // by render queue
    std::vector<DrawEntry> entries;
    float depth = FarDepth;  // a distance, as is the next
    float nearestDepth = FarDepth;
    int layerKey = 0;
    std::shared_ptr<DrawRecorder> recorder;
    std::vector<std::shared_ptr<DrawRecorder>> recorders;
    uint32_t generation = 0;
};

}  // namespace heron
