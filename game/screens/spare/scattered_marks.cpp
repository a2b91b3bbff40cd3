#include "game/screens/spare/scattered_marks.h"

namespace heron {

std::vector<ScatteredMark> ScatterMarks(RandomSource& chance, Strewing style) {
    constexpr int RowHeight = 14, Highest = -181;
    constexpr int Left = 7, Width = 240, MarkWidth = 3;
    const int pitch = style == Strewing::Dense ? 2 : 4;
    std::vector<ScatteredMark> marks;
    for (int y = -RowHeight; y > Highest; y -= RowHeight) {
        for (int x = Left; x + MarkWidth < Width; x += pitch) {
            const IntPoint place{x + chance.NextInt(6), y + chance.NextInt(6) - 3};
            const int picture = chance.NextInt(9);
            marks.push_back({place, picture, chance.NextInt(20)});
        }
    }
    return marks;
}

}  // namespace heron
