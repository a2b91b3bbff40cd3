#include "game/screens/menu/menu_screen.h"

#include <algorithm>
#include <bit>
#include <string_view>
#include <utility>

#include "framework/core/program/framework_config.h"
#include "game/screens/base/screen_stack.h"
#include "game/screens/menu/menus.h"
#include "game/simulation/world.h"

namespace heron {

MenuScreen::MenuScreen(const ScreenContext& itsContext, MenuMode itsMode)
    : ScreenBase(itsContext, WindowId::Menu), mode(itsMode) {}

void MenuScreen::OnOpen() {
    Panel().AddListener(weak_from_this(),
                        [this](const TouchEvent& event) { return OnTouch(event); });
    isStray = MenuRowOf(mode).Has(MenuRow::PicksFirst);
    SetUp();
    const auto [left, right] = GetSoftKeys();
    SetLabels(left, right);
}

MenuScreen::SoftKeys MenuScreen::GetSoftKeys() const {
    const MenuRow& row = MenuRowOf(mode);
    const bool isOverridden = FrameworkConfig::softKeyOverride && row.Has(MenuRow::Small);
    return {isOverridden ? SoftLabel::Select : row.leftKey, row.rightKey};
}

void MenuScreen::OnUpdate() {
    if (skipFrames > 0 && --skipFrames > 0) {
        return;
    }
    isReady = true;
    if (MenuRowOf(mode).Has(MenuRow::Tells)) {
        Panel().SetUnseen(false);  // there is nothing to do but to read on
    }
    ViewManager& view = View();
    constexpr uint32_t Directions = Keys::Left | Keys::Up | Keys::Right | Keys::Down;
    uint32_t held = 0;
    for (const uint32_t key : {Keys::Left, Keys::Up, Keys::Right, Keys::Down}) {
        held |= view.IsKeyDown(key) ? key : 0;
    }
    if (std::popcount(held & Directions) > 1) {
        view.ResetKeys();  // nobody can tell what was meant
    }
    if (lastTouch < updateCount - 1) {
        restingCursor = rowsMoved || isStray ? -1 : cursor;
    }
    if (const auto info = CursorInfo(); info && view.ConsumeKeyPress(Keys::Info)) {
        Open(MakeInfo(Context(), *info));
        return;
    }
    if (IsPressed(SoftLabel::Select)) {
        view.MarkKeysPressed(Keys::Select);
    }
    const int before = cursor;
    Act();
    isStray = isStray && cursor == before;
    isNext = isNext && isStray;
    strayFrames = isStray && !Panel().IsUnseen() ? strayFrames + 1 : 0;
    const auto [left, right] = GetSoftKeys();
    SetLabels(left, right);
}

void MenuScreen::OnClose() {
    Panel().RemoveListeners(*this);
    OnMenuClose();
    // What answers a press of his own takes him back to where he was.
    const bool isAnswer = requestNumber == 0 && mode == MenuMode::Message;
    if (!isAnswer) {
        Panel().SetUnseen(IsOnTop() && MenuRowOf(mode).Has(MenuRow::Tells));
    }
    if (requestNumber != 0) {
        GetWorld().scripts.CloseRequest(std::exchange(requestNumber, 0));
    }
}

bool MenuScreen::HandleBack() {
    if (std::string_view(GetSoftKeys().right).empty()) {
        View().PulseKeys(Keys::Select);
    }
    return true;
}

int MenuScreen::GetParam(int key) const {
    switch (ParamId::Key(key)) {
        case ParamId::Cursor:
            return cursor;
        case ParamId::FirstRow:
            return scrollTop;
        case ParamId::Tab:
            return tabIndex;
        default:
            return ScreenBase::GetParam(key);
    }
}

void MenuScreen::SetParam(int key, int value) {
    switch (ParamId::Key(key)) {
        case ParamId::Cursor:
            cursor = value;
            break;
        case ParamId::FirstRow:
            scrollTop = value;
            break;
        case ParamId::Tab:
            tabIndex = value;
            break;
        default:
            ScreenBase::SetParam(key, value);
            break;
    }
}

// On a list where a choice costs something, the first tap on a row only moves the cursor there.
bool MenuScreen::OnTouch(const TouchEvent& event) {
    const bool isWheel = event.code == TouchCode::Wheel;
    rowsMoved |= isWheel;
    if (!event.area || isWheel || !MenuRowOf(mode).Has(MenuRow::PicksFirst)) {
        return true;
    }
    switch (event.area->id) {
        case TouchKind::ScrollBar:
        case TouchKind::Strip:
        case TouchKind::Field:
            rowsMoved |= event.code == TouchCode::Step;
            return true;
        case TouchKind::Tab:  // a finger that comes from elsewhere drags the list
            if (event.code == TouchCode::Press) {
                SetParam(ParamId::Key(event.area->sub), ParamId::Value(event.area->sub));
            }
            return false;
        case TouchKind::PagedRow:
        case TouchKind::ScrolledRow:
            break;
        default:
            return true;
    }
    lastTouch = updateCount;
    if (event.code != TouchCode::Release) {
        return true;
    }
    rowsMoved = isStray = false;
    const int row = ParamId::Value(event.area->sub);
    return std::exchange(restingCursor, row) == row;
}

// --- What the player does ---

bool MenuScreen::IsSelected() {
    // What only tells something, or shows a result, is tapped through in silence.
    const bool isTold = MenuRowOf(mode).Has(MenuRow::Tells) || *GetSoftKeys().right == '\0';
    const bool isPressed = isTold ? View().ConsumeKeyPress(Keys::Select) : IsSelectPressed();
    constexpr int LooksFor = 20;
    const bool isMeant = !isStray || (strayFrames > LooksFor && !isNext);
    isStray = isStray && !isPressed;
    return (isPressed && isMeant) || IsHurried();
}

bool MenuScreen::IsHurried() const {
    constexpr int FastForward = 6;
    return FrameworkConfig::debugDialogs && MenuRowOf(mode).Has(MenuRow::Tells) &&
           View().IsKeyDown(Keys::FromNumber(FastForward));
}

bool MenuScreen::GoBack() {
    if (!IsPressed(SoftLabel::Back)) {
        return false;
    }
    Close();
    return true;
}

int MenuScreen::Step(uint32_t lessKey, uint32_t moreKey) {
    return View().IsKeyRepeated(lessKey) ? -1 : View().IsKeyRepeated(moreKey) ? 1 : 0;
}

// In a list that has become shorter others lie under the finger than a moment ago.
void MenuScreen::NoteCount(int count) {
    if (count < std::exchange(lastCount, count)) {
        rowsMoved = true;
        restingCursor = -1;
        isStray = isNext = MenuRowOf(mode).Has(MenuRow::PicksFirst);
        Panel().SetUnseen(isStray);
    }
}

void MenuScreen::MoveInList(int count, int visible) {
    NoteCount(count);
    if (count < 1) {
        cursor = scrollTop = 0;
        return;
    }
    cursor = (cursor + Step(Keys::Up, Keys::Down) + count) % count;
    ScrollToCursor(count, visible);
}

void MenuScreen::ScrollToCursor(int count, int visible) {
    scrollTop = std::clamp(scrollTop, cursor - visible + 1, std::max(cursor, 0));
    scrollTop = std::clamp(scrollTop, 0, std::max(count - visible, 0));
}

void MenuScreen::TurnToList(int count, int visible) {
    lastCount = count;
    isStray = false;
    cursor = std::clamp(cursor, 0, std::max(count - 1, 0));
    ScrollToCursor(count, visible);
}

void MenuScreen::MoveInPages(int count, int perPage) {
    NoteCount(count);
    if (count < 1) {
        cursor = listIndex = 0;
        return;
    }
    const int pages = (count + perPage - 1) / perPage;
    listIndex = (cursor / perPage + Step(Keys::Left, Keys::Right) + pages) % pages;
    const int first = listIndex * perPage;
    const int rows = std::min(perPage, count - first);
    const int step = Step(Keys::Up, Keys::Down);
    int row = (std::min(cursor % perPage, rows - 1) + step + rows) % rows;
    for (int passed = 0; passed < rows && !CanChoose(first + row); ++passed) {
        row = (row + (step < 0 ? -1 : 1) + rows) % rows;
    }
    cursor = first + row;
}

bool MenuScreen::MoveSideways(int& index, int count) {
    const int before = index;
    index = count < 1 ? 0 : (index + Step(Keys::Left, Keys::Right) + count) % count;
    return index != before;
}

bool MenuScreen::MoveUpAndDown(int& index, int count) {
    const int before = index;
    index = count < 1 ? 0 : (index + Step(Keys::Up, Keys::Down) + count) % count;
    return index != before;
}

// --- What it opens ---

void MenuScreen::ShowMessage(const std::string& text) {
    Open(MakeMessage(Context(), text));
}

void MenuScreen::Ask(const std::string& question, std::function<void()> then, Risk risk) {
    const std::string title = MenuRowOf(mode).title;  // without the number of a page
    const MenuPtr message =
        MakeMessage(Context(), question, {"Yes", "No"}, risk == Risk::Loss ? 1 : 0,
                    title.empty() ? Title() : title);
    OpenChild<MenuScreen>(message, [then = std::move(then)](MenuScreen& asked) {
        if (asked.result == 0) {
            then();
        }
    });
}

void MenuScreen::CloseAllMenus() {
    const ScreenStack& stack = Context().stack;
    for (int i = stack.Count() - 1; i >= 0; --i) {
        if (stack.WindowAt(i)->id == WindowId::Menu) {
            stack.WindowAt(i)->Close();
        }
    }
}

}  // namespace heron
