#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "framework/graphics/image.h"
#include "framework/input/online/app_table.h"

namespace heron {

class OnlineService;

// One of the maker's other titles, as it is shown to the player.
struct CatalogEntry {
    int32_t appId = 0;
    std::string title;
    std::string link;        // a whole address, once the catalog has read it
    std::string iconSuffix;  // of the picture's file
    int32_t newFlag = 0;     // above 0: to be shown soon

    // How often it is chosen among others: first the usual weight, then those for the players of
    // single titles. -1: the usual one.
    std::vector<std::pair<int32_t, int32_t>> weights;
    std::shared_ptr<Image> icon;

    // std::invalid_argument or std::out_of_range when a field is missing or makes no sense.
    static CatalogEntry Parse(int32_t appId, std::string_view cell);

    // Among the titles of these numbers; 0: not for this player.
    int32_t GetWeight(const std::set<int32_t>& offered) const;
    std::string IconFileName() const;

    // From this machine; false when the picture is not here.
    bool LoadIcon();
};

// The maker's other titles, and which of them the player sees now. The list comes with the game and
// anew from its server. For the main thread; only Refresh runs in a job.
class Catalog {
  public:
    explicit Catalog(OnlineService& itsService);  // becomes the program's one catalog
    virtual ~Catalog();
    Catalog(const Catalog&) = delete;
    Catalog& operator=(const Catalog&) = delete;
    static Catalog* Instance() { return instance; }  // null while the online part is off

    // All titles for this player; read once.
    const std::vector<CatalogEntry>& Load();

    // In a job: brings the list up to date and chooses so many titles by chance, with their
    // pictures. With fewer the old choice stays. Throws RequestFailed. For developers: with
    // desktopMode on, a folder `export/catalog` beside the saved games gets a copy of each new list
    // and the pictures of all titles that it lacks.
    void Refresh(int count);

    bool HasChosen() const { return !chosen.empty(); }
    const std::vector<CatalogEntry>& GetChosen() const { return chosen; }
    void ReleaseIcons();

    // How often each title was chosen, for the player's saved data.
    void ReadShowCounts(ByteView bytes);
    Bytes WriteShowCounts() const;

    // Whether a picture that came from a server can be shown: it is whole, and not too large. Any
    // thread.
    static bool IsSoundPicture(ByteView png);

    // The entries of a catalog file in the player's language, or in the next that there is. Lines
    // that make no sense are left out. DataFormatException for a damaged file.
    static std::vector<CatalogEntry> Parse(ByteView file, int language, const AppTable& offered,
                                           std::string_view linkTemplate);

  private:
    std::string LinkTemplate() const;
    std::vector<std::pair<CatalogEntry, Bytes>> Choose(const std::vector<CatalogEntry>& from,
                                                       const std::vector<int>& shown, int count);
    Bytes FindIcon(const std::string& name);  // none when there is no sound one
    void Export(const std::vector<Bytes>& news);

    static inline Catalog* instance = nullptr;
    OnlineService& service;
    std::vector<CatalogEntry> entries;
    std::vector<CatalogEntry> chosen;
    std::vector<int> showCounts;  // by appId
};

}  // namespace heron
