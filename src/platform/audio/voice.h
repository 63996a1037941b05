#pragma once

#include <array>
#include <memory>
#include <string>

#include "platform/audio/playback.h"
#include "platform/audio/sample_source.h"

namespace engine {

constexpr size_t mixBlock = 256;   // samples that are added up in one go
constexpr float maxPitch = 4;

// One sound on the device's thread: reads its samples at its pitch and adds them at its volume. Its volume never
// jumps, which would be heard as a click.
class Voice {
public:
    Voice(std::string name, std::shared_ptr<SampleSource> source, std::shared_ptr<Playback> playback);

    // Adds up to mixBlock samples, left and right in turns.
    void AddTo(float* into, size_t count);
    // The same unheard.
    void Pass(size_t count) { AddTo(nullptr, count); }
    bool HasEnded() const { return playback->ended; }

    const std::string& Name() const { return name; }
    size_t Age() const { return age; }   // samples
    std::string Fault() const { return source->Fault(); }
    // Makes it softer than its volume says.
    void Soften(float factor) { strength = factor; }

private:
    void Aim();
    void FillWindow(size_t count);

    std::string name;
    std::shared_ptr<SampleSource> source;
    std::shared_ptr<Playback> playback;
    float strength = 1;
    float volume, target, step = 0;   // as it sounds now, where it goes, and how far in a sample
    size_t age = 0;

    // The samples between which the next one lies, and how far it is on its way from the first to the second.
    std::array<StereoSample, mixBlock* static_cast<size_t>(maxPitch) + 3> window{};
    float offset = 0;
};

}   // namespace engine
