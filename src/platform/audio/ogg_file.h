#pragma once

#include <filesystem>
#include <memory>

#include "platform/audio/sample_source.h"

namespace engine {

// An OGG file that is decoded piece by piece. Throws std::runtime_error when it can't be.
class OggFile {
public:
    explicit OggFile(const std::filesystem::path& path);
    ~OggFile();

    size_t Length() const { return length; }
    // Fewer samples than asked for only at the file's end.
    size_t Read(StereoSample* into, size_t count);
    void Seek(size_t sample);

    // The part that repeats when the sound plays in a loop; the whole file if it doesn't say.
    size_t LoopStart() const { return loopStart; }
    size_t LoopEnd() const { return loopEnd; }

private:
    void ReadLoop();

    struct Decoder;
    std::unique_ptr<Decoder> decoder;
    size_t length = 0, loopStart = 0, loopEnd = 0;
};

}   // namespace engine
