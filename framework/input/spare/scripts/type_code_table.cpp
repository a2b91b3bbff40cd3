/*
 * Keeps two maps, from a type to its code and from a code to a function that makes such an object.
 * Add fills both together; CodeOf asks the first and Make the second.
 */
#include "framework/input/spare/scripts/type_code_table.h"

#include <map>
#include <stdexcept>
#include <string>
#include <typeindex>
#include <utility>

#include "framework/data/codec/data_format_exception.h"

namespace heron {

namespace {

struct Table {
    std::map<std::type_index, int32_t> codes;
    std::map<int32_t, std::function<std::shared_ptr<ISerializable>()>> factories;
};

Table& GetTable() {
    // Built at the first call, so it is ready even for an Add that runs while other static objects
    // are still being set up.
    static Table table;
    return table;
}

}  // namespace

void TypeCodeTable::Add(int32_t code, const std::type_info& type, Factory make) {
    Table& table = GetTable();
    const auto known = table.codes.find(type);
    // Adding the same pair again passes: a type known under 5 may come with 5 but not with 6, and
    // a new type may not take 5.
    if (known != table.codes.end() ? known->second != code : table.factories.contains(code)) {
        throw std::invalid_argument("the type code " + std::to_string(code) + " is not free");
    }
    table.codes[type] = code;
    table.factories[code] = std::move(make);
}

int32_t TypeCodeTable::CodeOf(const ISerializable& object) {
    const auto found = GetTable().codes.find(typeid(object));
    if (found == GetTable().codes.end()) {
        throw std::invalid_argument(std::string("no code for the type ") + typeid(object).name());
    }
    return found->second;
}

std::shared_ptr<ISerializable> TypeCodeTable::Make(int32_t code) {
    const auto found = GetTable().factories.find(code);
    if (found == GetTable().factories.end()) {
        throw DataFormatException("no type has the code " + std::to_string(code));
    }
    return found->second();
}

}  // namespace heron
