#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "platform/audio/sample_source.h"

namespace engine {

// A fully decoded sound effect, shared by all voices that play it.
struct SoundEffect {
    explicit SoundEffect(const std::filesystem::path& file);   // throws std::runtime_error if it cannot be decoded

    std::vector<StereoSample> samples;
    size_t loopStart = 0, loopEnd = 0;
};

class SoundEffectSource : public SampleSource {
public:
    SoundEffectSource(std::shared_ptr<const SoundEffect> effect, bool loop) : effect(std::move(effect)), loop(loop) {}
    size_t Read(StereoSample* out, size_t count) override;

private:
    std::shared_ptr<const SoundEffect> effect;
    bool loop;
    size_t next = 0;
};

}   // namespace engine
