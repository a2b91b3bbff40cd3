#include "framework/core/bytes/stream_wrapper.h"

#include <algorithm>
#include <utility>

#include "framework/core/bytes/stream_exception.h"

namespace heron {

InputStream& StreamWrapper::GetSource() const {
    if (source == nullptr) {
        throw StreamException("the stream is closed");
    }
    return *source;
}

int StreamWrapper::Read() {
    const int byte = GetSource().Read();
    passed += byte >= 0 ? 1 : 0;
    return byte;
}

int64_t StreamWrapper::Read(std::span<uint8_t> target) {
    const int64_t count = GetSource().Read(target);
    passed += std::max<int64_t>(count, 0);
    return count;
}

int64_t StreamWrapper::Skip(int64_t count) {
    const int64_t skipped = GetSource().Skip(count);
    passed += skipped;
    return skipped;
}

void StreamWrapper::Mark() {
    GetSource().Mark();
    markedAt = passed;
}

void StreamWrapper::Reset() {
    GetSource().Reset();
    passed = markedAt;
}

int64_t StreamWrapper::GetPosition() const {
    return CanSeek() ? GetSource().GetPosition() : passed;
}

void StreamWrapper::SetPosition(int64_t target) {
    if (CanSeek()) {
        GetSource().SetPosition(target);
    } else if (target == markedAt && target != passed) {
        Reset();
    } else if (target != passed) {
        throw StreamException("this stream cannot seek");
    }
}

void StreamWrapper::Close() {
    if (source != nullptr) {
        std::exchange(source, nullptr)->Close();
    }
}

OutputStream& OutputWrapper::GetTarget() const {
    if (target == nullptr) {
        throw StreamException("the stream is closed");
    }
    return *target;
}

void OutputWrapper::Write(int value) {
    GetTarget().Write(value);
    passed++;
}

void OutputWrapper::Write(ByteView bytes) {
    GetTarget().Write(bytes);
    passed += static_cast<int64_t>(bytes.size());
}

void OutputWrapper::Close() {
    if (target != nullptr) {
        std::exchange(target, nullptr)->Close();
    }
}

}  // namespace heron
