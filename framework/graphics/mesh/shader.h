#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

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
    engine::Pixels kind = engine::Pixels::All;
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

// What a caller gives his shader besides its words:
//     tint     a colour, with its alpha as the amount; for a shader that tints
//     amount   that alone, from 0 to 255 or from 0.0 to 1.0
//     texture  for triangles without a picture, whose points are then parts of it, 0 to 1
struct ShaderValue {
    std::string name;
    std::variant<int, float, Argb, std::shared_ptr<engine::Texture>> value;

    // Throws std::invalid_argument for an unknown name and for a value of the wrong kind. The
    // texture must outlive the pass.
    void ApplyTo(engine::PassState& pass) const;
    std::string ToString() const;
    bool operator==(const ShaderValue&) const = default;
};
using ShaderValues = std::vector<ShaderValue>;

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
