#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

class OnlineService;
class ServerRecord;

// What players see of each other's shops. All names end in their mark, so nobody translates them.
struct SharedShop {
    int32_t owner = -1;  // public number of the player
    int32_t slot = 0;
    std::string name;
    std::string player;
    std::string comment;
    int32_t year = 0, month = 0;  // of its calendar, both from 0
    int64_t money = 0;
    int32_t grade = 0;  // shops of about the same one meet
    int32_t likes = 0;
    int32_t rank = 0;  // in rankings, from 1
    Bytes picture;     // a PNG file; may be missing
};

// Shows the player's shop to others, and theirs to him. For jobs; all of it throws RequestFailed.
class ShopExchange {
  public:
    explicit ShopExchange(OnlineService& itsService) : service(itsService) {}

    static constexpr int PictureSide = 48;  // pixels

    void Publish(const SharedShop& own);

    // Some others, chosen by chance among those that are about as good.
    std::vector<SharedShop> Pick(int32_t grade, int count, int64_t seed);

    // The most liked ones, best first. When the player is not among them, his own stands at the
    // end, between its neighbours.
    std::vector<SharedShop> FetchRanking();

    bool Like(const SharedShop& shop);  // false: he has done so before, and it counts once

  private:
    OnlineService& service;
};

}  // namespace heron
