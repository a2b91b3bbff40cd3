/*
 * Works out the pixel size of a font and measures texts with it. A size goes through the table and
 * the shared percentage, and Shown shrinks the result for translated languages. MeasureWidth looks
 * the text up and passes it to DrawSystem::Width, which comes back to LineWidth with the shown
 * font for a plain single line. The percentage, the line offset and the stack for shrinking are
 * shared by all fonts.
 */
#include "framework/graphics/font.h"

#include <array>
#include <stdexcept>
#include <vector>

#include "framework/core/program/framework_config.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/graphics/draw_system.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/text_image_cache.h"
#include "framework/graphics/text_source.h"
#include "framework/graphics/text_style.h"

namespace heron {

namespace {

constexpr std::array<int, 3> SizeTable{12, 14, 17};
constexpr int SmallestShrinking = 6;  // what is smaller would no longer be readable

// What holds for all fonts.
struct Shared {
    std::vector<bool> autoShrink;
    int percent = 100;
    float lineOffset = 0;

    static Shared& Get() {
        static Shared shared;
        return shared;
    }
};

bool IsTranslated() {
    return TextSource::Get().languageIndex() != 0;
}

}  // namespace

Font::Font(int sizeOrIndex) : percent(Shared::Get().percent) {
    SetSize(sizeOrIndex);
}

void Font::SetSize(int newSize, bool isIndex) {
    // A negative index also counts as one from the table; the cast makes it huge and at() throws
    // before a member has changed.
    const bool fromTable = isIndex && newSize < static_cast<int>(SizeTable.size());
    const int pixels = fromTable ? SizeTable.at(static_cast<size_t>(newSize)) : newSize;
    size = newSize;
    sizeIsIndex = isIndex;
    // The division cuts off fractions: index 2 at 80 percent is 17 * 80 / 100, which gives 13.
    pixelSize = pixels * percent / 100;
}

int Font::StringWidth(std::string_view text) const {
    // The addition keeps a width of 19.995, meant as 20, from becoming 19.
    return static_cast<int>(MeasureWidth(text) + 0.01f);
}

int Font::StringWidth(const TextStyle& textStyle, std::string_view text) const {
    return static_cast<int>(MeasureWidth(textStyle, text) + 0.01f);
}

float Font::MeasureWidth(std::string_view text) const {
    if (!Dispatcher::IsMainThread()) {
        // The caller needs the result and so waits for it, which keeps the captured view valid
        // meanwhile.
        return Dispatcher::InvokeFunc([&] { return MeasureWidth(text); });
    }
    return DrawSystem::Width(TextSource::Get().lookup(text), *this);
}

float Font::MeasureWidth(const TextStyle& textStyle, std::string_view text) const {
    // The styled font no longer shrinks, so measuring it does not shrink it a second time.
    return Shown(textStyle).MeasureWidth(text);
}

float Font::LineWidth(std::string_view text) const {
    const TextImageCache& device = TextImageCache::Get();
    // The family answers in parts of the letter size, so its width is multiplied: 0.5 at 14 pixels
    // is 7. The device gets the size itself.
    return isNative && device.measure
               ? device.measure(std::string(text), pixelSize)
               : FontFamily::Current().Width(text, style) * static_cast<float>(pixelSize);
}

int Font::NativeSize(float pixels) {
    // The fraction goes first: 20.9 becomes 20, and 75 percent of that is 15.
    return static_cast<int>(pixels) * (FrameworkConfig::smallNativeText ? 75 : 100) / 100;
}

void Font::DrawString(Graphics& g, std::string_view text, float x, float y) const {
    g.PushFont(*this);
    g.DrawString(text, x, y);
    g.PopFont();
}

void Font::PushAutoShrink(bool on) {
    Shared::Get().autoShrink.push_back(on);
}

void Font::PopAutoShrink() {
    if (!Shared::Get().autoShrink.empty()) {
        Shared::Get().autoShrink.pop_back();
    }
}

void Font::ResetAutoShrink() {
    Shared::Get().autoShrink.clear();
}

bool Font::ShouldShrink() const {
    const std::vector<bool>& autoShrink = Shared::Get().autoShrink;
    // The value pushed last outranks the configuration.
    const bool isOn = autoShrink.empty() ? FrameworkConfig::autoShrinkText : autoShrink.back();
    return shrinks && isOn && pixelSize >= SmallestShrinking && IsTranslated();
}

int Font::GetShrunkSize() const {
    // 12, 14 and 17 pixels become 10, 11 and 14. The 0.1 lifts 9.96 over 10.
    return static_cast<int>(static_cast<float>(pixelSize) * 0.83f + 0.1f);
}

Font Font::Shown() const {
    Font shown = *this;
    if (ShouldShrink()) {
        shown.size = shown.pixelSize = GetShrunkSize();
        shown.sizeIsIndex = false;
    }
    // Cleared even if nothing was shrunk, so calling Shown on the result changes nothing more.
    shown.shrinks = false;
    return shown;
}

Font Font::Shown(const TextStyle& textStyle) const {
    if (textStyle.size == -1) {
        return Shown();
    }
    // The style's size counts in translated texts; otherwise the font keeps its own, and either
    // way it is not shrunk.
    return WithExactSize(IsTranslated() ? textStyle.size : size);
}

Font Font::WithExactSize(int newSize) const {
    Font exact = *this;
    // Setting an equal size again would read it as an index: a font of 2 real pixels would turn
    // into one of 17.
    if (newSize != size) {
        exact.SetSize(newSize);
    }
    exact.shrinks = false;
    return exact;
}

void Font::SetDefaultPercent(int newPercent) {
    Shared::Get().percent = newPercent;
}

void Font::RefreshPercent() {
    if (percent != Shared::Get().percent) {
        percent = Shared::Get().percent;
        // Passing the kept flag on makes sure that a size in pixels is not taken for an index.
        SetSize(size, sizeIsIndex);
    }
}

void Font::SetLineOffset(float offset) {
    Shared::Get().lineOffset = offset;
}

float Font::GetLineOffset() const {
    // Letters that a language makes smaller stay in the middle of their line.
    const int missing = percent == 0 ? 0 : pixelSize * 100 / percent - pixelSize;
    // At 80 percent a 12 pixel font has 9 pixels; 9 * 100 / 80 is 11, so 2 are missing and 1 is
    // added to the scaled offset.
    return Shared::Get().lineOffset * static_cast<float>(percent) / 100 +
           static_cast<float>(missing / 2);
}

}  // namespace heron
