#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace heron {

// The device's message box. The game stands still until the player has answered.
class MessageDialog {
  public:
    // Which buttons there are. With YesNoCare, Return means no.
    enum Type { Notice = 0, Warning = 1, Error = 2, YesNo = 3, YesNoCancel = 4, YesNoCare = 5 };
    enum Answer { Ok = 1, Cancel = 2, Yes = 4, No = 8 };

    MessageDialog(Type itsType, const std::string& titleText);

    // Looked up; \n becomes a new line. What stands behind @@ is an address, which is opened when
    // the player agrees.
    void SetMessage(const std::string& text);
    // Of the developers' tool; the device has its own.
    void SetButtons(std::vector<std::string> labels) { buttons = std::move(labels); }

    // Any thread. All keys and fingers count as lifted afterwards.
    Answer Show() const;

    // A question with yes and no; true for yes.
    static bool Ask(const std::string& question, Type buttons = YesNo);

    // Who opens the addresses, from any thread; the system, unless somebody else takes it over.
    static std::function<void(const std::string& address)> openLink;

  private:
    const Type type;
    const std::string title;
    std::string message;
    std::optional<std::string> link;
    std::vector<std::string> buttons;
};

}  // namespace heron
