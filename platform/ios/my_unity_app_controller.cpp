#include "platform/ios/my_unity_app_controller.h"

#include <array>

#include "platform/ios/c_text.h"

namespace heron {

void MyUnityAppController::load() {
    SetControllerClass("MyUnityAppController",
                       [] { return std::make_shared<MyUnityAppController>(); });
}

void MyUnityAppController::interfaceWillChangeOrientationTo(int orientation) {
    const int old = _curOrientation;
    _curOrientation = orientation;
    engineView.willRotateToOrientation(orientation, old);
    uikit::Application::SetStatusBarHidden(orientation == 0 || orientation == 3 ||
                                           orientation == 4);
}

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
