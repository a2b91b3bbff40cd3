#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "framework/core/bytes/bytes.h"

namespace heron {

// Hands a few numbers of the game to the device, packed into a text. This device does nothing with
// them.
class PlatformDataExport {
  public:
    enum class Kind { Stamp = 0, WithLists = 1 };

    PlatformDataExport();
    virtual ~PlatformDataExport() = default;

    // Asks for a save, too. `stamp`: ms since 1970 UTC. Errors are only logged.
    void Export(Kind kind, int64_t stamp);
    bool CanExport() const { return WantsExport() || isJapan; }

    Bytes Build(Kind kind, int64_t stamp) const;

  protected:
    virtual std::vector<std::vector<int64_t>> ExportLists() const { return {}; }
    virtual bool WantsExport() const { return false; }

  private:
    const bool isJapan;
};

}  // namespace heron
