#include "game/screens/spare/points_wallet.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <utility>

#include "framework/core/program/debug_log.h"
#include "framework/render/storage/prefs_store.h"

namespace heron {

namespace {

constexpr std::string_view Key = "wallet.points";

}  // namespace

PointsWallet::PointsWallet(Labels itsLabels, bool isItVerbose)
    : labels(std::move(itsLabels)), isVerbose(isItVerbose) {
    Log("opened for " + labels.owner + " " + labels.extraA + " " + labels.extraB);
}

int PointsWallet::Balance() {
    if (!std::exchange(isLoaded, true)) {
        balance = PrefsStore::GetInt(Key);
        Log("holds " + std::to_string(balance));
    }
    return balance;
}

void PointsWallet::Add(int amount) {
    const int64_t sum = int64_t{Balance()} + amount;
    Set(static_cast<int>(std::clamp<int64_t>(sum, 0, std::numeric_limits<int>::max())));
}

void PointsWallet::Spend(int amount) {
    Set(static_cast<int>(std::max<int64_t>(int64_t{Balance()} - amount, 0)));
}

void PointsWallet::Set(int amount) {
    balance = amount;
    PrefsStore::SetInt(Key, balance);
    PrefsStore::Save();
    Log("now holds " + std::to_string(balance));
}

void PointsWallet::Log(const std::string& text) const {
    if (isVerbose) {
        DebugLog::Log(text, labels.label.empty() ? "PointsWallet" : labels.label);
    }
}

}  // namespace heron
