/*
 * Turns scenes into rows of the tables and their phrases into scripts of numbers. StoryWriter goes
 * over the scenes twice: first each gets an event number and a command under its title, then its
 * event is written with conditions and commands. ReadScripts does the same for phrases in the
 * columns of a given table, and RecordScenes writes new event numbers back into the sources.
 * Mistakes are gathered on the way, and what could not be read is left out or replaced by -1, so
 * the tables count only if there were none.
 */
#include "tools/packer/stories/story_tables.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "framework/core/bytes/whole_file.h"
#include "framework/core/text/text_util.h"
#include "game/data/script_forms.h"
#include "game/data/small_records.h"
#include "tools/packer/stories/vocabulary.h"

namespace heron {

namespace {

using Kind = Scene::Line::Kind;

// When the conditions of a scene are tried.
enum CheckTime : int32_t { ByOthers = 0, EachHour = 1, EachWeek = 2, EachMonth = 3 };

std::string ToText(const Script& script) {
    std::string text;
    for (const std::vector<int32_t>& step : script) {
        // Numbers are divided by commas and steps by semicolons: {{1, 2}, {3}} becomes `1,2;3`.
        for (size_t i = 0; i < step.size(); i++) {
            text += (i > 0 ? "," : text.empty() ? "" : ";") + std::to_string(step[i]);
        }
    }
    return text;
}

// The phrases of one line as a script. What nobody understands goes to the mistakes.
Script ReadPhrases(const std::vector<std::string>& phrases, bool areConditions, const Names& names,
                   const std::function<void(const std::string&)>& refuse) {
    Script script;
    for (const std::string& phrase : phrases) {
        try {
            // A condition can give several steps, a command gives one. A phrase that throws is
            // left out and the next one is still read, so all bad phrases of a line are told at
            // once.
            const Script steps =
                areConditions ? ReadCondition(phrase, names) : Script{ReadCommand(phrase, names)};
            script.insert(script.end(), steps.begin(), steps.end());
        } catch (const std::invalid_argument& error) {
            refuse(error.what());
        }
    }
    return script;
}

// The events of scenes, by their place in the list. Saved games know a scene by its event, so one
// with a number keeps it, and new ones come behind the last. Talks come last: nobody saves them.
std::vector<int32_t> NumberEvents(const std::vector<Scene>& scenes, const Names& names,
                                  Mistakes& mistakes) {
    // -1 means that there is no number yet. None is left at the end, and AddEvent relies on that.
    std::vector<int32_t> events(scenes.size(), -1);
    std::map<int32_t, std::string> titles;
    for (size_t i = 0; i < scenes.size(); i++) {
        const Scene& scene = scenes[i];
        try {
            // For a scene that the game calls, the number comes from `names`; one in its title is
            // not used.
            events[i] = !scene.GameCall().empty()
                            ? names.Find("call of the game", scene.GameCall()).at(0)
                            : scene.number.value_or(-1);
        } catch (const std::invalid_argument& error) {
            mistakes.Add(scene.place, error.what());
        }
        if (events[i] < -1 || events[i] >= EventRecord::Most) {
            mistakes.Add(scene.place, "numbers end at " + std::to_string(EventRecord::Most - 1));
            // Back to -1, so that the scene still gets a number below and the work can go on to
            // find more mistakes.
            events[i] = -1;
        }
        if (events[i] >= 0) {
            const auto [other, isNew] = titles.emplace(events[i], scene.title);
            if (!isNew) {
                mistakes.Add(scene.place,
                             "'" + scene.title + "' has the number of '" + other->second + "'");
            }
        }
    }
    // The map is sorted, so its last key is the highest number in use. With one scene at 4, then a
    // talk and a new scene, the new scene gets 5 and the talk 6. Gaps are not filled, since saved
    // games may know a gap as a scene that is gone.
    int32_t next = titles.empty() ? 0 : titles.rbegin()->first + 1;
    for (const bool areTalks : {false, true}) {
        for (size_t i = 0; i < scenes.size(); i++) {
            if (events[i] < 0 && scenes[i].IsTalk() == areTalks) {
                events[i] = next++;
            }
        }
    }
    return events;
}

// Holds the scene being written in `scene`, which most of the private methods read. Write must set
// it before it calls them.
class StoryWriter {
  public:
    StoryWriter(Names& allNames, Mistakes& allMistakes, Tables& allTables)
        : names(allNames), mistakes(allMistakes), tables(allTables) {
        // Each table starts anew, replacing one of the same name. Rows are put together by
        // position elsewhere in this class, so their order must follow these columns.
        tables["conversations"] = {"conversations", {"Speaker", "Next", "Lines"}, {}, {}};
        tables["words"] = {"words", {"Text"}, {}, {}};
        tables["messages"] = {"messages", {"Text"}, {}, {}};
        tables["pages"] = {"pages", {"Pages"}, {}, {}};
        tables["events"] = {
            "events", {"Id", "Name", "Repeats", "CheckTime", "Conditions", "Commands"}, {}, {}};
    }

    void Write(const std::vector<Scene>& scenes) {
        const std::vector<int32_t> events = NumberEvents(scenes, names, mistakes);
        // Every title has to be in `names` before AddEvent reads the first phrase, since a phrase
        // may speak of a scene further down in the list.
        for (size_t i = 0; i < scenes.size(); i++) {
            scene = &scenes[i];
            // A talk is written to the conversations here and keeps the command that starts it.
            // Other scenes are reached by posting their event.
            const auto command = scene->IsTalk() ? AddTalk(0, scene->lines.size())
                                                 : std::vector{+Command::PostEvent, events[i]};
            if (!names.Add("scene", scene->title, command)) {
                mistakes.Add(scene->place, "there is a second scene '" + scene->title + "'");
            }
            if (!scene->number && !scene->IsTalk() && scene->GameCall().empty() && WasTold()) {
                mistakes.Add(scene->place, "'" + scene->title + "' has lost its number" +
                                               FreeNumbers(events) +
                                               "; without it saved games tell it again");
            }
        }
        for (size_t i = 0; i < scenes.size(); i++) {
            scene = &scenes[i];
            AddEvent(events[i]);
        }
    }

  private:
    // Whether most of its speeches are among the texts of older versions.
    bool WasTold() const {
        // `isOld` looks into the table without asking whether it exists. That works because the
        // return below tests for the end first and stops there.
        const auto terms = tables.find("terms");
        const auto isOld = [&](const Scene::Line& line) {
            return std::ranges::count(terms->second.rows,
                                      std::vector<std::string>{"conversations", line.text}) > 0;
        };
        return terms != tables.end() &&
               std::ranges::count_if(scene->lines, isOld) * 2 > std::ssize(scene->lines);
    }

    static std::string FreeNumbers(const std::vector<int32_t>& events) {
        std::string all;
        // For the events 0, 1 and 4 this gives `, #2 or #3`. The list must not be empty, or there
        // is no highest number; Write calls this only while it goes over a scene.
        for (int32_t number = 1; number < std::ranges::max(events); number++) {
            if (std::ranges::count(events, number) == 0) {
                all += (all.empty() ? ", #" : " or #") + std::to_string(number);
            }
        }
        return all;
    }

    int32_t AddRow(const char* name, const SourcePlace& place, std::vector<std::string> row) {
        TextTable& table = tables[name];
        // Rows and places grow together, because mistakes in a row are reported at the place with
        // the same index. The index that comes back is what commands refer to.
        table.rows.push_back(std::move(row));
        table.places.push_back(place);
        return static_cast<int32_t>(table.rows.size()) - 1;
    }

    // ---- What is shown ----

    // The lines from first to end. Whoever has two of them goes on speaking.
    std::vector<int32_t> AddTalk(size_t first, size_t end) {
        // Taken before a row is added, this is where the talk begins. In an empty table, two
        // speeches of Plum and one of Bob give row 0 with both of Plum's texts and Next 1, then
        // row 1 with Bob's text and Next -1, which ends the talk.
        const auto row = static_cast<int32_t>(tables["conversations"].rows.size());
        for (size_t i = first; i < end; i++) {
            const Scene::Line& line = scene->lines[i];
            if (i > first && line.name == scene->lines[i - 1].name) {
                tables["conversations"].rows.back().push_back(line.text);
                continue;
            }
            if (i > first) {
                std::vector<std::string>& before = tables["conversations"].rows.back();
                // The size is the index that the next AddRow will use, so this has to come before
                // it.
                before[1] = std::to_string(tables["conversations"].rows.size());
            }
            AddRow("conversations", line.place,
                   {std::to_string(FindSpeaker(line)), "-1", line.text});
        }
        return {scene->isLesson ? Command::Teach : Command::Talk, row};
    }

    int32_t FindSpeaker(const Scene::Line& line) {
        try {
            // Somebody is a speaker without a person. An unknown name also gives -1, but with a
            // mistake, so that the row exists and the indexes of the others hold.
            return line.name == "Somebody" ? -1 : names.Find("person", line.name).at(0);
        } catch (const std::invalid_argument& error) {
            mistakes.Add(line.place, error.what());
            return -1;
        }
    }

    std::vector<int32_t> AddPictures(size_t first, size_t end) {
        std::vector<std::string> pages;
        for (size_t i = first; i < end; i++) {
            const Scene::Line& line = scene->lines[i];
            try {
                // Each picture is one field of a single row, number and text divided by ^: picture
                // 3 with `A boat` is `3^A boat`.
                pages.push_back(std::to_string(names.Find("picture", line.name).at(0)) + "^" +
                                line.text);
            } catch (const std::invalid_argument& error) {
                mistakes.Add(line.place, error.what());
            }
        }
        return {Command::ShowPictures, AddRow("pages", scene->lines[first].place, pages)};
    }

    int32_t AddMessage(size_t first, size_t end) {
        std::vector<std::string> paragraphs;
        for (size_t i = first; i < end; i++) {
            paragraphs.push_back(scene->lines[i].text);
        }
        const std::string text = TextUtil::Join(paragraphs, "\n\n");
        // Line breaks are written as a backslash and an n, those between paragraphs and those
        // within a text alike, so no real one stays in the field.
        return AddRow("messages", scene->lines[first].place,
                      {TextUtil::Replace(text, "\n", "\\n")});
    }

    // ---- What happens ----

    Script ReadCommands() {
        Script commands;
        const std::vector<Scene::Line>& lines = scene->lines;
        // `end` is always at least one past `first`, so the loop moves on even if a line is
        // refused.
        for (size_t first = 0, end = 0; first < lines.size(); first = end) {
            const Scene::Line& line = lines[first];
            end = first + 1;
            if (line.kind == Kind::Then) {
                const Script more = ReadPhrases(
                    SplitPhrases(line.text), false, names,
                    [&](const std::string& reason) { mistakes.Add(line.place, reason); });
                commands.insert(commands.end(), more.begin(), more.end());
                continue;
            }
            if (line.kind == Kind::Word) {
                // The text for {0} is hung on the command just before it, so that must be a talk.
                // Two such lines add two indexes in their order: {Talk, 5} becomes {Talk, 5, 2, 3}
                // if the words stand in rows 2 and 3.
                if (commands.empty() || !Command::IsTalk(commands.back()[0])) {
                    mistakes.Add(line.place, "nobody has just spoken of {0}");
                } else {
                    commands.back().push_back(AddRow("words", line.place, {line.text}));
                }
                continue;
            }
            // Neighbours of one kind become one command: three speeches are one talk, two notes
            // one message. An action or a word between them starts a new one.
            while (end < lines.size() && lines[end].kind == line.kind) {
                end++;
            }
            if (line.kind == Kind::Speech) {
                commands.push_back(AddTalk(first, end));
            } else if (line.kind == Kind::Picture) {
                commands.push_back(AddPictures(first, end));
            } else {
                // Notes and letters share the table of messages; only the command tells them
                // apart.
                commands.push_back(
                    {line.kind == Kind::Note ? Command::ShowMessage : Command::ShowPages,
                     AddMessage(first, end)});
            }
        }
        return commands;
    }

    void AddEvent(int32_t event) {
        int32_t checkTime = ByOthers;
        bool repeats = false;
        std::vector<std::string> when;
        // The talk was already written in the first pass, so its command is looked up.
        // ReadCommands would add its rows a second time.
        Script commands =
            scene->IsTalk() ? Script{names.Find("scene", scene->title)} : ReadCommands();
        // Scenes that are told or called by the game have no conditions and wait for others, so
        // they keep ByOthers and do not repeat.
        if (!scene->IsTold() && scene->GameCall().empty()) {
            when = SplitPhrases(scene->when);
            // Takes the phrase out of `when` and tells whether it was there. These phrases are
            // about time and order, and must be gone before the rest is read as conditions.
            const auto take = [&](const char* phrase) { return std::erase(when, phrase) > 0; };
            checkTime = take("again each week")    ? EachWeek
                        : take("again each month") ? EachMonth
                                                   : EachHour;
            repeats = checkTime != EachHour;
            // It waits until nobody talks, and the next one waits for it. Who speaks of what the
            // player did waits only for his like: a game that was saved long ago has many to hear.
            if (take("soon")) {
                when.push_back("not mark answer");
                commands.push_back(ReadCommand("tell No answer for a while", names));
            } else if (!take("at once")) {
                when.push_back("not quiet");
                commands.push_back(ReadCommand("quiet", names));
            }
        }
        const Script conditions = ReadPhrases(when, true, names, [&](const std::string& reason) {
            mistakes.Add(scene->whenPlace, reason);
        });

        // The number of a scene that is no more belongs to nobody.
        TextTable& events = tables["events"];
        // An event's number is also its row, so the table is filled up to it: if 3 comes first,
        // rows 0 to 3 are added and row 3 is written over below. A negative number would become a
        // huge size here, which is why NumberEvents leaves none.
        while (events.rows.size() <= static_cast<size_t>(event)) {
            AddRow("events", {}, {std::to_string(events.rows.size()), "", "0", "0", "", ""});
        }
        events.rows[static_cast<size_t>(event)] = {std::to_string(event), scene->title,
                                                   repeats ? "1" : "0",   std::to_string(checkTime),
                                                   ToText(conditions),    ToText(commands)};
        // The row may have been added as an empty one without a place, so the place is set
        // together with it.
        events.places[static_cast<size_t>(event)] = scene->place;
    }

    // All three belong to the caller. `names` is not const, because Write adds the scenes to it.
    Names& names;
    Mistakes& mistakes;
    Tables& tables;
    const Scene* scene = nullptr;  // that is being written
};

}  // namespace

void AddStories(const std::vector<Scene>& scenes, Names& names, Mistakes& mistakes,
                Tables& tables) {
    // Afterwards `names` knows the scenes by their titles, for whoever reads phrases with it next.
    StoryWriter(names, mistakes, tables).Write(scenes);
}

void ReadScripts(TextTable& table, const Names& names, Mistakes& mistakes) {
    for (size_t column = 0; column < table.columns.size(); column++) {
        const bool areConditions = table.columns[column].ends_with("Conditions");
        if (!areConditions && !table.columns[column].ends_with("Commands")) {
            continue;
        }
        for (size_t row = 0; row < table.rows.size(); row++) {
            std::string& field = table.rows[row][column];
            // The script takes the place of the phrases in the same field, so a table can be read
            // only once: a second time, the numbers would be taken for phrases.
            field = ToText(ReadPhrases(
                SplitPhrases(field), areConditions, names,
                [&](const std::string& reason) { mistakes.Add(table.places[row], reason); }));
        }
    }
}

int RecordScenes(const std::filesystem::path& folder) {
    Mistakes mistakes;
    Names names;
    AddFixedNames(names);
    const std::vector<Scene> scenes = ReadScenes(folder, mistakes);
    const std::vector<int32_t> events = NumberEvents(scenes, names, mistakes);
    // This must come before the first file is written, so that a mistake in reading or numbering
    // leaves all sources as they were.
    mistakes.Throw();
    int recorded = 0;
    for (size_t i = 0; i < scenes.size(); i++) {
        const Scene& scene = scenes[i];
        // A talk must not get its number written down, for with a number it would be a talk no
        // longer. Calls of the game have theirs from `names`.
        if (scene.IsTalk() || scene.number || !scene.GameCall().empty()) {
            continue;
        }
        const std::filesystem::path file = folder / scene.place.file;
        // The file is read anew for each scene, or the number just added to another scene of the
        // same file would be lost. Numbers only lengthen a title's line, so the places of later
        // scenes stay right.
        std::vector<std::string> lines =
            TextUtil::SplitLines(AsText(WholeFile::Read(file).value()));
        // Places count lines from 1, the vector from 0.
        lines.at(static_cast<size_t>(scene.place.line) - 1) += " #" + std::to_string(events[i]);
        WholeFile::Write(file, AsBytes(TextUtil::Join(lines, "\n") + "\n"));
        recorded++;
    }
    return recorded;
}

}  // namespace heron
