#include "platform/engine/sound_device.h"

#include <SDL.h>

#include <utility>

namespace engine {

SoundDevice::SoundDevice(Fill filler) : fill(std::move(filler)) {}

SoundDevice::~SoundDevice() {
    if (id) {
        SDL_CloseAudioDevice(id);
    }
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

std::unique_ptr<SoundDevice> SoundDevice::Open(int rate, Fill fill) {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        return nullptr;
    }
    std::unique_ptr<SoundDevice> device(new SoundDevice(std::move(fill)));
    if (SDL_GetNumAudioDevices(0) == 0) {
        return nullptr;  // opening one all the same makes the sound library write pages of errors
    }

    SDL_AudioSpec wanted{};
    wanted.freq = rate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = 1024;  // 23 ms
    wanted.userdata = device.get();
    wanted.callback = [](void* self, Uint8* bytes, int size) {
        static_cast<SoundDevice*>(self)->fill(
            {reinterpret_cast<int16_t*>(bytes), static_cast<size_t>(size) / sizeof(int16_t)});
    };
    device->id = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!device->id) {
        return nullptr;
    }
    SDL_PauseAudioDevice(device->id, 0);
    return device;
}

}  // namespace engine
