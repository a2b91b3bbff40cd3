#include "framework/animation/sound.h"

#include <utility>

namespace heron {

std::shared_ptr<Sound> Sound::Load(const std::string& file) {
    auto sound = std::make_shared<Sound>();
    sound->name = file.substr(0, file.rfind('.'));
    sound->unread = engine::AudioClip::Exists(sound->name) ? sound->name : "";
    return sound;
}

void Sound::ReadClip() {
    if (!unread.empty()) {
        clip = engine::AudioClip::Load(std::exchange(unread, ""));
    }
}

}  // namespace heron
