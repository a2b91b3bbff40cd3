#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/engine/font_face.h"

namespace heron {

class Brush;

// The harbour in front of the shop, with the heron on its post. It is what the program shows as
// long as there is no title screen: clouds drift, and the water answers a touch.
class Harbour {
  public:
    // The seed places the clouds. Throws std::runtime_error without a font.
    explicit Harbour(int64_t seed);

    void Update();
    void Draw();

  private:
    struct Ring {
        float x, y;  // canvas units
        int age;     // frames
    };

    void DrawSky(Brush& brush) const;
    void DrawStreet(Brush& brush) const;
    void DrawWater(Brush& brush) const;
    void DrawQuay(Brush& brush) const;
    void DrawHeron(Brush& brush) const;
    void DrawSign(Brush& brush) const;
    void DrawRing(Brush& brush, const Ring& ring) const;

    std::shared_ptr<engine::FontFace> font;
    std::vector<float> clouds;  // where each begins
    std::vector<Ring> rings;
    int frame = 0;
    float lookX = 120;  // where the last touch was
    int bow = 0;        // frames for which the heron still bows to it
};

}  // namespace heron
