#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace heron {

struct CampaignRecord;
struct CharacterRecord;
struct ContainerRecord;
struct ContestRecord;
struct FurnitureType;
struct GrowthRecord;
struct ItemRecord;

// The number of a record in its table; -1 names none. Each table has a kind of its own, so that an
// ingredient is never taken for a container. An id reads as a plain number. Constants become ids by
// themselves, other numbers (from scripts, files and lists on the screen) only with Of.
template <class Record>
class RecordId {
  public:
    constexpr RecordId() = default;
    consteval RecordId(int32_t constant) : value(constant) {}
    static constexpr RecordId Of(int64_t number) {
        RecordId id;
        id.value = static_cast<int32_t>(number);
        return id;
    }

    constexpr operator int32_t() const { return value; }
    constexpr RecordId& operator++() {
        ++value;
        return *this;
    }
    constexpr size_t Index() const { return static_cast<size_t>(value); }

  private:
    int32_t value = -1;
};

template <class One, class Other>
    requires(!std::same_as<One, Other>)
bool operator==(RecordId<One>, RecordId<Other>) = delete;

using CampaignId = RecordId<CampaignRecord>;
using CharacterId = RecordId<CharacterRecord>;
using ContainerId = RecordId<ContainerRecord>;
using ContestId = RecordId<ContestRecord>;
using IngredientId = RecordId<GrowthRecord>;
using ItemId = RecordId<ItemRecord>;

// The records of a table. An id asks for its record with [], whoever goes through all of them asks
// with `at`. One that does not exist is std::out_of_range.
template <class Record>
class RecordList : public std::vector<Record> {
  public:
    using std::vector<Record>::vector;
    using std::vector<Record>::at;

    Record& operator[](RecordId<Record> id) { return at(id.Index()); }
    const Record& operator[](RecordId<Record> id) const { return at(id.Index()); }

    template <class Other>
    void at(RecordId<Other>) const = delete;
};

}  // namespace heron
