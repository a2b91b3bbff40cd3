#pragma once

#include "framework/core/bytes/input_stream.h"
#include "framework/core/bytes/output_stream.h"

namespace heron {

// Reads through another stream, which must outlive it, and counts the bytes that pass: so a stream
// that cannot tell its position gets one. It is the base of streams that add to what another reads.
class StreamWrapper : public InputStream {
  public:
    explicit StreamWrapper(InputStream& wrapped) : source(&wrapped) {}

    // The stream below; StreamException after Close.
    InputStream& GetSource() const;

    int Read() override;
    int64_t Read(std::span<uint8_t> target) override;
    int64_t Skip(int64_t count) override;
    int64_t Available() const override { return GetSource().Available(); }

    bool MarkSupported() const override { return GetSource().MarkSupported(); }
    void Mark() override;
    void Reset() override;

    // A source that cannot seek can still be set to where it is and to its mark.
    bool CanSeek() const override { return GetSource().CanSeek(); }
    int64_t GetPosition() const override;
    void SetPosition(int64_t target) override;

    void Close() override;  // closes the source too

  private:
    InputStream* source;
    int64_t passed = 0;
    int64_t markedAt = 0;
};

// The same for writing.
class OutputWrapper : public OutputStream {
  public:
    explicit OutputWrapper(OutputStream& wrapped) : target(&wrapped) {}

    // The stream below; StreamException after Close.
    OutputStream& GetTarget() const;

    void Write(int value) override;
    void Write(ByteView bytes) override;
    void Flush() override { GetTarget().Flush(); }
    void Close() override;  // closes the target too

    int64_t GetPosition() const { return passed; }  // bytes that went through here

  private:
    OutputStream* target;
    int64_t passed = 0;
};

}  // namespace heron
