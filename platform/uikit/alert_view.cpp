#include "platform/uikit/alert_view.h"

#include <algorithm>

#include "platform/uikit/button.h"
#include "platform/uikit/label.h"
#include "platform/uikit/root_view.h"
#include "platform/uikit/scroll_view.h"

namespace uikit {

namespace {

constexpr float Width = 270;
constexpr float Margin = 14;
constexpr float Gap = 10;
constexpr float FieldHeight = 30;

}  // namespace

void AlertView::AddButton(const std::string& label, const std::string& caption) {
    const std::shared_ptr<Button> button = MakePlaque(label, static_cast<int>(buttons.size()));
    button->caption = caption;
    button->action = [this, index = button->tag] {
        const std::shared_ptr<View> self = shared_from_this();
        RemoveFromSuperview();
        if (clicked) {
            clicked(index);
        }
    };
    buttons.push_back(button);
}

void AlertView::AddTextField() {
    textField = std::make_shared<TextField>();
    textField->backgroundColor = White;
    textField->borderWidth = 1.5f;
    textField->borderColor = Ink;
    textField->cornerRadius = 5;
    textField->Focus();
}

void AlertView::Show() {
    RootView& root = RootView::Instance();
    const float inner = Width - 2 * Margin;
    float y = Margin;
    const auto add = [&](const std::shared_ptr<View>& view, float height) {
        view->frame = {Margin, y, inner, height};
        AddSubview(view);
        y += height + Gap;
    };

    if (!title.empty()) {
        auto label = std::make_shared<Label>();
        label->text = title;
        label->font = Font::BoldSystem(17);
        label->lines = 2;
        label->align = Align::Center;
        add(label, std::min(Painter::TextHeight(title, label->font, inner), 46.0f));
    }
    const bool isStacked = buttons.size() > 2;
    const float buttonHeight = buttons.empty() ? 0 : buttons[0]->frame.height;
    const size_t rows = isStacked ? buttons.size() : 1;
    const float below = (textField ? FieldHeight + Gap : 0) +
                        static_cast<float>(rows) * (buttonHeight + Gap) + Margin;
    if (message.find_first_not_of(' ') != message.npos) {
        auto text = std::make_shared<TextView>();
        text->text = message;
        text->align = Align::Center;
        text->frame.width = inner;
        const float room = root.frame.height - y - below - 2 * Margin;
        add(text, std::min(text->ContentHeight(), room));
    }
    if (textField) {
        add(textField, FieldHeight);
    }

    backgroundColor = Paper;
    cornerRadius = 12;
    for (const std::shared_ptr<Button>& button : buttons) {
        const auto count = static_cast<float>(isStacked ? 1 : buttons.size());
        const float width = (inner - (count - 1) * Gap) / count;
        button->frame = {Margin, y, width, buttonHeight};
        if (isStacked) {
            y += buttonHeight + Gap;
        } else {
            button->frame.x += static_cast<float>(button->tag) * (width + Gap);
        }
        AddSubview(button);
    }
    if (!buttons.empty()) {
        buttons.back()->backgroundColor = Sun;
    }
    frame = {0, 0, Width, isStacked ? y + Margin - Gap : y + buttonHeight + Margin};
    SetCenter({root.frame.width / 2, root.frame.height / 2});
    root.AddSubview(shared_from_this());
}

}  // namespace uikit
