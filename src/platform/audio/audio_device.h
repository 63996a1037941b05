#pragma once

#include <cstdint>
#include <thread>

namespace engine {

class Mixer;

// Plays a mixer on the audio device for this object's lifetime. If there is no device it logs that, and the frame loop
// advances the mixer instead.
class AudioDevice {
public:
    explicit AudioDevice(Mixer& mixer);
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;

private:
    Mixer& mixer;
    uint32_t device = 0;
    std::jthread decoder;
};

}   // namespace engine
