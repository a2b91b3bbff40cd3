#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/uikit/image.h"
#include "platform/uikit/view.h"

namespace uikit {

// Runs its action when a finger that went down on it is lifted over it.
class Button : public View {
  public:
    std::string title;             // by which prepared answers know it
    std::string caption;           // what it shows instead, in another language
    std::shared_ptr<Image> image;  // in place of the title
    Font font = Font::BoldSystem(16);
    Color titleColor = Ink;
    std::function<void()> action;

    void Press();  // as a finger does

    void Draw(Painter& painter) override;
    bool Pointer(const Touch& touch) override;
    void Cancel() override { isHeld = false; }

  private:
    bool isHeld = false;
};

// A button of the device's own dialogs, a wooden plaque 44 points high. The dialog gives it its
// place.
std::shared_ptr<Button> MakePlaque(const std::string& title, int tag);

}  // namespace uikit
