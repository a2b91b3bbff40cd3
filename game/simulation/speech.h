#pragma once

#include <string>
#include <vector>

#include "game/data/record_tables.h"
#include "game/data/shop_text.h"

namespace heron {

struct ScreenRequest;

// What one person says without a break.
struct Speech {
    CharacterId speaker = 0;
    std::vector<std::string> lines;
};

// In ScreenRequest::about, in place of a conversation: the number of the script follows whose
// record has lines of its own.
constexpr int32_t OwnLines = -1;

// All that is said in the conversation that a request asks for, in order, with names and numbers
// filled in.
std::vector<Speech> SpeechesOf(const ScreenRequest& request, const RecordTables& records,
                               const std::string& shopName, const Translate& translate = {});

// The same for a request with a message.
std::string MessageOf(const ScreenRequest& request, const RecordTables& records,
                      const std::string& shopName, const Translate& translate = {});

}  // namespace heron
