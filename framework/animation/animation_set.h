#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "framework/animation/set_loader.h"

namespace heron {

// The pictures, animations and sounds of one archive. The game knows them by number; art_ids.h
// names the numbers. What an archive lacks is missing in the set too, which still loads.
class AnimationSet {
  public:
    // Some archives hold several lists of a kind, each for a set of its own.
    explicit AnimationSet(SetLists itsLists = {}) : lists(std::move(itsLists)) {}
    AnimationSet(const AnimationSet&) = delete;
    AnimationSet& operator=(const AnimationSet&) = delete;

    // --- Loading, from any thread ---

    // Pictures and animations are made on the main thread, for up to `sliceBudget` ms at a stretch,
    // so that the game goes on meanwhile. A set that is loaded already makes only the entries that
    // its lists mark for that. Damage throws DataFormatException, which tells the archive and the
    // entry; the set then holds what it held before.
    void LoadFromArchive(const DataFile& archive, const std::string& archiveName);
    void LoadFromBytes(ByteView archive, const std::string& archiveName);
    // The shipped archive of that file name, such as `common.dat`.
    void LoadFromArchiveEntry(const std::string& file);
    // A shipped folder of loose files, with the archive beside it; see DataFile::FromFolder.
    void LoadFromPath(const std::string& path);
    // A slot of a SaveStore. Its pictures are loaded when they are first drawn. Until
    // CloseAllArchives the archive stays in memory for them; later it is opened anew.
    void LoadFromCategory(int mode, int slot);
    static void CloseAllArchives();

    // The same in two steps: first the lists alone, in which names can then be exchanged for others
    // of the archive, with their slots and options; then what they name.
    void ReadIndexOnly(const DataFile& archive, const std::string& archiveName);
    void SetEntryNames(SetList list, const std::vector<std::string>& names);
    void LoadEntries(const DataFile& archive, const std::string& archiveName);

    // Whose things keep the names of their entries, for logs: a bit for each SetList.
    int nameFlags = ~0;

    static inline int sliceBudget = 150;
    int GetEntryCount() const { return entryCount; }
    int GetLoadedCount() const { return loadedCount; }
    int GetProgressPercent() const;  // of the entries; 0 for an empty set

    // Gives everything back, the lists too unless they are kept for another LoadEntries. A set must
    // not be destroyed away from the main thread before that.
    void Release(bool keepIndex = false);

    // The archives of all sets that are loaded, in the order of loading. On the main thread.
    static std::vector<std::string> GetAllSets();

    // --- What it holds ---

    // Without an animation of that number: std::out_of_range, or null.
    Animation& GetAnimation(int number) const;
    Animation* FindAnimation(int number) const { return content.animations[number].get(); }
    int GetAnimationCount() const { return content.animations.GetCount(); }
    ImageList& GetImages() const { return *content.images; }
    const Slots<std::shared_ptr<Sound>>& GetSounds() const { return content.sounds; }

    // --- Drawing: animation `number` with its origin at (x, y) ---

    // At frame t, counted round and round.
    void DrawAt(Graphics& g, int number, int t, float x, float y) const;
    void DrawLayerAt(Graphics& g, int number, int t, int layer, float x, float y) const;
    // With the frame's bounds at (x, y) instead; without a bit for a direction, their left or top.
    void DrawAnchoredAt(Graphics& g, int number, int t, Anchor anchor, float x, float y,
                        int layer = Animation::AllLayers) const;
    // Running by itself; see Animation::DrawCurrent.
    void Draw(Graphics& g, int number, float x, float y) const;
    void DrawAnchored(Graphics& g, int number, Anchor anchor, float x, float y) const;

    // Gives the pictures' pixels back, for a while in which nobody draws them.
    void UnloadImages() const;

  private:
    void Load(const SetSource& source);
    void ReadIndex(const DataFile& archive);
    void LoadIndexed(const SetSource& source);

    const SetLists lists;
    SetIndex index;
    SetContent content;
    std::shared_ptr<const std::string> loadedFrom;  // null before
    std::atomic<int> entryCount = 0;
    std::atomic<int> loadedCount = 0;
};

}  // namespace heron
