#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace heron {

// The keys of one source, a bit each, with what they did in the last 60 frames. Whoever reads the
// device sets the reports of a frame; EndFrame turns them into the state that the game asks for.
class ButtonState {
  public:
    // Not a set of keys but the back request, which is asked for like one.
    static constexpr uint32_t Back = 0x8001;

    // The reports
    uint32_t flags = 0;            // keys that stay down until their bit is cleared
    uint32_t incoming = 0;         // keys that are down for one frame
    uint32_t released = 0;         // keys that will not count as newly pressed
    bool specialIncoming = false;  // back was asked for

    void EndFrame();

    uint32_t GetHeld() const { return held; }
    bool IsHeld(uint32_t mask) const { return (held & mask) != 0; }

    // Went down in this frame. TakePressed answers true only once a press; back can be asked for
    // only once in any case.
    bool IsPressed(uint32_t mask);
    bool TakePressed(uint32_t mask);
    void AddPressed(uint32_t mask) { pressed |= mask; }
    // What nobody has taken from another state, but for keys that will not count here.
    void AddPressedOf(const ButtonState& other) { pressed |= other.pressed & ~released; }

    // For steps that repeat: true on the first frame of a press and again once the key has been
    // down, and no other, for more than `frames` frames.
    bool WasHeldBefore(uint32_t mask, int frames) const;

    // True when a second press begins and the first one ended no more than `frames` frames before.
    bool WasPressedAgain(uint32_t mask, int frames) const;

    void Reset() { *this = ButtonState(); }

  private:
    uint32_t FramesBack(int frames) const;  // 1 is the frame that has just ended

    uint32_t held = 0;
    uint32_t pressed = 0;
    bool specialSeen = false;
    std::array<uint32_t, 60> history{};
    size_t historyIndex = 0;
};

}  // namespace heron
