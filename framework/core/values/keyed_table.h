#pragma once

#include <array>
#include <cstddef>
#include <utility>

namespace heron {

template <class Key, class Row>
struct KeyedRow {
    Key key;
    Row row;
};

// A table whose rows are found by position, each written behind the enumerator that it belongs to.
// With a row missing or in the wrong place the program does not compile.
//     constexpr auto Songs = KeyedTable<Season, Song, 4>({{Season::Spring, {"Rain", 2}}, ...});
template <class Key, class Row, size_t Count>
consteval std::array<Row, Count> KeyedTable(const KeyedRow<Key, Row> (&rows)[Count]) {
    for (size_t i = 0; i < Count; i++) {
        if (static_cast<size_t>(rows[i].key) != i) {
            throw "a row is missing or stands in the wrong place";
        }
    }
    return [&]<size_t... Places>(std::index_sequence<Places...>) {
        return std::array<Row, Count>{rows[Places].row...};
    }
    (std::make_index_sequence<Count>());
}

}  // namespace heron
