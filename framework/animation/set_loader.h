#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "framework/animation/animation.h"
#include "framework/animation/image_list.h"
#include "framework/animation/set_list.h"
#include "framework/animation/slots.h"
#include "framework/animation/sound.h"
#include "framework/data/archive/data_file.h"
#include "framework/data/codec/data_format_exception.h"

namespace heron {

// The lists of an archive that make up an AnimationSet.
struct SetLists {
    std::string images = "images";
    std::string animations = "animations";
    std::string sounds = "assets";
};

// What they say, by SetList.
enum class SetList { Images, Animations, Sounds };
using SetIndex = std::array<std::vector<SetEntry>, 3>;
SetIndex ReadSetIndex(const DataFile& archive, const SetLists& lists);  // errors tell the list

// What an AnimationSet holds.
struct SetContent {
    std::shared_ptr<ImageList> images = std::make_shared<ImageList>();
    Slots<std::unique_ptr<Animation>> animations;
    Slots<std::shared_ptr<Sound>> sounds;
};

// Where the entries come from.
struct SetSource {
    const DataFile& archive;
    std::string name;    // for messages
    std::string folder;  // of files that are no entries; ends in `/` or is empty
    // Reads a picture whenever it is needed. Without it pictures are loaded at once, and come back
    // from their files in memory when ImageCache has dropped them.
    std::function<Bytes(const std::string& entry)> readLater;
};

// A file that an archive names though it lies beside it: a sound that can be played, or the name
// under which ResourceLoader finds anything else. A set holds sounds only.
using Asset = std::variant<std::string, std::shared_ptr<Sound>>;
Asset LoadAsset(std::string_view name);

// Makes what an archive's lists name, one by one. Errors tell the entry.
class SetLoader {
  public:
    // With `isReload` only those entries count that are marked for it, else only the others. The
    // animations will show the pictures of `shown`. What lies beside the archive is read at once,
    // since a disk that stands still must not hold up the main thread.
    SetLoader(SetSource from, const SetIndex& index, std::shared_ptr<const ImageList> shown,
              bool isReload);

    int nameFlags = ~0;  // as in AnimationSet

    int GetCount() const { return static_cast<int>(steps.size()); }
    void Make(int step);  // on the main thread, in order

    // Puts all that was made into its slots, and pictures that want it on an atlas page.
    void MoveInto(SetContent& content);

  private:
    struct Step {
        void (SetLoader::*make)(const SetEntry& entry);
        SetEntry entry;
    };

    void MakeImage(const SetEntry& entry);
    void MakeAnimation(const SetEntry& entry);
    void MakeSound(const SetEntry& entry);
    bool KeepsNames(SetList list) const { return (nameFlags >> static_cast<int>(list) & 1) != 0; }
    std::shared_ptr<Image> ReadImage(const std::string& name, const ImageOptions& options) const;

    const SetSource source;
    const std::shared_ptr<const ImageList> shownImages;
    std::vector<Step> steps;
    std::map<int, Asset> assets;  // by the slots of their sounds
    Slots<std::shared_ptr<Image>> images;
    Slots<std::unique_ptr<Animation>> animations;
    Slots<std::shared_ptr<Sound>> sounds;
    std::map<std::string, Animation> files;  // those read so far; entries may share one
    std::map<int, std::vector<std::shared_ptr<Image>>> atlasPages;
};

}  // namespace heron
