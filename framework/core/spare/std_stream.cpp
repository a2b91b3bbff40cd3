#include "framework/core/spare/std_stream.h"

#include "framework/core/bytes/stream_exception.h"

namespace heron {

namespace {

using Traits = std::streambuf::traits_type;

void Check(bool isWritten) {
    if (!isWritten) {
        throw StreamException("the stream takes no more");
    }
}

}  // namespace

int StdInput::Read() {
    const int byte = buffer.sbumpc();
    return byte == Traits::eof() ? -1 : byte;
}

int64_t StdInput::Read(std::span<uint8_t> target) {
    const auto count = static_cast<std::streamsize>(target.size());
    const int64_t placed = buffer.sgetn(reinterpret_cast<char*>(target.data()), count);
    return placed == 0 && count > 0 ? -1 : placed;
}

bool StdInput::CanSeek() const {
    return buffer.pubseekoff(0, std::ios::cur, std::ios::in) != std::streampos(-1);
}

int64_t StdInput::GetPosition() const {
    const std::streamoff position = buffer.pubseekoff(0, std::ios::cur, std::ios::in);
    return position < 0 ? InputStream::GetPosition() : position;
}

void StdInput::SetPosition(int64_t position) {
    if (buffer.pubseekpos(position, std::ios::in) == std::streampos(-1)) {
        throw StreamException("this stream cannot go there");
    }
}

void StdOutput::Write(int value) {
    const auto byte = static_cast<uint8_t>(value);
    Write(ByteView(&byte, 1));
}

void StdOutput::Write(ByteView bytes) {
    const auto count = static_cast<std::streamsize>(bytes.size());
    Check(buffer.sputn(reinterpret_cast<const char*>(bytes.data()), count) == count);
}

void StdOutput::Flush() {
    Check(buffer.pubsync() == 0);
}

StreamBuffer::int_type StreamBuffer::underflow() {
    const int byte = source ? source->Read() : -1;
    if (byte < 0) {
        return Traits::eof();
    }
    next = static_cast<char>(byte);
    setg(&next, &next, &next + 1);
    return byte;
}

StreamBuffer::int_type StreamBuffer::overflow(int_type value) {
    if (!target || value == Traits::eof()) {
        return Traits::eof();
    }
    target->Write(value);
    return value;
}

std::streamsize StreamBuffer::xsputn(const char* bytes, std::streamsize count) {
    if (!target) {
        return 0;
    }
    target->Write(AsBytes({bytes, static_cast<size_t>(count)}));
    return count;
}

int StreamBuffer::sync() {
    if (target) {
        target->Flush();
    }
    return 0;
}

int64_t StreamBuffer::Position() const {
    return source ? source->GetPosition() - (egptr() - gptr()) : target->GetPosition();
}

StreamBuffer::pos_type StreamBuffer::seekoff(off_type offset, std::ios::seekdir from,
                                             std::ios::openmode which) {
    if (from == std::ios::end) {
        return pos_type(off_type(-1));  // nobody knows how long these streams are
    }
    return seekpos(from == std::ios::cur ? Position() + offset : offset, which);
}

StreamBuffer::pos_type StreamBuffer::seekpos(pos_type position, std::ios::openmode) {
    if (position != pos_type(Position())) {
        if (!source) {
            return pos_type(off_type(-1));
        }
        source->SetPosition(position);
        setg(&next, &next, &next);
    }
    return position;
}

}  // namespace heron
