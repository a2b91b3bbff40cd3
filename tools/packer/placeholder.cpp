#include "tools/packer/placeholder.h"

#include <cctype>
#include <string_view>

#include "tools/packer/sketch/flat.h"

namespace heron {

namespace {

constexpr Color8 Magenta{255, 0, 255, 255};
constexpr Color8 Dark{110, 0, 110, 255};
constexpr Color8 White{255, 255, 255, 255};

// Five rows of three pixels a letter, as octal digits from the top.
constexpr std::string_view Letters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
// Five digits for each character, in the order of Letters: `B` has index 11 and starts at digit
// 55. Both strings must change together.
constexpr std::string_view Rows =
    "75557"
    "26227"
    "71747"
    "71317"
    "55711"
    "74717"
    "74757"
    "71122"
    "75757"
    "75717"
    "25755"
    "65656"
    "34443"
    "65556"
    "74647"
    "74644"
    "34553"
    "55755"
    "72227"
    "11152"
    "55655"
    "44447"
    "57755"
    "65555"
    "25552"
    "65644"
    "25573"
    "65655"
    "34216"
    "72222"
    "55557"
    "55552"
    "55775"
    "55255"
    "55222"
    "71247";

}  // namespace

void DrawTinyText(Bitmap& target, int x, int y, const std::string& text, Color8 color) {
    for (const char letter : text) {
        const size_t index =
            Letters.find(static_cast<char>(std::toupper(static_cast<unsigned char>(letter))));
        if (index != std::string_view::npos) {
            for (int row = 0; row < 5; row++) {
                const int bits = Rows[index * 5 + row] - '0';
                for (int column = 0; column < 3; column++) {
                    // The highest of the three bits is the left pixel, so 6, binary 110, sets
                    // columns 0 and 1.
                    if (bits & (4 >> column)) {
                        Put(target, x + column, y + row, color);
                    }
                }
            }
        }
        // Characters without a shape also move on by 4, which makes them blanks.
        x += 4;
    }
}

Bitmap MakePlaceholder(int width, int height, const std::string& set, int number, int frame) {
    Bitmap picture(width, height);
    FillBox(picture, {0, 0, width, height}, Magenta);
    DrawFrame(picture, {0, 0, width, height}, Dark);
    // At height 7 the label takes rows 1 to 5, inside the frame.
    if (width >= 12 && height >= 7) {
        DrawTinyText(picture, 1, height - 6, set.substr(0, 1) + std::to_string(number), White);
    }
    // Frame 3 has dots at 0, 2 and 4. They keep frames of equal size different, until the width is
    // used up.
    for (int i = 0; i < frame && 2 * i < width; i++) {
        Put(picture, 2 * i, 0, White);
    }
    return picture;
}

}  // namespace heron
