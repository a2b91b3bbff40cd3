#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/bytes.h"
#include "framework/core/bytes/output_stream.h"

namespace heron {

class FieldStream;

// One row that the game's server keeps for a user, and what is wanted of it: values to write, and
// names of columns to read. ServerTables sends such rows and gives copies with the answers in them.
class ServerRecord {
  public:
    // `columns` are names to read and `name=value` pairs to write, with ListSeparator between them.
    // Of two records that write, those of the first group are written first.
    ServerRecord(int32_t owner, int32_t itsSlot, std::string_view columns = {},
                 bool writesFirst = true);

    // --- What is wanted ---

    void AddKey(std::string_view key);
    void SetBytes(std::string_view key, std::optional<Bytes> value);
    void SetString(std::string_view key, std::string_view text);
    void SetLong(std::string_view key, int64_t value);

    // --- What is there: the server's answer, else the value to write ---

    bool HasValue(std::string_view key) const;
    std::optional<Bytes> GetBytes(std::string_view key) const;
    std::string GetString(std::string_view key, std::string_view missing = {}) const;

    // The least number when there is none; std::invalid_argument or std::out_of_range when the
    // value is no such number.
    int32_t GetInt(std::string_view key) const;
    int64_t GetLong(std::string_view key) const;

    // With another number for both cases.
    int32_t GetInt(std::string_view key, int32_t otherwise) const;
    int64_t GetLong(std::string_view key, int64_t otherwise) const;

    std::vector<std::string> GetKeys() const;

    int32_t Id() const { return id; }
    int32_t OwnerId() const { return ownerId; }
    int32_t Slot() const { return slot; }
    bool Received() const { return received; }  // false when the server knows no such row

    // In saved data, and for ReadLocal with all checks.
    void WriteLocal(OutputStream& out) const;
    static ServerRecord ReadLocal(ByteReader& in);

    // For the log: `likes?` is to read, `grade=2` to write, two bytes. The values themselves belong
    // to players.
    std::string ToString() const;

  private:
    friend class ServerTables;

    struct Column {
        std::string key;
        std::optional<Bytes> value{};
        bool isValue = false;   // to write; else to read
        bool hasValue = false;  // it was read
        void Fields(FieldStream& fields);
    };
    Column* Find(std::string_view key, bool isValue);
    const Column* FindAnswered(std::string_view key) const;
    void Fields(FieldStream& fields);

    // What goes to the server: either the columns to write or those to read.
    ServerRecord CopyForUpload(bool valueColumns) const;
    void WriteWire(OutputStream& out) const;
    void DeliverValue(std::string_view key, std::optional<Bytes> value);

    int32_t id = -1;  // the row's number at the server
    int32_t ownerId;  // the public number of its user
    int32_t slot;
    bool received = true;
    bool firstWriteGroup;
    std::vector<Column> columns;
};

}  // namespace heron
