#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/uikit/modal_view.h"

namespace uikit {

enum class MailResult { Cancelled, Saved, Sent, Failed };

// A mail that the player looks over before it goes out. The desktop sends none: saved and sent
// mails become text files in the folder `mail`.
class MailComposeViewController : public ModalView {
  public:
    using Result = MailResult;

    static std::shared_ptr<MailComposeViewController> Create();  // null without a mail account

    std::string subject;
    std::string body;
    std::function<void(Result result)> finished;  // has to dismiss it

    void Present();
    void Dismiss() { RemoveFromSuperview(); }

  private:
    Result Write(Result wanted) const;
};

}  // namespace uikit
