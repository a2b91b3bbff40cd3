#pragma once

#include "framework/core/bytes/bytes.h"

namespace heron {

// Scrambles bytes by a repeating key; the same operation unscrambles them. This hides nothing and
// proves nothing: what comes out is as untrusted as what went in.
//
// The current key belongs to the whole program. Whoever needs another one for a while puts it
// between PushKey and PopKey, or between SaveKey and RestoreKey. At start it is a single 0, which
// changes nothing. An empty key is std::invalid_argument everywhere.
class KeyedXor {
  public:
    static void ApplyWith(std::span<uint8_t> data, ByteView key);
    static void Apply(std::span<uint8_t> data);  // with the current key

    static void SetKey(Bytes key);   // forgets the pushed keys
    static void PushKey(Bytes key);  // puts the current key aside
    static void PopKey();            // takes the key that was put aside last, if there is one

    static void SaveKey();     // remembers the current key
    static void RestoreKey();  // goes back to the remembered key, if there is one
};

}  // namespace heron
