#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/text_painter.h"

namespace heron {

class Graphics;

// Where a region of a picture lands when it is drawn, in the target's canvas units.
struct ImagePlacement {
    FloatPoint source;  // the region's corner, in pixels of the picture
    FloatPoint corner;
    float scaleX = 1, scaleY = 1;

    // For what must not be stretched.
    float Scale() const { return std::min(scaleX, scaleY); }
    FloatPoint Map(FloatPoint point) const {
        return {corner.x + (point.x - source.x) * Scale(),
                corner.y + (point.y - source.y) * Scale()};
    }
    FloatRect Map(const FloatRect& rect) const {
        const FloatPoint from = Map(FloatPoint{rect.x, rect.y});
        return {from.x, from.y, rect.width * Scale(), rect.height * Scale()};
    }
};

// Something that was drawn into a picture but happens only when the picture comes to the screen:
// there it stays sharp at every zoom, and an area for the finger lies where the player sees it.
class DrawTask {
  public:
    virtual ~DrawTask() = default;
    virtual void Replay(Graphics& screen, const ImagePlacement& placement) = 0;

    // In pixels of the picture. What lies outside the clip stays hidden; a null one hides nothing.
    FloatPoint position;
    FloatRect clip = FloatRect::Null();
};

// A text that waits in a picture. Sizes are in pixels of the picture.
struct TextTask {
    std::string text;
    TextLook look;
    FloatPoint position;
    FloatRect clip;  // null: none
};

// A picture's tasks. Texts reuse their memory from frame to frame.
class DrawTasks {
  public:
    TextTask& AddText();  // the next one, to be filled in whole
    void Add(std::unique_ptr<DrawTask> task) { others.push_back(std::move(task)); }
    void Clear();
    bool IsEmpty() const { return textCount == 0 && others.empty(); }

    // Texts first, then the others, each in the order of drawing.
    void Replay(Graphics& screen, const ImagePlacement& placement) const;

    // Calls move(point) for the position of every task and the corners of its clip.
    template <class Move>
    void MovePositions(Move move) {
        for (size_t i = 0; i < textCount; ++i) {
            MoveTask(texts[i], move);
        }
        for (const auto& task : others) {
            MoveTask(*task, move);
        }
    }

  private:
    template <class Task, class Move>
    static void MoveTask(Task& task, Move move) {
        move(task.position);
        if (!task.clip.isNull) {
            FloatPoint from{task.clip.x, task.clip.y};
            FloatPoint to{task.clip.Right(), task.clip.Bottom()};
            move(from);
            move(to);
            task.clip = {from.x, from.y, to.x - from.x, to.y - from.y};
        }
    }

    std::vector<TextTask> texts;
    size_t textCount = 0;
    std::vector<std::unique_ptr<DrawTask>> others;
};

}  // namespace heron
