/*
 * Turns PNG bytes into textures and joins a picture with a separate opacity file. DecodePicture
 * reports how the decoding went: a timing sample on success, otherwise a log line for which KindOf
 * looks at the first bytes. AddOpacity works on two decoded textures and encodes the result again,
 * so that it can be used like any other PNG file.
 */
#include "framework/graphics/image_file.h"

#include <algorithm>

#include "framework/core/program/debug_log.h"
#include "framework/core/time/clock.h"

namespace heron {

namespace {

std::string KindOf(ByteView file) {
    const std::string_view text = AsText(file);
    if (text.empty()) {
        return "is missing";
    }
    // Decoding has already failed here, so a correct signature means that the damage lies further
    // on.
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
    const int64_t start = Clock::Now();
    auto texture = engine::Texture::Decode(
        file, format == -1 ? engine::Texture::FormatAlpha : format, std::max(filter, 0));
    if (texture) {
        DebugLog::AddSample(name, static_cast<float>(texture->width),
                            static_cast<float>(texture->height),
                            static_cast<float>(Clock::Now() - start));
    } else {
        DebugLog::WriteNative("The picture \"" + name + "\" " + KindOf(file));
    }
    return texture;
}

Bytes AddOpacity(const Bytes& file, ByteView opacity, const std::string& name) {
    // Decoded directly, so colours that fail add no log line here, while a failing opacity file
    // does.
    const auto picture = engine::Texture::Decode(file, engine::Texture::FormatAlpha, 0);
    const auto levels = DecodePicture(opacity, name, -1, 0);
    if (!picture || !levels) {
        return file;
    }
    if (levels->width != picture->width || levels->height != picture->height) {
        DebugLog::WriteNative("The picture \"" + name + "\" has another size than its colours");
        return file;
    }
    for (int y = 0; y < picture->height; ++y) {
        for (int x = 0; x < picture->width; ++x) {
            // Red serves as the grey level, so red 128 gives alpha 128; the alpha of the opacity
            // file is ignored.
            picture->Row(y)[x].a = levels->Row(y)[x].r;
        }
    }
    return picture->EncodePng();
}

}  // namespace heron
