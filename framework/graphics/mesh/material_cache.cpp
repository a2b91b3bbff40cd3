/*
 * Keeps one shared material for each distinct combination of picture, shader, colours and render
 * queue, so that equal draws can be batched together. The lookups differ in how they compare and
 * fill an entry, while Find does the search, the insertion and the refresh of the texture. Sweep
 * ages the entries, and each lookup sets the age back to 0. An entry that is swept out lives on
 * for those who still share it.
 */
#include "framework/graphics/mesh/material_cache.h"

#include <algorithm>

namespace heron {

namespace {

constexpr int BaseQueue = 3000;
constexpr int KeepFrames = 51;
constexpr int KeepSolidFrames = 500;  // pictures as they are come back soonest

std::string NameWithOffset(std::string name, int queueOffset) {
    if (queueOffset != 0) {
        // to_string brings the minus itself, so just the plus is added: 2 gives "@+2" and -2 gives
        // "@-2".
        name += std::string("@") + (queueOffset > 0 ? "+" : "") + std::to_string(queueOffset);
    }
    return name;
}

}  // namespace

void MaterialEntry::SetPass() const {
    engine::PassState state = pass;
    // Without a picture of its own, the entry keeps the texture that its pass already names.
    state.texture = texture ? texture.get() : pass.texture;
    engine::Device::Get().SetPass(state);
}

MaterialCache& MaterialCache::Get() {
    static MaterialCache cache;
    return cache;
}

// Looks through the table of one picture and calls make only when nothing matches. The returned
// reference points into that table, so a later insertion or a sweep can end it; copy the pointer
// to keep it.
template <class Matches, class Make>
const std::shared_ptr<MaterialEntry>& MaterialCache::Find(const Image* image, Matches matches,
                                                          Make make) {
    Table& table = tables[image ? image->GetId() : 0];
    auto found =
        std::find_if(table.begin(), table.end(), [&](const auto& e) { return matches(*e); });
    if (found == table.end()) {
        auto entry = std::make_shared<MaterialEntry>();
        make(*entry);
        entry->hasTexture = image != nullptr;
        found = table.insert(table.end(), std::move(entry));
    }
    MaterialEntry& entry = **found;
    // A picture can have got another texture since the last lookup. Changing the shared entry
    // passes the new one on to everyone who holds it.
    if (image && entry.texture != image->GetTexture()) {
        entry.texture = image->GetTexture();
    }
    entry.MarkUsed();
    return *found;
}

const std::shared_ptr<MaterialEntry>& MaterialCache::GetMaterial(const ShaderState& state,
                                                                 const Image* image, Argb tint,
                                                                 int queueOffset) {
    const int key = state.Key();
    // Untinted states store 0, so that calls with different unused tints find the same entry.
    const Argb usedTint = state.tinted ? tint : 0;
    const int queue = BaseQueue + queueOffset;
    return Find(
        image,
        [&](const MaterialEntry& entry) {
            // Entries with a custom shader leave key and tint at 0 and could otherwise be taken
            // for a match.
            return entry.key == key && entry.tint == usedTint && entry.renderQueue == queue &&
                   !entry.custom;
        },
        [&](MaterialEntry& entry) {
            const Shader shader = Shader::FromKey(key);
            entry.key = key;
            entry.tint = usedTint;
            entry.renderQueue = queue;
            entry.isSolid = state.isSolid;
            entry.pass = shader.pass;
            entry.pass.tint = ToColor8(usedTint);
            entry.name = NameWithOffset(
                state.tinted ? shader.name + "#" + std::to_string(usedTint) : shader.name,
                queueOffset);
        });
}

const std::shared_ptr<MaterialEntry>& MaterialCache::GetMaterialFromShader(
    const std::shared_ptr<const Shader>& shader, const ShaderValues& values, const Image* image,
    int queueOffset) {
    const int queue = BaseQueue + queueOffset;
    return Find(
        image,
        [&](const MaterialEntry& entry) {
            // The shader is compared by address, so an equal copy gets a material of its own. The
            // entry shares ownership, which keeps that address from being reused.
            return entry.custom == shader && entry.values == values && entry.renderQueue == queue;
        },
        [&](MaterialEntry& entry) {
            entry.custom = shader;
            entry.values = values;
            entry.renderQueue = queue;
            entry.pass = shader->pass;
            std::string name = shader->name;
            for (const ShaderValue& value : values) {
                // Changes the entry's copy of the pass; the caller's shader stays as it is.
                value.ApplyTo(entry.pass);
                name += "#" + value.ToString();
            }
            entry.name = NameWithOffset(name, queueOffset);
        });
}

const std::shared_ptr<MaterialEntry>& MaterialCache::GetMaterialFor(const MaterialEntry& like,
                                                                    const Image* image) {
    return Find(
        image,
        [&](const MaterialEntry& entry) {
            return entry.key == like.key && entry.tint == like.tint &&
                   entry.renderQueue == like.renderQueue && entry.custom == like.custom &&
                   entry.values == like.values;
        },
        [&](MaterialEntry& entry) {
            // Copies the texture and its flag too. The texture is reset so that a null image does
            // not keep the old picture; Find then sets the flag and the age.
            entry = like;
            entry.texture = nullptr;
        });
}

void MaterialCache::Sweep() {
    for (auto& [image, table] : tables) {
        if (std::any_of(table.begin(), table.end(),
                        [](const auto& entry) { return entry->IsMaterialMissing(); })) {
            // The entries of a table share one picture, so one missing texture discards them
            // together.
            table.clear();
        }
        // At most one of each picture goes in a frame, so that a pause costs no burst.
        const auto old = std::find_if(table.begin(), table.end(), [](const auto& entry) {
            // The search also does the ageing: an unused entry reaches 51 at its 51st sweep, a
            // solid one 500 at its 500th. It stops at the first old entry, so those behind it do
            // not age in that sweep.
            return ++entry->idleFrames >= (entry->isSolid ? KeepSolidFrames : KeepFrames);
        });
        if (old != table.end()) {
            table.erase(old);
        }
    }
    std::erase_if(tables, [](const auto& picture) { return picture.second.empty(); });
}

}  // namespace heron
