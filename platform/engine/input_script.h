#pragma once

#include <string>
#include <vector>

#include "platform/engine/key_code.h"

namespace engine {

// A recorded person: what happens to the program, frame by frame. One command a line, run in order;
// # starts a comment. Points are units of a canvas whose shorter side holds 240 of them, from the
// top left.
//
//     wait N                    N frames
//     wait window ID [N]        until the top window has this id and was drawn; fails after N
//     (1200) tap X Y                   down for one frame, then up press X Y, move X Y, release
//     pinch X1 Y1 X2 Y2 D N     two fingers whose distance changes by D over N frames
//     key NAME                  down for one frame, then up
//     keydown NAME, keyup NAME  left up right down select soft1 soft2 info clear escape 0 to 9
//     answer LINE               one prepared answer for the device's views
//     shot NAME                 writes the picture of this frame to NAME.png
//     pause, resume, quit       as the host would
struct ScriptCommand {
    std::string word;          // "wait window" is a word of its own
    std::vector<int> numbers;  // all of them, the last one of "wait window" filled in
    KeyCode key = KeyCode::None;
    std::string text;
    int line = 0;
};

struct InputScript {
    std::string name;  // for messages
    std::vector<ScriptCommand> commands;

    // Throws std::invalid_argument, with name and line, at the first command that it does not
    // understand.
    static InputScript Parse(const std::string& text, const std::string& name);
};

}  // namespace engine
