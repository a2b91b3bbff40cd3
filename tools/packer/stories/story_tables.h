#pragma once

#include "tools/packer/stories/names.h"
#include "tools/packer/stories/scene.h"
#include "tools/packer/text_table.h"

namespace heron {

// Makes of all scenes the tables in which the game reads them: events, conversations, words,
// messages and pages. From then on `names` knows each scene by its title, as what `tell` does.
void AddStories(const std::vector<Scene>& scenes, Names& names, Mistakes& mistakes, Tables& tables);

// Puts numbers in the place of the phrases that stand in a table's columns of scripts.
void ReadScripts(TextTable& table, const Names& names, Mistakes& mistakes);

// Writes behind the titles of new scenes the numbers by which saved games will know them; answers
// how many there were. Do this before a version goes out to players.
int RecordScenes(const std::filesystem::path& folder);

}  // namespace heron
