#pragma once

#include <array>
#include <string>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

class OnlineService;

// A picture that the game's server offers, with what belongs to it.
struct Banner {
    std::string name;  // of its file
    std::array<std::string, 3> texts;
    Bytes picture;  // a PNG file
};

// The banners of the server. Pictures are kept on this machine, so each is fetched once; without a
// network the last list is still there.
class RemoteBanners {
  public:
    // In a job. All banners for the player's language, or none when one of them is missing.
    static std::vector<Banner> Load(const OnlineService& service);

    // A line for each banner: its name and three texts, with # between them.
    static std::vector<Banner> ParseIndex(ByteView index);
};

}  // namespace heron
