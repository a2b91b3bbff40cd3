/*
 * Reads the row of a guest or employee, sets the person up for a new game, streams what a save
 * keeps and derives skills, wages, grades and gauge lengths from level and points. ParseRow makes
 * sure that the skill tables can be indexed, which Reset and SkillOfLevel rely on. Reset has to
 * run before Fields, because it gives `skills` the entries that Fields then goes through.
 */
#include "game/data/character_record.h"

#include <array>

#include "framework/core/maths/motion_curve.h"

namespace heron {

namespace {

// For whom the table tells nothing.
constexpr std::array<const char*, 12> Profiles = {"Nods at the heron before coming in.",
                                                  "Has a favourite stool and defends it.",
                                                  "Counts the plates. Always comes to nine.",
                                                  "Came for the rain, stayed for the rice.",
                                                  "Says little. Eats much.",
                                                  "Knows somebody who knows the cook.",
                                                  "Folds the napkin into a boat.",
                                                  "Never takes the first plate.",
                                                  "Hums along with the lane.",
                                                  "Writes postcards and forgets to send them.",
                                                  "Smells the harbour in every soup.",
                                                  "Would like to see the menu once more."};

// Points between two levels of a gauge: 30 at first, then more and more.
int GaugeLength(int32_t level) {
    // The division cuts, so level 11 still needs 30; level 20 needs 40 and level 100 needs 840. At
    // 10000, the highest gauge level that Fields lets through, the product is 998001000 and still
    // fits into 32 bits.
    return level <= 10 ? 30 : (level - 10) * (level - 10) * 10 / 100 + 30;
}

}  // namespace

void CharacterRecord::ParseRow(RowReader& row) {
    row.Text("Name", name);
    row.Text("Title", title);
    row.Number("Subclass", subclass, {0, 1});
    row.Number("Class", ageClass);
    row.Number("BodyImage", bodyImage, {0});
    row.Number("OwnPicture", ownPicture, {-1});
    row.Numbers("Clothes", clothes, {-1});
    row.Number("Build", build, {0, 2});
    row.Number("StartMoney", startMoney, {0});
    row.Number("StartLevel", startLevel, {0, 9});
    row.Number("HireCost", hireCost, {0});
    row.Number("StartGrade", startGrade, {0, 12});
    row.Number("StartLoyalty", startLoyalty, {0, 100});
    row.Number("StartSpending", startSpending, {0, 100});
    row.Number("StartWage", startWage, {0});
    row.Groups("SkillTables", skillTables);
    row.Number("CheckTime", checkTime, {0, 5});
    row.Conditions("UnlockConditions", unlockConditions);
    row.Commands("UnlockCommands", unlockCommands);
    row.OptionalText("UnlockText", unlockText);
    row.OptionalText("SecondText", secondText);
    row.Commands("HireCommands", hireCommands);
    row.OptionalText("Profile", profile);
    row.Commands("LeaveCommands", leaveCommands);
    row.OptionalText("FarewellText", farewellText);
    row.Number("Flags", flags);

    // The first part is read below, and Reset and SkillOfLevel take values from the skill tables
    // without asking whether they are empty.
    row.Expect(!clothes.empty(), "Clothes", "needs at least one part");
    row.Expect(skillTables.size() == SkillCount, "SkillTables", "needs four lists");
    for (const IntList& table : skillTables) {
        row.Expect(!table.empty(), "SkillTables", "needs a value for the first level");
    }
    if (!row.IsGood()) {
        return;
    }
    // A first part of -1 gives way to the person's own picture, if there is one; the other parts
    // stay as the row has them.
    if (clothes[0] == -1 && ownPicture != -1) {
        clothes[0] = ownPicture;
    }
    // The choice hangs on the row number alone, so a person keeps the same line in each game: 14
    // gives 14 % 12 = 2, the one who counts the plates.
    if (profile.empty()) {
        profile = Profiles[static_cast<size_t>(id) % Profiles.size()];
    }
}

void CharacterRecord::Reset() {
    state = Unseen;
    isNew = false;
    // Emptied first, because a second Reset would otherwise append four more skills behind the old
    // ones.
    skills.clear();
    for (const IntList& table : skillTables) {
        skills.push_back(table[0]);
    }
    money = startMoney;
    level = startLevel;
    gradePoints = startGrade;
    loyalty = startLoyalty;
    spending = startSpending;
    wage = startWage;
    loyaltyPoints = 0;
    hoursAway = 1;
    spendingPoints = 0;
    visits = 0;
    moneySpent = 0;
}

void CharacterRecord::Fields(FieldStream& fields) {
    // The flag comes from the row, not from the save, so reading and writing skip the same people
    // and the stream stays in step.
    if (HasFlag(NoState)) {
        return;
    }
    fields.Int16(state, {Unseen, Lent});
    fields.Bool(isNew);
    // No count is stored: the number of skills is the one that Reset has left here.
    for (int32_t& skill : skills) {
        fields.Int16(skill);
    }
    fields.Int32(money, {0, 1000000000, true});
    fields.Int32(level, {0, 9});
    // Gauges grow with the square of their level.
    constexpr FieldStream::Range Levels{0, 10000, true};
    constexpr FieldStream::Range Many{-1000000, 1000000, true};
    fields.Int32(gradePoints, Many);
    fields.Int32(spending, Levels);
    for (int32_t* value : {&wage, &hoursAway, &spendingPoints, &visits}) {
        fields.Int32(*value, Many);
    }
    fields.Int32(loyalty, Levels);
    fields.Count(moneySpent, loyaltyPoints);

    // In old games cooks were slow and dear, and nobody ever grew tired.
    skills[Stamina] = std::min(skills[Stamina], SkillOfLevel(Stamina));
    // SkillOfLevel and WageOfLevel go by `level`, so these corrections must follow its field.
    // Speed can only rise here, stamina and wage can only fall.
    skills[Speed] = std::max(skills[Speed], SkillOfLevel(Speed));
    wage = std::min(wage, WageOfLevel());
}

int32_t CharacterRecord::SkillOfLevel(size_t skill) const {
    const IntList& values = skillTables[skill];
    // A table may be shorter than the ten levels; its last value then holds for the rest. With
    // three values, level 9 gets the third.
    return values[std::min<size_t>(level, values.size() - 1)];
}

int32_t CharacterRecord::WageOfLevel() const {
    int32_t earned = startWage;
    // Each raise is cut to hundreds before the next one, so the steps can't be merged into one
    // factor: 1000 becomes 1200, 1400 and then 1600 after three levels. At or below the start
    // level the wage stays `startWage`.
    for (int32_t reached = startLevel; reached < level; reached++) {
        earned = RaisedWage(earned);
    }
    return earned;
}

int CharacterRecord::Grade() const {
    int grade = 1;
    // Each threshold reached adds one: 7 points pass 1, 3 and 6 and give grade 4, while 0 points
    // give 1 and 11 give 6.
    for (const int32_t points : {1, 3, 6, 9, 11}) {
        grade += gradePoints >= points;
    }
    return grade;
}

int CharacterRecord::EasedGrade() const {
    return MotionCurve::EaseInt(2, 20, 100, Grade(), 0);
}

int CharacterRecord::LookIndex() const {
    // An adult woman is 1 + 2 * 2 = 5. Anybody without one of the four ages gets 2, the young man,
    // whatever the subclass.
    return ageClass >= 0 && ageClass <= 3 ? subclass + 2 * ageClass : 2;
}

const char* CharacterRecord::KindText() const {
    if (subclass == 1) {
        // There is no word of her own for a young woman: any age class but 0 makes her an adult
        // here.
        return ageClass == 0 ? "Girl" : "Adult";
    }
    return ageClass == 0 ? "Boy" : ageClass == 1 ? "Youth" : "Adult";
}

int CharacterRecord::LoyaltyNeed() const {
    // The gauge's level is `loyalty` itself; `loyaltyPoints` is what gets measured against the
    // result.
    return GaugeLength(loyalty);
}
int CharacterRecord::SpendingNeed() const {
    return GaugeLength(spending);
}

}  // namespace heron
