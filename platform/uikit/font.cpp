#include "platform/uikit/font.h"

#include <array>
#include <memory>
#include <stdexcept>

#include "framework/core/text/utf8.h"

namespace uikit {

namespace {

struct Files {
    std::shared_ptr<engine::FontFace> latin =
        engine::FontFace::OpenInstalled("DejaVuSansCondensed.ttf");
    std::shared_ptr<engine::FontFace> latinBold =
        engine::FontFace::OpenInstalled("DejaVuSansCondensed-Bold.ttf");
    std::shared_ptr<engine::FontFace> japanese =
        engine::FontFace::OpenInstalled("VL-PGothic-Regular.ttf");

    static const Files& Get() {
        static const Files files;
        return files;
    }
};

}  // namespace

Font::Letter Font::Find(char32_t character) const {
    const Files& files = Files::Get();
    const bool hasBold = isBold && files.latinBold;
    const std::array<Letter, 2> choices{
        Letter{(hasBold ? files.latinBold : files.latin).get(), character, 0, isBold && !hasBold},
        Letter{files.japanese.get(), character, 0, isBold}};

    const Letter* best = nullptr;
    for (const Letter& choice : choices) {
        if (choice.face &&
            (!best || (!best->face->Has(character) && choice.face->Has(character)))) {
            best = &choice;
        }
    }
    if (!best) {
        throw std::runtime_error(
            "No font was found. Install the packages fonts-dejavu-extra and fonts-vlgothic.");
    }
    if (character < U' ') {
        return {};
    }
    Letter letter = *best;
    letter.advance = static_cast<float>(letter.face->Advance(character)) /
                     static_cast<float>(letter.face->UnitsPerEm());
    return letter;
}

void Font::DropUnused() {
    const Files& files = Files::Get();
    for (const auto& face : {files.latin, files.latinBold, files.japanese}) {
        if (face) {
            face->DropUnused();
        }
    }
}

float Font::TextWidth(std::string_view line) const {
    float heights = 0;
    while (!line.empty()) {
        heights += Find(heron::Utf8::Take(line)).advance;
    }
    return heights * size;
}

}  // namespace uikit
