#pragma once

#include <atomic>

#include "framework/core/bytes/bytes.h"

namespace heron {

class OnlineService;

// Carries one block of bytes between machines of the same player: the game's server keeps the last
// one that was sent whole. For jobs; both throw RequestFailed.
class BlockTransfer {
  public:
    explicit BlockTransfer(OnlineService& itsService) : service(itsService) {}

    std::atomic<int> percent = 0;  // for whoever looks on

    void Send(const Bytes& block);
    Bytes Receive();  // empty when there is none

  private:
    OnlineService& service;
};

}  // namespace heron
