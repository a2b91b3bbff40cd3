#pragma once

#include <cstdint>
#include <span>

namespace heron {

// A source of bytes. A new kind of source has to give only the one-byte Read; what it knows better
// (slices, the bytes left, its position) it overrides.
class InputStream {
  public:
    InputStream() = default;
    virtual ~InputStream() = default;
    InputStream(const InputStream&) = delete;
    InputStream& operator=(const InputStream&) = delete;

    // The next byte, 0 to 255, or -1 at the end.
    virtual int Read() = 0;

    // Fills `target` as far as the data goes. Returns the number of bytes placed, or -1 when there
    // was none left to place.
    virtual int64_t Read(std::span<uint8_t> target);

    // Fills all of `target` or throws StreamEndException.
    void ReadFully(std::span<uint8_t> target);

    // Passes over up to `count` bytes and returns how many there were. Never goes back.
    virtual int64_t Skip(int64_t count);

    // Bytes left; 0 also when the stream cannot tell.
    virtual int64_t Available() const { return 0; }

    // Reset returns to where Mark was last called, else to the start.
    virtual bool MarkSupported() const { return CanSeek(); }
    virtual void Mark();
    virtual void Reset();

    // Bytes from the start. Both throw StreamException when the stream cannot seek.
    virtual bool CanSeek() const { return false; }
    virtual int64_t GetPosition() const;
    virtual void SetPosition(int64_t position);

    virtual void Close() {}

  private:
    int64_t markPosition = 0;
};

}  // namespace heron
