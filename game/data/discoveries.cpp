/*
 * Keeps what the player has found over several games as counts and flags in the save index, and
 * joins the finds of two indexes. The data are stored without positions, so the table sizes of the
 * time are kept beside them and say how far each loop runs. Reading and writing share CountFields
 * and ForEachFlag, which keeps both in the same order. Read adds to what a Discoveries already
 * holds, so several indexes can be read into one before it is written.
 */
#include "game/data/discoveries.h"

#include <algorithm>
#include <array>
#include <limits>
#include <stdexcept>

#include "framework/core/bytes/bit_stream.h"
#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/data/codec/data_format_exception.h"
#include "framework/data/codec/field_stream.h"
#include "game/data/character_record.h"
#include "game/data/furniture_type.h"
#include "game/data/growth_record.h"
#include "game/data/item_record.h"

namespace heron {

namespace {

// The tables as they were when the data were written.
struct Sizes {
    int32_t furniture = 0;
    int32_t characters = 0;
    int32_t growth = 0;
    int32_t items = 0;

    // Reading with the own table sizes as `most` keeps the stored sizes within them, so the loops
    // that run up to the stored sizes never leave the present tables.
    void Fields(FieldStream& fields, const Sizes& most) {
        fields.Int32(furniture, {0, most.furniture});
        fields.Int32(characters, {0, most.characters});
        fields.Int32(growth, {0, most.growth});
        fields.Int32(items, {0, most.items});
    }
};

Sizes SizesOf(const RecordTables& tables) {
    return {static_cast<int32_t>(tables.furniture.size()),
            static_cast<int32_t>(tables.characters.size()),
            static_cast<int32_t>(tables.growth.size()), static_cast<int32_t>(tables.items.size())};
}

Sizes ReadSizes(SaveIndex& index, const Sizes& most) {
    ByteReader bytes(index.DiscoverySizes());
    FieldStream fields(bytes);
    Sizes sizes;
    sizes.Fields(fields, most);
    fields.ExpectEnd();
    return sizes;
}

// Whether a later version of the game, with longer tables, has written them.
bool AreLater(SaveIndex& index, const Sizes& own) {
    // The widest bounds let sizes through that are larger than the own tables; they are wanted
    // here for the comparison. Stored 70 items against 60 of its own make the data later ones.
    constexpr int32_t Any = std::numeric_limits<int32_t>::max();
    try {
        const Sizes stored = ReadSizes(index, {Any, Any, Any, Any});
        return stored.furniture > own.furniture || stored.characters > own.characters ||
               stored.growth > own.growth || stored.items > own.items;
    } catch (const std::runtime_error&) {
        // Sizes that can't be read count as not later, so Write goes on and replaces them.
        return false;
    }
}

// Goes through all flags in their stored order: pairs of a main ingredient with an addition, then
// of a thing and of a main ingredient with goods.
template <class Use>
void ForEachFlag(Discoveries& found, const RecordTables& tables, const Sizes& sizes, Use use) {
    // A combination that fails its test takes no bit. Both directions must therefore apply the
    // same tests to the same rows: if one row changed its kind or flags, the bits behind it would
    // be given to other combinations. Two main ingredients and three additions make six bits for
    // the pairs.
    const auto isGoods = [&](int32_t item) {
        return tables.items.at(item).kind == ItemRecord::Goods;
    };
    for (int32_t i = 0; i < sizes.growth; i++) {
        const GrowthRecord& main = tables.growth.at(i);
        for (int32_t k = 0; k < sizes.growth; k++) {
            if (main.row == 0 && !main.HasFlag(GrowthRecord::NoItems | GrowthRecord::RivalsOnly) &&
                tables.growth.at(k).row == 1) {
                use(found.pairs[i][k]);
            }
        }
    }
    for (int32_t i = 0; i < sizes.furniture; i++) {
        // The list can have empty entries; they take no bits here, though CountFields still stores
        // a count for them.
        const std::optional<FurnitureType>& type = tables.furniture[i];
        for (int32_t k = 0; k < sizes.items; k++) {
            if (type && type->HasFlag(FurnitureType::ForGuests) && isGoods(k)) {
                use(found.thingItems[i][k]);
            }
        }
    }
    for (int32_t i = 0; i < sizes.growth; i++) {
        const GrowthRecord& main = tables.growth.at(i);
        for (int32_t k = 0; k < sizes.items; k++) {
            // Unlike in the pairs above, main ingredients with RivalsOnly do have flags here.
            if (main.row == 0 && !main.HasFlag(GrowthRecord::NoItems) && isGoods(k)) {
                use(found.dishItems[i][k]);
            }
        }
    }
}

void CountFields(Discoveries& found, const Sizes& sizes, FieldStream& fields) {
    // `sizes` are those of the stored data when reading. Rows that the tables have got since
    // aren't touched and keep their 0.
    for (int32_t i = 0; i < sizes.furniture; i++) {
        fields.Int32(found.furniture[i]);
    }
    for (int32_t i = 0; i < sizes.characters; i++) {
        fields.Int16(found.loyalty[i]);
    }
    for (int32_t i = 0; i < sizes.growth; i++) {
        fields.Int32(found.levels[i], {0, GrowthRecord::HighestLevel});
    }
}

// Takes the higher of two counts and either of two marks, so nothing found is ever lost: levels 3
// and 5 give 5. Both sides must be built from the same tables, as the lists are walked by the
// lengths of the first.
void Add(Discoveries& found, const Discoveries& more) {
    const auto raise = [](std::vector<int32_t>& values, const std::vector<int32_t>& others) {
        for (size_t i = 0; i < values.size(); i++) {
            values[i] = std::max(values[i], others[i]);
        }
    };
    const auto mark = [](Discoveries::Marks& marks, const Discoveries::Marks& others) {
        for (size_t i = 0; i < marks.size(); i++) {
            OrMarks(marks[i], others[i]);
        }
    };
    raise(found.furniture, more.furniture);
    raise(found.loyalty, more.loyalty);
    raise(found.levels, more.levels);
    mark(found.pairs, more.pairs);
    mark(found.thingItems, more.thingItems);
    mark(found.dishItems, more.dishItems);
}

}  // namespace

// `others` must be at least as long as `marks`; what it has beyond that is ignored.
void OrMarks(std::vector<bool>& marks, const std::vector<bool>& others) {
    for (size_t i = 0; i < marks.size(); i++) {
        marks[i] = marks[i] || others[i];
    }
}

// Counts start at 0 and marks at false. The pairs have a place for each ingredient with each
// other, even for those that are never stored, so that row numbers serve as indexes directly.
Discoveries::Discoveries(const RecordTables& tables)
    : furniture(tables.furniture.size()),
      loyalty(tables.characters.size()),
      levels(tables.growth.size()),
      pairs(tables.growth.size(), std::vector<bool>(tables.growth.size())),
      thingItems(tables.furniture.size(), std::vector<bool>(tables.items.size())),
      dishItems(tables.growth.size(), std::vector<bool>(tables.items.size())) {}

void Discoveries::Read(SaveIndex& index, const RecordTables& tables) {
    if (index.Discoveries().empty()) {
        return;
    }
    // Filled apart from this object, so that data which break off halfway leave nothing of
    // themselves behind.
    Discoveries found(tables);
    try {
        const Sizes sizes = ReadSizes(index, SizesOf(tables));
        ByteReader bytes(index.Discoveries());
        FieldStream fields(bytes);
        CountFields(found, sizes, fields);
        // The flags begin at the first whole byte behind the counts and fill the rest of the data.
        const Bytes rest = BinarySerializer::ReadToEnd(bytes);
        BitReader flags(rest);
        // The elements of a vector<bool> come as temporary proxies, which a plain reference
        // wouldn't take; assigning to the proxy sets the bit itself.
        ForEachFlag(found, tables, sizes, [&](auto&& flag) { flag = flags.ReadBit() == 1; });
    } catch (const StreamException&) {
        return;
    } catch (const DataFormatException&) {
        return;
    }
    Add(*this, found);
}

void Discoveries::Write(SaveIndex& index, const RecordTables& tables) {
    Sizes sizes = SizesOf(tables);
    // The stored data then stay whole, and this object's finds aren't written.
    if (AreLater(index, sizes)) {
        return;
    }
    ByteWriter sizeBytes;
    FieldStream sizeFields(sizeBytes);
    // The sizes serve as their own upper bounds, so each one lies within its range.
    sizes.Fields(sizeFields, sizes);
    // Sizes and data belong together and are both replaced: Read would cut the data up wrongly by
    // the sizes of another time.
    index.DiscoverySizes() = std::move(sizeBytes).ToArray();

    ByteWriter bytes;
    FieldStream fields(bytes);
    CountFields(*this, sizes, fields);
    BitWriter flags;
    ForEachFlag(*this, tables, sizes, [&](auto&& flag) { flags.WriteBit(flag); });
    bytes.Write(flags.ToArray());
    index.Discoveries() = std::move(bytes).ToArray();
}

void JoinFinds(SaveIndex& index, SaveIndex other, const RecordTables& tables) {
    index.Join(other);
    // Without finds in the other index there is nothing to merge, and the own data aren't written
    // again.
    if (!other.Discoveries().empty()) {
        Discoveries found(tables);
        // Both reads add to the same object, so the result holds the better of each. If one index
        // can't be read, the finds of the other still count.
        found.Read(index, tables);
        found.Read(other, tables);
        found.Write(index, tables);
    }
}

}  // namespace heron
