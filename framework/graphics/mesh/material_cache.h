#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/graphics/mesh/shader.h"

namespace heron {

// A shader with its picture and colours: all that the device must know to paint a primitive.
class MaterialEntry {
  public:
    void SetPass() const;

    // The picture's pixels are gone; what was collected with this material has to be drawn anew.
    bool IsMaterialMissing() const { return hasTexture && !(texture && texture->IsAlive()); }

    // Of things at equal distance the one with the higher value is painted later.
    int GetRenderQueue() const { return renderQueue; }
    const std::string& GetName() const { return name; }

    void MarkUsed() { idleFrames = 0; }

  private:
    friend class MaterialCache;

    int key = 0;
    Argb tint = 0;
    int renderQueue = 0;
    std::shared_ptr<const Shader> custom;  // null: made from the key
    ShaderValues values;                   // of the custom one
    bool isSolid = false;

    std::string name;
    engine::PassState pass;
    bool hasTexture = false;
    std::shared_ptr<engine::Texture> texture;
    int idleFrames = 0;
};

// Finds the material for a state and a picture, and makes it when it is missing. Belongs to the
// main thread.
class MaterialCache {
  public:
    static MaterialCache& Get();

    // image may be null. The tint counts only when the state is tinted.
    const std::shared_ptr<MaterialEntry>& GetMaterial(const ShaderState& state, const Image* image,
                                                      Argb tint, int queueOffset);
    // With a shader that the caller brings, and its values.
    const std::shared_ptr<MaterialEntry>& GetMaterialFromShader(
        const std::shared_ptr<const Shader>& shader, const ShaderValues& values, const Image* image,
        int queueOffset);

    // The same material for another picture.
    const std::shared_ptr<MaterialEntry>& GetMaterialFor(const MaterialEntry& like,
                                                         const Image* image);

    // Once a frame: forgets what has not been used for long, and everything of pictures that are
    // gone.
    void Sweep();
    void Clear() { tables.clear(); }
    size_t CountPictures() const { return tables.size(); }  // those that it has a material for

  private:
    using Table = std::vector<std::shared_ptr<MaterialEntry>>;

    template <class Matches, class Make>
    const std::shared_ptr<MaterialEntry>& Find(const Image* image, Matches matches, Make make);

    std::map<uint64_t, Table> tables;  // by picture, 0 for none
};

}  // namespace heron
