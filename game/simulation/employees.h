#pragma once

#include <vector>

#include "game/characters/shop.h"
#include "game/data/character_record.h"
#include "game/data/saved_section.h"

namespace heron {

class Agent;
class Facility;

// Those who work for the shop, by their characters. An employee without a station is paid and not
// on the floor.
class Employees {
  public:
    explicit Employees(Shop& allParts) : shop(allParts) {}

    void Reset() { list.clear(); }

    const std::vector<CharacterId>& List() const {
        return list;
    }  // in the order in which they came
    bool IsEmployed(CharacterId character) const;
    bool IsFull() const;  // somebody has to go before another one can come

    // People who look for work: mostly of this grade, 1 to 6, some of the next above and below.
    std::vector<CharacterId> PickCandidates(int32_t grade, int32_t count);

    // False, and nothing happens, when the shop is full or cannot pay, or he does not look for
    // work.
    bool HireStaff(CharacterId character);

    // The only developer of a dish cannot leave, nor can somebody who is lent out.
    bool CanSpare(CharacterId character) const;
    bool DismissStaff(CharacterId character);
    bool IsOnlyDeveloper(CharacterId character) const;

    // Lends somebody to a campaign, and brings him back a level higher.
    void Lend(CharacterId character);
    void BringBack(CharacterId character);
    int32_t TicksAway(CharacterId character) const;  // until his course ends; 0: he is on none
    std::vector<CharacterId> Lent() const;

    // Gives a station its worker. When he had another one the two change places.
    void AssignWorker(Facility& station, CharacterId character);

    // Finds workers: the best free employee for each station that has just come into use.
    // Receptions and kitchen stations are never without one; the part-timer fills in there. With
    // the first test kitchen comes a cook.
    void ServeStations();

    // A visitor who comes by night where a stone heron stands, and then looks for work. The index
    // remembers him for all later games.
    void WelcomeNightVisitor(SaveIndex& index);

    // Whoever has a place on the floor; null for the others.
    Agent* FindAgent(CharacterId character) const;
    // The same, but he comes when he is not there. He is at home until he has work.
    Agent& CallAgent(CharacterId character);

    // Nobody would cook for the lanes while these people are away from their stations.
    bool AreLastCooks(const std::vector<CharacterId>& people) const;

    // What several people can do together: the best counts in full, the others less.
    int32_t TeamScore(const std::vector<CharacterId>& characters,
                      CharacterRecord::Skill skill) const;
    int32_t TeamRating() const;  // of all employees, by their cooking

    std::vector<SavedSection> Sections();

  private:
    CharacterRecord& Record(CharacterId character) const {
        return shop.records.characters[character];
    }
    bool LooksForWork(const CharacterRecord& record) const;
    CharacterId FindFreeEmployee() const;
    void FindWorker(Facility& station);
    void WelcomeFirstCook();

    Shop& shop;
    std::vector<CharacterId> list;
};

}  // namespace heron
