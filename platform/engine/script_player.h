#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "platform/engine/event_router.h"
#include "platform/engine/input_script.h"

namespace engine {

// What a script can do beside touching and typing.
class ScriptHost {
  public:
    virtual ~ScriptHost() = default;
    virtual int TopWindow() = 0;
    // Where the last picture says it, in pixels.
    virtual std::optional<std::pair<float, float>> FindText(const std::string& text) = 0;
    virtual void Answer(const std::string& line) = 0;
    virtual void Pause(bool paused) = 0;
    virtual void Shot(const std::string& name) = 0;  // of the frame that begins now
    virtual void Quit() = 0;
    virtual void Fail(const std::string& line) = 0;  // the run is a failure and ends
};

// Plays a script, one frame at a time. Its fingers and keys take the same road as those of a
// person.
class ScriptPlayer {
  public:
    ScriptPlayer(InputScript played, EventRouter& target, ScriptHost& owner);

    void NextFrame();
    bool IsDone() const { return next == script.commands.size(); }

  private:
    // What a command says of the frame that begins.
    enum class Frame {
        Free,
        Taken,
        Again
    };  // Taken: the next command has to wait for the next one

    using Action = Frame (*)(ScriptPlayer& player, const ScriptCommand& command);
    static const std::map<std::string_view, Action> Actions;  // by the command's word

    Frame WaitForGoal(const ScriptCommand& command);  // Free once it is there
    Frame TapGoal(const ScriptCommand& command);
    Frame TapUntilGoal(const ScriptCommand& command);
    bool IsReached(const ScriptGoal& goal);  // a text takes finger 0 to where it stands
    Frame Pinch(const ScriptCommand& command);
    void Point(PointerAction action, const ScriptCommand& command);         // finger 0
    void Send(PointerAction action, int finger, float unitX, float unitY);  // canvas units
    void Key(KeyCode key, bool down);

    InputScript script;
    EventRouter& router;
    ScriptHost& host;
    size_t next = 0;
    int frame = 0;        // of the running command
    float x = 0, y = 0;   // finger 0
    bool isDown = false;  // while a command taps more than once
};

}  // namespace engine
