#include "framework/animation/sound.h"

namespace heron {

std::shared_ptr<Sound> Sound::Load(const std::string& file) {
    auto sound = std::make_shared<Sound>();
    sound->name = file.substr(0, file.rfind('.'));
    sound->file = engine::AudioClip::Exists(sound->name) ? sound->name : "";
    return sound;
}

std::shared_ptr<const engine::AudioClip> Sound::GetClip() {
    if (!clip && !file.empty()) {
        clip = engine::AudioClip::Load(file);
        if (!clip) {
            file.clear();  // it is damaged, so nobody needs to try again
        }
    }
    return clip;
}

}  // namespace heron
