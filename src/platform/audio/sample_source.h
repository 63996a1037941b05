#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace engine {

constexpr int sampleRate = 44100;

struct StereoSample {
    int16_t left = 0, right = 0;
};

// Where the samples of one sound come from. It is read on the device's thread, so reading neither waits nor
// allocates.
class SampleSource {
public:
    virtual ~SampleSource() = default;
    // Returns fewer samples than asked for only at the sound's end.
    virtual size_t Read(StereoSample* into, size_t count) = 0;
    // Why it ended before it had begun, for sources that only find out then.
    virtual std::string Fault() const { return {}; }
};

}   // namespace engine
