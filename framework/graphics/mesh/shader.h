#pragma once

#include <string>

#include "framework/graphics/draw_pass.h"
#include "framework/graphics/image.h"
#include "platform/engine/device.h"

namespace heron {

// What decides how the device paints something. Its key has a bit for each property, so that equal
// states can be found by one number.
struct ShaderState {
    BlendSettings blend;
    engine::Mask mask = engine::Mask::Off;
    bool hasTexture = false;
    bool tinted = false;
    Transparency transparency = Transparency::Unknown;
    TexelKind kind = TexelKind::All;
    bool isSolid = false;  // a picture as it is: no colour, no tint, nothing translucent

    // Instead of painting, wipe the whole target, its mask or what waits to be sorted.
    bool fills = false;
    bool clearsMask = false;
    bool clearsDepth = false;

    int Key() const;
};

// How the device paints, under a name. Its source is a line of words, "pass over tex tint".
struct Shader {
    std::string name;
    engine::PassState pass;  // without texture and tint colour

    // Throws std::invalid_argument for an unknown word.
    static Shader FromSource(const std::string& name, const std::string& source);
    static Shader FromKey(int key);
};

// The two texts that a state key stands for.
class ShaderGenerator {
  public:
    static std::string Name(int key);
    static std::string Source(int key);

    // Every useful key with its name and source, a line each: for the developer. DumpVariants
    // writes the list to the file shader-variants.txt, beside what the game downloads.
    static std::string ListVariants();
    static void DumpVariants();
};

}  // namespace heron
