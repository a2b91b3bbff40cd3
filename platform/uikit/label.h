#pragma once

#include <string>

#include "platform/uikit/view.h"

namespace uikit {

// Text on a panel. It makes its letters smaller, down to half, until all lines fit.
class Label : public View {
  public:
    std::string text;
    Color color = Ink;
    Font font = Font::System(16);
    int lines = 1;  // 0: as many as it takes
    Align align = Align::Left;

    void Draw(Painter& painter) override;
};

}  // namespace uikit
