#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/byte_writer.h"
#include "framework/data/codec/binary_serializer.h"

namespace heron {

// How the stand-in answers.

// A refusal, thrown by whoever finds the reason.
struct Refused {
    int status;
    std::string message;
};

inline std::string JoinParts(const std::vector<Bytes>& parts) {
    ByteWriter out;
    for (const Bytes& part : parts) {
        BinarySerializer::WriteByteArray(out, part);
    }
    const Bytes bytes = out.ToArray();
    return std::string(AsText(bytes));
}

}  // namespace heron
