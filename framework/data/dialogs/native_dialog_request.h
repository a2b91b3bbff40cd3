#pragma once

#include <memory>
#include <string>

namespace heron {

// Asks the player for a line of text, through the device's own dialog. Frames go on meanwhile, but
// no window is updated; the window manager polls the request until it is answered.
class NativeDialogRequest : public std::enable_shared_from_this<NativeDialogRequest> {
  public:
    struct TextField {
        std::string text;   // at first; after the answer what was typed
        int width = 20;     // half-width cells that the text may take
        int inputMode = 2;  // 0 takes digits only
    };

    // Title and captions are looked up. Marks that an earlier answer left in the text are taken
    // out.
    NativeDialogRequest(const std::string& titleText, TextField textField,
                        const std::string& confirmText, const std::string& cancelText);
    virtual ~NativeDialogRequest() = default;

    void Show();
    bool Poll();  // true once: the answer has come

    // The same in one call, for devices that can wait for a text. Throws std::logic_error on ours.
    void ShowBlocking();

    static std::shared_ptr<NativeDialogRequest> GetActive();  // null when none is open
    static void Forget();                                     // without an answer, at the end

    const std::string title;
    TextField field;
    const std::string confirmCaption, cancelCaption;

  protected:
    virtual void OnResult(bool /*confirmed*/) {}

  private:
    int pollDelay = 0;
};

}  // namespace heron
