#include <algorithm>
#include <stdexcept>
#include <utility>

#include "framework/animation/animation_set.h"
#include "framework/core/bytes/bit_stream.h"
#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/core/bytes/hex.h"
#include "framework/core/spare/text_codec.h"
#include "framework/core/text/string_util.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/url_encoder.h"
#include "framework/core/text/utf8.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/archive/data_file.h"
#include "framework/data/codec/base64_util.h"
#include "framework/data/codec/data_table.h"
#include "framework/data/codec/field_stream.h"
#include "framework/data/codec/huffman_codec.h"
#include "framework/data/codec/secure_text.h"
#include "framework/data/codec/typed_serializer.h"
#include "framework/data/text/language_pack.h"
#include "framework/data/text/language_rules.h"
#include "framework/data/text/shown_markup.h"
#include "framework/data/text/table_texts.h"
#include "framework/data/text/translations.h"
#include "framework/graphics/graphics.h"
#include "framework/graphics/image_parts.h"
#include "framework/graphics/texture_atlas.h"
#include "platform/bridge/spare/pages/page_text.h"
#include "platform/engine/texture.h"
#include "tests/fuzz/expect.h"
#include "tests/fuzz/online_readers.h"
#include "tests/fuzz/saved_game_readers.h"

// Feeds damaged bytes to everything that reads bytes from outside. A reader may throw what derives
// from std::runtime_error or std::logic_error; whatever else happens, and every Expect that does
// not hold, is a fault. `./check --fuzz SECONDS` runs it.

namespace heron {
namespace {

void ReadTexts(ByteView data) {
    const std::string text = TextUtil::DecodeText(data);
    Expect(Utf8::IsValid(AsBytes(text)), "decoded text is valid UTF-8");
    Expect(UrlEncoder::Decode(UrlEncoder::Encode(text)) == text, "web addresses read back");
    StringUtil::SplitCube(text);
    StringUtil::UnquoteEscaped(text);
    TextUtil::Unescape(text);
    TextUtil::SplitLines(text);
    TextCodec::Decode(data, "Shift_JIS");
}

void ReadNumbers(ByteView data) {
    const std::string_view text = AsText(data);
    const int32_t value = IntValue::Parse(text);
    Expect(IntValue::Parse(IntValue::ToString(value)) == value, "numbers read back");
    DoubleValue::Parse(text);
    Hex::Decode(text);
}

void ReadArrays(ByteView data) {
    using Texts = std::vector<std::optional<std::vector<std::optional<std::string>>>>;
    ByteReader in(data);
    Texts texts;
    TypedSerializer::ReadArray(in, texts);
    ByteWriter out;
    TypedSerializer::WriteArray(out, texts);
    ByteReader again(std::move(out).ToArray());
    Texts copy;
    TypedSerializer::ReadArray(again, copy);
    Expect(copy == texts, "arrays read back");
    std::vector<double> numbers(3);
    TypedSerializer::ReadArrayInto(in, numbers);
    Expect(numbers.size() <= 3, "existing arrays do not grow");
}

void ReadFields(ByteView data) {
    ByteReader in(data);
    FieldStream fields(in);
    std::vector<std::vector<int>> lists;
    std::vector<bool> flags;
    float number = 0;
    std::string text;
    fields.List(lists, [&](auto& list) {
        fields.List<uint8_t>(list, [&](int& value) { fields.Int16(value, {-1, 1000}); });
    });
    fields.List(flags, [&](bool& flag) { fields.Bool(flag); });
    fields.Float(number);
    fields.Text(text);
    fields.ExpectEnd();
}

void ReadDataTable(ByteView data) {
    DataTable table;
    table.Load(data);
    DataTable copy;
    copy.Load(table.ToBytes());
    Expect(copy == table, "tables read back");
}

void ReadCompressed(ByteView data) {
    const Bytes plain = HuffmanCodec::Decompress(data);
    Expect(HuffmanCodec::Decompress(HuffmanCodec::Compress(plain)) == plain, "bytes read back");
    Expect(
        HuffmanCodec::Decompress(HuffmanCodec::Compress(data)) == Bytes(data.begin(), data.end()),
        "packed bytes read back");
}

void ReadBase64(ByteView data) {
    if (const auto bytes = Base64Util::Decode(AsText(data))) {
        Expect(Base64Util::Decode(Base64Util::Encode(*bytes)) == bytes, "Base64 reads back");
    }
    SecureText::Decode(AsText(data));
}

void ReadPicture(ByteView data) {
    using engine::Texture;
    if (const auto picture = Texture::Decode(data, Texture::FormatAlpha, 0)) {
        const auto copy = Texture::Decode(picture->EncodePng(), Texture::FormatAlpha, 0);
        Expect(copy && std::equal(copy->Row(0), copy->Row(copy->height), picture->Row(0)),
               "pictures read back");
    }
}

void ReadImageParts(ByteView data) {
    const auto picture = Image::CreateBlank(40, 30, engine::Texture::FormatAlpha);
    Graphics& g = *picture->GetGraphics();
    AtlasPage(32, 32, -1, -1).LoadLayout(AsText(data));

    const auto cutUp = Image::CreateBlank(9, 7);
    cutUp->SetParts(ImageParts::Read(data.first(std::min<size_t>(data.size(), 200)),
                                     [](int) { return Image::CreateBlank(3, 3); }));
    g.DrawImageRegion(cutUp.get(), 1, 1, 9, 9, 0, 0);
}

void ReadMarkup(ByteView data) {
    const std::string text = Utf8::Decode(data);
    TextStyle::Parse(text);
    const std::string plain = DrawSystem::PlainText(text);
    const auto layout = DrawSystem::Layout(text, Font(), 50, 2);
    std::string drawn;
    for (const TextLayout::Run& run : layout->runs) {
        drawn += run.style.text;
    }
    Expect(drawn.size() <= plain.size(), "a layout has no letters of its own");
    Expect(layout->letterCount <= static_cast<int>(plain.size()), "letters are counted once");
}

void ReadArchive(ByteView data) {
    const DataFile file(data);
    for (const std::string& name : file.GetNames()) {
        if (file.Contains(name)) {
            file.ReadLines(name);
        }
    }
}

// What a player installs never moves a field of the game's tables.
void ReadLanguagePack(ByteView data) {
    static const Terms terms = ReadTerms(
        "0,items,0-0&2-1,Tea\n1,items,1-1,<sz=9>Salmon\n,,,fresh\n2,builtin,0-0,Hello, {0}");
    const std::string text(AsText(data));
    LanguagePack::ReadHeader(text);
    const LanguagePack pack = LanguagePack::Read({"#app,25\n" + text}, terms);
    pack.Write(terms, {}, 100);
    const TableTexts texts(terms, pack.texts, {{"items", {}}});
    const std::string_view table = "Tea\t1\n2\tSalmon\tfresh\n3\tTea";
    const Bytes translated = texts.Translate("items.tsv", {table.begin(), table.end()});
    const auto count = [](const auto& bytes, char c) {
        return std::count(bytes.begin(), bytes.end(), c);
    };
    Expect(count(translated, '\n') == 2 && count(translated, '\t') == 4, "fields stay in place");
}

void ReadTranslations(ByteView data) {
    const std::string text = Utf8::Decode(data);
    Translations texts;
    texts.Add("Tea", "Tee");
    texts.Translate(text, true);
    texts.Add(text, text);
    texts.Translate(text, true);
    Expect(NormalForm(NormalForm(text)) == NormalForm(text), "normal texts are normal");
}

void ReadTermList(ByteView data) {
    ReadTerms(AsText(data));
}

void ReadLanguageRules(ByteView data) {
    LanguageRules rules(true, 1);
    rules.Read(AsText(data));
    rules.For(AsText(data));
    ReadSeparators(AsText(data));
}

void ReadAnimation(ByteView data) {
    const auto images = std::make_shared<ImageList>();
    images->own.Set(0, Image::CreateBlank(9, 7));
    const Animation animation(data, images);
    const auto picture = Image::CreateBlank(40, 30);
    for (const int t : {0, 1, 7, 10002}) {
        const IntRect bounds = animation.GetFrameBounds(animation.FrameAt(t));
        Expect(!bounds.isNull, "a frame has bounds");
        animation.DrawLooped(*picture->GetGraphics(), t, 5, 5);
    }
}

void ReadAnimationSet(ByteView data) {
    AnimationSet set;
    try {
        set.LoadFromBytes(data, "fuzz");
    } catch (const DataFormatException& error) {
        Expect(std::string_view(error.what()).starts_with("fuzz: "), "an error names its file");
    }
}

void ReadWebPage(ByteView data) {
    const std::string text = Utf8::Decode(data);
    for (const uikit::PageRow& row : uikit::ReadPage(text, "http://x.invalid/a/b?c")) {
        Expect(!row.text.empty() && Utf8::IsValid(AsBytes(row.text)), "a row has text");
    }
}

// The first byte of the input picks the reader. New ones go to the end, so that old inputs keep
// their meaning.
// clang-format off
constexpr void (*Readers[])(ByteView) = {
    ReadTexts,
    ReadNumbers,
    ReadArrays,
    ReadFields,
    ReadDataTable,
    ReadCompressed,
    ReadBase64,
    ReadPicture,
    ReadImageParts,
    ReadMarkup,
    ReadArchive,
    ReadLanguagePack,
    ReadTranslations,
    ReadTermList,
    ReadLanguageRules,
    ReadAnimation,
    ReadAnimationSet,
    ReadWebPage,
    ReadSavedGame,
    ReadSavedSection,
    ReadChangedGame,
    ReadServerAnswer,
    ReadOnlineState,
    ReadMovedGames,
};
// clang-format on

}  // namespace
}  // namespace heron

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using heron::Readers;
    if (size > 0 && data[0] < std::size(Readers)) {
        try {
            Readers[data[0]]({data + 1, size - 1});
        } catch (const std::runtime_error&) {
        } catch (const std::logic_error&) {
        }
    }
    return 0;
}
