#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/uikit/image.h"
#include "platform/uikit/modal_view.h"

namespace uikit {

// What the player wants to share.
struct SharedItems {
    std::vector<std::string> texts;
    std::shared_ptr<uikit::Image> image;  // may be null

    std::string AllText() const;  // a line each
};

// One more way to share, offered by the game itself.
class Activity {
  public:
    virtual ~Activity() = default;
    virtual std::string Title() const = 0;
    virtual std::shared_ptr<uikit::Image> Image() const { return nullptr; }
    virtual int Category() const { return 0; }  // 1: it hands things to other people
    virtual bool CanPerform(const SharedItems&) const { return true; }
    virtual void Prepare(const SharedItems&) {}
    virtual void Perform() = 0;
    virtual void DidFinish(bool) {}
};

// The sheet on which the player chooses where something goes: the clipboard, the photo library, or
// an activity of the game's.
class ActivityViewController : public ModalView {
  public:
    SharedItems items;
    std::vector<std::shared_ptr<Activity>> activities;
    std::function<void(bool done)> completed;  // false: cancelled

    void Present();

  private:
    void AddPreview(float& y);
    void AddRow(const std::string& label, float& y, std::function<void()> run);
};

}  // namespace uikit
