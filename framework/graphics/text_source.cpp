/*
 * Holds the one source of shown texts and can tie it to TextService, which then gives texts and
 * language and gets back a way to measure and to react to a new language.
 */
#include "framework/graphics/text_source.h"

#include "framework/data/text/text_service.h"
#include "framework/graphics/draw_system.h"
#include "framework/graphics/font.h"

namespace heron {

TextSource& TextSource::Get() {
    static TextSource source;
    return source;
}

void TextSource::UseTextService() {
    Get() = {TextService::Show, TextService::GetLanguage, TextService::GetTextTag};
    TextService::SetDrawing({
        .measure = [](std::string_view text) { return DrawSystem::Width(text, Font()); },
        .languageChanged =
            [](int letterScale) {
                Font::SetDefaultPercent(letterScale);
                Font::SetLineOffset(0);
                // Comes last, so that what fills the cache again is made with the new font
                // settings.
                DrawSystem::ClearCache();
            },
    });
}

}  // namespace heron
