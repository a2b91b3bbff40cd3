// Menus that are still to come.

#include "game/screens/menu/menus.h"

namespace heron {

namespace {

MenuPtr NotYet(const ScreenContext& context) {
    return MakeMessage(context, "That is not possible now.");
}

}  // namespace

MenuPtr MakeLinkMessage(const ScreenContext& context, const std::string&) {
    return NotYet(context);
}
MenuPtr MakeFinalScore(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeReview(const ScreenContext& context) {
    return NotYet(context);
}

}  // namespace heron
