/*
 * Turns Shift_JIS bytes into UTF-8: Decode walks the bytes, hands a lead byte and its trail to
 * DoubleByte for a look-up in JisRows, and any other byte to SingleByte.
 */
#include "framework/core/text/shift_jis.h"

#include "framework/core/text/jis_rows.h"
#include "framework/core/text/utf8.h"

namespace heron {

namespace {

bool IsLead(int byte) {
    return (byte >= 0x81 && byte <= 0x9F) || (byte >= 0xE0 && byte <= 0xEA);
}

char32_t SingleByte(int byte) {
    if (byte < 0x80) {
        return static_cast<char32_t>(byte);
    }
    const bool halfWidthKatakana = byte >= 0xA1 && byte <= 0xDF;
    return halfWidthKatakana ? static_cast<char32_t>(0xFF61 + byte - 0xA1) : Utf8::Replacement;
}

// A lead byte stands for two rows of the standard; the trail byte runs through both, without 7F.
char32_t DoubleByte(int lead, int trail) {
    if (trail < 0x40 || trail == 0x7F || trail > 0xFC) {
        return Utf8::Replacement;
    }
    // Lead 0x82 with trail 0xA0: the cell is 160 - 64 - 1 = 95, so the row is 1 * 2 + 95 / 94 = 3
    // and the column 95 % 94 = 1, both counted from 0. Leads from 0xE0 go on at row 62, right
    // after rows 60 and 61 of lead 0x9F.
    const int cell = trail - 0x40 - (trail > 0x7F ? 1 : 0);
    const size_t row = static_cast<size_t>((lead - (lead < 0xA0 ? 0x81 : 0xC1)) * 2 + cell / 94);
    const size_t column = static_cast<size_t>(cell % 94);
    if (row >= JisRows.size() || column >= JisRows[row].size()) {
        return Utf8::Replacement;
    }
    return JisRows[row][column];
}

}  // namespace

std::string ShiftJis::Decode(ByteView bytes) {
    std::string text;
    for (size_t i = 0; i < bytes.size(); i++) {
        if (!IsLead(bytes[i])) {
            Utf8::Append(text, SingleByte(bytes[i]));
        } else if (i + 1 < bytes.size()) {
            Utf8::Append(text, DoubleByte(bytes[i], bytes[i + 1]));
            i++;
        }
    }
    return text;
}

}  // namespace heron
