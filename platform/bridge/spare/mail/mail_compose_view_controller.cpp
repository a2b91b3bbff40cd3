#include "platform/bridge/spare/mail/mail_compose_view_controller.h"

#include "framework/core/bytes/stream_exception.h"
#include "framework/core/bytes/whole_file.h"
#include "framework/core/program/log.h"
#include "platform/uikit/button.h"
#include "platform/uikit/device_files.h"
#include "platform/uikit/device_profile.h"
#include "platform/uikit/label.h"
#include "platform/uikit/root_view.h"
#include "platform/uikit/scroll_view.h"

namespace uikit {

namespace {

constexpr float Width = 318, Height = 340;
constexpr float Margin = 14;
constexpr float Gap = 8;

}  // namespace

std::shared_ptr<MailComposeViewController> MailComposeViewController::Create() {
    return DeviceProfile::Get().mailAccount ? std::make_shared<MailComposeViewController>()
                                            : nullptr;
}

MailComposeViewController::Result MailComposeViewController::Write(Result wanted) const {
    if (wanted == Result::Cancelled) {
        return wanted;
    }
    try {
        heron::WholeFile::Write(DeviceFiles::Data() / "mail" / (DeviceFiles::TimeStamp() + ".txt"),
                                heron::AsBytes(subject + "\n\n" + body + "\n"));
        return wanted;
    } catch (const heron::StreamException& error) {
        heron::Log(error.what());
        return Result::Failed;
    }
}

void MailComposeViewController::Present() {
    title = subject;
    message = body;
    safeTag = static_cast<int>(Result::Cancelled);
    backgroundColor = Paper;
    cornerRadius = 12;

    const float inner = Width - 2 * Margin;
    auto heading = std::make_shared<Label>();
    heading->text = subject;
    heading->font = Font::BoldSystem(17);
    heading->frame = {Margin, Margin, inner, 24};
    AddSubview(heading);

    auto rule = std::make_shared<View>();
    rule->backgroundColor = LightWood;
    rule->frame = {Margin, 44, inner, 1.5f};
    AddSubview(rule);

    const float buttonWidth = (inner - 2 * Gap) / 3;
    float x = Margin;
    for (const auto& [label, result] : {std::pair{"Cancel", Result::Cancelled},
                                        {"Save", Result::Saved},
                                        {"Send", Result::Sent}}) {
        const std::shared_ptr<Button> button = MakePlaque(label, static_cast<int>(result));
        button->frame = {x, Height - Margin - button->frame.height, buttonWidth,
                         button->frame.height};
        button->action = [this, wanted = result] {
            const std::shared_ptr<View> self = shared_from_this();
            const Result written = Write(wanted);
            if (finished) {
                finished(written);
            }
        };
        AddSubview(button);
        x += buttonWidth + Gap;
    }

    auto text = std::make_shared<TextView>();
    text->text = body;
    text->font = Font::System(14);
    text->frame = {Margin, 54, inner, Height - 54 - 2 * Margin - 44};
    AddSubview(text);

    RootView& root = RootView::Instance();
    frame = {0, 0, Width, Height};
    SetCenter({root.frame.width / 2, root.frame.height / 2});
    root.AddSubview(shared_from_this());
}

}  // namespace uikit
