#pragma once

#include <string>
#include <vector>

#include "platform/engine/key_code.h"

namespace engine {

// What a script waits for: the top window or a text, which count once they have been drawn.
struct ScriptGoal {
    int window = -1;
    std::string text;  // empty: the window
    int frames = 0;    // the script fails when it takes longer
};

// A recorded person: what happens to the program, frame by frame. One command a line, run in order;
// # starts a comment. Points are units of a canvas whose shorter side holds 240 of them, from the
// top left. A GOAL is either `window ID` or a line of "TEXT" that can be seen, "with its start..."
// or "...its end" alone if need be; the script fails when it is not there after N (1200) frames.
//
//     wait N                    N frames
//     wait GOAL [N]
//     tap X Y                   down for one frame, then up
//     tap "TEXT" [N]            waits for the text and touches it
//     tap X Y until GOAL [N]    again and again, as one gets through a talk
//     press X Y, move X Y, release
//     pinch X1 Y1 X2 Y2 D N     two fingers whose distance changes by D over N frames
//     key NAME                  down for one frame, then up
//     keydown NAME, keyup NAME  left up right down select soft1 soft2 info clear escape 0 to 9
//     answer LINE               one prepared answer for the device's views
//     shot NAME                 writes the picture of this frame to NAME.png
//     pause, resume, quit       as the host would
struct ScriptCommand {
    std::string word;  // followed by "for" or "until" when it has a goal
    std::vector<int> numbers;
    ScriptGoal goal;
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
