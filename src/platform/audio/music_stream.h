#pragma once

#include <atomic>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "platform/audio/ogg_file.h"

namespace engine {

// Streams music through a ring buffer: a background thread decodes ahead of the audio thread.
class MusicStream : public SampleSource {
public:
    MusicStream(std::filesystem::path path, bool loop);

    // Decodes until the ring buffer is full.
    void DecodeAhead();
    // Pads with silence if the decoder is behind.
    size_t Read(StereoSample* out, size_t count) override;

    std::string Error() const override { return complete ? error : std::string(); }

private:
    size_t Decode(StereoSample* out, size_t count);

    const std::filesystem::path path;
    const bool loop;
    std::optional<OggFile> file;
    size_t next = 0;   // read position in the file, in samples
    std::string error;

    std::vector<StereoSample> ring;
    std::atomic<size_t> decoded = 0, played = 0;   // samples since the start
    std::atomic<bool> complete = false;            // decoding has finished
};

}   // namespace engine
