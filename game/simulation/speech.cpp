/*
 * Turns a screen request into the words to be shown. The numbers in its `about` choose a
 * conversation, a record's own lines or a message, and those behind them name words to put in.
 * Filler settles once what is put in, and then fills each line with it.
 */
#include "game/simulation/speech.h"

#include <algorithm>

#include "game/data/contest_record.h"
#include "game/data/screen_request.h"
#include "game/simulation/scripts.h"

namespace heron {

namespace {

// Fills the texts of one request.
class Filler {
  public:
    // From `firstWord` on the request names words that are to be put in, in place of its own text.
    // They may have a place for that text themselves.
    Filler(const ScreenRequest& request, size_t firstWord, const RecordTables& records,
           const std::string& shopName, const Translate& itsTranslate)
        : values(request.text.empty() ? shopName : request.text), translate(itsTranslate) {
        std::string words;
        // The words are joined without anything between them. `values` is replaced only after the
        // loop, so each word is still filled with the request's own text or the shop's name.
        for (size_t i = firstWord; i < request.about.size(); i++) {
            words += Fill(records.words.at(request.about[i]));
        }
        if (!words.empty()) {
            values = words;
        }
    }

    std::string Fill(const std::string& text) const {
        return FillText(PackText(text, {values, ""}), translate);  // an old save may have one less
    }
    std::vector<std::string> Fill(std::vector<std::string> lines) const {
        std::ranges::transform(lines, lines.begin(), [this](const auto& l) { return Fill(l); });
        return lines;
    }

  private:
    std::string values;
    // Only a reference, so a Filler must not outlive the translation it was given.
    const Translate& translate;
};

}  // namespace

std::vector<Speech> SpeechesOf(const ScreenRequest& request, const RecordTables& records,
                               const std::string& shopName, const Translate& translate) {
    // A request without a subject has a negative number, which becomes character 0 here.
    const auto subject = CharacterId::Of(std::max<int32_t>(request.subject, 0));
    const auto speakerOf = [subject](CharacterId speaker) {
        return speaker == -1 ? subject : speaker;
    };
    if (request.about.at(0) == OwnLines) {
        const RecordMessage& own = *Scripts::OwnLinesOf(records, request.about.at(1));
        // The script's number takes up a second place in `about`, so the words begin at 2 and not
        // at 1.
        const Filler filler(request, 2, records, shopName, translate);
        return {{speakerOf(own.speaker), filler.Fill(own.lines)}};
    }
    std::vector<Speech> speeches;
    const Filler filler(request, 1, records, shopName, translate);
    // Follows the chain until -1: from 12, whose next is 13, whose next is -1, come two speeches.
    // An `about` of {12, 5} means conversation 12 with word 5 put in.
    for (int32_t number = request.about[0]; number != -1;) {
        const Conversation& conversation = records.conversations.at(number);
        speeches.push_back({speakerOf(conversation.speaker), filler.Fill(conversation.lines)});
        number = conversation.next;
    }
    return speeches;
}

std::string MessageOf(const ScreenRequest& request, const RecordTables& records,
                      const std::string& shopName, const Translate& translate) {
    const Filler filler(request, 1, records, shopName, translate);
    return filler.Fill(records.messages.at(request.about.at(0)));
}

}  // namespace heron
