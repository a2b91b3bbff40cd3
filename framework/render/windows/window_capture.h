#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "framework/core/threads/worker_thread.h"

namespace heron {

class WindowManager;

enum class CaptureTarget { PhotoAlbum, CaptureFile };

// What pictures to take of the game. Each format is `width:height,suffix`: the picture is as
// wide as the screen, cut off or filled with black below, and then brought to that size. Without a
// size it is the part `crop` of the screen, at 100 percent, or the whole screen.
struct CaptureRequest {
    std::vector<std::string> formats{};  // empty: two sizes and the part
    IntRect crop = IntRect::Null();      // pixels of the screen
    CaptureTarget target = CaptureTarget::CaptureFile;

    // On the main thread, when all is over: the files, or names, of the pictures that were kept.
    std::function<void(const std::vector<std::string>& kept)> done{};
};

// Takes them, on a thread of its own, while the windows are drawn but not updated.
class WindowCapture {
  public:
    // Nothing happens while another one runs. The manager owns this object.
    void Start(CaptureRequest request, WindowManager& manager);
    bool IsRunning() const { return *running; }

  private:
    std::shared_ptr<bool> running = std::make_shared<bool>(false);  // gone with this object
    std::unique_ptr<WorkerThread> thread;
};

}  // namespace heron
