#include "framework/animation/spare/tasks/set_tasks.h"

#include <utility>

#include "framework/render/storage/save_store.h"

namespace heron {

namespace {

template <class Load>
WorkItem MakeItem(std::shared_ptr<AnimationSet>& field, std::shared_ptr<AnimationSet> set,
                  Load load) {
    return WorkItem::Fill<AnimationSet>(field, [set = std::move(set), load = std::move(load)] {
        const auto loaded = set ? set : std::make_shared<AnimationSet>();
        load(*loaded);
        return loaded;
    });
}

}  // namespace

WorkItem LoadSetItem(std::shared_ptr<AnimationSet>& field, std::string file,
                     std::shared_ptr<AnimationSet> set) {
    return MakeItem(field, std::move(set), [file = std::move(file)](AnimationSet& into) {
        into.LoadFromArchiveEntry(file);
    });
}

WorkItem LoadSetItem(std::shared_ptr<AnimationSet>& field, int slot,
                     std::shared_ptr<AnimationSet> set) {
    return MakeItem(field, std::move(set), [slot](AnimationSet& into) {
        into.LoadFromCategory(SaveStore::Resources, slot);
    });
}

}  // namespace heron
