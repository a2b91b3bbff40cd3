#include "framework/graphics/image_file.h"

#include <algorithm>

#include "framework/core/program/debug_log.h"

namespace heron {

namespace {

std::string KindOf(ByteView file) {
    const std::string_view text = AsText(file);
    if (text.empty()) {
        return "is missing";
    }
    if (text.starts_with("\x89PNG\r\n\x1a\n")) {
        return "is damaged";
    }
    if (text.starts_with("GIF")) {
        return "is a GIF file, not a PNG";
    }
    return text.starts_with("\xFF\xD8") ? "is a JPEG file, not a PNG" : "is no picture";
}

}  // namespace

std::shared_ptr<engine::Texture> DecodePicture(ByteView file, const std::string& name, int format,
                                               int filter) {
    auto texture = engine::Texture::Decode(
        file, format == -1 ? engine::Texture::FormatAlpha : format, std::max(filter, 0));
    if (!texture) {
        DebugLog::WriteNative("The picture \"" + name + "\" " + KindOf(file));
    }
    return texture;
}

}  // namespace heron
