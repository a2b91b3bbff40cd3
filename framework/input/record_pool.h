#pragma once

#include <cstddef>
#include <memory>
#include <vector>

namespace heron {

// Records that are made anew each frame and reuse their memory. One is free again when nobody but
// the pool holds it, so whoever still needs it keeps it as it was.
template <class Record>
class RecordPool {
  public:
    // A record in its first state; Record has a Reset that brings it there.
    std::shared_ptr<Record> Obtain() {
        for (size_t i = 0; i < records.size(); ++i) {
            next = (next + 1) % records.size();
            if (records[next].use_count() == 1) {
                records[next]->Reset();
                return records[next];
            }
        }
        next = records.size();
        return records.emplace_back(std::make_shared<Record>());
    }

    size_t Size() const { return records.size(); }

  private:
    std::vector<std::shared_ptr<Record>> records;
    size_t next = 0;
};

}  // namespace heron
