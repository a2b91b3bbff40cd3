/*
 * Runs the game frame by frame and turns what a frame paints into texts with places that can be
 * touched. A frame is drawn only while `isLooking` is set, which LookOnce does for a single frame.
 * From that painting it fills `texts` and `places` and returns what TextFaults objects to. Look
 * passes this on to Note, and Find searches the same two lists, so its answers are as old as the
 * last look. Touch therefore looks first.
 */
#include "tools/stranger/visit.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/bytes/whole_file.h"
#include "framework/data/text/text_service.h"
#include "framework/graphics/painting_record.h"
#include "tools/stranger/text_faults.h"

namespace heron {

Visit::Visit(const std::string& data, const std::string& itsHome, int64_t seed, IntPoint size)
    : HeadlessProgram(data, itsHome, size.x, size.y),
      home(itsHome),
      scene(std::make_unique<MainScene>(seed)) {
    scene->Begin();
    ScreenStack::GetInstance().reportError = [this](const std::string& line) { Note(line); };
    // Runs in every frame's update, before the draw that it may call off. `isLooking` is still
    // true until the title has come, so the frames up to there are drawn.
    scene->AddFrameUpdate([this] {
        if (!isLooking) {
            ScreenStack::GetInstance().SkipNextDraw();
        }
        if (watch) {
            watch();
        }
    });
    WaitForTitle();
    isLooking = false;
}

// EndRun is called while the members still exist, because the callbacks set in the constructor use
// them. `watch` goes first, as what it refers to may be gone already.
Visit::~Visit() {
    watch = nullptr;
    EndRun();
}

void Visit::WaitForTitle() {
    constexpr int MostFrames = 10000;
    for (int i = 0; TopWindow() != WindowId::Title; ++i) {
        if (i == MostFrames) {
            throw std::runtime_error("The title does not come.");
        }
        Frames(1);
    }
    Frames(3);
}

int Visit::TopWindow() const {
    const auto top = ScreenStack::GetInstance().Top();
    return top ? top->id : -1;
}

MenuPtr Visit::TopMenu() const {
    return std::dynamic_pointer_cast<MenuScreen>(ScreenStack::GetInstance().Top());
}

std::shared_ptr<const ShopFloor> Visit::Floor() const {
    return std::dynamic_pointer_cast<const ShopFloor>(ScreenStack::GetInstance().Bottom());
}

void Visit::Look() {
    constexpr int Arrival = 20;  // frames until all of a text is there
    std::set<std::string> wrong = LookOnce();
    // A menu's text may still be on its way, so only faults that remain after 20 more frames
    // count. In other windows the first look decides.
    if (!wrong.empty() && TopMenu()) {
        Frames(Arrival);
        wrong = LookOnce();
    }
    for (const std::string& fault : wrong) {
        Note(fault);
    }
}

void Visit::Note(const std::string& fault) {
    if (faults.insert(fault).second) {
        // The number is the count after the new fault is added: the third different one gives
        // fault-3.png.
        WholeFile::Write(home + "/fault-" + std::to_string(faults.size()) + ".png",
                         engine::Application::ShownPicture()->EncodePng());
    }
}

std::set<std::string> Visit::LookOnce() {
    // Must exist before the frame runs, since it takes in what that frame paints.
    PaintingRecord painting;
    isLooking = true;
    Frames(1);
    isLooking = false;

    // Names that somebody has given may be longer than their place.
    const auto isGiven = [this](const std::string& text) {
        const DishPtr& inWork = World().testKitchen.InWork();
        return (inWork && inWork->name == text) ||
               std::ranges::any_of(World().dishes.Own(),
                                   [&](const DishPtr& dish) { return dish->name == text; });
    };
    // Has to come before TextFaults, whose constructor reports every cut text. Other faults of
    // such names still count.
    std::erase_if(painting.cutTexts, isGiven);
    const TextFaults check(painting, Scale());
    texts.clear();
    places.clear();
    for (size_t i = 0; i < painting.parts.size(); ++i) {
        if (check.IsSeen(i)) {
            const FloatRect& area = painting.parts[i].area;
            texts.push_back(painting.parts[i].text);
            // Kept in step with `texts`, in canvas units: x 100 and width 40 at scale 2 give (100
            // + 20) / 2 = 60.
            places.push_back(
                {(area.x + area.width / 2) / Scale(), (area.y + area.height / 2) / Scale()});
        }
    }

    const MenuPtr menu = TopMenu();
    const std::string where = menu ? "menu " + std::to_string(static_cast<int>(menu->mode))
                                   : "window " + std::to_string(TopWindow());
    const bool isSmall = menu && MenuRowOf(menu->mode).Has(MenuRow::Small);
    std::set<std::string> wrong;
    for (const std::string& fault : check.found) {
        // Goes by the opening words of the messages from TextFaults, so the two must be changed
        // together.
        if (!isSmall || !fault.starts_with("lies over")) {  // it leaves what is below in sight
            wrong.insert(where + ": " + fault);
        }
    }
    return wrong;
}

// What was written last lies on top. A name that is too long for its place ends in dots there.
std::optional<FloatPoint> Visit::Find(std::string_view text) const {
    constexpr std::string_view Dots = "..";
    const std::string whole = TextService::Lookup(text);
    // "Harbour Ro.." is found for "Harbour Roll", as the ten letters before the dots agree. Dots
    // alone do not count, since they would fit any name.
    const auto found = std::find_if(texts.rbegin(), texts.rend(), [&](const std::string& seen) {
        return seen == whole || (seen.size() > Dots.size() && seen.ends_with(Dots) &&
                                 whole.starts_with(seen.substr(0, seen.size() - Dots.size())));
    });
    // Turns the backward position into an index: the last of 5 texts gives 5 - 0 - 1 = 4.
    return found == texts.rend()
               ? std::nullopt
               : std::optional(places[static_cast<size_t>(texts.rend() - found - 1)]);
}

bool Visit::Touch(std::string_view text) {
    Look();
    const std::optional<FloatPoint> place = Find(text);
    if (place) {
        Tap(place->x, place->y);
    }
    return place.has_value();
}

void Visit::Press(engine::KeyCode key, int times) {
    for (int i = 0; i < times; ++i) {
        // Named with its class, for a plain Press(key) would call this method again without end.
        HeadlessProgram::Press(key);
    }
}

}  // namespace heron
