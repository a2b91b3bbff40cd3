#include "platform/ios/panel.h"

#include <algorithm>

#include "framework/core/text/text_marks.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/utf8.h"
#include "platform/ios/c_text.h"
#include "platform/ios/plugin_api.h"
#include "platform/uikit/application.h"
#include "platform/uikit/font.h"

namespace heron {

namespace {

bool IsIn(char32_t character, char32_t first, char32_t last) {
    return character >= first && character <= last;
}

// Belongs to the character before it: accents, variants and skin tones.
bool IsContinuation(char32_t character) {
    return IsIn(character, 0x300, 0x36f) || IsIn(character, 0x20d0, 0x20ff) ||
           IsIn(character, 0x3099, 0x309a) || IsIn(character, 0xfe00, 0xfe0f) ||
           IsIn(character, 0xfe20, 0xfe2f) || IsIn(character, 0x1f3fb, 0x1f3ff);
}

bool IsEmoji(char32_t character) {
    return IsIn(character, 0x1d000, 0x1f77f) || IsIn(character, 0x2100, 0x27bf);
}

}  // namespace

Panel& Panel::getInstance() {
    static Panel panel;
    return panel;
}

void Panel::show(const std::string& title, const std::string& text, int32_t mode, int32_t maxLength,
                 bool japanese) {
    constexpr float PointsPerCharacter = 17.2f * 0.5f;
    if (const auto open = alert_.lock()) {
        open->RemoveFromSuperview();
    }
    buttonPressed_ = false;
    result_.reset();
    originalText_ = text;
    maxLength_ = maxLength;
    maxWidth_ = static_cast<int32_t>(static_cast<float>(maxLength) * PointsPerCharacter);
    mode_ = mode;
    japanese_ = japanese;
    lbl1_ = title;
    const std::string half = std::to_string(maxLength);
    message_ = !japanese   ? " "
               : mode != 0 ? "全角" + std::to_string(maxLength / 2) + "(半角" + half +
                                 ")文字以内で\n入力してください"
                           : half + "文字以内で\n入力してください";

    const auto alert = std::make_shared<uikit::AlertView>();
    alert->title = lbl1_;
    alert->message = message_;
    const auto addButton = [&](const char* english, const char* inJapanese) {
        alert->AddButton(japanese ? inJapanese : english, say(english, inJapanese));
    };
    addButton("Back", "戻る");
    addButton("OK", "決定");
    alert->AddTextField();
    alert->textField->keyboard =
        mode != 0 ? uikit::TextField::Keyboard::Default : uikit::TextField::Keyboard::Number;
    alert->textField->SetText(WithoutMark(text));
    alert->textField->SelectAll();  // whoever types replaces it
    alert->clicked = [this](int index) { clickedButtonAtIndex(index); };
    alert_ = alert;
    defaultText_ = alert->textField->GetText();
    alert->Show();
}

void Panel::clickedButtonAtIndex(int index) {
    if (index != 1) {
        result_.reset();
        buttonPressed_ = true;
        return;
    }
    const std::string typed = alert_.lock()->textField->GetText();
    const std::string text = removeEmoji(TextUtil::Replace(typed, "\n", " "));
    const Refusal why = check(text);
    if (why == Refusal::None) {
        accept(text);
    } else {
        refuse(why, text);
    }
}

Panel::Refusal Panel::check(const std::string& text) const {
    if (text.empty()) {
        return Refusal::Empty;
    }
    const auto isIn = [&](const std::string& mark) { return text.find(mark) != text.npos; };
    if (std::any_of(prohibition_.begin(), prohibition_.end(), isIn)) {
        return Refusal::Forbidden;
    }
    const bool isTooLong =
        japanese_ ? getStringLength(text) > maxLength_ : getStringWidth(text) > maxWidth_;
    // A name that is there already may stay.
    return isTooLong && text != defaultText_ ? Refusal::TooLong : Refusal::None;
}

void Panel::accept(const std::string& text) {
    result_ = text == defaultText_ ? originalText_ : text;
    if (!result_->ends_with(NameMark)) {
        *result_ += NameMark;
    }
    buttonPressed_ = true;
}

void Panel::refuse(Refusal why, const std::string& text) {
    const std::string first = defaultText_;
    show(lbl1_, text, mode_, maxLength_, japanese_);
    defaultText_ = first;
    originalText_ = first;

    const auto notice = std::make_shared<uikit::AlertView>();
    notice->title = say("Message", "ﾒｯｾｰｼﾞ");
    notice->message = refusalText(why);
    notice->AddButton("OK", say("OK", "OK"));
    notice->Show();
}

std::string Panel::refusalText(Refusal why) const {
    switch (why) {
        case Refusal::TooLong:
            return say("Please shorten the content", message_);
        case Refusal::Forbidden: {
            const std::string marks =
                TextUtil::Join({prohibition_.begin(), prohibition_.end()}, " ");
            return TextUtil::FormatArgs(say("Do not use: {0}", "システムの都合上 {0} は使えません"),
                                        {marks});
        }
        default:
            return say("Please enter a name.", "名前を入力してください");
    }
}

std::string Panel::say(const std::string& english, const std::string& inJapanese) const {
    return japanese_ ? inJapanese : uikit::Application::translate(english);
}

int32_t Panel::getStringLength(std::string_view text) {
    int32_t length = 0;
    while (!text.empty()) {
        const char32_t character = Utf8::Take(text);
        length += character > 0xffff ? 4 : IsIn(character, 0xc0, 0xfeff) ? 2 : 1;
    }
    return length;
}

int32_t Panel::getStringWidth(std::string_view text) {
    return static_cast<int32_t>(uikit::Font::System(12).TextWidth(text));
}

std::string Panel::removeEmoji(std::string_view text) {
    constexpr char32_t Joiner = 0x200d;
    std::string kept;
    bool keeps = true;
    for (char32_t before = 0; !text.empty();) {
        const char32_t character = Utf8::Take(text);
        const bool continues =
            before != 0 && (character == Joiner || before == Joiner || IsContinuation(character));
        keeps = continues ? keeps : !IsEmoji(character);
        if (keeps) {
            Utf8::Append(kept, character);
        }
        before = character;
    }
    return kept;
}

}  // namespace heron

using heron::Panel;

void show_Panel(const char* title, const char* defaultText, int32_t mode, int32_t maxLength,
                int32_t japanese) {
    Panel::getInstance().show(heron::FromC(title), heron::FromC(defaultText), mode, maxLength,
                              japanese != 0);
}

int32_t buttonPressed_Panel() {
    return Panel::getInstance().buttonPressed() ? 1 : 0;
}

char* getResult_Panel() {
    const auto& result = Panel::getInstance().getResult();
    return result ? heron::ToC(*result) : nullptr;
}
