#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// A read-only archive of named entries: tables, texts, pictures and animations of one subject.
// Names are found whatever their case, the entry of the player's language first. Loose files can
// take the place of entries, so that a picture can be tried out without packing.
//
// Damaged archives throw StreamEndException, when they are opened or when the entry is read.
class DataFile {
  public:
    explicit DataFile(ByteView archive);

    // The shipped archive of that file name, such as `packs.dat`. What lies in `replace/packs/`
    // replaces its entries. std::invalid_argument when there is none.
    static DataFile FromShipped(std::string_view name);

    // The shipped folder of that name, and the archive beside it that holds what the folder does
    // not: for `common` the file `common.dat`. Either may be missing.
    static DataFile FromFolder(std::string_view path);

    bool Contains(std::string_view name) const;
    int64_t GetSize(std::string_view name) const;  // in bytes, -1 without such an entry

    // All of an entry, none when it is missing. DataFormatException for a locked one.
    std::optional<Bytes> ReadAllBytes(std::string_view name) const;

    // The lines of a text entry; none when it is missing.
    std::vector<std::string> ReadLines(std::string_view name) const;

    // The entries of the archive, in lower case and in their order there.
    const std::vector<std::string>& GetNames() const { return names; }

    // Translates an entry before anybody reads it: gets the name that was asked for and the bytes.
    // Set at start, before other threads read archives.
    using Translator = std::function<Bytes(std::string_view name, Bytes bytes)>;
    static void SetTranslator(Translator translator);

  private:
    struct Entry {
        int32_t offset;  // in the data block
        int32_t length;
        bool isLocked;
    };
    using Entries = std::map<std::string, Entry>;

    std::string NormalizeName(std::string_view name) const;
    Entries::const_iterator Find(std::string_view name) const;
    std::optional<Bytes> ReadLoose(std::string_view name) const;

    std::vector<std::string> names;

    Entries entries;           // by name in lower case
    Bytes block;               // each entry lies behind its size
    std::string folder;        // of files that hide entries; ends in `/`
    std::string replacements;  // folder of files that take the place of entries
};

}  // namespace heron
