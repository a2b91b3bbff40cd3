#include "platform/ios/dialog.h"

#include <memory>
#include <vector>

#include "platform/engine/application.h"
#include "platform/ios/c_text.h"
#include "platform/ios/plugin_api.h"
#include "platform/uikit/alert_view.h"
#include "platform/uikit/application.h"
#include "platform/uikit/automation.h"
#include "platform/uikit/run_loop.h"

namespace heron {

namespace {

struct Choice {
    const char* label;
    const char* word;  // by which the player's language knows it
    int32_t flag;
};

constexpr int64_t Turn = 500;  // ms
constexpr int32_t Unanswered = -1;

const std::vector<Choice>& ChoicesOf(int32_t type) {
    constexpr Choice ok{"OK", "OK", 1}, cancel{"CANCEL", "Cancel", 2};
    constexpr Choice yes{"YES", "Yes", 4}, no{"NO", "No", 8};
    static const std::vector<Choice> confirm{ok};
    static const std::vector<Choice> ask{no, yes};
    static const std::vector<Choice> askOrCancel{no, cancel, yes};
    static const std::vector<Choice> askWithCare{yes, no};  // the last is Return's
    return type == 3 ? ask : type == 4 ? askOrCancel : type == 5 ? askWithCare : confirm;
}

// Only English stands in capitals. "No" is Spanish, too, so all words together tell which it is.
std::vector<std::string> CaptionsOf(const std::vector<Choice>& choices) {
    std::vector<std::string> captions;
    bool isEnglish = true;
    for (const Choice& choice : choices) {
        captions.push_back(uikit::Application::translate(choice.word));
        isEnglish = isEnglish && captions.back() == choice.word;
    }
    return isEnglish ? std::vector<std::string>(choices.size()) : captions;
}

}  // namespace

Dialog& Dialog::getInstance() {
    static Dialog dialog;
    return dialog;
}

void Dialog::show(int32_t type, const std::string& title, const std::string& message) {
    const std::vector<Choice>& choices = ChoicesOf(type);
    const int safe = type == 4 || type == 5 ? 1 : 0;
    if (!engine::Application::ShownPicture()) {
        uikit::Automation::AnswerUnseen(title, message, choices[safe].label);
        result_ = choices[safe].flag;
        return;
    }

    const auto answer = std::make_shared<int32_t>(Unanswered);
    const auto alert = std::make_shared<uikit::AlertView>();
    alert->title = title;
    alert->message = message;
    alert->safeTag = safe;
    const std::vector<std::string> captions = CaptionsOf(choices);
    for (size_t i = 0; i < choices.size(); ++i) {
        alert->AddButton(choices[i].label, captions[i]);
    }
    alert->clicked = [answer, &choices](int index) { *answer = choices[index].flag; };
    alert->Show();
    while (*answer == Unanswered) {
        uikit::RunLoop::RunFor(Turn, [&] { return *answer != Unanswered; });
    }
    result_ = *answer;
}

}  // namespace heron

void show_Dialog(int32_t type, const char* title, const char* message) {
    heron::Dialog::getInstance().show(type, heron::FromC(title), heron::FromC(message));
}

int32_t getResult_Dialog() {
    return heron::Dialog::getInstance().getResult();
}
