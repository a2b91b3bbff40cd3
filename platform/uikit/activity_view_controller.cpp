#include "platform/uikit/activity_view_controller.h"

#include "framework/core/text/text_util.h"
#include "platform/uikit/application.h"
#include "platform/uikit/button.h"
#include "platform/uikit/device_files.h"
#include "platform/uikit/label.h"
#include "platform/uikit/root_view.h"
#include "platform/uikit/scroll_view.h"
#include "platform/uikit/storage.h"

namespace uikit {

namespace {

constexpr float Width = 300;
constexpr float Margin = 14;
constexpr float Gap = 8;
constexpr float PreviewHeight = 84;
constexpr int CancelTag = -1;

// A picture in its own proportions, with an edge like a photograph's.
class Thumbnail : public View {
  public:
    explicit Thumbnail(std::shared_ptr<Image> shown) : image(std::move(shown)) {
        const engine::Texture& pixels = *image->pixels;
        const auto width = static_cast<float>(pixels.width);
        const auto height = static_cast<float>(pixels.height);
        const float fit = PreviewHeight / std::max(width, height);
        frame = {0, 0, width * fit, height * fit};
        borderWidth = 1.5f;
        borderColor = Ink;
    }
    void Draw(Painter& painter) override { painter.Image(Bounds(), *image); }

  private:
    std::shared_ptr<Image> image;
};

}  // namespace

std::string SharedItems::AllText() const {
    std::vector<std::string> written;
    for (const std::string& text : texts) {
        if (!text.empty()) {
            written.push_back(text);
        }
    }
    return heron::TextUtil::Join(written, "\n");
}

void ActivityViewController::AddRow(const std::string& label, float& y, std::function<void()> run) {
    const bool isCancel = !run;
    const std::shared_ptr<Button> button = MakePlaque(label, isCancel ? CancelTag : 0);
    button->caption = Application::translate(label);
    button->frame = {Margin, y, Width - 2 * Margin, button->frame.height};
    button->action = [this, run = std::move(run)] {
        const std::shared_ptr<View> self = shared_from_this();
        RemoveFromSuperview();
        if (run) {
            run();
        }
        if (completed) {
            completed(run != nullptr);
        }
    };
    AddSubview(button);
    y += button->frame.height + Gap;
}

void ActivityViewController::AddPreview(float& y) {
    float left = Margin;
    if (items.image) {
        auto thumbnail = std::make_shared<Thumbnail>(items.image);
        thumbnail->frame.x = left;
        thumbnail->frame.y = y + (PreviewHeight - thumbnail->frame.height) / 2;
        left += thumbnail->frame.width + Gap;
        AddSubview(thumbnail);
    }
    auto text = std::make_shared<TextView>();
    text->text = items.AllText();
    text->frame = {left, y, Width - Margin - left, PreviewHeight};
    if (!items.image) {
        text->frame.height = std::min(text->ContentHeight(), PreviewHeight);
    }
    AddSubview(text);
    y += (items.image ? PreviewHeight : text->frame.height) + Gap + 2;
}

void ActivityViewController::Present() {
    title = "Share";
    message = items.AllText();
    safeTag = CancelTag;
    backgroundColor = Paper;
    cornerRadius = 12;

    float y = Margin - 2;
    auto heading = std::make_shared<Label>();
    heading->text = Application::translate(title);
    heading->font = Font::BoldSystem(17);
    heading->align = Align::Center;
    heading->frame = {Margin, y, Width - 2 * Margin, 24};
    AddSubview(heading);
    y += heading->frame.height + Gap;
    AddPreview(y);

    AddRow("Copy", y, [this] {
        if (const std::string text = items.AllText(); !text.empty()) {
            Pasteboard::SetText(text);
        }
        if (items.image) {
            Pasteboard::SetImage(items.image);
        }
    });
    if (items.image) {
        AddRow("Save Image", y, [this] {
            PhotoLibrary::Save(DeviceFiles::TimeStamp() + ".png", items.image->pixels->EncodePng());
        });
    }
    for (const std::shared_ptr<Activity>& activity : activities) {
        if (activity->CanPerform(items)) {
            AddRow(activity->Title(), y, [this, activity] {
                activity->Prepare(items);
                activity->Perform();
            });
        }
    }
    AddRow("Cancel", y, nullptr);

    RootView& root = RootView::Instance();
    frame = {0, 0, Width, y + Margin - Gap};
    SetCenter({root.frame.width / 2, root.frame.height / 2});
    root.AddSubview(shared_from_this());
}

}  // namespace uikit
