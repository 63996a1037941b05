/*
 * Streams PCM from an Ogg Vorbis file through libvorbisfile. The constructor opens the file,
 * rejects unsupported formats, then records the length and loop points. Read and Seek share the
 * one read position kept inside the decoder.
 */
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
    int channels = 0;
};

OggFile::OggFile(const std::filesystem::path& path) : decoder(std::make_unique<Decoder>()) {
    decoder->open = ov_fopen(path.c_str(), &decoder->file) == 0;
    if (!decoder->open) throw std::runtime_error("not an Ogg Vorbis file");
    const vorbis_info* info = ov_info(&decoder->file, -1);
    decoder->channels = info->channels;
    // Throwing here still closes the file, because the decoder member is already built and its
    // destructor runs.
    if (info->channels > 2 || info->rate != sampleRate) {
        throw std::runtime_error("must be mono or stereo at 44100 Hz");
    }
    // A negative error code from ov_pcm_total becomes 0. ReadLoop clamps to this length, so it has
    // to run afterwards.
    length = static_cast<size_t>(std::max<ogg_int64_t>(0, ov_pcm_total(&decoder->file, -1)));
    ReadLoop();
}

OggFile::~OggFile() = default;

void OggFile::ReadLoop() {
    vorbis_comment* comments = ov_comment(&decoder->file, -1);
    auto readTag = [&](const char* name, size_t fallback) {
        const char* text = vorbis_comment_query(comments, name, 0);
        return text ? static_cast<size_t>(std::strtoull(text, nullptr, 10)) : fallback;
    };
    loopStart = std::min(readTag("LOOPSTART", 0), length);
    // With length 1000, LOOPSTART 200 and LOOPLENGTH 900 give 200 to 1000. A start of 1200 is cut
    // to 1000, which leaves an empty loop, so the whole file is used.
    loopEnd = loopStart + std::min(readTag("LOOPLENGTH", length), length - loopStart);
    if (loopStart == loopEnd) loopStart = 0, loopEnd = length;
}

size_t OggFile::Read(StereoSample* out, size_t count) {
    const size_t channels = static_cast<size_t>(decoder->channels);
    int16_t samples[4096];
    size_t done = 0;
    while (done < count) {
        size_t wanted = std::min(count - done, std::size(samples) / channels);
        int section;
        // ov_read may deliver less than requested, hence the outer loop.
        long bytes = ov_read(&decoder->file, reinterpret_cast<char*>(samples),
                             static_cast<int>(wanted * channels * sizeof(int16_t)), 0, sizeof(int16_t), 1, &section);
        if (bytes == OV_HOLE) continue;   // corrupt data was skipped
        if (bytes <= 0) break;
        size_t got = static_cast<size_t>(bytes) / sizeof(int16_t) / channels;
        for (size_t index = 0; index < got; ++index) {
            // For mono, channels - 1 is 0, so both sides get the same value.
            out[done + index] = {samples[index * channels], samples[index * channels + channels - 1]};
        }
        done += got;
    }
    return done;
}

void OggFile::Seek(size_t sample) { ov_pcm_seek(&decoder->file, static_cast<ogg_int64_t>(sample)); }

}   // namespace engine
