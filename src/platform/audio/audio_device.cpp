/*
 * Connects a mixer to SDL's audio callback, which pulls samples, while a decoder thread keeps the
 * music buffered ahead of it. The mixer must outlive this object, because the callback and both
 * threads use it.
 */
#include "platform/audio/audio_device.h"

#include <SDL.h>

#include <chrono>

#include "platform/audio/mixer.h"
#include "platform/base/log.h"

namespace engine {

namespace {

constexpr int latency = 512;   // samples; 12 ms keeps sound in sync with the screen
constexpr auto decodeInterval = std::chrono::milliseconds(20);

void Decode(const std::stop_token& stop, Mixer& mixer) {
    // Has its own thread so that preloading does not hold up music decoding. Its destructor
    // requests a stop and joins, so it ends before Decode returns.
    std::jthread preloader([&mixer](const std::stop_token& stop) { mixer.Preload(stop); });
    for (; !stop.stop_requested(); std::this_thread::sleep_for(decodeInterval)) mixer.DecodeMusic();
}

}   // namespace

AudioDevice::AudioDevice(Mixer& mixer) : mixer(mixer) {
    SDL_AudioSpec desired{};
    desired.freq = sampleRate;
    desired.format = AUDIO_F32SYS;
    desired.channels = 2;
    desired.samples = latency;
    desired.userdata = &mixer;
    desired.callback = [](void* mixer, Uint8* out, int bytes) {
        // A stereo sample is two floats, so 4096 bytes are 512 samples.
        static_cast<Mixer*>(mixer)->Mix(reinterpret_cast<float*>(out),
                                        static_cast<size_t>(bytes) / (2 * sizeof(float)));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &desired, nullptr, 0);
    if (device == 0) {
        Log(std::string("no audio device, continuing without sound: ") + SDL_GetError());
        return;
    }
    mixer.SetDeviceDriven(true);
    decoder = std::jthread(Decode, std::ref(mixer));
    // SDL opens devices paused, so the callback starts only now, after the mixer has been switched
    // over.
    SDL_PauseAudioDevice(device, 0);
}

AudioDevice::~AudioDevice() {
    // The decoder is joined after this body, when the members are destroyed.
    if (device) SDL_CloseAudioDevice(device);   // waits for the callback to return
    mixer.SetDeviceDriven(false);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}   // namespace engine
