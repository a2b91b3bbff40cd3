#include "tools/play/story.h"

#include <ostream>

#include "game/simulation/speech.h"

namespace heron {

namespace {

// In the order in which it is read; empty for other windows.
std::vector<std::string> TextsOf(const World& world, const Notices::Request& request) {
    const Records& records = world.records;
    const std::string& shop = world.words.shopName;
    std::vector<std::string> texts;
    switch (request.mode) {
        case MenuMode::Conversation:
            for (const Speech& speech : SpeechesOf(request, records, shop)) {
                std::string text = records.characters.at(speech.speaker).name + ":";
                for (const std::string& line : speech.lines) {
                    text += " " + line;
                }
                texts.push_back(text);
            }
            break;
        case MenuMode::Message:
        case MenuMode::PagedText:
            texts.push_back(MessageOf(request, records, shop));
            break;
        case MenuMode::PicturePages:
            for (const PicturePage& page : records.pages.at(request.about.at(0))) {
                texts.push_back(page.text);
            }
            break;
        case MenuMode::NewGuest:
            texts.push_back(records.characters.at(request.about.at(0)).unlockText);
            break;
        case MenuMode::NewThing:
            texts.push_back(records.Furniture(request.about.at(0)).description);
            break;
        case MenuMode::NewIngredient:
            texts.push_back(records.growth.at(request.about.at(0)).unlockText);
            break;
        case MenuMode::NewContainer:
            texts.push_back(records.containers.at(request.about.at(0)).unlockText);
            break;
        default:
            break;
    }
    return texts;
}

}  // namespace

void TellStory(std::ostream& out, const World& world, const Notices::Request& request) {
    if (request.what != Notices::Request::Window) {
        return;
    }
    const std::vector<std::string> texts = TextsOf(world, request);
    if (texts.empty()) {
        return;
    }
    const StateWords& words = world.words;
    out << "Year " << words[StateWord::Year] + 1 << ", month " << words[StateWord::Month] + 1
        << ", week " << words[StateWord::Week] + 1 << ", " << world.calendar.GetClockTime() / 3600
        << ":00\n";
    for (const std::string& text : texts) {
        out << "    " << text << '\n';
    }
}

}  // namespace heron
