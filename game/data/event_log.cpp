/*
 * Counts events and queues their scripts to be run later. PostEvent does both, while PostScript
 * queues a script without counting anything. An event is seen as soon as it is posted, even while
 * its script still waits in the queue. TakeScript hands out the oldest call first.
 */
#include "game/data/event_log.h"

#include <utility>

#include "framework/core/bytes/bit_util.h"
#include "game/data/small_records.h"

namespace heron {

EventLog::EventLog(StateWords& stateWords) : words(stateWords) {
    Reset();
}

void EventLog::Reset() {
    counts.assign(EventRecord::Most, 0);
    posted.clear();
}

void EventLog::PostEvent(int id, const std::string& text, std::vector<int32_t> parameters) {
    // The id indexes `counts`, so one out of range must stop here, before it is counted or posted.
    if (id < 0 || id >= EventRecord::Most) {
        return;
    }
    counts[id]++;
    PostScript(ScriptCode(ScriptKind::Event, id), text, std::move(parameters));
}

bool EventLog::EventSeen(int id) const {
    return id >= 0 && id < EventRecord::Most && counts[id] > 0;
}

bool EventLog::PostFirst(int id, const std::string& text, std::vector<int32_t> parameters) {
    if (EventSeen(id)) {
        return false;
    }
    PostEvent(id, text, std::move(parameters));
    return true;
}

void EventLog::PostScript(int32_t code, const std::string& text, std::vector<int32_t> parameters) {
    // The subject and the shop's name are read now, since either may have changed by the time the
    // script runs.
    posted.push_back(
        {code, Subject(), text.empty() ? words.shopName : text, std::move(parameters)});
}

// Removes the call it returns, so a caller can repeat this until it gets nothing.
std::optional<ScriptCall> EventLog::TakeScript() {
    if (posted.empty()) {
        return std::nullopt;
    }
    ScriptCall call = std::move(posted.front());
    posted.pop_front();
    return call;
}

bool EventLog::HasFeature(int32_t bits) const {
    return BitUtil::HasFlag(words[StateWord::Features], bits);
}

void EventLog::SetFeature(int32_t bits) {
    words[StateWord::Features] = BitUtil::SetFlag(words[StateWord::Features], bits);
}

void EventLog::ClearFeature(int32_t bits) {
    words[StateWord::Features] = BitUtil::ClearFlag(words[StateWord::Features], bits);
}

}  // namespace heron
