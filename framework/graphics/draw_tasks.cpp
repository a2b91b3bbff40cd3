#include "framework/graphics/draw_tasks.h"

#include "framework/graphics/graphics.h"

namespace heron {

TextTask& DrawTasks::AddText() {
    if (textCount == texts.size()) {
        texts.emplace_back();
    }
    return texts[textCount++];
}

void DrawTasks::Clear() {
    textCount = 0;
    others.clear();
}

void DrawTasks::Replay(Graphics& screen, const ImagePlacement& placement) const {
    for (size_t i = 0; i < textCount; ++i) {
        screen.ReplayText(texts[i], placement);
    }
    for (const auto& task : others) {
        task->Replay(screen, placement);
    }
}

}  // namespace heron
