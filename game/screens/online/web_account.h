#pragma once

#include <string>

#include "framework/core/bytes/bytes.h"

namespace heron {

// The player's account on the web. Each of these gives a page for his browser, with tokens in its
// address that count once. They ask the server, so they belong into jobs, and throw RequestFailed.
// Nobody logs or shows what they give.
class WebAccount {
  public:
    static bool IsLinked();  // this installation has an account
    static void Unlink();

    // To link it; the server tells first whether it knows an account for this installation.
    static std::string FetchLinkPage();
    static std::string FetchNewPage();  // whatever account there was before
    static std::string FetchOwnPage();  // of the account that it has

    // Tells the account how far the player is; see ProgressRecord.
    static std::string Sync(const Bytes& payload);
};

}  // namespace heron
