#include "framework/data/codec/secure_text.h"

#include <optional>

#include "framework/core/bytes/hex.h"
#include "framework/core/program/framework_config.h"
#include "framework/data/codec/base64_util.h"
#include "framework/data/codec/checksum.h"
#include "framework/data/codec/data_format_exception.h"
#include "framework/data/codec/huffman_codec.h"
#include "framework/data/codec/keyed_xor.h"

namespace heron {

std::string SecureText::Encode(ByteView data) {
    Bytes bytes = Checksum::AddTo(HuffmanCodec::Compress(data));
    KeyedXor::ApplyWith(bytes, Hex::Decode(FrameworkConfig::envelopeKey));
    return Base64Util::Encode(bytes);
}

Bytes SecureText::Decode(std::string_view text) {
    std::optional<Bytes> bytes = Base64Util::Decode(text);
    if (!bytes) {
        throw DataFormatException("the text holds no data");
    }
    KeyedXor::ApplyWith(*bytes, Hex::Decode(FrameworkConfig::envelopeKey));
    return HuffmanCodec::Decompress(Checksum::CheckAndStrip(*bytes));
}

}  // namespace heron
