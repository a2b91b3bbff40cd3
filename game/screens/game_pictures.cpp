#include "game/screens/game_pictures.h"

#include <stdexcept>
#include <string>

#include "framework/animation/set_loader.h"
#include "framework/render/store/save_store.h"

namespace heron {

namespace {

std::string FileOf(int slot) {
    return (slot < 10 ? "slot0" : "slot") + std::to_string(slot) + ".dat";
}

}  // namespace

void GamePictures::SetUpStore() {
    std::vector<std::string> files;
    for (int i = 0; i < Count; ++i) {
        files.push_back(FileOf(i));
    }
    SaveStore::SetPresetSlots(files);
}

void GamePictures::Load(Slot slot) {
    SetLists lists;
    if (slot == Season) {
        lists.images += "0";
    }
    auto set = std::make_shared<AnimationSet>(lists);
    NameErrors("The game's file " + FileOf(slot) + " is missing or damaged",
               [&] { set->LoadFromCategory(SaveStore::Resources, slot); });
    sets[static_cast<size_t>(slot)] = std::move(set);
}

AnimationSet& GamePictures::Get(Slot slot) const {
    const auto& set = sets.at(static_cast<size_t>(slot));
    if (!set) {
        throw std::logic_error("the pictures of slot " + std::to_string(slot) + " are not loaded");
    }
    return *set;
}

}  // namespace heron
