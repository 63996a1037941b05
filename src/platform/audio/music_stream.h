#pragma once

#include <atomic>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "platform/audio/ogg_file.h"

namespace engine {

// Music is long: one thread decodes it a little ahead of the one that plays it.
class MusicStream : public SampleSource {
public:
    MusicStream(std::filesystem::path path, bool loop);

    // Decodes as far ahead as there is room.
    void Feed();
    // Silence while nothing is decoded yet.
    size_t Read(StereoSample* into, size_t count) override;

    std::string Fault() const override { return complete ? fault : std::string(); }

private:
    size_t Decode(StereoSample* into, size_t count);

    const std::filesystem::path path;
    const bool loop;
    std::optional<OggFile> file;
    size_t next = 0;   // sample of the file
    std::string fault;

    std::vector<StereoSample> ring;
    std::atomic<size_t> decoded = 0, played = 0;   // samples since the start
    std::atomic<bool> complete = false;            // nothing follows what is decoded
};

}   // namespace engine
