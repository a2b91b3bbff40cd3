// What of the letters is kept from run to run.

#include <algorithm>
#include <tuple>
#include <utility>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/data/codec/field_stream.h"
#include "framework/input/online/online_service.h"
#include "game/screens/online/letter_box.h"

namespace heron {

namespace {

struct StoredLetter {
    int32_t number = 0;
    bool isTaken = false;
    uint8_t flags = 0;
    bool isHandedOut = false;
    bool isUsed = false;

    void Fields(FieldStream& fields) {
        fields.Int16(number);
        fields.Bool(isTaken);
        fields.UInt8(flags);
        fields.Bool(isHandedOut);
        fields.Bool(isUsed);
    }
};

// A letter that belongs to the player's games, and whether it was handed out there.
struct SharedLetter {
    int32_t number = 0;
    bool isHandedOut = false;

    void Fields(FieldStream& fields) {
        fields.Int32(number);
        fields.Bool(isHandedOut);
    }
};

template <class Length, class Record>
void StoreList(FieldStream& fields, std::vector<Record>& records) {
    fields.List<Length>(records, [&](Record& record) { record.Fields(fields); });
}

// Data may come from a version with other letters.
void DropUnknown(std::vector<LetterRequest>& requests, std::ptrdiff_t letterCount) {
    std::erase_if(requests, [&](const LetterRequest& request) {
        const bool hasLetter = request.letter >= 0 && request.letter < letterCount;
        return !hasLetter && (request.letter >= 0 || !request.IsCommand());
    });
}

}  // namespace

Bytes LetterBox::Save() const {
    std::vector<StoredLetter> stored;
    for (int i = 0; i < std::ssize(letters); ++i) {
        const Letter& letter = Get(i);
        stored.push_back({i, letter.isTaken, letter.flags, letter.isHandedOut, letter.isUsed});
    }
    std::vector<LetterRequest> requests = queue.Pending(false);
    std::vector<StageRecord> storedStages = stages;
    ContentLists storedContents = contents;
    ByteWriter out;
    FieldStream fields(out);
    StoreList<int16_t>(fields, stored);
    StoreList<int16_t>(fields, requests);
    StoreList<int16_t>(fields, storedStages);
    storedContents.Fields(fields);
    return std::move(out).ToArray();
}

void LetterBox::Load(ByteView bytes) {
    if (bytes.size() >= 2 && bytes[0] == 0 && bytes[1] == 0) {
        LoadOlder(bytes);
        return;
    }
    ByteReader in(bytes);
    FieldStream fields(in);
    std::vector<StoredLetter> stored;
    std::vector<LetterRequest> requests;
    std::vector<StageRecord> storedStages;
    ContentLists storedContents;
    StoreList<int16_t>(fields, stored);
    StoreList<int16_t>(fields, requests);
    StoreList<int16_t>(fields, storedStages);
    storedContents.Fields(fields);
    fields.ExpectEnd();

    for (const StoredLetter& known : stored) {
        if (known.number >= 0 && known.number < std::ssize(letters)) {
            Letter& letter = At(known.number);
            letter.isTaken = known.isTaken && !letter.Has(Letter::Passing);
            letter.isHandedOut = known.isHandedOut;
            letter.isUsed = known.isUsed;
            letter.flags =
                static_cast<uint8_t>((letter.flags & ~Letter::Kept) | (known.flags & Letter::Kept));
        }
    }
    DropUnknown(requests, std::ssize(letters));
    queue.Drop(false);
    for (LetterRequest& request : requests) {
        queue.Add(std::move(request), true);
    }
    stages = std::move(storedStages);
    contents = std::move(storedContents);
    // Who has sent what he has used up stands there only. What came from others before has ended.
    for (const StageRecord& record : stages) {
        const auto letter = std::ranges::find(letters, record.key, &Letter::key);
        if (letter != letters.end() && letter->isUsed && record.stage == StageRecord::Taken) {
            letter->source = record.source;
        }
    }
}

// Once each of the first four letters told all of itself, and there was nothing else. Such data
// begin with a short text behind an int32 length, newer ones with how many letters there are.
void LetterBox::LoadOlder(ByteView bytes) {
    constexpr int OldCount = 4;
    ByteReader in(bytes);
    FieldStream fields(in);
    std::vector<std::pair<bool, bool>> states(OldCount);  // taken, handed out
    std::vector<StageRecord> storedStages(OldCount);
    for (int i = 0; i < OldCount; ++i) {
        auto& [isTaken, isHandedOut] = states[static_cast<size_t>(i)];
        StageRecord& record = storedStages[static_cast<size_t>(i)];
        int64_t time = 0;
        std::string text, longText;
        int32_t stage = 0;
        bool isReported = false;
        fields.Text(record.source);
        fields.Int64(time);
        fields.Text(text);
        fields.Text(longText);
        fields.Bool(isTaken);
        fields.Bool(isHandedOut);
        fields.Int32(record.stamps[0], record.stamps[1], record.stamps[2]);
        fields.Int32(stage, {StageRecord::Unknown, StageRecord::HandedOut});
        fields.Bool(isReported);
        record.key = Get(i).key;
        record.stage = static_cast<StageRecord::Stage>(stage);
        record.isNews = !isReported;
    }
    fields.ExpectEnd();
    for (int i = 0; i < OldCount; ++i) {
        std::tie(At(i).isTaken, At(i).isHandedOut) = states[static_cast<size_t>(i)];
    }
    std::erase_if(storedStages,
                  [](const StageRecord& record) { return record.stage == StageRecord::Unknown; });
    stages = std::move(storedStages);
}

Bytes LetterBox::SaveShared() const {
    bool isSpare = false;  // nobody knows what for
    std::vector<SharedLetter> shared;
    for (int i = 0; i < std::ssize(letters); ++i) {
        if (Get(i).Has(Letter::InShop)) {
            shared.push_back({i, Get(i).isHandedOut});
        }
    }
    std::vector<LetterRequest> requests = queue.Pending(true);
    ByteWriter out;
    FieldStream fields(out);
    fields.Bool(isSpare);
    StoreList<int32_t>(fields, shared);
    StoreList<int16_t>(fields, requests);
    return std::move(out).ToArray();
}

void LetterBox::LoadShared(ByteView bytes) {
    ByteReader in(bytes);
    FieldStream fields(in);
    bool isSpare = false;
    std::vector<SharedLetter> shared;
    std::vector<LetterRequest> requests;
    fields.Bool(isSpare);
    StoreList<int32_t>(fields, shared);
    StoreList<int16_t>(fields, requests);
    fields.ExpectEnd();

    for (const SharedLetter& known : shared) {
        if (known.number >= 0 && known.number < std::ssize(letters)) {
            At(known.number).isHandedOut = known.isHandedOut;
        }
    }
    DropUnknown(requests, std::ssize(letters));
    queue.Drop(true);
    for (LetterRequest& request : requests) {
        queue.Add(std::move(request), true);
    }
}

void LetterBox::ResetShared() {
    queue.Drop(true);
    for (Letter& letter : letters) {
        letter.isHandedOut &= !letter.Has(Letter::InShop);
    }
    Process(true);
}

void LetterBox::Forget() {
    LetterBox fresh(service);
    letters = std::move(fresh.letters);
    queue.Drop(true);
    queue.Drop(false);
    stages.clear();
    contents = {};
    hasSeenPage = false;
}

}  // namespace heron
