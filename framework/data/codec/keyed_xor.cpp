/*
 * Keeps one set of keys for the whole program and XORs data with the current one. Every method
 * that touches the set holds its lock throughout, Apply even while it works through the data.
 */
#include "framework/data/codec/keyed_xor.h"

#include <mutex>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

namespace heron {

namespace {

struct Keys {
    std::mutex lock;
    Bytes current{0};
    std::optional<Bytes> saved;
    std::vector<Bytes> pushed;
};

Keys& GetKeys() {
    static Keys keys;
    return keys;
}

Bytes CheckKey(Bytes key) {
    if (key.empty()) {
        throw std::invalid_argument("a key needs at least one byte");
    }
    return key;
}

}  // namespace

void KeyedXor::ApplyWith(std::span<uint8_t> data, ByteView key) {
    if (key.empty()) {
        throw std::invalid_argument("a key needs at least one byte");
    }
    // The key starts over with each call, so data scrambled in one go can be unscrambled in pieces
    // only if they are cut at multiples of the key's length.
    for (size_t i = 0; i < data.size(); i++) {
        data[i] ^= key[i % key.size()];
    }
}

void KeyedXor::Apply(std::span<uint8_t> data) {
    Keys& keys = GetKeys();
    const std::lock_guard guard(keys.lock);
    ApplyWith(data, keys.current);
}

void KeyedXor::SetKey(Bytes key) {
    Keys& keys = GetKeys();
    const std::lock_guard guard(keys.lock);
    keys.current = CheckKey(std::move(key));
    keys.pushed.clear();
}

void KeyedXor::PushKey(Bytes key) {
    Keys& keys = GetKeys();
    const std::lock_guard guard(keys.lock);
    // CheckKey runs before the exchange, so an empty key throws with the current key and the
    // pushed ones unchanged.
    keys.pushed.push_back(std::exchange(keys.current, CheckKey(std::move(key))));
}

void KeyedXor::PopKey() {
    Keys& keys = GetKeys();
    const std::lock_guard guard(keys.lock);
    if (!keys.pushed.empty()) {
        keys.current = std::move(keys.pushed.back());
        keys.pushed.pop_back();
    }
}

void KeyedXor::SaveKey() {
    Keys& keys = GetKeys();
    const std::lock_guard guard(keys.lock);
    // There is one slot: saving again overwrites it, while RestoreKey leaves it filled and can be
    // repeated.
    keys.saved = keys.current;
}

void KeyedXor::RestoreKey() {
    Keys& keys = GetKeys();
    const std::lock_guard guard(keys.lock);
    if (keys.saved) {
        keys.current = *keys.saved;
    }
}

}  // namespace heron
