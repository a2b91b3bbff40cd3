#include "tools/play/story.h"

#include <ostream>

#include "framework/core/text/text_util.h"
#include "framework/data/text/translations.h"
#include "game/data/furniture_type.h"
#include "game/data/notices.h"
#include "game/data/small_records.h"
#include "game/simulation/speech.h"

namespace heron {

namespace {

// In the order in which it is read; empty for other windows.
std::vector<std::string> TextsOf(const World& world, const ScreenRequest& request,
                                 const Translate& translate) {
    const RecordTables& records = world.records;
    const std::string& shop = world.words.shopName;
    const auto show = [&](const std::string& text) { return FillText(text, translate); };
    std::vector<std::string> texts;
    switch (request.mode) {
        case MenuMode::Conversation:
            for (const Speech& speech : SpeechesOf(request, records, shop, translate)) {
                std::string text = show(records.characters[speech.speaker].name) + ":";
                for (const std::string& line : speech.lines) {
                    text += " " + line;
                }
                texts.push_back(text);
            }
            break;
        case MenuMode::Message:
        case MenuMode::PagedText:
            texts.push_back(MessageOf(request, records, shop, translate));
            break;
        case MenuMode::PicturePages:
            for (const PicturePage& page : records.pages.at(request.about.at(0))) {
                texts.push_back(show(page.text));
            }
            break;
        case MenuMode::NewGuest:
            texts.push_back(show(records.characters.at(request.about.at(0))
                                     .Introduction(world.events.HasFeature(HadShop))));
            break;
        case MenuMode::NewThing:
            texts.push_back(show(records.Furniture(request.about.at(0)).description));
            break;
        case MenuMode::NewIngredient:
            texts.push_back(show(records.growth.at(request.about.at(0)).unlockText));
            break;
        case MenuMode::NewContainer:
            texts.push_back(show(records.containers.at(request.about.at(0)).unlockText));
            break;
        default:
            break;
    }
    return texts;
}

// Of the scene that has opened the window; empty when it was somebody else.
std::string TitleOf(const World& world, const ScreenRequest& request) {
    const int32_t code = request.saved ? request.saved->call.code : -1;
    return code >= 0 && ScriptKindOf(code) == ScriptKind::Event ? world.records.events.at(code).name
                                                                : "";
}

}  // namespace

void Story::TellWindow(const World& world, const ScreenRequest& request) {
    if (request.what != ScreenRequest::Window || !IsTold(world)) {
        return;
    }
    const std::vector<std::string> texts = TextsOf(world, request, {});
    if (texts.empty()) {
        return;
    }
    TellDate(world, TitleOf(world, request));
    for (const std::string& text : texts) {
        TellText(text);
    }
    if (translate) {
        for (const std::string& text : TextsOf(world, request, translate)) {
            TellText(text);
        }
    }
}

void Story::TellNotices(const World& world) {
    std::set<std::string> seen;
    for (const Notices::Notice& notice : world.notices.FloatingTexts()) {
        if (IsTold(world) && !shown.contains(notice.text)) {
            TellDate(world);
            TellText("(" + FillText(notice.text) + ")");
            if (translate) {
                TellText("(" + FillText(notice.text, translate) + ")");
            }
        }
        seen.insert(notice.text);
    }
    shown = std::move(seen);
}

bool Story::IsTold(const World& world) const {
    return year == 0 || world.words[StateWord::Year] + 1 == year;
}

void Story::TellDate(const World& world, const std::string& title) {
    const StateWords& words = world.words;
    out << "Year " << words[StateWord::Year] + 1 << ", month " << words[StateWord::Month] + 1
        << ", week " << words[StateWord::Week] + 1 << ", " << world.calendar.GetClockTime() / 3600
        << ":00" << (title.empty() ? "" : ", ") << title << '\n';
}

void Story::TellText(const std::string& text) {
    out << "    " << TextUtil::Replace(ShownLines(text), "\n", "\n        ") << '\n';
}

}  // namespace heron
