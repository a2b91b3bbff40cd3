#include "game/screens/online/content_record.h"

#include "framework/data/codec/field_stream.h"
#include "framework/render/storage/prefs_store.h"

namespace heron {

namespace {

constexpr std::string_view FlagKey = "online.content";
constexpr int Unset = -1;

enum Version : int32_t { FirstVersion = 100, WithFlag = 101, Current = 103 };

void SetUnsetFlag(bool on) {
    if (ContentLists::ReadPreferenceFlag() == Unset) {
        ContentLists::WritePreferenceFlag(on ? 1 : 0);
    }
}

}  // namespace

void ContentRecord::MarkDone() {
    if (number == 0) {
        doneCount = 1;
    }
}

bool ContentRecord::IsReady(const std::function<bool(const std::string& file)>& isThere) {
    if (!isReady) {
        isReady = isThere(file);
    }
    return *isReady;
}

void ContentRecord::Fields(FieldStream& fields) {
    fields.Text(name);
    fields.Text(file);
    fields.Int32(doneCount, number);
    fields.Bool(enabled);
    fields.Int64(stamp);
}

void ContentLists::Fields(FieldStream& fields) {
    if (fields.AtEnd()) {
        return;
    }
    const auto each = [&](ContentRecord& record) { record.Fields(fields); };
    int32_t version = Current;
    fields.Int32(version);
    if (version == FirstVersion) {
        SetUnsetFlag(true);
    }
    fields.List(primary, each);
    if (version == WithFlag) {
        int32_t hadNews = 0;
        fields.Int32(hadNews);
        SetUnsetFlag(hadNews == 1);
    }
    if (!fields.AtEnd()) {
        fields.List(secondary, each);
    }
}

int ContentLists::ReadPreferenceFlag() {
    return PrefsStore::GetInt(FlagKey, Unset);
}

void ContentLists::WritePreferenceFlag(int value) {
    PrefsStore::SetInt(FlagKey, value);
    PrefsStore::Save();
}

}  // namespace heron
