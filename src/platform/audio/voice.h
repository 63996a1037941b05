#pragma once

#include <array>
#include <memory>
#include <string>

#include "platform/audio/playback.h"
#include "platform/audio/sample_source.h"

namespace engine {

constexpr size_t mixBlock = 256;   // samples mixed at a time
constexpr float maxPitch = 4;

// One playing sound on the audio thread. Resamples its source to its pitch with linear interpolation, and ramps volume
// changes to avoid clicks.
class Voice {
public:
    Voice(std::string name, std::shared_ptr<SampleSource> source, std::shared_ptr<Playback> playback);

    // Adds at most mixBlock samples to an interleaved stereo buffer.
    void AddTo(float* out, size_t count);
    // Advances without producing output.
    void Skip(size_t count) { AddTo(nullptr, count); }
    bool HasEnded() const { return playback->ended; }

    const std::string& Name() const { return name; }
    size_t Age() const { return age; }   // samples
    std::string Error() const { return source->Error(); }
    // An extra gain on top of the playback's volume.
    void SetGain(float value) { gain = value; }

private:
    void UpdateTargetVolume();
    void FillWindow(size_t count);

    std::string name;
    std::shared_ptr<SampleSource> source;
    std::shared_ptr<Playback> playback;
    float gain = 1;
    float volume, target, step = 0;   // current, target, and change per sample
    size_t age = 0;

    // Source samples for the current block, and the read position between the first two (0 to 1).
    std::array<StereoSample, mixBlock* static_cast<size_t>(maxPitch) + 3> window{};
    float offset = 0;
};

}   // namespace engine
