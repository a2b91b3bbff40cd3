#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace heron {

// What is wrong in the sources. It is gathered, so that a writer reads all of it at once.
class Mistakes {
  public:
    void Add(const std::filesystem::path& file, int line, const std::string& reason);

    // std::invalid_argument with a line for each mistake, `year-12.story:45: ...`, in the order of
    // their places, if there are any.
    void Throw() const;

  private:
    struct Mistake {
        std::string file;
        int line;
        std::string reason;
    };
    std::vector<Mistake> found;
};

}  // namespace heron
