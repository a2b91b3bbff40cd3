#include <array>

#include "platform/bridge/spare/mail/mail_compose_view_controller.h"
#include "platform/ios/c_text.h"
#include "platform/ios/my_unity_app_controller.h"

namespace heron {

bool MyUnityAppController::start_MailView(int32_t, const char* title, const char* body) {
    const auto composer = uikit::MailComposeViewController::Create();
    if (!composer) {
        uikit::Application::Log("mail Account check?");
        return false;
    }
    composer->subject = FromC(title);
    composer->body = FromC(body);
    composer->finished = [this](uikit::MailComposeViewController::Result result) {
        didFinishWithResult(result);
    };
    mail = composer;
    composer->Present();
    return true;
}

void MyUnityAppController::didFinishWithResult(uikit::MailComposeViewController::Result result) {
    static constexpr std::array Lines{"mailComposeController[CANCEL]",
                                      "mailComposeController[SAVED]", "mailComposeController[SENT]",
                                      "mailComposeController[FAILED]"};
    uikit::Application::Log(Lines[static_cast<size_t>(result)]);
    if (const auto open = mail.lock()) {
        open->Dismiss();
    }
}

}  // namespace heron
