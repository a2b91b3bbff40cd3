#pragma once

#include <array>
#include <memory>
#include <vector>

#include "framework/animation/animation_set.h"

namespace heron {

// All pictures of the game, by the slots of the shipped store in which they lie. The constants of
// art_ids.h name what is in each.
class GamePictures {
  public:
    enum Slot : int {
        Interface = 1,
        Title = 2,
        Pages = 3,
        Frames = 5,
        Furniture = 6,
        Season = 7,
        Heads = 9,
        Panels = 10,
        Scene = 11,
        Lamps = 12,
        Poses = 13,
        Dishes = 14,
        Platters = 15,
        Stage = 16,
        Digits = 17,
        Count = 18
    };

    // Those that the game always needs; the pages of its menus come when they are looked at.
    static constexpr std::array Needed{Interface, Title,    Frames, Furniture, Season,
                                       Heads,     Panels,   Scene,  Lamps,     Poses,
                                       Dishes,    Platters, Stage,  Digits};

    static void SetUpStore();  // before the first Load
    void Load(Slot slot);      // any thread; of Season and Pages their first part

    // These have several parts, of which one is there at a time. On the main thread; a part that is
    // there already costs nothing, so screens may ask for theirs in every frame.
    void LoadSeason(int season);  // the ground: 0 spring to 3 winter
    void LoadPages(int group);    // of the menu's picture pages: 0 to 4

    AnimationSet& Get(Slot slot) const;  // std::logic_error before it was loaded

  private:
    struct Loaded {
        int part = -1;
        std::shared_ptr<AnimationSet> set;
    };

    void LoadPart(Slot slot, int part);

    std::array<Loaded, Count> sets;
};

}  // namespace heron
