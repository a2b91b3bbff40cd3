#pragma once

#include <array>
#include <memory>
#include <vector>

#include "assets/art_ids.h"
#include "framework/animation/animation_set.h"

namespace heron {

// All pictures of the game. The names of art_ids.h tell in which set each lies:
//     pictures.DrawAt(g, InterfaceArt::Plate, colour, x, y);
class GamePictures {
  public:
    enum Slot : int {  // of the shipped store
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
    void LoadPages(int group);    // of the menu's picture pages: 0 to 8

    // std::logic_error before the set was loaded.
    AnimationSet& Get(Slot slot) const;
    template <class Art>
    Animation& Get(Art name) const {
        return Get(SlotOf(name)).GetAnimation(static_cast<int>(name));
    }

    // With its origin at (x, y): frame t, counted round and round, or running by itself.
    template <class Art>
    void DrawAt(Graphics& g, Art name, int t, float x, float y) const {
        Get(SlotOf(name)).DrawAt(g, static_cast<int>(name), t, x, y);
    }
    template <class Art>
    void Draw(Graphics& g, Art name, float x, float y) const {
        Get(name).DrawCurrent(g, x, y);
    }

  private:
    static constexpr Slot SlotOf(InterfaceArt) { return Interface; }
    static constexpr Slot SlotOf(TitleArt) { return Title; }
    static constexpr Slot SlotOf(PagesArt) { return Pages; }
    static constexpr Slot SlotOf(FramesArt) { return Frames; }
    static constexpr Slot SlotOf(FurnitureArt) { return Furniture; }
    static constexpr Slot SlotOf(SeasonArt) { return Season; }
    static constexpr Slot SlotOf(PanelsArt) { return Panels; }
    static constexpr Slot SlotOf(SceneArt) { return Scene; }
    static constexpr Slot SlotOf(LampsArt) { return Lamps; }
    static constexpr Slot SlotOf(PlattersArt) { return Platters; }
    static constexpr Slot SlotOf(StageArt) { return Stage; }
    static constexpr Slot SlotOf(DigitsArt) { return Digits; }

    struct Loaded {
        int part = -1;
        std::shared_ptr<AnimationSet> set;
    };

    void LoadPart(Slot slot, int part);

    std::array<Loaded, Count> sets;
};

}  // namespace heron
