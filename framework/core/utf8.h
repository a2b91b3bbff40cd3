#pragma once

#include <string>
#include <string_view>

#include "framework/core/bytes.h"

// Every text in memory is UTF-8. These are the steps from bytes to characters and back; the
// operations on whole texts are in string_util.h.
namespace heron::Utf8 {

constexpr char32_t Replacement = 0xFFFD;  // stands for each byte that is no valid UTF-8

// Takes the first character off `text`, which must not be empty. Of a broken or cut sequence only
// one byte is taken, as `Replacement`.
char32_t Take(std::string_view& text);

void Append(std::string& text, char32_t character);

bool IsValid(ByteView bytes);

// The bytes as text that is valid for sure.
std::string Decode(ByteView bytes);

}  // namespace heron::Utf8
