/*
 * Hands out reusable slots for texts and replays the collected tasks on the screen, each within
 * its own clip mapped by the placement.
 */
#include "framework/graphics/draw_tasks.h"

#include "framework/graphics/graphics.h"

namespace heron {

namespace {

template <class Task, class Show>
void ShowClipped(Graphics& screen, const Task& task, const ImagePlacement& placement, Show show) {
    if (task.clip.isNull) {
        show();
        return;
    }
    const FloatRect clip = placement.Map(task.clip);
    // The pushed clip can only narrow the present one, and the pop below restores it for the next
    // task.
    screen.ClipRect(true, clip.x, clip.y, clip.width, clip.height);
    show();
    screen.PopClip();
}

}  // namespace

TextTask& DrawTasks::AddText() {
    // A reused slot still holds its old contents. Growing the vector may move its elements, so a
    // reference from an earlier call must not be kept.
    if (textCount == texts.size()) {
        texts.emplace_back();
    }
    return texts[textCount++];
}

void DrawTasks::Clear() {
    // The slots stay in the vector, so their strings can keep their memory.
    textCount = 0;
    others.clear();
}

void DrawTasks::Replay(Graphics& screen, const ImagePlacement& placement) const {
    for (size_t i = 0; i < textCount; ++i) {
        ShowClipped(screen, texts[i], placement, [&] { screen.ReplayText(texts[i], placement); });
    }
    for (const auto& task : others) {
        ShowClipped(screen, *task, placement, [&] { task->Replay(screen, placement); });
    }
}

}  // namespace heron
