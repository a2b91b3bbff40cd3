#pragma once

#include <functional>

#include "game/characters/map/facility.h"

namespace heron {

// Owns the pieces of the map, in the order in which they were built, and finds them by their kind.
class FacilityList {
  public:
    void Add(const std::shared_ptr<Facility>& piece);
    void Remove(const Facility& piece);
    void Clear();

    // Puts those for which it is true before the others.
    void MoveForward(const std::function<bool(const Facility&)>& isFirst);
    void Reindex();  // after pieces have changed their type

    const std::vector<std::shared_ptr<Facility>>& All() const { return pieces; }
    std::vector<Facility*> OfKind(int32_t type) const;
    std::vector<Facility*> OfGroup(int32_t group) const;
    std::vector<Facility*> WithFlag(int32_t flags) const;  // any of them; by type

  private:
    using Links = std::vector<Link<Facility>>;

    void Index(Facility& piece);

    std::vector<std::shared_ptr<Facility>> pieces;
    std::vector<Links> byKind;
    std::array<Links, 5> byGroup;  // FurnitureType::Group without InNoList
};

}  // namespace heron
