#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

class OnlineService;

// Small questions to the game's server, each one call. For jobs; all of it throws RequestFailed.
class ServiceQuestions {
  public:
    explicit ServiceQuestions(OnlineService& itsService) : service(itsService) {}

    std::string PostData(const Bytes& data);
    Bytes FetchDataFile(std::string_view name);  // compressed ones are unpacked
    int32_t FetchNumberA(std::string_view name);
    int32_t FetchNumberB(std::string_view name);
    int64_t FetchLong(std::string_view name, int32_t index);  // -1 without one
    int32_t FetchCount(std::string_view text);                // 0 without one
    std::vector<std::string> FetchTextList(std::string_view value);

    bool CheckWebValue(std::string_view p, std::string_view a, std::string_view b);
    Bytes PostWebData(std::string_view p, std::string_view a, std::string_view b,
                      std::string_view text);
    std::vector<Bytes> FetchCultureData();

    Bytes QueryA(std::string_view a, std::string_view b, std::string_view c, std::string_view d);
    Bytes QueryB(std::string_view a);
    Bytes QueryC(std::string_view a, std::string_view b, std::string_view c);

    // A message to another player; nothing while the inbox is switched off.
    void PostMessage(std::string_view title, std::string_view body, int number = -1);

    // Other titles: a newer list than the one with this stamp, as two files, or nothing; a picture.
    std::vector<Bytes> FetchCatalogUpdate(std::string_view stamp);
    Bytes FetchCatalogIcon(std::string_view fileName);

    // Opens a page of the game's server. Neither part can lead out of its place.
    bool OpenWebPage(std::string_view a, std::string_view b = {});

  private:
    std::string AskText(const std::string& call);

    OnlineService& service;
};

}  // namespace heron
