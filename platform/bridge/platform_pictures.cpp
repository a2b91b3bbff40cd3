// Pictures that the player keeps or shares, and texts as pictures.

#include <cmath>
#include <filesystem>

#include "framework/core/bytes/big_endian_reader.h"
#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/stream_exception.h"
#include "framework/core/bytes/whole_file.h"
#include "framework/core/program/debug_log.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/text/text_util.h"
#include "platform/bridge/fixed_texts.h"
#include "platform/bridge/native_bridge.h"
#include "platform/bridge/on_main.h"
#include "platform/bridge/platform_service.h"
#include "platform/uikit/device_files.h"
#include "platform/uikit/look.h"
#include "platform/uikit/painter.h"

namespace heron {

namespace {

constexpr int32_t LongestSide = 8192;  // pixels

std::string MakeName(std::string name) {
    const std::string time = uikit::DeviceFiles::TimeStamp();
    if (name.find(fixed_texts::TimeMarker) == name.npos) {
        name = time + std::string(fixed_texts::TimeMarker) + name;
    }
    return TextUtil::Replace(name, fixed_texts::TimePlaceholder, time);
}

std::string EditorFolder(std::string_view name) {
    return PlatformHooks::Get().dataPath() + std::string(name);
}

void WriteForEditor(std::string_view folder, const std::string& name, ByteView data) {
    if (!uikit::DeviceFiles::IsPlainName(name)) {
        return;
    }
    const std::string path = EditorFolder(folder) + std::string(fixed_texts::PathSeparator) + name;
    WholeFile::Write(path, data);
    DebugLog::Log(path);
}

// The letters, as much wider on all sides as the outline says; `passes` more rings fill a wide one.
ArgbImage PaintText(const std::string& text, uint32_t color, int32_t size, int32_t outline,
                    int32_t passes) {
    const uikit::Font font = uikit::Font::System(static_cast<float>(size));
    const auto edge = static_cast<float>(outline);
    const auto width = static_cast<int>(std::ceil(font.TextWidth(text) + 2 * edge));
    const auto height = static_cast<int>(std::ceil(uikit::Painter::LineHeight(font) + 2 * edge));
    const auto picture = engine::Texture::Create(std::max(width, 1), std::max(height, 1),
                                                 engine::Texture::FormatAlpha, 0);
    {
        uikit::Painter painter(*picture, 1);
        const uikit::Color letters{static_cast<uint8_t>(color >> 16),
                                   static_cast<uint8_t>(color >> 8), static_cast<uint8_t>(color),
                                   static_cast<uint8_t>(color >> 24)};
        for (int32_t i = 0; outline > 0 && i < 8 * (passes + 1); ++i) {
            const float reach =
                edge * static_cast<float>(i / 8 + 1) / static_cast<float>(passes + 1);
            const float angle = 0.7853982f * static_cast<float>(i % 8);  // an eighth of a turn
            painter.Text({edge + reach * std::cos(angle), edge + reach * std::sin(angle), 0, 0},
                         text, font, letters, uikit::Align::Left, 1);
        }
        painter.Text({edge, edge, 0, 0}, text, font, letters, uikit::Align::Left, 1);
    }
    ArgbImage image{picture->width, picture->height, {}};
    for (int i = 0; i < picture->width * picture->height; ++i) {
        const auto [r, g, b, a] = picture->Row(0)[i];
        image.pixels.push_back(uint32_t{a} << 24 | uint32_t{r} << 16 | uint32_t{g} << 8 | b);
    }
    return image;
}

}  // namespace

AbsentFeatures::OptionalText PlatformService::SaveToPhotoAlbum(const std::string& fileName,
                                                               ByteView data) {
    return OnMain([&]() -> OptionalText {
        const std::string name = MakeName(fileName);
        if (FrameworkConfig::desktopMode) {
            WriteForEditor(fixed_texts::PhotoFolder, name, data);
            return std::nullopt;
        }
        const bool isSaved =
            FrameworkConfig::platformCode == 3 && NativeBridge::saveToPhotoData(name, data);
        return isSaved ? OptionalText(name) : std::nullopt;
    });
}

AbsentFeatures::OptionalText PlatformService::WriteCaptureFile(const std::string& fileName,
                                                               ByteView data) {
    return OnMain([&]() -> OptionalText {
        const std::string name = MakeName(fileName);
        if (FrameworkConfig::desktopMode) {
            WriteForEditor(fixed_texts::CaptureFolder, name, data);
            return std::nullopt;
        }
        if (FrameworkConfig::platformCode != 3 || !NativeBridge::writeCaptureFile(name, data)) {
            return std::nullopt;
        }
        return NativeBridge::getCaptureDirectoryPath() + std::string(fixed_texts::PathSeparator) +
               name;
    });
}

void PlatformService::ClearCaptureDirectory() {
    OnMain([] {
        if (FrameworkConfig::desktopMode) {
            std::error_code ignored;
            std::filesystem::remove_all(EditorFolder(fixed_texts::CaptureFolder), ignored);
        }
        NativeBridge::clearCaptureDirectory();
    });
}

std::optional<ArgbImage> PlatformService::DecodeArgbImage(ByteView stream) {
    if (stream.empty()) {
        return std::nullopt;
    }
    ByteReader bytes(stream);
    BigEndianReader reader(bytes);
    ArgbImage image;
    image.width = reader.ReadInt();
    image.height = reader.ReadInt();
    const auto isSound = [](int side) { return side >= 1 && side <= LongestSide; };
    if (!isSound(image.width) || !isSound(image.height)) {
        throw std::invalid_argument("a picture of this size cannot be");
    }
    const int64_t count = int64_t{image.width} * image.height;
    if (reader.Available() < count * 4) {
        throw StreamEndException("the picture is cut off");
    }
    image.pixels.reserve(static_cast<size_t>(count));
    for (int64_t i = 0; i < count; ++i) {
        image.pixels.push_back(static_cast<uint32_t>(reader.ReadInt()));
    }
    return image;
}

std::optional<ArgbImage> PlatformService::RenderTextImage(const std::string& text, uint32_t color,
                                                          int32_t size) {
    return RenderTextImageEx(text, color, size, 0, 0);
}

std::optional<ArgbImage> PlatformService::RenderTextImageEx(const std::string& text, uint32_t color,
                                                            int32_t size, int32_t outline,
                                                            int32_t passes) {
    return OnMain([&] {
        return FrameworkConfig::desktopMode
                   ? std::optional(PaintText(text, color, size, outline, passes))
                   : std::nullopt;
    });
}

std::pair<float, float> PlatformService::MeasureTextImage(const std::string& text, int32_t size) {
    return OnMain([&]() -> std::pair<float, float> {
        if (!FrameworkConfig::desktopMode) {
            return {0.0f, 0.0f};
        }
        const uikit::Font font = uikit::Font::System(static_cast<float>(size));
        return {font.TextWidth(text), uikit::Painter::LineHeight(font)};
    });
}

}  // namespace heron
