#pragma once

#include "framework/core/bytes/bytes.h"

namespace heron {

// What servers answer, and what the client has stored of it.
void ReadServerAnswer(ByteView data);  // from its first byte to the rows, texts and files in it
void ReadOnlineState(ByteView data);

}  // namespace heron
