#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/core/threads/job.h"
#include "framework/graphics/image.h"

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

// The same for the screens that show them; they share one, which loads as soon as it is made. For
// the main thread.
class BannerShelf {
  public:
    explicit BannerShelf(OnlineService& service);

    bool IsLoaded();  // false for ever when one of them is missing
    const std::vector<std::shared_ptr<Image>>& Pictures() const { return pictures; }
    std::vector<std::string> Column(size_t number) const;  // their texts of that place, from 0

  private:
    std::shared_ptr<Job<std::vector<Banner>>> loading;
    std::vector<Banner> banners;
    std::vector<std::shared_ptr<Image>> pictures;
};

}  // namespace heron
