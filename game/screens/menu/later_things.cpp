// Menus that are still to come.

#include "game/screens/menu/menus.h"

namespace heron {

namespace {

MenuPtr NotYet(const ScreenContext& context) {
    return MakeMessage(context, "That is not possible now.");
}

}  // namespace

MenuPtr MakePersonPage(const ScreenContext& context, const Agent&) {
    return NotYet(context);
}
MenuPtr MakeShopReport(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeUpkeep(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeGuestBook(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeBuild(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeThingPage(const ScreenContext& context, const Facility&) {
    return NotYet(context);
}
MenuPtr MakeThingPage(const ScreenContext& context, int32_t) {
    return NotYet(context);
}
MenuPtr MakeBestThings(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeMarket(const ScreenContext& context) {
    return NotYet(context);
}
MenuPtr MakeUseOnThing(const ScreenContext& context, int32_t) {
    return NotYet(context);
}
MenuPtr MakeThingResult(const ScreenContext& context, int32_t, int32_t,
                        const Market::UseOnFurniture&) {
    return NotYet(context);
}

}  // namespace heron
