#include "framework/data/codec/typed_serializer.h"

#include <stdexcept>

namespace heron {

namespace {

// Calls work(number) with a number of that many bytes.
template <class Work>
auto WithWidth(int width, Work work) {
    switch (width) {
        case 1:
            return work(int8_t());
        case 2:
            return work(int16_t());
        case 4:
            return work(int32_t());
        case 8:
            return work(int64_t());
        default:
            throw std::invalid_argument("no number has " + std::to_string(width) + " bytes");
    }
}

}  // namespace

void TypedSerializer::WriteCount(OutputStream& out, int64_t count, int width) {
    WithWidth(width, [&](auto number) {
        if (count >= std::numeric_limits<decltype(number)>::max()) {
            throw std::invalid_argument("too many elements for one array");
        }
        number = static_cast<decltype(number)>(count);
        BinarySerializer::WriteNumber(out, number);
    });
}

int64_t TypedSerializer::ReadCount(InputStream& in, int width) {
    return WithWidth(width, [&](auto number) {
        return int64_t{BinarySerializer::ReadNumber<decltype(number)>(in)};
    });
}

}  // namespace heron
