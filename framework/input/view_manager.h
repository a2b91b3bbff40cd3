#pragma once

#include <memory>
#include <optional>

#include "framework/graphics/color.h"
#include "framework/graphics/font.h"
#include "framework/graphics/graphics.h"
#include "framework/input/key_input.h"
#include "framework/input/key_table.h"
#include "framework/input/screen_pointer.h"
#include "framework/input/touch_input_host.h"
#include "framework/input/touch_reader.h"

namespace heron {

// The screen as the game sees it: its keys and soft keys, the fingers, and the painting of its
// picture. There is one view, made on first use; the program's end drops it. Main thread only.
class ViewManager : public KeyInput, public ScreenPointer {
  public:
    static ViewManager& GetCurrent();
    static void Drop();

    Argb backgroundColor = Black;
    Font defaultFont;  // with which each painting starts

    // The touch layers. Until they are set, touches go nowhere.
    void SetInputHost(std::shared_ptr<TouchInputHost> newHost) { host = std::move(newHost); }
    const std::shared_ptr<TouchInputHost>& GetInputHost() const { return host; }

    // --- Input, from the frame loop ---

    // Hands the frame's keys and touches on, once for each frame number. What comes later in the
    // same frame, while the game waits inside it, only keeps the window alive. The first ten frames
    // bring no touches: they were meant for whatever was there before.
    void PumpInput(int frame);
    void UnlockTouches();  // once a frame
    const KeyTable keyTable;

    // Forgets all keys; with ResetInput also the fingers that are down, until they are lifted.
    // Any thread; returns when it is done.
    void ResetKeys();
    void ResetInput();

    // --- Painting ---

    // One painting of the window at a time: null while another one is open.
    Graphics* BeginPaint();
    void EndPaint();
    Graphics* GetGraphics() const { return isPainting ? graphics.get() : nullptr; }

    // Layouts may want the screen as high as so many percent of its width.
    std::optional<float> heightPercent;
    int GetViewHeight() const;

  protected:
    void TellRawKey(engine::KeyCode code) override;
    void TellKeys(uint32_t mask, bool areDown) override;
    IntPoint GetViewSize() const override;

  private:
    ViewManager();

    std::shared_ptr<TouchInputHost> host;
    TouchReader touches;
    int pumpedFrame = -1;
    std::unique_ptr<Graphics> graphics;
    bool isPainting = false;
};

}  // namespace heron
