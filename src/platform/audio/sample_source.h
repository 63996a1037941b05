#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace engine {

constexpr int sampleRate = 44100;

struct StereoSample {
    int16_t left = 0, right = 0;
};

// Supplies the samples of one sound. Read runs on the audio thread, so it must not block or allocate.
class SampleSource {
public:
    virtual ~SampleSource() = default;
    // Returns fewer than `count` samples only at the end of the sound.
    virtual size_t Read(StereoSample* out, size_t count) = 0;
    // Error message from a source that failed after it was started; otherwise empty.
    virtual std::string Error() const { return {}; }
};

}   // namespace engine
