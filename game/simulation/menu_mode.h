#pragma once

#include <string>
#include <utility>

#include "game/data/notices.h"

namespace heron {

// The menus that the rules ask for, by their modes, and what Notices::Request::about holds for
// each. The screens know more of them.
enum class MenuMode : int32_t {
    Conversation = 0,    // conversation, then words whose text replaces {0} in it; see OwnLines
    Message = 1,         // message
    PicturePages = 7,    // pages
    PagedText = 11,      // message, then words as above
    FinalScore = 13,     //
    Applicants = 20,     // characters
    Tasting = 23,        // the dish in the test kitchen
    NewGuest = 31,       // character
    NewThing = 32,       // furniture type, 1 = further pieces of it
    NewIngredient = 33,  // ingredient
    NewContainer = 34,   // container
    StaffUp = 53,        // character, his four skills and his wage before
    Review = 58,         //
    Invest = 60,         // the dish in the test kitchen
    Additions = 61,      // the same
};

// In place of a conversation: the number of the script follows whose record has lines of its own.
constexpr int32_t OwnLines = -1;

// The play screen shows a contest in this mode.
constexpr int32_t ContestShowMode = 7;

inline void OpenMenu(Notices& notices, MenuMode mode, std::vector<int32_t> about = {},
                     const std::string& text = {}) {
    notices.OpenNotice(
        {.mode = static_cast<int32_t>(mode), .about = std::move(about), .text = text});
}

}  // namespace heron
