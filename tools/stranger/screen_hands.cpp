#include "tools/stranger/screen_hands.h"

#include <algorithm>
#include <charconv>

#include "game/data/campaign_record.h"
#include "game/data/furniture_type.h"
#include "game/data/item_record.h"
#include "game/data/small_records.h"
#include "game/screens/base/input/soft_label.h"
#include "game/screens/menu/menu_table.h"

namespace heron {

namespace {

constexpr int Patience = 60;  // frames that he waits for a window

bool IsIn(MenuMode mode, std::initializer_list<MenuMode> modes) {
    return std::ranges::find(modes, mode) != modes.end();
}

// Only tells something. Select leads through it, and out.
bool Tells(MenuMode mode) {
    using enum MenuMode;
    return MenuRowOf(mode).Has(MenuRow::Tells) ||
           IsIn(mode, {Save, FoodResult, ThingResult, IngredientUp, Changes, Pause});
}

// Stays until it has its answer.
bool Asks(MenuMode mode) {
    using enum MenuMode;
    return IsIn(mode, {Invest, Additions, Tasting, NewDish, Applicants, Review});
}

}  // namespace

// What he has been kept from he will try again.
bool ScreenHands::Tell(bool isDone, const std::string& what) {
    if (!std::exchange(isInterrupted, false) && !isDone) {
        visit.Note(what + " does not work.");
    }
    return isDone;
}

// ---- Windows ----

bool ScreenHands::IsBusy() const {
    const MenuPtr menu = visit.TopMenu();
    return menu && Tells(menu->mode);
}

bool ScreenHands::IsInShop() const {
    return visit.TopWindow() == WindowId::ShopFloor &&
           ViewManager::GetCurrent().GetSoftLabel2() == SoftLabel::Menu;
}

void ScreenHands::HearOut() {
    for (MenuPtr menu = visit.TopMenu(); menu && menu->requestNumber != 0 && Tells(menu->mode);
         menu = visit.TopMenu()) {
        GoOn();
    }
}

void ScreenHands::GoOn() {
    const MenuPtr menu = visit.TopMenu();
    if (!menu) {
        if (visit.Floor()->Mode() == PlayMode::Contest) {
            visit.Press(Key::Return);  // to the next sentence
        } else {
            visit.Frames(1);
        }
        return;
    }
    visit.Look();
    if (menu->mode == MenuMode::Review && visit.Touch("Done")) {
        return;
    }
    if (menu->mode == MenuMode::Applicants) {
        visit.Press(Key::Escape);
        // Whoever has hired nobody is asked once more.
        if (Comes(MenuMode::Message, Patience / 4) && visit.TopMenu()->requestNumber == 0) {
            Touch("Yes");
        }
    } else if (Tells(menu->mode) || Asks(menu->mode)) {
        visit.Press(Key::Return);
        if (!menu->IsActive()) {
            visit.Frames(10);  // to see what lies below
        }
    } else {
        visit.Press(Key::Escape);
    }
}

bool ScreenHands::GoToShop() {
    for (int i = 0; i < 10 * Patience; ++i) {
        const MenuPtr menu = visit.TopMenu();
        if (menu && Asks(menu->mode)) {
            isInterrupted = true;
            return false;
        }
        if (IsInShop()) {
            return true;
        }
        GoOn();
    }
    return false;
}

bool ScreenHands::WaitFor(MenuMode mode) {
    if (Comes(mode, 4 * Patience)) {
        return true;
    }
    visit.Look();
    visit.Note("Menu " + std::to_string(static_cast<int>(mode)) + " does not open.");
    return false;
}

// People may speak first, also when the window is there already.
bool ScreenHands::Comes(MenuMode mode, int frames) {
    for (int i = 0, quiet = 0; i < frames; ++i) {
        const MenuPtr menu = visit.TopMenu();
        if (menu && menu->mode == mode) {
            if (++quiet > 2) {
                return true;
            }
            visit.Frames(1);
        } else if (IsBusy()) {
            quiet = 0;
            GoOn();
        } else {
            visit.Frames(1);
        }
    }
    return false;
}

// Somebody may speak just before the finger comes down, and lie in its way.
bool ScreenHands::Touch(const char* text) {
    constexpr int Tries = 3;
    for (int i = 0; i < Tries; ++i) {
        HearOut();
        if (visit.Touch(text)) {
            return true;
        }
    }
    visit.Note(std::string("There is no \"") + text + "\".");
    return false;
}

// The same while it comes down.
bool ScreenHands::TouchFor(const char* text, MenuMode mode) {
    constexpr int Tries = 3;
    for (int i = 0; i < Tries; ++i) {
        if (visit.Touch(text) && Comes(mode, Patience / 4)) {
            return true;
        }
        HearOut();
    }
    return WaitFor(mode);
}

bool ScreenHands::OpenMenu(std::initializer_list<const char*> commands, MenuMode mode) {
    if (!GoToShop()) {
        return false;
    }
    visit.Press(Key::M);
    if (!WaitFor(MenuMode::MainMenu)) {
        return false;
    }
    for (const char* const command : commands) {
        visit.Frames(4);  // until the column is open
        if (!Touch(command)) {
            return false;
        }
    }
    return WaitFor(mode);
}

bool ScreenHands::Answer(const char* choice) {
    return WaitFor(MenuMode::Message) && Touch(choice);
}

bool ScreenHands::TakeRow(const std::string& name, Key next) {
    constexpr int MostRows = 200;
    const MenuPtr list = visit.TopMenu();
    const auto money = [this] { return Shop().accounts.Money(); };
    const int64_t before = money();
    visit.Frames(6);  // to look at the list
    for (int i = 0; i < MostRows; ++i) {
        if (visit.Touch(name)) {
            visit.Frames(2);
            HearOut();
            if (visit.TopMenu() == list && money() == before) {
                visit.Touch(name);
                visit.Frames(2);
            }
            return true;
        }
        HearOut();
        visit.Press(next);
    }
    visit.Note("There is no \"" + name + "\".");
    return false;
}

bool ScreenHands::TurnTo(const std::string& name) {
    constexpr int MostPages = 100;
    for (int i = 0; i < MostPages; ++i) {
        visit.Look();
        if (visit.Sees(name)) {
            return true;
        }
        visit.Press(Key::RightArrow);
    }
    return false;
}

bool ScreenHands::Save() {
    if (!GoToShop()) {
        return false;
    }
    visit.Press(Key::LeftShift);
    return WaitFor(MenuMode::Save) && GoToShop();
}

void ScreenHands::Quit() {
    if (OpenMenu({"System", "Quit"}, MenuMode::Message)) {
        visit.Touch("Yes");
    }
    visit.Frames(3);
}

// ---- The house ----

bool ScreenHands::TakeTool(int tab, const std::string& card) {
    constexpr std::array Tabs{"Shop", "Guests", "Ground"};
    if (!OpenMenu({"Build"}, MenuMode::Build)) {
        return false;
    }
    visit.Frames(3);
    if (tab > 0) {
        visit.Touch(Tabs.at(static_cast<size_t>(tab)));
    }
    if (!TakeRow(card, Key::DownArrow)) {
        return false;
    }
    for (int i = 0; i < Patience; ++i) {
        if (IsBusy()) {
            GoOn();
        } else if (visit.TopWindow() == WindowId::ShopFloor && visit.Floor()->Tool() != nullptr) {
            return true;
        }
        visit.Frames(1);
    }
    return false;
}

void ScreenHands::LeaveTool() {
    for (int i = 0; i < Patience && visit.Floor()->Mode() != PlayMode::Browse; ++i) {
        if (IsBusy()) {
            GoOn();
        } else {
            visit.Press(Key::Escape);
        }
    }
}

// The preview tells how the thing would stand.
bool ScreenHands::TurnTool(int32_t frame) {
    for (int turns = 0; turns < 4; ++turns) {
        for (int i = 0; i < MapMarks::Pulse::Steps; ++i) {
            MapMarks marks;
            visit.Floor()->Tool()->Mark(marks);
            if (marks.preview) {
                if (marks.preview->frame == frame) {
                    return true;
                }
                break;
            }
            visit.Frames(1);
        }
        visit.Press(Key::LeftShift);
    }
    return false;
}

namespace {

// Where no panel and no edge of the view is near.
constexpr IntRect Free{30, 60, 180, 130};

bool IsFree(IntPoint place) {
    return place.x >= Free.x && place.x < Free.Right() && place.y >= Free.y &&
           place.y < Free.Bottom();
}

}  // namespace

// A touch brings the plan near, if the place is in sight, and the arrows bring it there.
bool ScreenHands::PointAt(CellPos cell) {
    const MapView& map = visit.Floor()->Map();
    const BuildTool& tool = *visit.Floor()->Tool();
    const bool isMeant = Holds(tool.Area(), cell) && !visit.Floor()->IsOnlyProposed();
    if (tool.mode == PlayMode::Place && !isMeant) {
        TouchCell(cell);
    }
    for (int i = 0; i < Patience; ++i) {
        HearOut();
        const IntPoint steps = map.CursorCell().StepsTo(cell);
        if (steps == IntPoint{}) {
            return true;
        }
        visit.Press(steps.x > 0   ? Key::RightArrow
                    : steps.x < 0 ? Key::LeftArrow
                    : steps.y > 0 ? Key::DownArrow
                                  : Key::UpArrow);
    }
    return false;
}

void ScreenHands::TouchCell(CellPos cell) {
    HearOut();
    const MapView& map = visit.Floor()->Map();
    const IntPoint place = map.ToCanvas(map.PointOf(cell));
    const IntRect seen = map.FreeFrame();
    visit.Look();
    if (place.x >= seen.x && place.x < seen.Right() && place.y >= seen.y &&
        place.y < seen.Bottom()) {
        visit.Tap(ToFloat(place).x, ToFloat(place).y);
        visit.Frames(2);
    }
}

// What costs him something else he has to select twice.
void ScreenHands::Select(CellPos cell) {
    const bool isAskedTwice = visit.Floor()->Tool()->GetOffer().isDoubtful;
    TouchCell(cell);
    if (isAskedTwice) {
        visit.Frames(10);  // to read the question
        TouchCell(cell);
    }
}

bool ScreenHands::Place(int32_t type, int32_t frame, CellPos cell) {
    const FurnitureType& record = Shop().records.Furniture(type);
    const bool isBuilt = TakeTool(record.tab, record.shortName) && PointAt(cell) &&
                         (record.facings.size() < 2 || TurnTool(frame));
    if (isBuilt) {
        Select(cell);
    }
    LeaveTool();
    const Facility* piece = Shop().map.cells.FacilityAt(cell);
    return Tell(piece != nullptr && piece->type == type, "Building " + record.name);
}

bool ScreenHands::LayLane(int32_t type, const IntRect& area) {
    const CellPos first{area.x, area.y};
    const CellPos last{area.Right() - 1, area.Bottom() - 1};
    std::array corners{first, last};
    bool isTaken = false;
    if (type == LanePlanner::TakeAway) {
        isTaken = TakeTool(0, "Remove");
        const auto isLane = [&](CellPos cell) {
            const Facility* piece = Shop().map.cells.FacilityAt(cell);
            return piece != nullptr && piece->IsLane();
        };
        const CellPos right{last.column, first.row};
        const CellPos left{first.column, last.row};
        // What is taken away has to begin on a lane.
        for (const auto& [begin, end] :
             {std::array{first, last}, {last, first}, {right, left}, {left, right}}) {
            if (isLane(begin)) {
                corners = {begin, end};
            }
        }
    } else {
        const FurnitureType& record = Shop().records.Furniture(type);
        isTaken = TakeTool(record.tab, record.shortName);
    }
    bool isDone = isTaken;
    for (const CellPos corner : corners) {
        isDone = isDone && PointAt(corner);
        if (isDone) {
            Select(corner);
        }
    }
    isDone = isDone && !visit.Floor()->Tool()->HasHold() && !IsBusy();
    LeaveTool();
    return Tell(isDone, "A lane");
}

bool ScreenHands::OpenLand(CellPos plot) {
    const bool isTaken = TakeTool(0, "Remove");
    visit.Frames(Patience);  // the first time he is led to the land, and hears of it
    HearOut();
    // Its lowest cells may lie beyond the edge of the picture.
    const IntRect field = Shop().map.cells.FacilityAt(plot)->Footprint();
    const CellPos middle{field.x + field.width / 2, field.y + field.height / 2};
    if (isTaken && PointAt(middle)) {
        if (visit.Floor()->Tool()->GetOffer().question == nullptr) {
            TouchCell(middle);  // this one
            visit.Frames(10);
        }
        TouchCell(middle);
        visit.Frames(Patience);
    }
    LeaveTool();
    const Facility* piece = Shop().map.cells.FacilityAt(plot);
    return Tell(piece == nullptr || piece->type != FurnitureType::Plot, "New land");
}

// Somebody, a plate or another thing may be in the way of the finger, so it goes from one cell to
// the next, and then higher up.
bool ScreenHands::OpenThing(const Facility& piece) {
    constexpr int Higher = 10, Heights = 4;
    const IntRect area = piece.Footprint();
    int tries = 0;
    for (int i = 0; i < Patience; ++i) {
        if (!GoToShop()) {
            return false;
        }
        const CellPos cell{area.x + tries % area.width, area.y + tries / area.width % area.height};
        const IntPoint ground = CellCenter(cell);
        const int height = tries / (area.width * area.height) % Heights * Higher;
        const MapView& map = visit.Floor()->Map();
        const IntPoint place = map.ToCanvas({ground.x, ground.y - height});
        visit.Look();
        if (IsFree(place)) {
            visit.Tap(ToFloat(place).x, ToFloat(place).y);
            visit.Frames(2);
            if (const MenuPtr menu = visit.TopMenu();
                menu && menu->mode == MenuMode::ThingPage && Holds(area, map.CursorCell())) {
                visit.Frames(10);  // to read it
                return true;
            }
            // Something stands before it, or somebody swings on it. No time passes while a page is
            // open.
            ++tries;
            if (GoToShop()) {
                visit.Frames(30);
            }
            continue;
        }
        // The shop goes with the finger.
        const IntPoint middle{Free.x + Free.width / 2, Free.y + Free.height / 2};
        const int x = std::clamp(middle.x - place.x, -Free.width / 2, Free.width / 2);
        const int y = std::clamp(middle.y - place.y, -Free.height / 2, Free.height / 2);
        const FloatPoint from = ToFloat(IntPoint{middle.x - x / 2, middle.y - y / 2});
        visit.Down(from.x, from.y);
        visit.Move(from.x + static_cast<float>(x), from.y + static_cast<float>(y));
        visit.Frames(2);
        visit.Up();
    }
    return false;
}

bool ScreenHands::Assign(Facility& station, CharacterId employee) {
    if (OpenThing(station) && Touch("Employee") && WaitFor(MenuMode::PickWorker) &&
        TurnTo(Shop().records.characters[employee].name)) {
        visit.Press(Key::Return);
    }
    GoToShop();
    const Agent* worker = station.worker.Get();
    return Tell(worker != nullptr && worker->typeIndex == employee, "A place for an employee");
}

// ---- Money and points ----

bool ScreenHands::Buy(ItemId id) {
    const ItemRecord& item = Shop().records.items[id];
    const int32_t before = item.uses;
    if (OpenMenu({"Market"}, MenuMode::Market) && TakeRow(item.name, Key::DownArrow) &&
        item.uses == before) {
        Answer("Yes");  // great prices ask once more
    }
    GoToShop();
    return Tell(item.uses > before, "Buying " + item.name);
}

// A prize of the same kind may come meanwhile, so he counts how often it has been used.
bool ScreenHands::UseOnDish(ItemId id, const DishPtr& dish) {
    const ItemRecord& item = Shop().records.items[id];
    const int32_t& uses = Shop().records.growth[dish->FirstIngredient()].itemUses.counts.at(id);
    const int32_t before = uses;
    if (OpenMenu({"Dishes"}, MenuMode::Dishes) && TakeRow(dish->name, Key::RightArrow) &&
        WaitFor(MenuMode::DishPage)) {
        visit.Press(Key::Return);
        if (WaitFor(MenuMode::UseOnFood)) {
            TakeRow(item.name, Key::DownArrow);
        }
    }
    GoToShop();
    return Tell(uses > before, "Using " + item.name);
}

bool ScreenHands::UseOnThing(ItemId id, int32_t type) {
    const ItemRecord& item = Shop().records.items[id];
    const int32_t& uses = Shop().records.Furniture(type).itemUses.counts.at(id);
    const int32_t before = uses;
    if (OpenThing(*Shop().map.FacilitiesOfKind(type).at(0))) {
        visit.Press(Key::Return);
        if (WaitFor(MenuMode::UseOnThing)) {
            TakeRow(item.name, Key::DownArrow);
        }
    }
    GoToShop();
    return Tell(uses > before, "Using " + item.name);
}

bool ScreenHands::StartCampaign(CampaignId id, CharacterId helper) {
    constexpr std::array Groups{"Leaflets", "Invitations", "Our people", "Trips"};
    const CampaignRecord& campaign = Shop().records.campaigns[id];
    const int32_t before = campaign.runs;
    if (OpenMenu({"Campaigns", Groups.at(static_cast<size_t>(campaign.menuGroup))},
                 MenuMode::Campaigns) &&
        TakeRow(campaign.name, Key::DownArrow)) {
        if (helper != -1 && WaitFor(MenuMode::PickHelper) &&
            TurnTo(Shop().records.characters[helper].name)) {
            visit.Press(Key::Return);
        }
        Answer("Yes");
    }
    GoToShop();
    return Tell(campaign.runs > before, "Starting " + campaign.name);
}

bool ScreenHands::Train(IngredientId id) {
    const GrowthRecord& ingredient = Shop().records.growth[id];
    const int32_t before = ingredient.level;
    if (OpenMenu({"Information", "Ingredients"}, MenuMode::Ingredients) &&
        TakeRow(ingredient.shortName, Key::RightArrow) && WaitFor(MenuMode::TrainIngredient)) {
        visit.Press(Key::Return);
        Answer("Yes");
    }
    GoToShop();
    return Tell(ingredient.level > before, "Training " + ingredient.name);
}

bool ScreenHands::EnterContest(ContestId id, const DishPtr& dish) {
    if (OpenMenu({"Manage", "Contests"}, MenuMode::Contests) &&
        TakeRow(Shop().records.contests[id].name, Key::DownArrow) &&
        WaitFor(MenuMode::ContestDish) && TakeRow(dish->name, Key::RightArrow) &&
        WaitFor(MenuMode::ConfirmDish)) {
        visit.Press(Key::Return);
        Answer("Yes");
    }
    GoToShop();
    return Tell(Shop().words[StateWord::Contest] == id, "Entering a contest");
}

// ---- Dishes ----

bool ScreenHands::PutInHousePlace(size_t place, const DishPtr& dish) {
    if (OpenMenu({"Manage", "House dishes"}, MenuMode::HouseDishes)) {
        visit.Press(Key::DownArrow, static_cast<int>(place));
        visit.Press(Key::Return);
        if (WaitFor(MenuMode::PickDish)) {
            TakeRow(dish->name, Key::RightArrow);
        }
    }
    GoToShop();
    return Tell(Shop().dishes.HouseDishes()[place] == dish, "A house dish");
}

// The game proposes those with the best ideas.
bool ScreenHands::StartDish(ContainerId container, IngredientId ingredient,
                            const std::vector<CharacterId>&) {
    if (OpenMenu({"Dishes"}, MenuMode::Dishes) && Touch("New dish") &&
        WaitFor(MenuMode::PickContainer) && TurnTo(Shop().records.containers[container].name)) {
        visit.Press(Key::Return);
        if (WaitFor(MenuMode::MainIngredient) &&
            TakeRow(Shop().records.growth[ingredient].shortName, Key::RightArrow) &&
            WaitFor(MenuMode::CheckIngredient)) {
            visit.Press(Key::Return);
            if (WaitFor(MenuMode::StartDish)) {
                visit.Press(Key::Return);
                if (visit.TopMenu() && visit.TopMenu()->mode == MenuMode::Message) {
                    Touch("Yes");  // nobody cooks for the guests meanwhile
                }
            }
        }
    }
    GoToShop();
    return Tell(Shop().testKitchen.InWork() != nullptr, "A new dish");
}

// ---- In the windows that ask for it ----

bool ScreenHands::Hire(CharacterId applicant, CharacterId dismissed) {
    const auto& people = Shop().records.characters;
    if (WaitFor(MenuMode::Applicants) && TurnTo(people[applicant].name)) {
        visit.Press(Key::Return);
        if (dismissed != -1 && WaitFor(MenuMode::Dismissal) && TurnTo(people[dismissed].name)) {
            visit.Press(Key::Return);
        }
        Answer("Yes");
        visit.Frames(3);
    }
    return Tell(Shop().employees.IsEmployed(applicant), "Hiring " + people[applicant].name);
}

// The longer an arrow is held, the faster the number beside it grows.
bool ScreenHands::Invest(int32_t points) {
    const auto seen = [this] {
        const std::string most = "/" + std::to_string(Shop().accounts.Points());
        int32_t amount = 0;
        visit.Look();
        for (const std::string& text : visit.Texts()) {
            if (text.ends_with(most)) {
                std::from_chars(text.data(), text.data() + text.size(), amount);
            }
        }
        return amount;
    };
    if (!WaitFor(MenuMode::Invest)) {
        return false;
    }
    if (points > 0) {
        engine::Input::KeyDown(Key::RightArrow);
        for (int i = 0; i < 10 * Patience && seen() < points; ++i) {
        }
        engine::Input::KeyUp(Key::RightArrow);
        visit.Frames(1);
    }
    const auto goOn = [this, menu = visit.TopMenu()] {
        for (int i = 0; i < Patience && visit.TopMenu() == menu; ++i) {
            GoOn();
        }
    };
    goOn();
    if (Shop().testKitchen.WantsPoints() && Answer("Yes")) {  // really without any
        visit.Frames(2);
        goOn();
    }
    return Tell(!Shop().testKitchen.WantsPoints(), "Investing points");
}

bool ScreenHands::AddIngredients(const std::vector<TestKitchen::Addition>& additions) {
    if (!WaitFor(MenuMode::Additions)) {
        return false;
    }
    const DishPtr& dish = Shop().testKitchen.InWork();
    int row = 0;  // of the list: places that are free, and "Add to the dish"
    int cursor = 0;
    for (int32_t part = 0; part < 2; ++part) {
        const std::vector<Dish::Cell>& cells = dish->rows[part];
        for (int32_t cell = 0; cell < static_cast<int32_t>(cells.size()); ++cell) {
            if (cells[cell].IsFilled()) {
                continue;
            }
            const auto wanted = std::ranges::find_if(additions, [&](const auto& addition) {
                return addition.row == part && addition.cell == cell;
            });
            if (wanted != additions.end()) {
                visit.Press(Key::DownArrow, row - cursor);
                visit.Press(Key::Return);
                cursor = row + 1;  // the next free place
                if (!WaitFor(MenuMode::PickAddition) ||
                    !TakeRow(Shop().records.growth[wanted->ingredient].shortName,
                             Key::RightArrow) ||
                    !WaitFor(MenuMode::Additions)) {
                    return false;
                }
            }
            ++row;
        }
    }
    if (additions.empty()) {
        return TouchFor("Nothing more", MenuMode::Message) && Answer("Yes");
    }
    return Touch("Add to the dish");
}

bool ScreenHands::KeepDish(const DishPtr& replaced) {
    const size_t before = Shop().dishes.Own().size();
    for (int i = 0; i < 4 * Patience; ++i) {
        const MenuPtr menu = visit.TopMenu();
        if (menu && menu->mode == MenuMode::NewDish) {
            break;
        }
        GoOn();
    }
    if (!Touch("Keep")) {
        return false;
    }
    if (replaced && WaitFor(MenuMode::ReplaceDish) && TurnTo(replaced->name)) {
        visit.Press(Key::Return);
        Answer("Yes");
    }
    visit.Frames(3);
    return Tell(Shop().dishes.Own().size() > before || replaced, "Keeping a dish");
}

}  // namespace heron
