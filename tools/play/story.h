#pragma once

#include <iosfwd>
#include <set>
#include <string>
#include <utility>

#include "game/data/notices.h"
#include "game/data/shop_text.h"
#include "game/simulation/world.h"

namespace heron {

// Writes down what a player reads, with its dates: the windows that the shop opens by itself, and
// the notices. Windows without a text of the tables are left out.
class Story {
  public:
    // With a translation each text stands there twice: in English and in the other language. A
    // story of one year leaves out all others; 0 tells all.
    explicit Story(std::ostream& target, Translate translation = {}, int32_t onlyYear = 0)
        : out(target), translate(std::move(translation)), year(onlyYear) {}

    void TellWindow(const World& world, const ScreenRequest& request);
    void TellNotices(const World& world);  // after each tick

  private:
    bool IsTold(const World& world) const;
    void TellDate(const World& world, const std::string& title = {});
    void TellText(const std::string& text);

    std::ostream& out;
    Translate translate;
    const int32_t year;
    std::set<std::string> shown;  // notices that have been told and are still to be seen
};

}  // namespace heron
