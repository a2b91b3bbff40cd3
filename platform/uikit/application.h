#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace uikit {

// Is told how the screen is held. A program puts a class of its own in its place by name, before
// the first view.
class UnityAppController {
  public:
    virtual ~UnityAppController() = default;

    // 1 upright, 2 upside down, 3 and 4 landscape, 0 unknown.
    virtual void interfaceWillChangeOrientationTo(int orientation) {
        _curOrientation = orientation;
    }

    // What the engine's own view was told last.
    struct EngineView {
        int newOrientation = 0;
        int oldOrientation = 0;

        void willRotateToOrientation(int to, int from) {
            newOrientation = to;
            oldOrientation = from;
        }
    };
    EngineView engineView;

    int _curOrientation = 1;

    using Factory = std::function<std::shared_ptr<UnityAppController>()>;
    static void SetControllerClass(const std::string& name, Factory factory);
    static std::string ControllerClass();  // its name; empty: this one
    static std::shared_ptr<UnityAppController> CreateController();
};

// The program as the device sees it, and its ways out to other programs.
class Application {
  public:
    // Hands an address to the desktop. False where there is no browser; throws
    // std::invalid_argument for an address that cannot be opened.
    static bool OpenURL(const std::string& address);
    static bool CanOpenURL(const std::string& address);  // some program here knows its scheme

    static int StatusBarOrientation();  // the engine's number of the screen's orientation
    static void SetStatusBarHidden(bool hidden);
    static bool IsStatusBarHidden();

    static std::shared_ptr<UnityAppController> Controller();  // made on first use
    static void Turn(int orientation);                        // the screen is held like this now

    // To an object of the game, by its name; it arrives in the next frame.
    static void SendObjectMessage(const std::string& object, const std::string& method,
                                  const std::string& text);

    static void Log(std::string_view line);  // from any thread

    // What the device's own boxes speak: Japanese, or what the player's language makes of their
    // English words. The program tells at start, before other threads run.
    static inline std::function<bool()> isJapanese = [] { return false; };
    static inline std::function<std::string(const std::string& english)> translate =
        [](const std::string& english) { return english; };
};

}  // namespace uikit
