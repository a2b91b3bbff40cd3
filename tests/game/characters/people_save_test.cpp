/*
 * Writes a test floor into numbered sections of bytes, loads them into a second floor and checks
 * that both are alike and go on alike. One description of the fields serves both directions: a
 * FieldStream over a ByteWriter saves, one over a ByteReader loads. Save and Load below fix the
 * order in which the parts are handled, and the tests on top of them cover exact action codes,
 * wrong numbers, damaged bytes and data from old games. Bad data must end in an exception or in a
 * floor that can be played on.
 */
#include <gtest/gtest.h>

#include "framework/data/codec/data_format_exception.h"
#include "game/data/pose.h"
#include "game/data/record_keeper.h"
#include "tests/game/characters/test_floor.h"

namespace heron {
namespace {

constexpr int PersonsSection = 1;

// What a save holds: state words, event counts and account numbers as they are, and the rest as
// bytes by section number. The defaulted comparison covers every member, so one differing byte
// shows.
struct SavedFloor {
    std::vector<int32_t> words;
    std::vector<int32_t> eventCounts;
    std::vector<int64_t> longs;
    std::map<int, Bytes> sections;

    bool operator==(const SavedFloor&) const = default;
};

// Asks each owner for its sections and runs those with the given number. Whether this reads or
// writes depends only on the stream. A number that nobody owns does nothing and leaves a saved
// section empty.
void RunSection(TestFloor& floor, int number, FieldStream& fields) {
    for (const std::vector<SavedSection>& sections :
         {floor.notices.Sections(), floor.accounts.Sections(), floor.keeper.Sections(),
          floor.dishes.Sections(), floor.map.Sections(), floor.people.Sections()}) {
        for (const SavedSection& section : sections) {
            if (section.number == number) {
                section.fields(fields);
            }
        }
    }
}

SavedFloor Save(TestFloor& floor) {
    SavedFloor saved{floor.words.values, floor.events.counts, floor.accounts.longs, {}};
    floor.dishes.BeginSave();
    // The order differs from the one in Load, but both lists must name the same sections: Load
    // throws from at() for a number that was not saved here.
    for (const int number :
         {6, 2, 1, 3, 4, 5, 7, 10, 8, 11, 12, 17, 18, 26, 20, 24, 21, 22, 13, 23, 19, 27, 28}) {
        ByteWriter bytes;
        FieldStream fields(bytes);
        RunSection(floor, number, fields);
        saved.sections[number] = std::move(bytes).ToArray();
    }
    return saved;
}

void Load(TestFloor& floor, const SavedFloor& saved) {
    // The plain numbers go in before the sections, as some fields are read differently depending
    // on a state word. FinishLoad comes last, when everything that people and dishes can refer to
    // is there.
    floor.map.Begin(SourceMap(), false);
    floor.words.values = saved.words;
    floor.events.counts = saved.eventCounts;
    floor.accounts.longs = saved.longs;
    for (const int number :
         {28, 27, 6, 2, 7, 5, 1, 3, 4, 8, 11, 12, 26, 17, 18, 20, 24, 21, 22, 13, 23, 10, 19}) {
        ByteReader bytes(saved.sections.at(number));
        FieldStream fields(bytes);
        RunSection(floor, number, fields);
        // Bytes left over mean that reader and writer disagree about the fields, so they are an
        // error too.
        fields.ExpectEnd();
    }
    floor.dishes.FinishLoad();
    floor.people.FinishLoad();
}

// A busy shop with a bit of everything.
void Furnish(TestFloor& floor) {
    floor.words[StateWord::Month] = 6;
    floor.map.PlaceObject(FurnitureType::Bench, 2, {14, 11}, true);
    floor.map.PlaceObject(28, 0, {15, 8}, true);
    floor.map.PlaceObject(FurnitureType::KitchenStation, 2, {10, 8}, true);
    floor.map.PlaceObject(FurnitureType::SingingStage, 0, {15, 13});
}

TEST(PeopleSave, ALoadedShopGoesOnAsTheSavedOne) {
    TestFloor floor(5);
    Furnish(floor);
    // The first floor plays on from round to round, so each of the 12 saves catches people in the
    // middle of other actions.
    for (int round = 0; round < 12; round++) {
        floor.Tick(701);
        const SavedFloor saved = Save(floor);
        TestFloor other;
        Load(other, saved);
        ASSERT_TRUE(Save(other) == saved) << round;

        // The random source is not part of SavedFloor. Without this copy the two floors would draw
        // different numbers and part ways even after a perfect load.
        other.random = floor.random;
        floor.Tick(900);
        other.Tick(900);
        ASSERT_TRUE(Save(other) == Save(floor)) << round;
    }
}

Bytes BytesOf(std::vector<int32_t> numbers) {
    ByteWriter bytes;
    FieldStream fields(bytes);
    fields.List(numbers, [&](int32_t& number) { fields.Int32(number); });
    return std::move(bytes).ToArray();
}

// Loads an action the way a saved game does, including the check that nothing is left over.
Action LoadAction(const std::vector<int32_t>& numbers) {
    const Bytes saved = BytesOf(numbers);
    ByteReader bytes(saved);
    FieldStream fields(bytes);
    Action action;
    action.Fields(fields);
    fields.ExpectEnd();
    return action;
}

// Saved games hold an action as its code and the numbers behind it, which must never change.
TEST(PeopleSave, ActionsKeepTheirNumbers) {
    // Takes a copy, because Fields also serves for loading and so needs an action that it may
    // change.
    const auto save = [](Action action) {
        ByteWriter bytes;
        FieldStream fields(bytes);
        action.Fields(fields);
        return std::move(bytes).ToArray();
    };
    // The first number is the code of the action. Fields not named on the left must come out with
    // their defaults, as the 0 and -1 behind the corner walk do.
    const std::vector<std::pair<Action, std::vector<int32_t>>> cases{
        {act::Walk{{-60, 390}, 2}, {0, -60, 390, 2}},
        {act::WalkRoundCorner{{5, 6}}, {1, 5, 6, 0, -1}},
        {act::Turn{Direction::Left}, {4, Direction::Left, 0}},
        {act::SetActivity{Agent::Resting}, {5, Agent::Resting, 1}},
        {act::Say{Balloon::Yum, 20, 5}, {9, static_cast<int32_t>(Balloon::Yum), 20, 5}},
        {act::JoinLine{200, 1}, {12, 200, 1}},
        {act::RunCommand{{7, 8, 9}}, {21, 7, 8, 9}},
        {act::Stay{3, 90, 50, 30, true}, {23, 3, 90, 50, 30, 1}},
        {act::AwaitOrder{}, {25, 0, 0, -1}},
        {act::GoToCell{2, {3, 4}, 200}, {30, 2, 3, 4, 0, 200, -1, -1}},
        {act::Cook{8, true}, {36, 8, 1}},
        {act::Pay{1, act::Pay::Few}, {40, 1, 2}},
        {act::Sparkle{-1, 1, 5}, {48, -1, 1, 5, 0}},
        {act::EndRest{4}, {49, 4, 0}},
        {act::GoToExit{}, {51}},
    };
    for (const auto& [action, numbers] : cases) {
        EXPECT_EQ(save(action), BytesOf(numbers)) << numbers[0];
        EXPECT_EQ(save(LoadAction(numbers)), BytesOf(numbers)) << numbers[0];
    }
    // Old games have no delay behind the balloon, so the missing last number must be read as 0.
    EXPECT_EQ(std::get<act::Say>(LoadAction({9, 1, 20})).delay, 0);  // from an old game
    // Refused are an empty list, codes below 0 and past the last one, a walk with one number
    // missing and a turn to a direction that does not exist.
    for (const std::vector<int32_t>& wrong :
         std::vector<std::vector<int32_t>>{{}, {-1}, {52}, {0, 1, 2}, {4, 109, 0}}) {
        EXPECT_THROW(LoadAction(wrong), DataFormatException);
    }
}

TEST(PeopleSave, ActionsWithWrongNumbersAreRefusedOrPlayedOn) {
    TestFloor floor(5);
    Furnish(floor);
    floor.OpenShop();
    Facility& bench = *floor.map.PlaceObject(FurnitureType::Bench, 0, {11, 10}, true);
    ASSERT_NE(floor.map.lanes.CounterOf(bench), nullptr) << "somebody could take it for a station";
    Agent& guest = floor.SpawnWalkIn();
    Agent& cook = *floor.StaffAt(FurnitureType::KitchenStation);
    // Lets one person play a loaded action for three ticks at a bench where a station or seat
    // might be expected. Assigning actions drops what an earlier round left, and the Save at the
    // end shows that the floor can still be written.
    const auto play = [&](Agent& person, const std::vector<int32_t>& numbers) {
        person.target = person.seat = &bench;
        person.actions = {LoadAction(numbers)};
        for (int tick = 0; tick < 3; tick++) {
            person.Step(floor.shop);
            ASSERT_TRUE(person.speech.icon >= -1 && person.speech.icon < BalloonCount);
            ASSERT_TRUE(person.animation >= -1 && person.animation < Pose::Count);
        }
        Save(floor);
    };
    int refused = 0;
    // Taken from the variant itself, so a new kind of action is tried without a change here.
    constexpr int32_t Codes = std::variant_size_v<Action::variant>;
    for (int32_t code = 0; code < Codes; code++) {
        for (size_t place = 1; place < 8; place++) {
            for (const int32_t wrong : {-1000000, -2, 3, 100, 1000000}) {
                std::vector<int32_t> numbers{code, 1, 11, 10, 1, 1, 1, 1};  // at the bench
                numbers[place] = wrong;
                SCOPED_TRACE(testing::PrintToString(numbers));
                try {
                    // If the guest's numbers are refused the cook is skipped, and the round counts
                    // once. Any other exception is not caught and fails the test.
                    play(guest, numbers);
                    play(cook, numbers);
                } catch (const DataFormatException&) {
                    refused++;
                }
            }
        }
    }
    EXPECT_GT(refused, 50);
}

TEST(PeopleSave, DamageIsRefusedOrPlayedOn) {
    TestFloor good(5);
    Furnish(good);
    good.Tick(2500);
    const SavedFloor saved = Save(good);
    RandomSource random(3);
    int refused = 0;
    for (int round = 0; round < 300; round++) {
        SavedFloor damaged = saved;
        // Half of the rounds damage the people, a quarter each the sections 3 and 21.
        const std::array<int, 4> sections{PersonsSection, PersonsSection, 3, 21};
        Bytes& bytes = damaged.sections.at(sections[static_cast<size_t>(round % 4)]);
        // Overwrites one to three bytes. The fixed seed above makes every run damage the same
        // places, so a failure can be repeated.
        for (int i = random.NextInt(3); i >= 0 && !bytes.empty(); i--) {
            bytes[static_cast<size_t>(random.NextInt(static_cast<int32_t>(bytes.size())))] =
                static_cast<uint8_t>(random.NextInt(256));
        }
        TestFloor floor;
        try {
            Load(floor, damaged);
            floor.Tick(100);
        } catch (const std::runtime_error&) {
            refused++;
        }
    }
    EXPECT_GT(refused, 50);
}

TEST(PeopleSave, WhoHadLeftWaitsForNoSeat) {
    TestFloor floor;
    SavedFloor saved = Save(floor);
    // A list with one entry, -1, which points to nobody. It must be dropped, or the shop would go
    // on waiting for a guest who is not there.
    saved.sections.at(3) = {0, 0, 0, 1, 0xff, 0xff, 0xff, 0xff};
    Load(floor, saved);
    EXPECT_FALSE(floor.people.IsAnybodyWaitingForSeat());
}

TEST(PeopleSave, OnlyALaneIsASeat) {
    TestFloor floor;
    // Gives him a reception where his seat belongs, which the loader must refuse.
    floor.people.SpawnAgent(Agent::Guest, 0).nextTarget =
        floor.map.FacilitiesOfKind(FurnitureType::Reception).front();
    TestFloor other;
    EXPECT_THROW(Load(other, Save(floor)), DataFormatException);
}

TEST(PeopleSave, OldPositionsAreWholeNumbers) {
    TestFloor floor;
    Agent& guest = floor.people.SpawnAgent(Agent::Guest, 0);
    guest.SetPosition(Direction::Right, {-120, 420});
    SavedFloor saved = Save(floor);
    Bytes& bytes = saved.sections.at(PersonsSection);
    // Behind the number of people and his id, character and group stand two floats.
    constexpr size_t Position = 4 + 4 + 2 + 1;
    ByteWriter old;
    FieldStream fields(old);
    // Old games hold positions as whole numbers in ten-thousandths, so -120 becomes -1200000. They
    // take four bytes each like the floats, so writing over them moves nothing behind.
    int32_t x = -120 * 10000;
    int32_t y = 420 * 10000;
    fields.Int32(x, y);
    std::ranges::copy(std::move(old).ToArray(), bytes.begin() + Position);
    // This word makes the loader read whole numbers, and loading has to clear it, since the next
    // save holds floats again.
    saved.words[static_cast<size_t>(StateWord::OldPositions)] = 1;

    TestFloor other;
    Load(other, saved);
    EXPECT_EQ(other.people.Guests().at(0)->Position(), (IntPoint{-120, 420}));
    EXPECT_EQ(other.words[StateWord::OldPositions], 0);
}

}  // namespace
}  // namespace heron
