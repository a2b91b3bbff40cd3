#include "tools/play/game_files.h"

#include <stdexcept>

#include "framework/core/whole_file.h"
#include "framework/data/archive/data_file.h"

namespace heron {

namespace {

DataFile OpenArchive(const std::filesystem::path& path) {
    const std::optional<Bytes> bytes = WholeFile::Read(path);
    if (!bytes) {
        throw std::invalid_argument("there is no " + path.string());
    }
    return DataFile(*bytes);
}

}  // namespace

GameFiles::GameFiles(const std::filesystem::path& folder) {
    const DataFile records = OpenArchive(folder / "slot00.dat");
    tables = std::make_shared<const RecordTables>(RecordTables::Load(
        [&](std::string_view name) { return records.ReadLines(std::string(name) + ".tsv"); }));
    map = StartMap::Parse(OpenArchive(folder / "slot08.dat").ReadLines("map"), *tables);
}

}  // namespace heron
