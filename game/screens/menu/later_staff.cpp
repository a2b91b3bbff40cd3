// Menus that are still to come.

#include "game/screens/menu/menus.h"

namespace heron {

namespace {

MenuPtr NotYet(const ScreenContext& context) {
    return MakeMessage(context, "That is not possible now.");
}

}  // namespace

MenuPtr MakeIngredients(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeTrainIngredient(const ScreenContext& context, std::vector<int32_t>, int) {
    return NotYet(context);
}
MenuPtr MakeIngredientUp(const ScreenContext& context, const IngredientChange&) {
    return NotYet(context);
}
MenuPtr MakeItemIngredients(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeItemIngredient(const ScreenContext& context, std::vector<int32_t>, int) {
    return NotYet(context);
}
MenuPtr MakeIngredientTable(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeContests(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeContestDish(const ScreenContext& context, int32_t) {
    return NotYet(context);
}
MenuPtr MakeConfirmDish(const ScreenContext& context, std::vector<DishPtr>, int) {
    return NotYet(context);
}

}  // namespace heron
