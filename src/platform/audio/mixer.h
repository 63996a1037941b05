#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "platform/audio/playback.h"
#include "platform/audio/sound_library.h"

namespace engine {

enum class SoundGroup { Effects, Music };

class MusicStream;
class Voice;

// Mixes all playing sounds. The audio thread pulls the output; without a device the frame loop advances the mixer, so
// sounds still end on time.
class Mixer {
public:
    struct PlayOptions {
        float volume = 1;   // clamped to 0..1
        float pitch = 1;
        bool loop = false;
    };

    Mixer();
    ~Mixer();
    // The game's mixer.
    static Mixer& Instance();

    // Looks up `name` in Sounds/ or Music/, depending on the group. A missing sound returns a stopped playback.
    std::shared_ptr<Playback> Play(SoundGroup group, const std::string& name, PlayOptions options);

    // In decibels; -80 and below is silent.
    void SetVolume(SoundGroup group, float decibels);
    float Volume(SoundGroup group) const { return buses[static_cast<size_t>(group)].decibels; }

    // While inaudible, music stands still and effects run their course.
    void SetAudible(bool value) { audible = value; }

    // Call once per frame with the unscaled frame time.
    void Advance(float seconds);
    // Returns the next `count` samples as interleaved stereo, as a device would get them.
    std::vector<float> Render(size_t count);

    // For AudioDevice: Mix runs on the audio thread, DecodeMusic and Preload on background threads.
    void Mix(float* out, size_t count);
    void DecodeMusic();
    void Preload(const std::stop_token& stop) { library.Preload(stop); }
    void SetDeviceDriven(bool value) { deviceDriven = value; }

private:
    struct Bus {
        std::atomic<float> decibels = 0;
        float gain = 1;   // current, ramps towards `decibels`
        std::vector<std::unique_ptr<Voice>> voices;
    };

    void Start(Bus& bus, std::unique_ptr<Voice> voice);
    void Skip(size_t count);
    void AddBus(Bus& bus, float* out, size_t count);
    void ApplyLimiter(float* samples, size_t count);
    void ReleaseEndedVoices();

    SoundLibrary library;
    std::atomic<bool> deviceDriven = false, audible = true;
    std::mutex mutex;   // guards voices and streams; never held during I/O, decoding or freeing
    std::array<Bus, 2> buses;
    float limiterGain = 1;
    std::vector<std::weak_ptr<MusicStream>> streams;
};

}   // namespace engine
