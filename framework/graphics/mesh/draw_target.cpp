/*
 * Collects triangles by material and layer key, and paints them in sorted order. A draw goes
 * through GetBatcher to MeshBatcher::Add, which takes its distance from the target, so primitives
 * of different materials share one running depth. SweepAndPrepare then closes gaps, drops idle
 * batchers and builds the entries that Render walks through; what is added to a new layer key or
 * batcher afterwards is not painted before the next SweepAndPrepare. The entries point into the
 * batchers, so they have to be emptied or rebuilt whenever batchers are dropped.
 */
#include "framework/graphics/mesh/draw_target.h"

#include <algorithm>
#include <utility>

namespace heron {

namespace {

constexpr float MiddleDepth = 750000;  // of depth level 0
constexpr int KeysApart = 100000;      // more than any render queue

// How much nearer each primitive lies than the one before. Floats hold eighths exactly at the
// distances that occur, so that a matrix cannot round two of them together.
constexpr float DepthStep = 0.125f;

// A batcher goes at the hundredth sweep in a row that finds it without triangles.
constexpr int KeepSweeps = 100;

}  // namespace

MeshBatcher::MeshBatcher(DrawTarget& owner, std::shared_ptr<MaterialEntry> itsMaterial)
    : target(owner), material(std::move(itsMaterial)) {}

void MeshBatcher::Add(std::span<const engine::Vertex> corners, std::span<const uint32_t> indices) {
    // The step comes before the use: at level 0 the first primitive lies at 749999.875 and the
    // eighth at 749999, where level 1 starts.
    target.depth -= DepthStep;
    const std::shared_ptr<MeshChunk>& chunk = CurrentChunk();
    const size_t start = chunk->Add(corners, indices, target.depth);
    if (target.recorder) {
        target.recorder->Record(chunk, start, indices.size());
    }
}

void MeshBatcher::Reset() {
    for (auto& [key, list] : layers) {
        for (const auto& chunk : list.chunks) {
            chunk->Clear();
        }
        // Filling starts again at the first chunk, and CurrentChunk reuses the emptied ones behind
        // it before it makes new ones.
        list.current = 0;
    }
}

size_t MeshBatcher::TriangleCount() const {
    size_t indices = 0;
    for (const auto& [key, list] : layers) {
        indices += list.IndexCount();
    }
    return indices / 3;
}

size_t MeshBatcher::VertexCount() const {
    size_t count = 0;
    for (const auto& [key, list] : layers) {
        for (const auto& chunk : list.chunks) {
            count += chunk->GetVertices().size();
        }
    }
    return count;
}

bool MeshBatcher::HasRemoved() const {
    for (const auto& [key, list] : layers) {
        for (const auto& chunk : list.chunks) {
            if (chunk->HasRemoved()) {
                return true;
            }
        }
    }
    return false;
}

void MeshBatcher::Compact(std::span<const std::shared_ptr<DrawRecorder>> recorders) {
    for (const auto& [key, list] : layers) {
        for (const auto& chunk : list.chunks) {
            chunk->Compact(recorders);
        }
    }
}

size_t MeshBatcher::ChunkList::IndexCount() const {
    size_t count = 0;
    for (const auto& chunk : chunks) {
        count += chunk->GetIndices().size();
    }
    return count;
}

const std::shared_ptr<MeshChunk>& MeshBatcher::CurrentChunk() {
    // The first draw with a layer key creates its list here.
    ChunkList& list = layers[target.layerKey];
    if (list.chunks.empty() || list.chunks[list.current]->IsFull()) {
        list.current = list.chunks.empty() ? 0 : list.current + 1;
        if (list.current == list.chunks.size()) {
            list.chunks.push_back(std::make_shared<MeshChunk>());
        }
    }
    return list.chunks[list.current];
}

MeshBatcher& DrawTarget::GetBatcher(const std::shared_ptr<MaterialEntry>& material) {
    MeshBatcher*& batcher = batchers[material.get()];
    if (!batcher) {
        // Inserting before the first batcher whose queue is not lower keeps the list ascending.
        // Among equal queues the newest comes first: a new 3000 goes in front of an older 3000.
        // The batchers are held by pointer, so those in the map stay valid when the vector moves.
        const auto place = std::find_if(ordered.begin(), ordered.end(), [&](const auto& other) {
            return other->GetMaterial().GetRenderQueue() >= material->GetRenderQueue();
        });
        batcher = ordered.insert(place, std::make_unique<MeshBatcher>(*this, material))->get();
    }
    return *batcher;
}

void DrawTarget::SetDepth(int level) {
    // Keeps the nearest distance reached before the jump, for RestoreDepth. If level 5 was drawn
    // down to 749994.75 and level 0 follows, depth goes back to 750000, and RestoreDepth returns
    // to 749994.75.
    nearestDepth = std::min(nearestDepth, depth);
    depth = MiddleDepth - static_cast<float>(level);
}

void DrawTarget::RestoreDepth() {
    depth = std::min(depth, nearestDepth);
}

void DrawTarget::Clear() {
    // Gathered first, because Drop erases from the list that this loop walks through.
    std::vector<MeshBatcher*> invalid;
    for (const auto& batcher : ordered) {
        if (batcher->GetMaterial().IsMaterialMissing()) {
            invalid.push_back(batcher.get());
        } else {
            batcher->Reset();
        }
    }
    Drop(invalid);
    // What they remember would name what is drawn next.
    for (const auto& emptied : recorders) {
        emptied->Clear();
    }
    recorders.clear();
    entries.clear();
    layerKey = 0;
    nearestDepth = depth = FarDepth;
}

bool DrawTarget::HasInvalidMaterial() const {
    return std::any_of(ordered.begin(), ordered.end(), [](const auto& batcher) {
        return batcher->GetMaterial().IsMaterialMissing();
    });
}

void DrawTarget::StartRecording() {
    recorder = std::make_shared<DrawRecorder>();
    // The target keeps its own reference after StopRecording, because Compact must move the
    // recorded ranges along until Clear.
    recorders.push_back(recorder);
}

std::shared_ptr<DrawRecorder> DrawTarget::StopRecording() {
    // Leaves null behind, so that Add records nothing more. The answer is null when no recording
    // was started.
    return std::exchange(recorder, nullptr);
}

bool DrawTarget::NeedsRebuild() const {
    return std::any_of(ordered.begin(), ordered.end(),
                       [](const auto& batcher) { return batcher->HasRemoved(); });
}

void DrawTarget::SweepAndPrepare() {
    std::vector<MeshBatcher*> idle;
    for (const auto& batcher : ordered) {
        // Compacting comes first, so that removed triangles no longer count as use.
        batcher->Compact(recorders);
        batcher->idleSweeps = batcher->TriangleCount() > 0 ? 0 : batcher->idleSweeps + 1;
        if (batcher->idleSweeps == KeepSweeps) {
            idle.push_back(batcher.get());
        }
    }
    Drop(idle);

    entries.clear();
    for (const auto& batcher : ordered) {
        MaterialEntry& material = batcher->GetMaterial();
        for (const auto& [key, list] : batcher->layers) {
            if (list.IndexCount() > 0) {
                // With queue 3000, layer key 0 sorts at 3000 and key 1 at 103000, so the key
                // outweighs the queue. The running number keeps batcher order among equal sort
                // keys, which std::sort alone would not promise.
                entries.push_back({&material, &list.chunks, key,
                                   material.GetRenderQueue() + key * KeysApart, entries.size()});
            }
        }
    }
    std::sort(entries.begin(), entries.end(), [](const DrawEntry& a, const DrawEntry& b) {
        return a.sortKey != b.sortKey ? a.sortKey < b.sortKey : a.number < b.number;
    });
}

void DrawTarget::Render(const engine::Matrix4x4& matrix) const {
    engine::Device& device = engine::Device::Get();
    device.BeginDepth();
    for (size_t i = 0; i < entries.size(); ++i) {
        if (i > 0 && entries[i].layerKey != entries[i - 1].layerKey) {
            // Distances count only within one layer key. Without this, a near primitive of a lower
            // key could hide a far one of a higher key.
            device.ClearDepth();
        }
        RenderEntry(entries[i], matrix);
    }
    device.EndDepth();
}

void DrawTarget::RenderImmediate() const {
    engine::Device& device = engine::Device::Get();
    const engine::Texture& window = device.Window();
    device.Begin(nullptr);
    device.SetClip(0, 0, window.width, window.height);
    engine::Matrix4x4 fromTheTop;
    fromTheTop.m[13] = static_cast<float>(window.height);
    Render(fromTheTop);
}

void DrawTarget::RenderEntry(const DrawEntry& entry, const engine::Matrix4x4& matrix) {
    // A layer that is painted again without being drawn anew does not ask the cache for its
    // materials, so painting has to keep them from ageing there.
    entry.material->MarkUsed();
    entry.material->SetPass();
    for (const auto& chunk : *entry.chunks) {
        engine::Device::Get().Triangles(chunk->GetVertices(), chunk->GetIndices(), matrix);
    }
}

void DrawTarget::Drop(const std::vector<MeshBatcher*>& dropped) {
    if (dropped.empty()) {
        return;
    }
    // Raised once for each drop that removes something, however many batchers go.
    ++generation;
    for (const MeshBatcher* batcher : dropped) {
        // The map entry goes first: its key is read from the batcher, which the next line
        // destroys.
        batchers.erase(&batcher->GetMaterial());
        std::erase_if(ordered, [&](const auto& other) { return other.get() == batcher; });
    }
}

}  // namespace heron
