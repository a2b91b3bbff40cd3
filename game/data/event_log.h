#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "game/data/game_event.h"
#include "game/data/record_id.h"
#include "game/data/script.h"
#include "game/data/state_words.h"

namespace heron {

// What has happened in this game, and the scripts that are to run because of it. Whoever posts an
// event needs to know nothing of scripts: they run later, in the order in which they were posted.
class EventLog {
  public:
    explicit EventLog(StateWords& stateWords);

    void Reset();  // nothing has happened

    // Counts the event and posts its script. Ids that no event has are ignored. The text replaces
    // {0} in what is said; without one it is the shop's name.
    void PostEvent(int id, const std::string& text = {}, std::vector<int32_t> parameters = {});
    bool EventSeen(int id) const;
    // Posts it if it has never happened; false when it has.
    bool PostFirst(int id, const std::string& text = {}, std::vector<int32_t> parameters = {});

    // Posts a script of a record. Its texts are about the character in StateWord::Subject.
    void PostScript(int32_t code, const std::string& text = {},
                    std::vector<int32_t> parameters = {});

    // The next script to run, with the subject that held when it was posted.
    std::optional<ScriptCall> TakeScript();

    void SetSubject(CharacterId character) { words[StateWord::Subject] = character; }
    CharacterId Subject() const { return CharacterId::Of(words[StateWord::Subject]); }

    bool HasFeature(int32_t bits) const;  // any of them
    void SetFeature(int32_t bits);
    void ClearFeature(int32_t bits);

    // One for each event that there can be, as a save holds them.
    std::vector<int32_t> counts;

  private:
    StateWords& words;
    std::deque<ScriptCall> posted;
};

}  // namespace heron
