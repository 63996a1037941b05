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

// Adds up all that sounds. The device's thread takes the result; without a device the game's frames do, so that
// sounds end in their time all the same.
class Mixer {
public:
    struct Order {
        float volume = 1;   // from 0 to 1; what is above counts as 1
        float pitch = 1;
        bool loop = false;
    };

    Mixer();
    ~Mixer();
    // The one that the game plays through.
    static Mixer& Instance();

    // Effects are found in Sounds, music in Music: "boss_warning". One that is missing has ended at once.
    std::shared_ptr<Playback> Play(SoundGroup group, const std::string& name, Order order);

    // In decibels; from -80 on nothing is heard.
    void SetVolume(SoundGroup group, float decibels);
    float Volume(SoundGroup group) const { return buses[static_cast<size_t>(group)].decibels; }

    // To be called once a frame with its length in real seconds.
    void Advance(float seconds);
    // What a device would play next, left and right in turns.
    std::vector<float> Render(size_t count);

    // For the device: its thread mixes, another one decodes music ahead and effects before they are wanted.
    void Mix(float* into, size_t count);
    void Feed();
    void Prepare(const std::stop_token& stop) { library.Prepare(stop); }
    void SetDriven(bool byDevice) { driven = byDevice; }

private:
    struct Bus {
        std::atomic<float> decibels = 0;
        float factor = 1;   // as it sounds now
        std::vector<std::unique_ptr<Voice>> voices;
    };

    void Start(Bus& bus, std::unique_ptr<Voice> voice);
    void Pass(size_t count);
    void AddBus(Bus& bus, float* into, size_t count);
    void Limit(float* samples, size_t count);
    void LetGoOfEnded();

    SoundLibrary library;
    std::atomic<bool> driven = false;
    std::mutex mutex;   // guards voices and streams; never held while anything is read, decoded or freed
    std::array<Bus, 2> buses;
    float room = 1;   // share of its strength that there is room for
    std::vector<std::weak_ptr<MusicStream>> streams;
};

}   // namespace engine
