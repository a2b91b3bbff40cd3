#pragma once

#include "game/simulation/arrivals.h"
#include "game/simulation/employees.h"

namespace heron {

// One command of a script, with all that it may change. Parameters have been put in, and the number
// of arguments and the row that the first of them names have been checked.
struct ScriptCommand {
    const std::vector<int32_t>& words;  // code, then arguments
    const ScriptCall& call;
    Shop& shop;
    Employees& employees;
    Arrivals& arrivals;
    SaveIndex& index;

    int32_t Get(size_t number, int32_t otherwise = 0) const {  // an argument, counted from 1
        return number < words.size() ? words[number] : otherwise;
    }

    // The record that the first argument names.
    template <class Record>
    RecordId<Record> Id() const {
        return RecordId<Record>::Of(Get(1));
    }

    // True when the rest of the script has to wait for a window. std::invalid_argument for what
    // cannot be done.
    bool Run() const;
};

}  // namespace heron
