// Menus that are still to come.

#include "game/screens/menu/menus.h"

namespace heron {

namespace {

MenuPtr NotYet(const ScreenContext& context) {
    return MakeMessage(context, "That is not possible now.");
}

}  // namespace

MenuPtr MakeDishes(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeDishPage(const ScreenContext& context, std::vector<DishPtr>, int) {
    return NotYet(context);
}
MenuPtr MakeDishMenu(const ScreenContext& context, const DishPtr&) {
    return NotYet(context);
}
MenuPtr MakePlatePage(const ScreenContext& context, const DishPtr&) {
    return NotYet(context);
}
MenuPtr MakeHouseDishes(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakePickDish(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeNewDishStart(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakePickContainer(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeMainIngredient(const ScreenContext& context, int32_t) {
    return NotYet(context);
}
MenuPtr MakeCheckIngredient(const ScreenContext& context, int32_t, std::vector<int32_t>, int) {
    return NotYet(context);
}
MenuPtr MakeStartDish(const ScreenContext& context, int32_t, int32_t) {
    return NotYet(context);
}
MenuPtr MakeDevelopers(const ScreenContext& context, std::vector<int32_t>) {
    return NotYet(context);
}
MenuPtr MakeInvest(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeAdditions(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakePickAddition(const ScreenContext& context, const DishPtr&, int, int) {
    return NotYet(context);
}
MenuPtr MakeTasting(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeNewDish(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeReplaceDish(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeDishInWork(const ScreenContext& context) {
    return NotYet(context);
}

}  // namespace heron
