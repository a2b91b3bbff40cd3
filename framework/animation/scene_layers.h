#pragma once

#include <cstdint>
#include <memory>

#include "framework/animation/animation_set.h"

namespace heron {

// What the framework draws itself, by its numbers in the set `common`. The game's names of the
// pictures have to agree with them, which game_pictures.cpp sees to.
enum class SharedArt : int {
    BusyPlate = 1,
    Spinner = 2,
    CloseButton = 4,
    NoticePlate = 10,
    DeviceFrame = 13,
    WindowParts = 14,
};

// The pictures that all screens and the framework itself share: window frames, the spinner, close
// buttons and notice plates. Start-up loads the set `common` and hands it over here.
class SceneLayers {
  public:
    static void SetCurrent(std::shared_ptr<AnimationSet> set) { current = std::move(set); }
    static AnimationSet& GetCurrent();  // std::logic_error before start-up has set it
    static Animation& Get(SharedArt name) {
        return GetCurrent().GetAnimation(static_cast<int>(name));
    }

    // The spinner turns by a twelfth every 100 ms, whoever draws it. (x, y) is its middle.
    static void DrawBusyIndicator(Graphics& g, float x, float y, bool withPlate);

    // For developers, without the device: what a phone with a notch hides of the screen. Nothing
    // unless the settings ask for such a phone.
    static void DrawDeviceFrame(Graphics& g);

  private:
    static inline std::shared_ptr<AnimationSet> current;
    static inline int64_t lastStep = 0;  // ms
    static inline int64_t steps = 0;
};

}  // namespace heron
