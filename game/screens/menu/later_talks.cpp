// Menus that are still to come.

#include "game/screens/menu/menus.h"

namespace heron {

namespace {

MenuPtr NotYet(const ScreenContext& context) {
    return MakeMessage(context, "That is not possible now.");
}

}  // namespace

MenuPtr MakeConversation(const ScreenContext& context, std::vector<Speech>) {
    return NotYet(context);
}
MenuPtr MakePicturePages(const ScreenContext& context, int32_t) {
    return NotYet(context);
}
MenuPtr MakePagedText(const ScreenContext& context, const std::string&) {
    return NotYet(context);
}
MenuPtr MakePause(const ScreenContext& context, int) {
    return NotYet(context);
}
MenuPtr MakeLinkMessage(const ScreenContext& context, const std::string&) {
    return NotYet(context);
}
MenuPtr MakeNewGuest(const ScreenContext& context, int32_t) {
    return NotYet(context);
}
MenuPtr MakeNewThing(const ScreenContext& context, int32_t, bool) {
    return NotYet(context);
}
MenuPtr MakeNewIngredient(const ScreenContext& context, int32_t) {
    return NotYet(context);
}
MenuPtr MakeNewContainer(const ScreenContext& context, int32_t) {
    return NotYet(context);
}
MenuPtr MakeInfo(const ScreenContext& context, const MenuInfo&, MenuMode) {
    return NotYet(context);
}
MenuPtr MakeChanges(const ScreenContext& context, std::vector<ChangeBlock>) {
    return NotYet(context);
}
MenuPtr MakeSettings(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeHelp(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeSave(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeFinalScore(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeReview(const ScreenContext& context) {
    return NotYet(context);
}

}  // namespace heron
