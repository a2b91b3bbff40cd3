#pragma once

#include "framework/data/text/language_list.h"
#include "framework/data/text/text_service.h"
#include "game/screens/menu/menus.h"
#include "game/screens/play/shop_floor.h"
#include "tests/game/screens/shop_fixture.h"

namespace heron {

// A shop that is open, in which nobody has anything to tell.
class ShopFloorTest : public ShopTest {
  protected:
    explicit ShopFloorTest(int width = 720, int height = 840,
                           const char* language = LanguageList::English)
        : ShopTest(width, height) {
        if (TextService::GetSelectionId() != language) {
            TextService::Select(language, {}, false);
            Reload();
        }
        // Nobody has a first time to tell of.
        std::fill_n(World().events.counts.begin(), World().records.events.size(), 1);
        PassTime(300);
        World().events.SetFeature(FollowHintShown);
        shop = Show(std::make_shared<ShopFloor>(Context()));
    }

    // Nothing that the rules tell gets between the player and his shop.
    void PassTime(int ticks) {
        World().isUnattended = true;
        for (int i = 0; i < ticks; ++i) {
            World().Tick();
        }
        World().isUnattended = false;
        CloseNews();
    }
    void CloseNews() {
        while (const auto request = World().notices.OpenRequest()) {
            World().CloseUnseen(*request);
        }
    }

    void LookAt(IntPoint place) {
        World().words[StateWord::ViewX] = place.x;
        World().words[StateWord::ViewY] = place.y;
        shop = Show(std::make_shared<ShopFloor>(Context()));
        Frames(6);  // a second click would still mean the list of games
    }
    void TapMap(IntPoint place) {
        const IntPoint at = shop->Map().ToCanvas(place);
        Tap(static_cast<float>(at.x), static_cast<float>(at.y));
        Frames(10);  // he sees what has come of it
    }
    void TapMiddle() { TapMap(shop->Map().Middle()); }
    void DragMap(IntPoint from, IntPoint to) {
        const FloatPoint start = ToFloat(shop->Map().ToCanvas(from));
        const FloatPoint end = ToFloat(shop->Map().ToCanvas(to));
        Down(start.x, start.y);
        Move((start.x + end.x) / 2, (start.y + end.y) / 2);
        Move(end.x, end.y);
        Frames(1);
        Up();
        Frames(10);
    }

    // As the menu does it.
    void StartBuilding(PlayMode mode, int32_t type = -1) {
        if (type >= 0) {
            World().records.Furniture(type).state = FurnitureType::Unlocked;
        }
        World().notices.OpenNotice(
            {.what = ScreenRequest::Play, .playMode = mode, .about = {type}});
        Frames(8);  // a second click on the list would still mean that
    }

    // The left top cell of so much bare floor.
    CellPos FindRoom(int columns, int rows) const {
        const MapGrid& map = World().map;
        for (const MapCell& cell : map.cells.All()) {
            const auto isBare = [&](CellPos pos) {
                return map.cells.TypeAt(pos) == FurnitureType::RoomFloor;
            };
            bool isFree = true;
            for (const CellPos part : CellsOf({cell.pos.column, cell.pos.row, columns, rows})) {
                isFree = isFree && isBare(part);
            }
            if (isFree) {
                return cell.pos;
            }
        }
        ADD_FAILURE() << "the shop is full";
        return {};
    }

    MenuPtr TopMenu() const { return std::dynamic_pointer_cast<MenuScreen>(Context().stack.Top()); }
    // What lies over the shop.
    void CloseAll() {
        while (!IsOnTop()) {
            Context().stack.Top()->Close();
            Frames(2);
        }
    }
    bool IsOnTop() const { return Context().stack.Top() == shop; }

    std::shared_ptr<ShopFloor> shop;
};

}  // namespace heron
