/*
 * Turns entries of the art list into images and animations of a set. DrawAnimation makes the
 * layers of each frame from the script or a placeholder, and gives each frame as many layers as
 * the entry lists. PackAnimation relies on that when it goes through the frames layer by layer,
 * collects the pictures on one Sheet and writes keys that point into it. Layers whose images are
 * exchanged are drawn again for each phase and get images of their own. Flatten joins the layers
 * of one frame into a single bitmap.
 */
#include "tools/packer/picture_packer.h"

#include <algorithm>

#include "tools/packer/placeholder.h"

namespace heron {

namespace {

// The same limit as in SetWriter::AddImage. Sheet keeps to it by starting new rows; a single wider
// picture or too many rows are refused there.
constexpr int LargestSide = 1024;
const Layer Hidden{Layer::Kind::Nothing, {}, {}, 0, 0, 255, 0, 0};

// Places pictures beside each other, in rows; equal ones share a place.
class Sheet {
  public:
    Box Add(const Bitmap& picture) {
        // Sharing a place lets a picture that stays the same over several frames be stored once.
        for (const Item& item : items) {
            if (item.picture == picture) {
                return item.place;
            }
        }
        // With three pictures 400 wide, the third would end at 1200, so it starts a new row below
        // the tallest picture of the row before.
        if (x + picture.Width() > LargestSide) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        const Box place{x, y, picture.Width(), picture.Height()};
        items.push_back({picture, place});
        x += picture.Width();
        width = std::max(width, x);
        rowHeight = std::max(rowHeight, picture.Height());
        return place;
    }

    bool IsEmpty() const { return items.empty(); }

    Bitmap ToBitmap() const {
        // The last row is still open and not yet part of y, so its height is added.
        Bitmap sheet(width, y + rowHeight);
        for (const Item& item : items) {
            Copy(item.picture, sheet, item.place.x, item.place.y);
        }
        return sheet;
    }

  private:
    struct Item {
        Bitmap picture;
        Box place;
    };
    std::vector<Item> items;
    int x = 0;
    int y = 0;
    int width = 0;
    int rowHeight = 0;
};

KeyState ToKey(const Layer& layer) {
    KeyState key;
    key.x = layer.box.x;
    key.y = layer.box.y;
    key.width = layer.box.width;
    key.height = layer.box.height;
    key.blend = layer.blend;
    key.opacity = layer.opacity;
    switch (layer.kind) {
        case Layer::Kind::Picture:
            // Stands in until PackAnimation knows the number of the image.
            key.kind = 0;
            break;
        case Layer::Kind::Nothing:
            key.kind = KeyState::Nothing;
            break;
        case Layer::Kind::DepthMarker:
            key.kind = KeyState::DepthMarker;
            // A marker has no use for the top of its box here; y carries its depth.
            key.y = layer.depth;
            break;
        case Layer::Kind::Lamp:
            key.kind = KeyState::Lamp;
            break;
        case Layer::Kind::Point:
            key.kind = KeyState::Point;
            break;
    }
    return key;
}

}  // namespace

DrawnAnimation DrawAnimation(const ArtEntry& entry, const ArtScript& script,
                             const Artist::Wish& wish) {
    // An entry that is empty by intention is no placeholder, and its frames get hidden layers. The
    // result points to the entry, which must outlive it.
    DrawnAnimation drawn{&entry, {}, !entry.IsEmpty() && !script.pictures.contains(entry.name)};
    const Artist artist(script);
    for (size_t frame = 0; frame < entry.frames.size(); frame++) {
        const Box& box = entry.frames[frame];
        std::vector<Layer> layers;
        if (drawn.isPlaceholder) {
            // The placeholder goes into the front layer, with hidden ones behind it. The entry
            // must list at least one layer, or back() has nothing to return.
            layers.resize(entry.layers, Hidden);
            layers.back() = {Layer::Kind::Picture,
                             box,
                             MakePlaceholder(box.width, box.height, entry.set, entry.number,
                                             static_cast<int>(frame)),
                             0,
                             0,
                             255,
                             0,
                             0};
        } else if (!entry.IsEmpty()) {
            Artist::Wish frameWish = wish;
            frameWish.box = box;
            frameWish.numbers["f"] = static_cast<double>(frame);
            frameWish.numbers["frames"] = static_cast<double>(entry.frames.size());
            // Unlike the assignments above, emplace leaves a phase that the caller has set.
            // PackAnimation needs this to draw the other phases.
            frameWish.numbers.emplace("phase", 0);
            layers = artist.Draw(entry.name, frameWish);
            for (Layer& layer : layers) {
                if (layer.kind == Layer::Kind::Picture && layer.picture.IsEmpty()) {
                    // Replaced and not removed, so that the layers in front keep their index.
                    layer = Hidden;
                }
            }
        }
        if (layers.size() > static_cast<size_t>(entry.layers)) {
            throw ArtError(entry.set + " " + entry.name + " has " + std::to_string(layers.size()) +
                           " layers, more than the list says");
        }
        // Fills missing layers in front, so each frame has exactly the listed number.
        layers.resize(entry.layers, Hidden);
        drawn.frames.push_back(std::move(layers));
    }
    return drawn;
}

void PackAnimation(const DrawnAnimation& drawn, const ArtScript& script, SetWriter& set,
                   std::optional<int> imageSlot) {
    const ArtEntry& entry = *drawn.entry;
    AnimationData animation;
    animation.frames = static_cast<int>(drawn.frames.size());
    // All keys must exist before the loop, because onSheet keeps pointers to them and resizing
    // these vectors later would break them.
    animation.layers.resize(entry.layers, std::vector<KeyState>(drawn.frames.size()));
    Sheet sheet;
    std::vector<KeyState*> onSheet;
    for (size_t layer = 0; layer < animation.layers.size(); layer++) {
        Sheet moving;  // of a layer whose images are exchanged
        const Layer* cycle = nullptr;
        for (size_t frame = 0; frame < drawn.frames.size(); frame++) {
            const Layer& shown = drawn.frames[frame][layer];
            KeyState& key = animation.layers[layer][frame];
            key = ToKey(shown);
            if (shown.kind != Layer::Kind::Picture) {
                continue;
            }
            if (shown.cycleImages > 0) {
                cycle = &shown;
                // The key names the first image of the cycle. Frame 2 of a box 32 wide starts at
                // 64, the place where the strips below put it, so the frames of such a layer need
                // boxes of one width.
                key.kind = shown.firstImage;
                key.sourceX = static_cast<int>(frame) * shown.box.width;
                continue;
            }
            const Box place = sheet.Add(shown.picture);
            key.sourceX = place.x;
            key.sourceY = place.y;
            onSheet.push_back(&key);
        }
        if (cycle) {
            // Every phase has a strip with all frames in the same places, so exchanging the image
            // needs no other key. With firstImage 20 and four phases, the strips take slots 20 to
            // 23.
            for (int phase = 0; phase < cycle->cycleImages; phase++) {
                Artist::Wish wish;
                wish.numbers["phase"] = phase;
                const DrawnAnimation moved = DrawAnimation(entry, script, wish);
                const Box& box = cycle->box;
                Bitmap strip(box.width * animation.frames, box.height);
                for (int frame = 0; frame < animation.frames; frame++) {
                    Copy(moved.frames[frame][layer].picture, strip, frame * box.width, 0);
                }
                set.AddImage(entry.name + "Phase" + std::to_string(phase), strip,
                             cycle->firstImage + phase);
            }
        }
    }
    // A sheet without pictures adds no image and uses no slot. Otherwise the keys get their image
    // number here, before AddAnimation writes them out.
    if (!sheet.IsEmpty()) {
        const int image = set.AddImage(entry.name, sheet.ToBitmap(), imageSlot);
        for (KeyState* key : onSheet) {
            key->kind = image;
        }
    }
    set.AddAnimation(entry.number, entry.name, animation);
}

Bitmap Flatten(const std::vector<Layer>& layers, const Box& box) {
    Bitmap whole(box.width, box.height);
    for (const Layer& layer : layers) {
        if (layer.kind == Layer::Kind::Picture) {
            // Layers and box share one origin: a layer at -10 in a box that starts at -16 is drawn
            // at 6.
            Blit(layer.picture, whole, layer.box.x - box.x, layer.box.y - box.y);
        }
    }
    return whole;
}

}  // namespace heron
