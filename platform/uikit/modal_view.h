#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/uikit/view.h"

namespace uikit {

class Button;

// What was asked and answered.
struct Question {
    std::string title;
    std::string message;
    std::string answer;  // the title of the pressed button; empty while there is none
};

// A view that wants an answer: a dialog or a sheet. As long as it is open, it and what lies above
// it take every touch and key, and a touch beside it does nothing. Return presses its last button
// or the one that the arrows have chosen, Escape the one that changes nothing.
class ModalView : public View {
  public:
    std::string title;  // by which a prepared answer finds it
    std::string message;
    int safeTag = 0;                     // of the button that changes nothing
    std::shared_ptr<Question> question;  // from the moment it is shown

    // The wooden frame around the panel. The origin is the outer view's.
    void DrawFrame(Painter& painter) const;

    bool Key(const engine::KeyPress& press) override;
    std::vector<std::shared_ptr<Button>> Buttons();  // in order of their making
    virtual void PressSafe();

  private:
    void ChooseButton(int step);

    size_t chosen = 0;  // the button for Return, counted from the last one
};

}  // namespace uikit
