#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/uikit/modal_view.h"
#include "platform/uikit/text_field.h"

namespace uikit {

// A short question with a few buttons in the middle of the screen, above everything else. A pressed
// alert leaves the screen first, then `clicked` runs; so that may show the next one.
class AlertView : public ModalView {
  public:
    // They count from 0; the last one is Return's. For the caption see Button.
    void AddButton(const std::string& label, const std::string& caption = "");
    void AddTextField();  // it has the focus from the start

    std::shared_ptr<TextField> textField;  // none until it was added
    std::function<void(int button)> clicked;

    void Show();

    Level GetLevel() const override { return Level::Alert; }

  private:
    std::vector<std::shared_ptr<Button>> buttons;
};

}  // namespace uikit
