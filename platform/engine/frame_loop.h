#pragma once

#include <memory>
#include <string>

#include "platform/engine/application.h"
#include "platform/engine/finger_source.h"
#include "platform/engine/script_player.h"
#include "platform/engine/window.h"

namespace engine {

// One run of the program, from the opened window to the closed one: the frames, and what has to be
// remembered between them. Application is its door.
class FrameLoop : private ScriptHost {
  public:
    explicit FrameLoop(const ApplicationSettings& given);
    ~FrameLoop() override;

    void RunFrame();
    void Pause(bool paused) override;
    void Fail(const std::string& line) override;
    void PumpEvents();  // for a wait inside a frame
    void ShowLastPicture();
    const Texture* ShownPicture() const { return shown; }

    const ApplicationSettings settings;
    FrameHooks hooks;
    std::unique_ptr<Window> window;  // none in a headless run
    std::string clipboard;           // of a headless run
    int exitCode = 0;
    bool paused = false;
    bool quitRequested = false;
    bool isWindowClosed = false;  // by the player, who wants the end, too
    bool quitting = false;

  private:
    int TopWindow() override;
    std::optional<std::pair<float, float>> FindText(const std::string& text) override;
    void Answer(const std::string& line) override;
    void Shot(const std::string& name) override { shot = name; }
    void Quit() override { quitRequested = true; }

    void BeginFrame();
    bool PumpWindow();    // true when the window has lost its picture
    bool FollowWindow();  // true when the next picture has another size
    void DrawPicture();
    void WaitForNextFrame(int64_t start);

    EventRouter router;
    FingerSource fingers{router};
    ScriptPlayer script{settings.script, router, *this};

    Texture finished;                // the game's last whole picture
    Texture covered;                 // the same with the overlay on it
    const Texture* shown = nullptr;  // one of them; null before the first picture

    std::string shot;  // to keep at the end of the frame
    int64_t frame = 0;
    bool minimized = false;
};

}  // namespace engine
