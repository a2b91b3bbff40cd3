#pragma once

#include <string>

#include "framework/render/window/window.h"

namespace heron {

// The last thing that the player sees when the game cannot go on: why, in words, on black. Any key
// and any touch end the program, which then reports a failure, too.
class ErrorReportWindow : public Window {
  public:
    explicit ErrorReportWindow(std::string itsText);

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) const override;
    bool HandleBack() override;
    bool Leave() override;

  private:
    const std::string text;
};

}  // namespace heron
