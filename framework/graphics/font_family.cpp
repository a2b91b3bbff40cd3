/*
 * Finds the font file and the width for each letter in the family that suits the current language.
 * Current loads a family when it is first needed and keeps it. The constructor opens the family's
 * files, sorts them into a list for each style and chooses the ASCII letters in advance; Find
 * chooses other letters when they are first asked for and remembers them. Width adds up the
 * advances.
 */
#include "framework/graphics/font_family.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "framework/core/text/utf8.h"
#include "framework/graphics/text_source.h"

namespace heron {

namespace {

// Entries stand in a family in order of preference, because Choose takes the first file that has a
// letter.
struct FaceFiles {
    const char* plain;
    const char* bold;    // null: the plain file drawn twice
    const char* italic;  // null: upright
};

constexpr FaceFiles Latin{"DejaVuSansCondensed.ttf", "DejaVuSansCondensed-Bold.ttf",
                          "DejaVuSansCondensed-Oblique.ttf"};
constexpr FaceFiles JapaneseNarrow{"VL-PGothic-Regular.ttf", nullptr, nullptr};
constexpr FaceFiles JapaneseEven{"VL-Gothic-Regular.ttf", nullptr, nullptr};

// A family's name is "font", or "font-" and the language it is for.
const std::map<std::string, std::vector<FaceFiles>> Families{
    {"font", {Latin, JapaneseNarrow}},
    {"font-ja", {JapaneseEven, Latin}},
};

// The loaded families and the one in use.
struct Shelf {
    // Elements of a std::map keep their address when others are added, so the pointer to the
    // current family stays valid.
    std::map<std::string, FontFamily> families;
    std::string language;
    FontFamily* current = nullptr;

    static Shelf& Get() {
        static Shelf shelf;
        return shelf;
    }
};

// From the most exact match for a tag such as "zh-hant" to the family for every language.
std::string NameFor(std::string_view tag, bool isJapanese) {
    std::string name = "font-";
    std::transform(tag.begin(), tag.end(), std::back_inserter(name),
                   [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
    // Parts are cut off from the end: "font-zh-hant" becomes "font-zh" and then "font". That name
    // is in the table, so the result can be looked up there without failing.
    while (!Families.count(name) && name.find('-') != std::string::npos) {
        name.erase(name.rfind('-'));
    }
    // The flag matters only when no part of the tag has led to a family of its own.
    return name == "font" && isJapanese ? "font-ja" : name;
}

}  // namespace

FontFamily& FontFamily::Current() {
    Shelf& shelf = Shelf::Get();
    const TextSource& texts = TextSource::Get();
    const std::string language = texts.languageTag();
    if (!shelf.current || shelf.language != language) {
        const std::string name = NameFor(language, texts.languageIndex() == 0);
        // try_emplace builds a family only if the name is new, so going back to an earlier
        // language reuses its files and letters. If building throws, the language below is not
        // noted and the next call tries again.
        shelf.current = &shelf.families.try_emplace(name, name).first->second;
        shelf.language = language;
    }
    return *shelf.current;
}

void FontFamily::DropUnusedGlyphs() {
    // This goes through every loaded family, not just the current one. The files themselves stay
    // open, because letters point to them.
    for (const auto& [name, family] : Shelf::Get().families) {
        for (const auto& file : family.opened) {
            file->DropUnused();
        }
    }
}

FontFamily::FontFamily(const std::string& name) {
    for (const FaceFiles& files : Families.at(name)) {
        const auto open = [&](const char* file) -> engine::FontFace* {
            if (auto face = file ? engine::FontFace::OpenInstalled(file) : nullptr) {
                // This list owns the faces; the style lists and the letters hold plain pointers
                // that rely on it.
                opened.push_back(face);
                return face.get();
            }
            return nullptr;
        };
        engine::FontFace* plain = open(files.plain);
        engine::FontFace* bold = open(files.bold);
        engine::FontFace* italic = open(files.italic);
        // The position here is the number that Find gets from a FontStyle, so the order must match
        // that type. A missing bold or italic file is replaced by the plain one.
        const std::array found{plain, bold ? bold : plain, italic ? italic : plain};
        for (size_t style = 0; style < found.size(); ++style) {
            if (found[style]) {
                styles[style].files.push_back(found[style]);
                // Kept in step with the list of files, so that one index serves both. It is set
                // when the plain file stands in for bold.
                styles[style].isDouble.push_back(style == 1 && !bold);
            }
        }
    }
    for (Faces& faces : styles) {
        // A style without a single file ends the construction here, so Choose can rely on there
        // being a file 0.
        if (faces.files.empty()) {
            throw std::runtime_error(
                "No font was found. Install the packages fonts-dejavu-extra and fonts-vlgothic.");
        }
        for (size_t i = 0; i < faces.ascii.size(); ++i) {
            faces.ascii[i] = Choose(faces, static_cast<char32_t>(i));
        }
    }
}

const FontFamily::Letter& FontFamily::Find(char32_t character, FontStyle style) {
    Faces& faces = styles[static_cast<size_t>(style)];
    // ASCII letters come straight from the table; the map is searched for the rest.
    if (character < faces.ascii.size()) {
        return faces.ascii[character];
    }
    const auto found = faces.others.find(character);
    return found != faces.others.end()
               ? found->second
               : faces.others.emplace(character, Choose(faces, character)).first->second;
}

float FontFamily::Width(std::string_view text, FontStyle style) {
    float width = 0;
    while (!text.empty()) {
        // Taking a character has to shorten the view, or the loop would not end.
        width += Find(Utf8::Take(text), style).advance;
    }
    return width;
}

FontFamily::Letter FontFamily::Choose(const Faces& faces, char32_t character) const {
    // Control characters, line feeds among them, get an empty letter.
    if (character < U' ') {
        return {};
    }
    // A space is as wide as a full stop, so that gaps look the same in all languages.
    const char32_t measured = character == U' ' ? U'.' : character;
    size_t index = 0;
    while (index < faces.files.size() && !faces.files[index]->Has(measured)) {
        ++index;
    }
    // If no file has the character, the first one supplies its advance and its picture.
    index = index == faces.files.size() ? 0 : index;
    engine::FontFace* face = faces.files[index];
    // Dividing by the units of the em gives a width for letters of size one: 1024 of 2048 units is
    // 0.5, or 7 pixels at size 14.
    const float advance =
        static_cast<float>(face->Advance(measured)) / static_cast<float>(face->UnitsPerEm());
    // A space has no face, as there is nothing to paint, but keeps the advance measured from the
    // full stop.
    return {character == U' ' ? nullptr : face, character, advance, faces.isDouble[index]};
}

}  // namespace heron
