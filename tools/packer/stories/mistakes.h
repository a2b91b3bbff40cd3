#pragma once

#include <string>
#include <vector>

#include "tools/packer/text_table.h"

namespace heron {

// What is wrong in the sources. It is gathered, so that a writer reads all of it at once.
class Mistakes {
  public:
    void Add(const SourcePlace& place, const std::string& reason);

    // std::invalid_argument with a line for each mistake, `year-12.story:45: ...`, in the order of
    // their places, if there are any.
    void Throw() const;

  private:
    struct Mistake {
        SourcePlace place;
        std::string reason;
    };
    std::vector<Mistake> found;
};

}  // namespace heron
