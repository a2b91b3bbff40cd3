/*
 * Holds the pieces in one owning list and files links to them by type and by group for quick
 * lookup. Both indexes are derived from that list and follow its order. A piece is filed under the
 * type it has at that moment, so Reindex must run after a type changes, or the lookups go by the
 * old one.
 */
#include "game/characters/map/facility_list.h"

#include <algorithm>

#include "game/data/furniture_type.h"

namespace heron {

namespace {

// Makes a copy, so the lists may change while a caller walks over it, but the plain pointers keep
// no piece alive.
std::vector<Facility*> Pointers(const std::vector<Link<Facility>>& links) {
    std::vector<Facility*> found;
    found.reserve(links.size());
    for (const Link<Facility>& link : links) {
        found.push_back(link.Get());
    }
    return found;
}

}  // namespace

void FacilityList::Add(const std::shared_ptr<Facility>& piece) {
    pieces.push_back(piece);
    Index(*piece);
}

void FacilityList::Index(Facility& piece) {
    const auto type = static_cast<size_t>(piece.type);
    if (byKind.size() <= type) {
        // Grows on demand: a first piece of type 7 makes eight lists. The type must not be
        // negative.
        byKind.resize(type + 1);
    }
    byKind[type].emplace_back(&piece);
    const int32_t group = piece.Record().group;
    if (group != FurnitureType::InNoList) {
        byGroup.at(static_cast<size_t>(group)).emplace_back(&piece);
    }
}

void FacilityList::Remove(const Facility& piece) {
    // Searches every list, so it also works when the type has changed since the piece was filed.
    // The owner goes last, as that may destroy the piece.
    for (Links& links : byKind) {
        std::erase(links, &piece);
    }
    for (Links& links : byGroup) {
        std::erase(links, &piece);
    }
    std::erase_if(pieces,
                  [&](const std::shared_ptr<Facility>& other) { return other.get() == &piece; });
}

void FacilityList::Clear() {
    pieces.clear();
    Reindex();
}

void FacilityList::MoveForward(const std::function<bool(const Facility&)>& isFirst) {
    // Stable, so the building order is kept within both parts.
    std::ranges::stable_partition(
        pieces, [&](const std::shared_ptr<Facility>& piece) { return isFirst(*piece); });
    Reindex();
}

void FacilityList::Reindex() {
    byKind.clear();
    byGroup = {};
    for (const std::shared_ptr<Facility>& piece : pieces) {
        Index(*piece);
    }
}

std::vector<Facility*> FacilityList::OfKind(int32_t type) const {
    // The index ends at the highest type filed so far, so a type beyond it simply has no pieces.
    const bool isKnown = type >= 0 && type < static_cast<int32_t>(byKind.size());
    return isKnown ? Pointers(byKind[static_cast<size_t>(type)]) : std::vector<Facility*>();
}

std::vector<Facility*> FacilityList::OfGroup(int32_t group) const {
    return Pointers(byGroup.at(static_cast<size_t>(group)));
}

std::vector<Facility*> FacilityList::WithFlag(int32_t flags) const {
    std::vector<Facility*> found;
    for (const Links& links : byKind) {
        // All pieces in a list share a type, so the first one answers for the rest.
        if (!links.empty() && links[0]->Record().HasFlag(flags)) {
            const std::vector<Facility*> kind = Pointers(links);
            found.insert(found.end(), kind.begin(), kind.end());
        }
    }
    return found;
}

}  // namespace heron
