#pragma once

#include <cstdint>
#include <thread>

namespace engine {

class Mixer;

// Plays a mixer through the device's loudspeaker for as long as this exists. Without a device the log says so, and
// the mixer is left to the game's frames.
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
