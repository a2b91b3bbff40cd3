#pragma once

#include "game/data/dishes.h"
#include "game/data/shop_text.h"

namespace heron {

// A dish is named in the language that is shown when it is made, and keeps that name in all others.
struct NameLanguage {
    Translate translate{};  // of each word; without it they stay English
    bool hasSpaces = true;

    static NameLanguage Shown();
};

// The name that the ingredients of a dish suggest, with one more word when the menu has that name,
// and with a number when it has all of those. It has room in all lists: additions that make it too
// long are left out.
std::string ProposeDishName(const Dish& dish, const RecordTables& records, const Dishes& menu,
                            const NameLanguage& language = NameLanguage::Shown());

}  // namespace heron
