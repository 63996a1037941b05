#include "platform/audio/ogg_file.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace engine {

struct OggFile::Decoder {
    ~Decoder() {
        if (open) ov_clear(&file);
    }

    OggVorbis_File file;
    bool open = false;
    int sides = 0;
};

OggFile::OggFile(const std::filesystem::path& path) : decoder(std::make_unique<Decoder>()) {
    decoder->open = ov_fopen(path.c_str(), &decoder->file) == 0;
    if (!decoder->open) throw std::runtime_error("it is no OGG file");
    const vorbis_info* info = ov_info(&decoder->file, -1);
    decoder->sides = info->channels;
    if (info->channels > 2 || info->rate != sampleRate) {
        throw std::runtime_error("it should have one or two channels and 44100 Hz");
    }
    length = static_cast<size_t>(std::max<ogg_int64_t>(0, ov_pcm_total(&decoder->file, -1)));
    ReadLoop();
}

OggFile::~OggFile() = default;

void OggFile::ReadLoop() {
    vorbis_comment* comments = ov_comment(&decoder->file, -1);
    auto number = [&](const char* name, size_t usual) {
        const char* text = vorbis_comment_query(comments, name, 0);
        return text ? static_cast<size_t>(std::strtoull(text, nullptr, 10)) : usual;
    };
    loopStart = std::min(number("LOOPSTART", 0), length);
    loopEnd = loopStart + std::min(number("LOOPLENGTH", length), length - loopStart);
    if (loopStart == loopEnd) loopStart = 0, loopEnd = length;
}

size_t OggFile::Read(StereoSample* into, size_t count) {
    const size_t sides = static_cast<size_t>(decoder->sides);
    int16_t samples[4096];
    size_t done = 0;
    while (done < count) {
        size_t wanted = std::min(count - done, std::size(samples) / sides);
        int section;
        long bytes = ov_read(&decoder->file, reinterpret_cast<char*>(samples),
                             static_cast<int>(wanted * sides * sizeof(int16_t)), 0, sizeof(int16_t), 1, &section);
        if (bytes == OV_HOLE) continue;   // a damaged stretch was left out
        if (bytes <= 0) break;
        size_t got = static_cast<size_t>(bytes) / sizeof(int16_t) / sides;
        for (size_t index = 0; index < got; ++index) {
            into[done + index] = {samples[index * sides], samples[index * sides + sides - 1]};
        }
        done += got;
    }
    return done;
}

void OggFile::Seek(size_t sample) { ov_pcm_seek(&decoder->file, static_cast<ogg_int64_t>(sample)); }

}   // namespace engine
