#include "platform/audio/audio_device.h"

#include <SDL.h>

#include <chrono>

#include "platform/audio/mixer.h"
#include "platform/base/log.h"

namespace engine {

namespace {

constexpr int latency = 512;   // samples, 12 ms: a shot is heard when it is seen
constexpr auto decodingPause = std::chrono::milliseconds(20);

void Decode(const std::stop_token& stop, Mixer& mixer) {
    std::jthread preparing([&mixer](const std::stop_token& stop) { mixer.Prepare(stop); });
    for (; !stop.stop_requested(); std::this_thread::sleep_for(decodingPause)) mixer.Feed();
}

}   // namespace

AudioDevice::AudioDevice(Mixer& mixer) : mixer(mixer) {
    SDL_AudioSpec wanted{};
    wanted.freq = sampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = latency;
    wanted.userdata = &mixer;
    wanted.callback = [](void* mixer, Uint8* into, int bytes) {
        static_cast<Mixer*>(mixer)->Mix(reinterpret_cast<float*>(into),
                                        static_cast<size_t>(bytes) / (2 * sizeof(float)));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device == 0) {
        Log(std::string("The game plays without sound: ") + SDL_GetError());
        return;
    }
    mixer.SetDriven(true);
    decoder = std::jthread(Decode, std::ref(mixer));
    SDL_PauseAudioDevice(device, 0);
}

AudioDevice::~AudioDevice() {
    if (device) SDL_CloseAudioDevice(device);   // waits for the last call
    mixer.SetDriven(false);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}   // namespace engine
