#include "platform/ios/my_unity_app_controller.h"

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

}  // namespace heron
