#pragma once

#include <memory>
#include <string>

#include "framework/animation/animation_set.h"
#include "framework/animation/spare/tasks/task_list.h"

namespace heron {

// Items for a TaskList that fill `field` with the pictures of an archive, unless it is filled
// already. They load into `set`, or without one into a new set. The field must outlive the item.

// A shipped archive, such as `common.dat`.
WorkItem LoadSetItem(std::shared_ptr<AnimationSet>& field, std::string file,
                     std::shared_ptr<AnimationSet> set = nullptr);
// A resource slot of the save store.
WorkItem LoadSetItem(std::shared_ptr<AnimationSet>& field, int slot,
                     std::shared_ptr<AnimationSet> set = nullptr);

}  // namespace heron
