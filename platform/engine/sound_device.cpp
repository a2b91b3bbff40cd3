#include "platform/engine/sound_device.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <string>
#include <utility>

#include "framework/core/program/log.h"

namespace engine {

namespace {

constexpr std::chrono::milliseconds Patience{500};  // for an output that closes
constexpr std::chrono::seconds Pause{1};  // between two looks at the output, and before its rest

using SteadyClock = std::chrono::steady_clock;

}  // namespace

// All that the thread touches, since it may outlive the device.
struct SoundDevice::State {
    const int rate;
    std::mutex mutex;
    std::condition_variable changed;
    Fill fill;  // none when the device has gone
    bool rests = false;
    bool isClosed = false;
    bool isLeftBehind = false;  // until the program ends; the sound library is left alone then

    SteadyClock::time_point nextAnswer;  // the output's thread alone knows it

    SDL_AudioDeviceID Open();
    void Serve();
    bool IsNeeded();
    bool StaysNeeded();
    void HoldBack(size_t frames);
    void Answer(std::span<int16_t> stereo);
};

// An output that plays nothing takes all sound at once, and would keep a processor busy with it.
// None needs more than twice as much as can be heard meanwhile.
void SoundDevice::State::HoldBack(size_t frames) {
    std::this_thread::sleep_until(nextAnswer);
    const std::chrono::duration<double> length(static_cast<double>(frames) / rate);
    nextAnswer = SteadyClock::now() + std::chrono::duration_cast<SteadyClock::duration>(length / 2);
}

void SoundDevice::State::Answer(std::span<int16_t> stereo) {
    HoldBack(stereo.size() / 2);
    const std::lock_guard lock(mutex);
    if (fill) {
        fill(stereo);
    } else {
        std::ranges::fill(stereo, int16_t{0});
    }
}

// 0 when there is none.
SDL_AudioDeviceID SoundDevice::State::Open() {
    if (SDL_GetNumAudioDevices(0) == 0) {
        return 0;  // opening one all the same makes the sound library write pages of errors
    }
    SDL_AudioSpec wanted{};
    wanted.freq = rate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = 1024;  // 23 ms
    wanted.userdata = this;
    wanted.callback = [](void* self, Uint8* bytes, int size) {
        static_cast<State*>(self)->Answer(
            {reinterpret_cast<int16_t*>(bytes), static_cast<size_t>(size) / sizeof(int16_t)});
    };
    const SDL_AudioDeviceID id = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (id != 0) {
        SDL_PauseAudioDevice(id, 0);
    }
    return id;
}

// An output that has gone is opened anew until it is back. Nobody looks for other ways to the
// speakers meanwhile: they could take the card from a sound server that starts again.
void SoundDevice::State::Serve() {
    std::string driver;  // of the sound library; empty until one has worked
    while (IsNeeded()) {
        const bool isReady = SDL_AudioInit(driver.empty() ? nullptr : driver.c_str()) == 0;
        const SDL_AudioDeviceID id = isReady ? Open() : 0;
        if (id != 0) {
            driver = SDL_GetCurrentAudioDriver();
        }
        while (SDL_GetAudioDeviceStatus(id) != SDL_AUDIO_STOPPED && StaysNeeded()) {
        }
        if (id != 0) {
            SDL_CloseAudioDevice(id);
        }
        if (isReady) {
            SDL_AudioQuit();
        }
        if (StaysNeeded() && driver.empty()) {
            heron::Log("There is no sound device; the game goes on in silence.");
            break;
        }
    }
    const std::lock_guard lock(mutex);
    isClosed = true;
    changed.notify_all();
}

// Waits for the end of a rest. False when the device has gone; one that was left behind stays here.
bool SoundDevice::State::IsNeeded() {
    std::unique_lock lock(mutex);
    changed.wait(lock, [this] { return (!fill || !rests) && !isLeftBehind; });
    return fill != nullptr;
}

// Waits a moment, and another one when a rest begins. False when that lasts, or the device has
// gone.
bool SoundDevice::State::StaysNeeded() {
    std::unique_lock lock(mutex);
    changed.wait_for(lock, Pause, [this] { return !fill || rests; });
    changed.wait_for(lock, Pause, [this] { return !fill || !rests; });
    changed.wait(lock, [this] { return !isLeftBehind; });
    return fill && !rests;
}

SoundDevice::SoundDevice(int rate, Fill fill, bool rests) : state(std::make_shared<State>(rate)) {
    state->fill = std::move(fill);
    state->rests = rests;
    thread = std::thread([shared = state] { shared->Serve(); });
}

void SoundDevice::SetResting(bool rests) {
    const std::lock_guard lock(state->mutex);
    state->rests = rests;
    state->changed.notify_all();
}

SoundDevice::~SoundDevice() {
    std::unique_lock lock(state->mutex);
    state->fill = nullptr;
    state->changed.notify_all();
    state->isLeftBehind =
        !state->changed.wait_for(lock, Patience, [this] { return state->isClosed; });
    lock.unlock();
    if (state->isLeftBehind) {
        thread.detach();
    } else {
        thread.join();
    }
}

}  // namespace engine
