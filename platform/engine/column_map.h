#pragma once

#include <vector>

#include "platform/engine/texel_reader.h"

namespace engine {

// Tells which texel each pixel of a row shows, the same for all rows of an upright rectangle. It
// keeps its table, so that the next rectangle needs no memory.
class ColumnMap {
  public:
    static constexpr int MaxFactor = 6;

    // For `width` pixels from `left` on, of a picture that reaches evenly from one corner to the
    // other.
    void Set(const TexelRange& range, const Corner& from, const Corner& to, int left, int width);

    // The texels that Spread reads.
    int First() const { return first; }
    int Count() const { return count; }

    // Fills a row of pixels from the texels, of which the first is First(), and answers where in
    // the buffer the row starts. The buffer holds Slack pixels more than the row.
    static constexpr int Slack = 2 * MaxFactor;
    const Color8* Spread(const Color8* texels, Color8* buffer) const;

  private:
    bool SetWhole(const TexelRange& range, const Corner& from, const Corner& to, int left);

    int pixels = 0;
    int first = 0;
    int count = 0;
    int factor = 0;  // the pixels of each texel, when that is the same for all, up to MaxFactor
    int hidden = 0;  // how many of them the first texel has left of the row
    std::vector<int> offsets;
};

}  // namespace engine
