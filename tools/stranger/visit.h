#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/screens/main_scene.h"
#include "game/screens/menu/menu_screen.h"
#include "game/screens/play/shop_floor.h"
#include "tools/stranger/headless_program.h"

namespace heron {

// One run of the whole game, for somebody who reads the screen and touches what he has read. It
// goes as fast as the machine can: only what he looks at is drawn. Whatever he reads has to fit.
class Visit : public HeadlessProgram {
  public:
    static constexpr IntPoint Upright{480, 560}, Wide{1280, 720};  // windows, in pixels

    // Pictures of what does not fit go to the folder `itsHome`, as all that the game writes.
    Visit(const std::string& data, const std::string& itsHome, int64_t seed,
          IntPoint size = Upright);
    ~Visit();

    std::function<void()> watch;  // after each frame's update

    // Texts that do not fit, errors, and what else he has noted; each once, with a picture.
    const std::set<std::string>& Faults() const { return faults; }
    void Note(const std::string& fault);

    const ScreenContext& Context() const { return scene->GetContext(); }
    heron::World& World() const { return Context().world; }  // to be looked at

    // ---- What is open ----

    void WaitForTitle();  // std::runtime_error when it does not come
    bool IsOver() const { return ScreenStack::GetInstance().Count() == 0; }
    int TopWindow() const;
    MenuPtr TopMenu() const;  // null when it is no menu
    std::shared_ptr<const ShopFloor> Floor() const;

    // ---- What is written there. Texts are English; he sees them in his language ----

    void Look();
    bool Sees(std::string_view text) const { return Find(text).has_value(); }  // at the last look
    const std::vector<std::string>& Texts() const { return texts; }
    std::optional<FloatPoint> Find(std::string_view text) const;  // its middle, in units

    // Looks, and touches a text. False when it is not there.
    bool Touch(std::string_view text);
    void Press(engine::KeyCode key, int times = 1);

  private:
    std::set<std::string> LookOnce();  // what is wrong now

    const std::string home;
    std::unique_ptr<MainScene> scene;
    std::set<std::string> faults;
    bool isLooking = true;
    std::vector<std::string> texts;
    std::vector<FloatPoint> places;  // their middles, in units
};

}  // namespace heron
