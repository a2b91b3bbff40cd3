/*
 * Lays out an archive as three numbers, the names, a table of offsets, one of sizes, a flag byte
 * for each entry and at last the contents. All tables follow the order of the entries, which alone
 * ties a name to its content.
 */
#include "tools/packer/archive_file.h"

#include "framework/core/bytes/big_endian_writer.h"
#include "framework/core/bytes/byte_writer.h"

namespace heron {

Bytes WriteArchive(const ArchiveEntries& entries) {
    ByteWriter bytes;
    BigEndianWriter out(bytes);
    int32_t size = 0;
    for (const auto& [name, content] : entries) {
        size += 4 + static_cast<int32_t>(content.size());
    }
    out.WriteInt(0);
    out.WriteInt(size);
    out.WriteInt(static_cast<int32_t>(entries.size()));
    for (const auto& [name, content] : entries) {
        out.WriteInt(static_cast<int32_t>(name.size()));
        out.Write(AsBytes(name));
    }
    // Offsets count from the first content and include the length before each: contents of 10 and
    // 5 bytes lie at 0 and 14, 23 bytes in all.
    int32_t offset = 0;
    for (const auto& [name, content] : entries) {
        out.WriteInt(offset);
        offset += 4 + static_cast<int32_t>(content.size());
    }
    for (const auto& [name, content] : entries) {
        out.WriteInt(static_cast<int32_t>(content.size()));
    }
    out.Write(Bytes(entries.size()));  // no flags
    for (const auto& [name, content] : entries) {
        out.WriteInt(static_cast<int32_t>(content.size()));
        out.Write(content);
    }
    return std::move(bytes).ToArray();
}

}  // namespace heron
