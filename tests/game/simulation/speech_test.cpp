#include "game/simulation/speech.h"

#include <gtest/gtest.h>

#include "game/data/record_keeper.h"
#include "tests/game/simulation/test_world.h"

using namespace heron;

namespace {

// What is said because of all that was posted, each line behind the name of its speaker.
std::vector<std::string> HearPosted(TestWorld& world) {
    world.scripts.RunPosted();
    std::vector<std::string> heard;
    while (const std::optional<ScreenRequest> request = world.notices.OpenRequest()) {
        for (const Speech& speech : SpeechesOf(*request, world.records, "Grey Heron")) {
            for (const std::string& line : speech.lines) {
                heard.push_back(world.records.characters[speech.speaker].name + ": " + line);
            }
        }
    }
    return heard;
}

std::vector<std::string> Hear(TestWorld& world, int event, const std::string& text = {}) {
    world.events.PostEvent(event, text);
    return HearPosted(world);
}

}  // namespace

TEST(Speeches, SpeakersAndNamesAreThoseOfTheirEvent) {
    using Lines = std::vector<std::string>;
    TestWorld world;
    world.records.conversations = {{3, 1, {"{0}!", "{1} of {0}"}}, {-1, -1, {"I am here."}}};
    world.records.words = {"Soup at {0}. ", "Rice."};
    world.records.events[300].commands = {{2, 0}};
    world.records.events[301].commands = {{2, 0, 0, 1}};
    world.events.SetSubject(7);
    EXPECT_EQ(Hear(world, 300, JoinValues({"Cup", "Gold"})),
              (Lines{"Juno: Cup!", "Juno: Gold of Cup", "Greta: I am here."}));
    EXPECT_EQ(Hear(world, 300, "Cup")[1], "Juno:  of Cup") << "saved when it had one value";
    EXPECT_EQ(Hear(world, 301)[0], "Juno: Soup at Grey Heron. Rice.!");

    // Two who say something in the same tick keep their words.
    world.records.events[300].commands = {{2, 1}};
    world.events.SetSubject(7);
    world.events.PostEvent(300);
    world.events.SetSubject(2);
    EXPECT_EQ(Hear(world, 300), (Lines{"Greta: I am here.", "Pim: I am here."}));

    world.records.contests[1].unlockMessage = {0, {"The {0}!"}};
    world.records.contests[1].unlockCommands = {{30}};
    world.keeper->Unlock(world.records.contests[1]);
    world.scripts.RunPosted();
    const ScreenRequest own = *world.notices.OpenRequest();
    const std::vector<Speech> speeches = SpeechesOf(own, world.records, "Grey Heron");
    EXPECT_EQ(speeches.at(0).lines, Lines{"The " + world.records.contests[1].name + "!"});
}

TEST(Speeches, EmployeesMayComeAndGoWithTheirOwnWords) {
    constexpr int32_t Mats = 4;
    TestWorld world;
    world.records.conversations = {{-1, -1, {"Rice."}}, {-1, -1, {"..."}}};
    world.records.characters[Mats].hireCommands = {{2, 0}};
    world.records.characters[Mats].leaveCommands = {{2, 1}};
    EXPECT_TRUE(world.employees.HireStaff(Mats));
    EXPECT_EQ(HearPosted(world), std::vector<std::string>{"Mats: Rice."});
    EXPECT_TRUE(world.employees.DismissStaff(Mats));
    EXPECT_EQ(HearPosted(world), std::vector<std::string>{"Mats: ..."});
}
