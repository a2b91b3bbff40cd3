/*
 * Carries the scripts of events and records from command to command. RunPosted takes them from the
 * event log one by one, and Run works through each until a command has to wait. The rest is then
 * kept as a continuation: in `waiting` when ticks must pass, or with the window's request when the
 * player must close one. StepWaiting and CloseRequest bring these back through Resume, which also
 * runs what has been posted. A save gathers both kinds of continuation into one list, and its
 * second section relies on the order of the first.
 */
#include "game/simulation/scripts.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/program/debug_log.h"
#include "framework/data/codec/data_format_exception.h"
#include "game/data/contest_record.h"
#include "game/data/item_record.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "game/data/script_forms.h"
#include "game/simulation/script_command.h"

namespace heron {

namespace {

// The tick counter divided by this gives the hour that a trigger hour is compared with: tick 7199
// is still in hour 1, tick 7200 in hour 2.
constexpr int32_t HourOfWeek = 3600;  // ticks

// Puts the parameters in. std::invalid_argument when one was not given.
std::vector<int32_t> FillParameters(std::vector<int32_t> command, const ScriptCall& call) {
    // The command is a copy, so the record's script keeps its placeholders for the next call,
    // which may bring other parameters.
    for (int32_t& word : command) {
        if (IsParameter(word)) {
            const size_t index = ParameterIndex(word);
            if (index >= call.parameters.size()) {
                throw std::invalid_argument("parameter " + std::to_string(index) + " is missing");
            }
            word = call.parameters[index];
        }
    }
    return command;
}

void CheckForm(const RecordTables& records, const std::vector<int32_t>& command) {
    // An empty command gets no form either, and the test for null comes first below, so the form
    // is not read then.
    const ScriptForm* form = command.empty() ? nullptr : FormOfCommand(command[0]);
    const auto arguments = static_cast<int>(command.size()) - 1;
    if (form == nullptr || arguments < form->fewest || arguments > form->most) {
        throw std::invalid_argument("no such command");
    }
    // A form that names no table for an argument lets any number pass there.
    const auto expectRow = [&](std::optional<TableId> table, int32_t row) {
        if (table && !records.HasRow(*table, row)) {
            throw std::invalid_argument(std::string("no row ") + std::to_string(row) + " in " +
                                        TableName(*table));
        }
    };
    // Word 0 is the command itself. The first argument can name a row of another table than those
    // after it, hence the two tables of a form.
    for (size_t i = 1; i < command.size(); i++) {
        expectRow(i == 1 ? form->first : form->rest, command[i]);
    }
}

}  // namespace

// ---- Running ----

void Scripts::RunPosted() {
    shop.dishes.Update();
    // Run returns as soon as a script has to wait, so one with an open window doesn't hold up
    // those posted behind it. What a script posts is taken by this same loop.
    while (const std::optional<ScriptCall> call = shop.events.TakeScript()) {
        Run({*call});
        shop.dishes.Update();  // what one brings, the next may talk about
    }
}

void Scripts::CloseRequest(int32_t number) {
    // There is no rest when the window came from the last command of its script; then only what
    // was posted is left to run.
    if (const std::optional<ScheduledContinuation> rest = shop.notices.CloseRequest(number)) {
        Resume(*rest);
    }
    RunPosted();
}

void Scripts::Resume(const ScheduledContinuation& rest) {
    // What was posted while the script waited comes before its rest, and what the rest posts comes
    // after it.
    RunPosted();
    Run(rest);
    RunPosted();
}

void Scripts::Run(const ScheduledContinuation& from) {
    const ScriptCall& call = from.call;
    const Script* script = shop.records.FindScript(call.code);
    if (script == nullptr) {
        return;
    }
    if (script->empty() && ScriptKindOf(call.code) == ScriptKind::Event) {
        DebugLog::LogParts({"event " + std::to_string(call.code), call.text}, "Scripts", true);
    }
    // Set again at each start, since other scripts may have changed the subject while this one
    // waited.
    shop.events.SetSubject(call.subject);
    const auto end = static_cast<int32_t>(script->size());
    // A continuation that points past the end runs nothing. That can happen after loading, when
    // the script has become shorter.
    for (int32_t i = from.nextCommand; i < end; i++) {
        const std::vector<int32_t>& command = (*script)[i];
        // Until the feature is there, the script stays at this same command and tries it again
        // after 200 steps; nothing behind it is carried out.
        if (command[0] == Command::ShowMessage && !shop.events.HasFeature(MessagesFeature)) {
            constexpr int32_t LookAgain = 200;
            waiting.push_back({call, i, LookAgain, -1});
            return;
        }
        if (command[0] == Command::Wait) {
            // The second argument of Wait is optional and names an hour. With 50 and 8 the script
            // waits for hour 8 and counts its 50 ticks from there; without the 8 it counts at
            // once.
            waiting.push_back({call, i + 1, command[1], command.size() > 2 ? command[2] : -1});
            return;
        }
        // Applicants come along only when a window that showed them was saved. The window is then
        // opened with the same people, and the command isn't run again. This holds for the first
        // command of the continuation only.
        const bool hasApplicants = i == from.nextCommand && !from.applicants.empty();
        if (hasApplicants) {
            shop.notices.OpenNotice({.mode = MenuMode::Applicants, .about = from.applicants});
        }
        if (hasApplicants || RunCommand(command, call)) {
            // Where the script goes on once the window closes. With 3 commands, a window from
            // index 1 leaves {index 2}, and one from index 2 leaves nothing.
            std::optional<ScheduledContinuation> rest;
            if (i + 1 < end) {
                rest = {call, i + 1, 1, -1};
            }
            // What a save keeps may differ from what goes on in play. A window that only tells
            // something is saved with its own command, so that it opens again after loading; for
            // the others the command has been carried out and only the rest is saved.
            std::optional<ScheduledContinuation> saved = rest;
            if (FormOfCommand(command[0])->window == ScriptForm::Tells) {
                saved = {call, i, 1, -1};  // it comes again
                // The command has just opened its window, so that is the last request in the list.
                const ScreenRequest& window = shop.notices.Requests().back();
                if (window.mode == MenuMode::Applicants) {
                    saved->applicants = window.about;
                }
            }
            shop.notices.HoldScript(rest, saved);
            return;
        }
    }
}

bool Scripts::RunCommand(const std::vector<int32_t>& command, const ScriptCall& call) {
    try {
        const std::vector<int32_t> words = FillParameters(command, call);
        // Checked after the parameters are in, because these can be row numbers too.
        CheckForm(shop.records, words);
        // An std::invalid_argument from the command itself also ends below: it is logged and the
        // script goes on with its next command.
        return ScriptCommand{words, call, shop, employees, arrivals, index}.Run();
    } catch (const std::invalid_argument& error) {
        shop.notices.AppendLog("Left out command " +
                               (command.empty() ? "" : std::to_string(command[0])) + " of script " +
                               std::to_string(call.code) + ": " + error.what() + "\n");
        return false;
    }
}

// The result points into the records, so it is good only as long as they are.
const RecordMessage* Scripts::OwnLinesOf(const RecordTables& records, int32_t code) {
    const int32_t row = ScriptRowOf(code);
    switch (ScriptKindOf(code)) {
        case ScriptKind::ContestUnlock:
            return &records.contests.at(row).unlockMessage;
        case ScriptKind::ContestWin:
            return &records.contests.at(row).winMessage;
        case ScriptKind::CampaignOffer:
            return &records.campaigns.at(row).offerMessage;
        case ScriptKind::CampaignRun:
            return &records.campaigns.at(row).runMessage;
        case ScriptKind::CampaignEnd:
            return &records.campaigns.at(row).endMessage;
        default:
            return nullptr;
    }
}

// ---- Waiting ----

void Scripts::ScheduleScript(int32_t code, const std::string& text, int32_t ticks) {
    // The subject is taken now, not when the script starts. Both 0 and 1 ticks make it due at the
    // next StepWaiting.
    waiting.push_back({{code, shop.events.Subject(), text}, 0, ticks, -1});
}

void Scripts::StepWaiting() {
    const int32_t hour = shop.words[StateWord::Ticks] / HourOfWeek;
    // Those that are due are taken out first and run afterwards, because a script that runs may
    // add to `waiting` itself.
    std::vector<ScheduledContinuation> due;
    std::erase_if(waiting, [&](ScheduledContinuation& script) {
        // Before its hour has come a script doesn't count down at all.
        if (script.triggerHour != -1 && script.triggerHour != hour) {
            return false;
        }
        // From here on the hour no longer matters, so a countdown that is longer than the hour
        // goes on into the next one.
        script.triggerHour = -1;
        // A countdown of 3 is due at the third step.
        if (--script.countdown >= 1) {
            return false;
        }
        due.push_back(script);
        return true;
    });
    for (const ScheduledContinuation& script : due) {
        Resume(script);
    }
}

int32_t Scripts::SecondsUntilDue(const ScheduledContinuation& script) const {
    const int32_t hour = shop.words[StateWord::Ticks] / HourOfWeek;
    int32_t ticks = script.countdown;
    if (script.triggerHour != -1 && script.triggerHour != hour) {
        // The way to the start of that hour, plus a week so that an hour already past is taken
        // from the next week. At tick 5000, hour 3 and a countdown of 200 give 10800 - 5000 + 200
        // = 6000 ticks, or 1500 seconds.
        ticks += (script.triggerHour * HourOfWeek - shop.words[StateWord::Ticks] +
                  GameCalendar::TicksPerWeek) %
                 GameCalendar::TicksPerWeek;
    }
    return ticks / 4;
}

void Scripts::ShowNews() {
    const std::optional<Notices::News> news = shop.notices.TakeNews();
    if (!news) {
        return;
    }
    if (!news->command.empty()) {
        // News belongs to no script, hence the code -1. The result is not needed, as there is no
        // rest that could wait for a window.
        RunCommand(news->command, {-1, shop.events.Subject(), shop.words.shopName});
    }
    if (!news->text.empty()) {
        shop.notices.ShowFloatingText(news->kind, news->text);
    }
}

// ---- Unlocking ----

void Scripts::CheckUnlocks(CheckTime time) {
    const bool onlyOne = time == CheckTime::EachHour;  // so that not everything happens at once
    if (onlyOne && !shop.notices.FloatingTexts().empty()) {
        return;
    }
    // Returns true only when one was let happen and no more may follow. At the other check times
    // it goes through the whole table and returns false, so that the next table gets its turn as
    // well.
    const auto tryAll = [&](auto& records, auto conditions, auto isOpen, auto unlock) {
        for (auto& record : records) {
            if (record.checkTime == static_cast<int32_t>(time) && isOpen(record) &&
                CheckConditions(record.*conditions)) {
                unlock(record);
                if (onlyOne) {
                    return true;
                }
            }
        }
        return false;
    };
    // An event that doesn't repeat is out once it has been seen, even if its conditions still
    // hold.
    const auto canHappen = [this](const EventRecord& event) {
        return event.repeats || !shop.events.EventSeen(event.id);
    };
    const auto happen = [this](const EventRecord& event) { shop.events.PostEvent(event.id); };
    const auto isLocked = [](const auto& record) { return record.IsLocked(); };
    const auto unlock = [this](auto& record) { shop.keeper.Unlock(record); };
    // A campaign is offered only while it is locked, has never run and has no gifts with the
    // keeper. The feature must be there too, unless the campaign is flagged as early.
    const auto isUnknown = [this](const CampaignRecord& campaign) {
        return campaign.state == CampaignRecord::Locked && campaign.runs == 0 &&
               (shop.events.HasFeature(CampaignsFeature) ||
                campaign.HasFlag(CampaignRecord::Early)) &&
               !shop.keeper.HasGiftsOf(campaign);
    };
    const auto offer = [this](CampaignRecord& campaign) { shop.keeper.Offer(campaign, true); };

    RecordTables& all = shop.records;
    // The order is a ranking in the hourly check: a new event keeps characters, items, contests
    // and campaigns waiting until a later one.
    if (tryAll(all.events, &EventRecord::conditions, canHappen, happen) ||
        tryAll(all.characters, &CharacterRecord::unlockConditions, isLocked, unlock) ||
        tryAll(all.items, &ItemRecord::unlockConditions, isLocked, unlock) ||
        tryAll(all.contests, &ContestRecord::unlockConditions, isLocked, unlock)) {
        return;
    }
    tryAll(all.campaigns, &CampaignRecord::unlockConditions, isUnknown, offer);
}

// ---- Saving ----

// A script whose window has not closed goes on right after the game has been loaded.
std::vector<ScheduledContinuation> Scripts::AllWaiting() const {
    // Both sections below call this and must get the same order, since they are matched by index.
    std::vector<ScheduledContinuation> all = waiting;
    for (const ScreenRequest& request : shop.notices.Requests()) {
        if (request.saved) {
            all.push_back(*request.saved);
        }
    }
    return all;
}

std::vector<SavedSection> Scripts::Sections() {
    return {
        {0,
         [this](FieldStream& fields) {
             std::vector<ScheduledContinuation> all = AllWaiting();
             fields.List(all, [&](ScheduledContinuation& script) { script.Fields(fields); });
             if (fields.IsLoading()) {
                 // All are checked before `waiting` is replaced, so a bad save leaves it as it
                 // was. A subject of -1 stands for nobody and needs no row.
                 for (const ScheduledContinuation& script : all) {
                     const Script* commands = shop.records.FindScript(script.call.code);
                     const int32_t subject = script.call.subject;
                     // A script may have become shorter since: then it is over.
                     if (commands == nullptr || script.nextCommand < 0 ||
                         (subject != -1 && !shop.records.HasRow(TableId::Characters, subject))) {
                         throw DataFormatException("a script waits that nobody has");
                     }
                 }
                 // Continuations of open windows become ordinary waiting ones here; saved with a
                 // countdown of 1, they are due at the first step.
                 waiting = std::move(all);
             }
         }},
        {16, [this](FieldStream& fields) {
             std::vector<ScheduledContinuation> all = AllWaiting();
             fields.List(all, [&](ScheduledContinuation& script) { script.LaterFields(fields); });
             if (fields.IsLoading()) {
                 // These fields are added to the scripts that section 0 has loaded, entry by
                 // entry, so that section has to be read first and the counts must agree.
                 if (all.size() != waiting.size()) {
                     throw DataFormatException("parameters without a script");
                 }
                 for (size_t i = 0; i < all.size(); i++) {
                     for (const int32_t person : all[i].applicants) {
                         if (!shop.records.HasRow(TableId::Characters, person)) {
                             throw DataFormatException("nobody has applied for work");
                         }
                     }
                     waiting[i].call.parameters = std::move(all[i].call.parameters);
                     waiting[i].applicants = std::move(all[i].applicants);
                 }
             }
         }}};
}

}  // namespace heron
