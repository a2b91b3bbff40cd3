#pragma once

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/core/maths/random_source.h"
#include "game/data/accounts.h"
#include "game/data/dishes.h"
#include "game/data/notices.h"
#include "game/data/record_keeper.h"
#include "tests/game/data/source_tables.h"

// The state of a new game with the game's own tables, and what a test often does with it.
struct TestShop {
    heron::StateWords words;
    heron::SaveIndex index;
    heron::EventLog events{words};
    heron::Notices notices{index};
    heron::GameCalendar calendar{words, events, index};
    heron::Accounts accounts{words, events, notices, index};
    heron::RecordTables records;
    heron::RecordKeeper keeper{records, SourceTables(), words, events, notices, calendar, index};
    heron::Dishes dishes{keeper, words, notices};
    heron::RandomSource random{1};

    TestShop() { calendar.Reset(); }

    // The bytes of a section, and a section read from bytes, which it has to use up.
    template <class Part>
    heron::Bytes Save(Part& part, int section) {
        heron::ByteWriter bytes;
        heron::FieldStream fields(bytes);
        Section(part, section).fields(fields);
        return std::move(bytes).ToArray();
    }
    template <class Part>
    void Load(Part& part, int section, const heron::Bytes& saved) {
        heron::ByteReader bytes(saved);
        heron::FieldStream fields(bytes);
        Section(part, section).fields(fields);
        fields.ExpectEnd();
    }

  private:
    template <class Part>
    static heron::SavedSection Section(Part& part, int number) {
        for (const heron::SavedSection& section : part.Sections()) {
            if (section.number == number) {
                return section;
            }
        }
        throw std::invalid_argument("no section " + std::to_string(number));
    }
};
