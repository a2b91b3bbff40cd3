#include "framework/animation/sound.h"

namespace heron {

std::shared_ptr<Sound> Sound::Load(const std::string& file) {
    auto sound = std::make_shared<Sound>();
    sound->name = file.substr(0, file.rfind('.'));
    sound->clip = engine::AudioClip::Load(sound->name);
    return sound;
}

}  // namespace heron
