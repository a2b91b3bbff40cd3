/*
 * Plays a script's commands into the event router, one call of NextFrame per frame. NextFrame
 * finds the action for the command's word, and the Frame it returns decides whether the same
 * command runs again, the next one follows at once, or the next one waits a frame. `frame` counts
 * the calls of the running command, and x and y carry finger 0 from one command to the next.
 * Positions stay in canvas units until Send turns them into pixels.
 */
#include "platform/engine/script_player.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/engine/screen.h"

namespace engine {

namespace {

constexpr int TapFrames = 8;  // from one tap to the next, when there are many

float PixelsPerUnit() {
    constexpr float CanvasUnits = 240;  // along the shorter side
    return static_cast<float>(std::min(Screen::Width(), Screen::Height())) / CanvasUnits;
}

// The middle of a canvas unit, so that it survives the way back to whole units at any scale.
float ToPixel(float units) {
    // On a 720 by 840 buffer a unit has 3 pixels: unit 10 becomes floor(10.5 * 3) = 31, and 31 / 3
    // leads back to 10.
    return std::floor((units + 0.5f) * PixelsPerUnit());
}

}  // namespace

const std::map<std::string_view, ScriptPlayer::Action> ScriptPlayer::Actions{
    {"wait",
     [](ScriptPlayer& player, const ScriptCommand& command) {
         // With 3, frames 0 to 2 are used up and the call at 3 is Free, so the following command
         // still runs in that frame.
         return player.frame < command.numbers[0] ? Frame::Again : Frame::Free;
     }},
    {"wait for", [](ScriptPlayer& player,
                    const ScriptCommand& command) { return player.WaitForGoal(command); }},
    {"tap",
     [](ScriptPlayer& player, const ScriptCommand& command) {
         // Down and up go out in separate frames, so a tap takes two.
         const bool first = player.frame == 0;
         player.Point(first ? PointerAction::Down : PointerAction::Up, command);
         return first ? Frame::Again : Frame::Taken;
     }},
    {"tap for",
     [](ScriptPlayer& player, const ScriptCommand& command) { return player.TapGoal(command); }},
    {"tap until", [](ScriptPlayer& player,
                     const ScriptCommand& command) { return player.TapUntilGoal(command); }},
    {"press",
     [](ScriptPlayer& player, const ScriptCommand& command) {
         player.Point(PointerAction::Down, command);
         return Frame::Taken;
     }},
    {"move",
     [](ScriptPlayer& player, const ScriptCommand& command) {
         player.Point(PointerAction::Move, command);
         return Frame::Taken;
     }},
    {"release",
     [](ScriptPlayer& player, const ScriptCommand&) {
         // The command has no position; the finger lifts where the last one left it.
         player.Send(PointerAction::Up, 0, player.x, player.y);
         return Frame::Taken;
     }},
    {"pinch",
     [](ScriptPlayer& player, const ScriptCommand& command) { return player.Pinch(command); }},
    {"key",
     [](ScriptPlayer& player, const ScriptCommand& command) {
         const bool first = player.frame == 0;
         player.Key(command.key, first);
         return first ? Frame::Again : Frame::Taken;
     }},
    {"keydown",
     [](ScriptPlayer& player, const ScriptCommand& command) {
         player.Key(command.key, true);
         return Frame::Taken;
     }},
    {"keyup",
     [](ScriptPlayer& player, const ScriptCommand& command) {
         player.Key(command.key, false);
         return Frame::Taken;
     }},
    {"answer",
     [](ScriptPlayer& player, const ScriptCommand& command) {
         player.host.Answer(command.text);
         return Frame::Free;
     }},
    {"shot",
     [](ScriptPlayer& player, const ScriptCommand& command) {
         player.host.Shot(command.text);
         return Frame::Taken;
     }},
    {"pause",
     [](ScriptPlayer& player, const ScriptCommand&) {
         player.host.Pause(true);
         return Frame::Free;
     }},
    {"resume",
     [](ScriptPlayer& player, const ScriptCommand&) {
         player.host.Pause(false);
         return Frame::Free;
     }},
    {"quit",
     [](ScriptPlayer& player, const ScriptCommand&) {
         player.host.Quit();
         return Frame::Taken;
     }},
};

// The router and the host are kept by reference and must outlive the player.
ScriptPlayer::ScriptPlayer(InputScript played, EventRouter& target, ScriptHost& owner)
    : script(std::move(played)), router(target), host(owner) {}

void ScriptPlayer::NextFrame() {
    while (!IsDone()) {
        const ScriptCommand& command = script.commands[next];
        // Throws std::out_of_range for a word that has no action.
        const Frame used = Actions.at(command.word)(*this, command);
        if (used == Frame::Again) {
            ++frame;
            return;
        }
        // WaitForGoal relies on this step: after a miss it points at the last command, and this
        // moves past it, which ends the script.
        ++next;
        frame = 0;
        if (used == Frame::Taken) {
            return;
        }
    }
}

// Looks before it checks the limit, so a goal of 3 frames gets four looks, at frames 0 to 3, and
// fails only after the last.
ScriptPlayer::Frame ScriptPlayer::WaitForGoal(const ScriptCommand& command) {
    const ScriptGoal& goal = command.goal;
    if (IsReached(goal)) {
        return Frame::Free;
    }
    if (frame < goal.frames) {
        return Frame::Again;
    }
    const std::string missed =
        goal.text.empty() ? "window " + std::to_string(goal.window) : '"' + goal.text + '"';
    host.Fail(script.name + ":" + std::to_string(command.line) + ": " + missed +
              " did not appear in " + std::to_string(goal.frames) + " frames");
    next = script.commands.size() - 1;  // nothing after it makes sense
    return Frame::Taken;
}

bool ScriptPlayer::IsReached(const ScriptGoal& goal) {
    if (goal.text.empty()) {
        return host.TopWindow() == goal.window;
    }
    const auto place = host.FindText(goal.text);
    if (place) {
        // The reverse of ToPixel: at 3 pixels per unit, pixel 100 becomes 32.83, and ToPixel adds
        // the half back.
        x = place->first / PixelsPerUnit() - 0.5f;
        y = place->second / PixelsPerUnit() - 0.5f;
    }
    return place.has_value();
}

// The wait may last any number of frames, so isDown, not the frame count, tells that the tap has
// begun. The finger lifts at the remembered place without a second search, even if the text has
// moved. A window goal sets no place, so the tap lands where finger 0 was last.
ScriptPlayer::Frame ScriptPlayer::TapGoal(const ScriptCommand& command) {
    if (isDown) {
        isDown = false;
        Send(PointerAction::Up, 0, x, y);
        return Frame::Taken;
    }
    const Frame found = WaitForGoal(command);
    if (found != Frame::Free) {
        return found;
    }
    isDown = true;
    Send(PointerAction::Down, 0, x, y);
    return Frame::Again;
}

// Unless the goal comes first, the finger goes down at frames 1, 9, 17 and up one frame later. The
// lift comes before the goal is looked at, so no finger stays down when the goal appears in
// between.
ScriptPlayer::Frame ScriptPlayer::TapUntilGoal(const ScriptCommand& command) {
    if (isDown) {
        isDown = false;
        // Taps go to the command's own numbers, which replace the place that a found text would
        // have set.
        Point(PointerAction::Up, command);
        return Frame::Again;
    }
    const Frame found = WaitForGoal(command);
    if (found == Frame::Again && frame % TapFrames == 1) {  // by then a text would have been found
        isDown = true;
        Point(PointerAction::Down, command);
    }
    return found;
}

// Numbers 0 to 3 are the two fingers, 4 is the change of their distance and 5 the frames of
// movement. From (100, 100) and (140, 100) with 40 over 4 frames, each finger has moved 10
// outwards at frame 2 and 20 at the end, so the distance goes from 40 to 80.
ScriptPlayer::Frame ScriptPlayer::Pinch(const ScriptCommand& command) {
    const std::vector<int>& n = command.numbers;
    const int frames = std::max(n[5], 0);
    const float dx = static_cast<float>(n[2] - n[0]), dy = static_cast<float>(n[3] - n[1]);
    const float distance = std::hypot(dx, dy);

    // Both fingers go the same way along their line, in opposite directions.
    const int step = std::min(frame, frames);
    const float grown = frames ? static_cast<float>(n[4]) * static_cast<float>(step) /
                                     static_cast<float>(frames) / 2
                               : 0;
    // Fingers on the same spot have no line between them, so they part sideways instead of
    // dividing by 0.
    const float alongX = distance > 0 ? dx / distance * grown : grown;
    const float alongY = distance > 0 ? dy / distance * grown : 0;

    // One frame of Down, then the moves, then one of Up, so 4 frames of movement take 6. The step
    // stops at its limit, so the fingers lift where the last move put them.
    const PointerAction action = frame == 0        ? PointerAction::Down
                                 : frame <= frames ? PointerAction::Move
                                                   : PointerAction::Up;
    Send(action, 0, static_cast<float>(n[0]) - alongX, static_cast<float>(n[1]) - alongY);
    Send(action, 1, static_cast<float>(n[2]) + alongX, static_cast<float>(n[3]) + alongY);
    return frame <= frames ? Frame::Again : Frame::Taken;
}

void ScriptPlayer::Point(PointerAction action, const ScriptCommand& command) {
    // Remembered for a later release, which has no numbers.
    x = static_cast<float>(command.numbers[0]);
    y = static_cast<float>(command.numbers[1]);
    Send(action, 0, x, y);
}

void ScriptPlayer::Send(PointerAction action, int finger, float unitX, float unitY) {
    router.Pointer({action, finger, ToPixel(unitX), ToPixel(unitY), 0});
}

void ScriptPlayer::Key(KeyCode key, bool down) {
    router.Key({key, down, false, false});
}

}  // namespace engine
