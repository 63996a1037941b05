#pragma once

#include <filesystem>
#include <memory>

#include "platform/audio/sample_source.h"

namespace engine {

// Incremental Ogg Vorbis decoder. The constructor throws std::runtime_error for an invalid or unsupported file.
class OggFile {
public:
    explicit OggFile(const std::filesystem::path& path);
    ~OggFile();

    size_t Length() const { return length; }
    // Returns fewer than `count` samples only at the end of the file.
    size_t Read(StereoSample* out, size_t count);
    void Seek(size_t sample);

    // Loop points in samples. Defaults to the whole file.
    size_t LoopStart() const { return loopStart; }
    size_t LoopEnd() const { return loopEnd; }

private:
    void ReadLoop();

    struct Decoder;
    std::unique_ptr<Decoder> decoder;
    size_t length = 0, loopStart = 0, loopEnd = 0;
};

}   // namespace engine
