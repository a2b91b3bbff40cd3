/*
 * Translates between a paint state, its number, a line of words and the settings of the device.
 * ShaderState::Key packs the state into bits, ShaderGenerator::Source writes the words whose bits
 * match, and Shader::FromSource applies such words to a pass. Both directions read the same table,
 * Words, so a word added there can be written and understood at once. Tint colour, amount and
 * texture are not part of the key; ShaderValue puts them into the pass afterwards.
 */
#include "framework/graphics/mesh/shader.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <sstream>
#include <stdexcept>
#include <string_view>

#include "framework/core/maths/math_util.h"
#include "framework/render/storage/storage_backend.h"

namespace heron {

namespace {

namespace key {
constexpr int MaskTest = 0x1, MaskWrite = 0x2, MaskOutside = 0x4, Texture = 0x10, Tint = 0x20;
// OpaqueClass, SoftClass and IsSolid have no row in Words. They keep keys and names apart, but the
// source stays the same.
constexpr int OpaqueClass = 0x100, SoftClass = 0x200, CutoutClass = 0x400;
constexpr int Solid = 0x800, Soft = 0x1000, IsSolid = 0x10000;
constexpr int Fill = 0x20000, ClearDepth = 0x40000, ClearMask = 0x80000;
constexpr int Over = 0x2040, Add = 0x4040, Darken = 0x8040;
constexpr int OverSubtract = 0x2080, Subtract = 0x4080, DarkenOnly = 0x8080;
// Covers the bits of all six blends. They must be compared together, since Over and OverSubtract
// share 0x2000 and differ in 0x40 and 0x80.
constexpr int BlendBits = 0xE0C0;
}  // namespace key

// Two factors that add up to 255 count as a mix, and that is asked first. In mode 1, 128 and 127
// give Over, 255 and 255 Add, 100 and 100 Darken. In mode 2, 0 and 255 give OverSubtract although
// the source is 0, while 0 and 100 give DarkenOnly. The result 0 means no blending.
int BlendKey(const BlendSettings& blend) {
    const bool isMix = blend.source + blend.destination == 255;
    if (blend.mode == 2) {
        return isMix ? key::OverSubtract : blend.source <= 0 ? key::DarkenOnly : key::Subtract;
    }
    if (blend.mode == 1 && !blend.IsOpaque()) {
        return isMix ? key::Over : blend.destination == 255 ? key::Add : key::Darken;
    }
    return 0;
}

// A row applies when the key, reduced to mask, equals bits. That lets a row ask for bits to be
// absent, as the first "over" does for a key without a blend.
struct Word {
    int mask;  // the bits that count
    int bits;  // and how they must be
    const char* text;
    void (*apply)(engine::PassState&);
};

using engine::Blend;
using engine::Mask;
using engine::PassState;
using engine::Pixels;

// Later rows win where two set the same property.
constexpr std::array Words{
    Word{key::ClearDepth, key::ClearDepth, "cleardepth", [](PassState& p) { p.clearDepth = true; }},
    Word{key::Fill, key::Fill, "fill", [](PassState& p) { p.fill = true; }},
    Word{key::ClearMask, key::ClearMask, "clearmask", [](PassState& p) { p.clearMask = true; }},
    Word{key::MaskWrite, key::MaskWrite, "maskwrite", [](PassState& p) { p.mask = Mask::Write; }},
    Word{key::MaskTest, key::MaskTest, "masktest", [](PassState& p) { p.mask = Mask::Inside; }},
    Word{key::MaskOutside, key::MaskOutside, "outside",
         [](PassState& p) { p.mask = Mask::Outside; }},
    Word{key::Texture, key::Texture, "tex", [](PassState&) {}},
    Word{key::Tint, key::Tint, "tint", [](PassState& p) { p.tinted = true; }},
    Word{key::CutoutClass, key::CutoutClass, "cutout", [](PassState& p) { p.isCutout = true; }},
    Word{key::Solid, key::Solid, "solid", [](PassState& p) { p.pixels = Pixels::Solid; }},
    Word{key::Soft, key::Soft, "soft", [](PassState& p) { p.pixels = Pixels::Soft; }},
    Word{key::BlendBits, 0, "over", [](PassState& p) { p.blend = Blend::Over; }},
    Word{key::BlendBits, key::Over, "over", [](PassState& p) { p.blend = Blend::Over; }},
    Word{key::BlendBits, key::Add, "add", [](PassState& p) { p.blend = Blend::Add; }},
    Word{key::BlendBits, key::Darken, "darken", [](PassState& p) { p.blend = Blend::Darken; }},
    Word{key::BlendBits, key::DarkenOnly, "darken", [](PassState& p) { p.blend = Blend::Darken; }},
    Word{key::BlendBits, key::Subtract, "subtract",
         [](PassState& p) { p.blend = Blend::Subtract; }},
    Word{key::BlendBits, key::OverSubtract, "oversubtract",
         [](PassState& p) { p.blend = Blend::OverSubtract; }},
};

}  // namespace

int ShaderState::Key() const {
    const int wiping = (clearsDepth ? key::ClearDepth : 0) | (fills ? key::Fill : 0) |
                       (clearsMask ? key::ClearMask : 0);
    // Wiping ignores how things are painted, so the other properties are left out and such states
    // share a key.
    if (wiping != 0) {
        return wiping;
    }
    const int texture = hasTexture ? key::Texture : 0;
    // For writing the mask only the texture makes a difference; blend, tint and transparency would
    // split equal states into several keys.
    if (mask == Mask::Write) {
        return texture | key::MaskWrite;
    }

    int bits = texture | (tinted ? key::Tint : 0) | (isSolid ? key::IsSolid : 0);
    const int blendBits = BlendKey(blend);
    bits |= blendBits;
    if (blendBits == 0 && transparency == Transparency::Opaque) {
        bits |= key::OpaqueClass;
    }
    // Returns before the soft and cutout classes and the kind are added, so these do not tell
    // masked states apart. A textured, tinted state with Over inside the mask gives 0x10 + 0x20 +
    // 0x2040 + 0x1 = 0x2071.
    if (mask != Mask::Off) {
        return bits | key::MaskTest | (mask == Mask::Outside ? key::MaskOutside : 0);
    }
    bits |= transparency == Transparency::Soft     ? key::SoftClass
            : transparency == Transparency::Cutout ? key::CutoutClass
                                                   : 0;
    bits |= kind == Pixels::Solid ? key::Solid : kind == Pixels::Soft ? key::Soft : 0;
    return bits;
}

Shader Shader::FromSource(const std::string& name, const std::string& source) {
    Shader shader{name, {}};
    std::istringstream words(source);
    std::string word;
    // An empty source leaves the word empty and is refused below like any other wrong beginning.
    words >> word;
    if (word != "pass") {
        throw std::invalid_argument("a shader begins with \"pass\", not with \"" + word + "\"");
    }
    while (words >> word) {
        bool isKnown = false;
        for (const Word& known : Words) {
            // Stops at the first row with this text. "over" and "darken" have two rows each, which
            // do the same. Words are applied in the order of the source, so a later one wins:
            // "masktest outside" ends as outside.
            if (word == known.text && !isKnown) {
                known.apply(shader.pass);
                isKnown = true;
            }
        }
        if (!isKnown) {
            throw std::invalid_argument("a shader cannot \"" + word + "\"");
        }
    }
    return shader;
}

Shader Shader::FromKey(int key) {
    return FromSource(ShaderGenerator::Name(key), ShaderGenerator::Source(key));
}

void ShaderValue::ApplyTo(engine::PassState& pass) const {
    // get_if gives null when the value holds another type, so each branch below checks name and
    // type together.
    const auto* number = std::get_if<int>(&value);
    const auto* part = std::get_if<float>(&value);
    const auto* color = std::get_if<Argb>(&value);
    const auto* texture = std::get_if<std::shared_ptr<engine::Texture>>(&value);
    if (name == "tint" && color) {
        // Sets the alpha too, so an amount has to be applied after a tint to have an effect.
        pass.tint = ToColor8(*color);
    } else if (name == "amount" && (number || part)) {
        // The type decides the range: the int 1 is 1 of 255, the float 1.0 is 255, and 0.5 gives
        // 128. What lies outside is clamped.
        const int amount = number ? *number : Truncate(*part * 255 + 0.5f);
        pass.tint.a = static_cast<uint8_t>(std::clamp(amount, 0, 255));
    } else if (name == "texture" && texture) {
        pass.texture = texture->get();
    } else {
        throw std::invalid_argument("a shader takes no such \"" + name + "\"");
    }
}

std::string ShaderValue::ToString() const {
    std::ostringstream text;
    text << name << '=';
    std::visit([&](const auto& given) { text << given; }, value);
    return text.str();
}

std::string ShaderGenerator::Name(int key) {
    std::array<char, 16> text{};
    // Five hex digits reach the highest key bit, 0x80000, so names have equal length: 0x2071
    // becomes "k02071".
    std::snprintf(text.data(), text.size(), "k%05x", static_cast<unsigned>(key));
    return text.data();
}

std::string ShaderGenerator::Source(int key) {
    std::string source = "pass";
    for (const Word& word : Words) {
        // Key 0x2071 gives "pass masktest tex tint over". Key 0 gives "pass over", and a wiping
        // key also ends in "over", as it has no blend bits.
        if ((key & word.mask) == word.bits) {
            source += std::string(" ") + word.text;
        }
    }
    return source;
}

std::string ShaderGenerator::ListVariants() {
    std::string list;
    for (const int wiping : {key::Fill, key::ClearDepth, key::ClearMask}) {
        list += Name(wiping) + " " + Source(wiping) + "\n";
    }
    // Seven blends, four masks, three pictures and four kinds of texels make 336 lines, after the
    // three for wiping.
    for (const int blend :
         {0, key::Over, key::Add, key::Darken, key::DarkenOnly, key::Subtract, key::OverSubtract}) {
        for (const int mask :
             {0, key::MaskTest, key::MaskTest | key::MaskOutside, key::MaskWrite}) {
            for (const int picture : {0, key::Texture, key::Texture | key::Tint}) {
                for (const int texels : {0, key::CutoutClass, key::Solid, key::Soft}) {
                    const int variant = blend | mask | picture | texels;
                    list += Name(variant) + " " + Source(variant) + "\n";
                }
            }
        }
    }
    return list;
}

void ShaderGenerator::DumpVariants() {
    const std::string list = ListVariants();
    StorageBackend::WriteFile(StorageKind::Files, "shader-variants.txt",
                              Bytes(list.begin(), list.end()));
}

}  // namespace heron
