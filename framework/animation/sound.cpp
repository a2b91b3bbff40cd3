#include "framework/animation/sound.h"

namespace heron {

std::shared_ptr<Sound> Sound::Load(const std::string& file) {
    auto sound = std::make_shared<Sound>();
    sound->name = file.substr(0, file.rfind('.'));
    sound->file = engine::AudioClip::Exists(sound->name) ? sound->name : "";
    return sound;
}

std::shared_ptr<const engine::AudioClip> Sound::GetClip() {
    if (clip || file.empty()) {
        return clip;
    }
    auto read = engine::AudioClip::Load(file);
    if (!read) {
        file.clear();  // it is damaged, so nobody needs to try again
    } else if (category == Effects) {
        clip = read;
    }
    return read;
}

}  // namespace heron
