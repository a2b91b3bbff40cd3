#pragma once

#include <vector>

#include "framework/data/codec/field_stream.h"
#include "game/data/data_record_base.h"
#include "game/data/row_reader.h"

namespace heron {

// Somebody who comes as a guest, works in the shop or both.
struct CharacterRecord : DataRecordBase {
    CharacterId id;

    // Two whom the game knows by their rows.
    static constexpr CharacterId Assistant = 3;  // explains things
    // Fills in at stations, for nothing and at several at once
    static constexpr CharacterId PartTimer = 6;

    enum Flag : int32_t {
        FirstCook = 0x2,  // one of them joins with the first test kitchen
        Premium = 0x4,    // pays half as much again for amusements
        Guest = 0x8,
        SpecialFigure = 0x10,
        Applicant = 0x20,     // looks for work while he is here
        LateGrade = 0x40,     // brings more experience the later he comes
        NightVisitor = 0x80,  // together with Applicant
        NoState = 0x100,      // nothing to save
        NoAmusements = 0x200,
        StandIn = 0x400,  // nobody one knows: only looks, see `standIns`
    };

    enum State : int32_t { Unseen, Here, Lent };  // lent to a campaign

    enum Build : int32_t { Normal, Small, Stooped };

    // Skills, as indexes of `skills` and `skillTables`.
    enum Skill { Stamina, Cooking, Ideas, Speed, SkillCount };

    std::string title;
    int32_t subclass = 0;  // 1 = female
    int32_t ageClass = 0;  // 0 child, 1 young, 2 adult, 3 elderly, else none
    int32_t bodyImage = 0;
    int32_t ownPicture = -1;
    IntList clothes;
    int32_t build = Normal;
    int32_t startMoney = 0;
    int32_t startLevel = 0;
    int32_t hireCost = 0;
    int32_t startGrade = 0;
    int32_t startLoyalty = 0;
    int32_t startSpending = 0;
    int32_t startWage = 0;
    IntLists skillTables;  // for each skill its value at level 0 to 9
    int32_t checkTime = 0;
    Script unlockConditions;
    Script unlockCommands;
    std::string unlockText;
    std::string secondText;  // the same in a second shop; mostly empty
    Script hireCommands;
    std::string profile;
    Script leaveCommands;
    std::string farewellText;
    std::vector<CharacterId> standIns;  // with his title: a second and a third of him look so

    State state = Unseen;
    bool isNew = false;
    IntList skills;
    int32_t money = 0;  // what a guest brings for one visit
    int32_t level = 0;  // of an employee; shown + 1
    int32_t gradePoints = 0;
    int32_t loyalty = 0;
    int32_t spending = 0;
    int32_t wage = 0;            // a month
    int32_t loyaltyPoints = 0;   // towards the next `loyalty`
    int32_t hoursAway = 0;       // open hours since the last visit
    int32_t spendingPoints = 0;  // towards the next `spending`
    int32_t visits = 0;
    int32_t moneySpent = 0;  // in this shop, only saved

    void ParseRow(RowReader& row);
    void Reset();  // as in a new game, but still locked
    void Fields(FieldStream& fields);

    bool IsLocked() const { return state == Unseen; }
    const std::string& Introduction(bool hadShop) const {
        return hadShop && !secondText.empty() ? secondText : unlockText;
    }
    int32_t SkillOfLevel(size_t skill) const;  // what somebody of his level can do
    int32_t WageOfLevel() const;               // and earns
    int Grade() const;                         // 1 to 6, from `gradePoints`
    int EasedGrade() const;                    // the same, beginning with 2 and rising slowly

    // For the next level: a fifth more, cut to hundreds.
    static int32_t RaisedWage(int32_t wage) { return wage * 120 / 100 / 100 * 100; }

    // Place in all lists of eight looks: boy, girl, young man, young woman, man, woman, old man,
    // old woman.
    int LookIndex() const;
    const char* KindText() const;

    int LoyaltyNeed() const;   // points that lead to the next `loyalty`
    int SpendingNeed() const;  // and to the next `spending`
};

}  // namespace heron
