#pragma once

#include <array>
#include <set>
#include <vector>

#include "game/data/record_tables.h"
#include "game/data/state_words.h"
#include "game/data/table_report.h"

// Plays through everything that the tables can ever bring: what is there from the start or comes by
// conditions that can come true, then what the scripts of that bring, and so on.
class ReachableContent {
  public:
    explicit ReachableContent(const heron::RecordTables& all);

    // Records, events, conversations and texts that no player will ever see, without those that one
    // of them would bring.
    std::vector<heron::TableFault> FindUnreachable();

  private:
    bool Has(heron::TableId table, int32_t row) const;
    void Reach(heron::TableId table, int32_t row);
    void Run(const heron::Script& script);
    bool CanHold(const heron::Script& conditions) const;
    bool ComesByItself(int32_t checkTime, const heron::Script& conditions) const;
    void ReachWhatComes();
    void ReachScriptsOf(heron::TableId table, int32_t row);

    const heron::RecordTables& tables;
    std::array<std::set<int32_t>, heron::TableCount> reached;
    int32_t features = heron::WasFirst | heron::HadShop;  // and those that some script switches on
};
