#pragma once

#include <functional>
#include <string>

namespace heron {

// Opens the device's sheet on which the player shares something. The text is looked up, and \n in
// it becomes a new line. Text and address may be empty.
class ShareHelper {
  public:
    static void ShareText(const std::string& text, const std::string& url);

    // With a picture of the game, as large as the screen. The windows rest while it is taken, then
    // `taken` runs and the sheet opens. Without a picture there is no sheet. Nothing happens while
    // other pictures are being taken.
    static void ShareWithCapture(const std::string& text, const std::string& url,
                                 std::function<void()> taken = nullptr);
};

}  // namespace heron
