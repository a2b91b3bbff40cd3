#include "game/simulation/game_files.h"

#include <gtest/gtest.h>

#include <map>

#include "framework/core/bytes/whole_file.h"
#include "framework/data/codec/data_format_exception.h"
#include "tests/folders.h"
#include "tests/game/data/source_tables.h"

namespace heron {
namespace {

using Archives = std::map<std::string, Bytes>;

std::string ErrorOf(const Archives& archives) {
    try {
        GameFiles::LoadFrom([&](const std::string& name) -> std::optional<Bytes> {
            const auto found = archives.find(name);
            return found == archives.end() ? std::nullopt : std::optional(found->second);
        });
    } catch (const DataFormatException& error) {
        return error.what();
    }
    return "";
}

TEST(GameFiles, WhatCannotBeUsedIsNamed) {
    const auto read = [](const char* name) {
        return WholeFile::Read(std::string(BUILD_DIR "/data/") + name).value();
    };
    const Archives good{{"slot00.dat", read("slot00.dat")}, {"slot08.dat", read("slot08.dat")}};
    EXPECT_EQ(ErrorOf(good), "");

    const Bytes& tables = good.at("slot00.dat");
    const Bytes half(tables.begin(), tables.begin() + static_cast<ptrdiff_t>(tables.size() / 2));
    const struct {
        const char* archive;
        std::optional<Bytes> bytes;
        const char* message;
    } cases[] = {
        {"slot00.dat", std::nullopt, "slot00.dat is missing"},
        {"slot08.dat", std::nullopt, "slot08.dat is missing"},
        {"slot00.dat", Bytes(), "slot00.dat is damaged"},
        {"slot00.dat", half, "slot00.dat is damaged"},
        {"slot00.dat", good.at("slot08.dat"), "slot00.dat is damaged"},  // no table in it
        {"slot08.dat", tables, "slot08.dat is damaged"},                 // no map
    };
    for (const auto& known : cases) {
        Archives archives = good;
        archives.erase(known.archive);
        if (known.bytes) {
            archives[known.archive] = *known.bytes;
        }
        EXPECT_NE(ErrorOf(archives).find(known.message), std::string::npos) << ErrorOf(archives);
    }
}

}  // namespace
}  // namespace heron
