#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "framework/graphics/anchor.h"
#include "framework/graphics/color.h"
#include "framework/graphics/text_layout.h"

namespace heron {

class Graphics;

// A text box whose letters appear one after the other.
class AnimatedSprite {
  public:
    void SetArea(int w, int h);
    // Looks the text up and starts anew.
    void SetContent(std::string_view text);
    void SetColor(Argb newColor) { color = newColor; }
    void SetLineGap(int newGap);
    void SetFontSize(int newSize);  // -1: that of the context
    void SetAnchor(Anchor newAnchor) { anchor = newAnchor; }
    // In thousandths of a letter each 50 ms. With 0 the whole text is there at once.
    void SetSpeed(int newSpeed) { speed = newSpeed; }
    // How many letters are ever shown; -1 all.
    void SetLimit(int newLimit) { limit = newLimit; }

    void Restart();
    void Tick();  // shows what is due by now
    void SkipToEnd();
    bool IsFinished() const;

    // (x, y) is the area's left top corner. A text without vertical anchor bits stands in its
    // middle.
    void DrawAt(Graphics& g, float x, float y);

    int GetHeight();  // of the whole text
    int GetLineCount();

  private:
    const TextLayout& GetLayout(const Font& contextFont);
    int64_t FullTime() const { return int64_t{letterCount} * 1000; }

    int width = 0;
    int height = 0;
    std::string content;
    int letterCount = 0;
    Argb color = Black;
    int lineGap = 4;
    int fontSize = -1;
    Anchor anchor;
    int speed = 0;
    int limit = -1;

    int64_t start = 0;    // ms of the clock
    int64_t elapsed = 0;  // thousandths of letters

    std::shared_ptr<const TextLayout> layout;  // null after a change
    Font layoutFont;
};

}  // namespace heron
