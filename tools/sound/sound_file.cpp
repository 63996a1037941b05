#include "sound_file.h"

#include <vorbis/vorbisenc.h>

#include <cstdint>
#include <fstream>
#include <stdexcept>
#include <string>

namespace {

void Save(const std::string& bytes, const std::filesystem::path& file) {
    std::ofstream stream(file, std::ios::binary);
    stream.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    if (!stream.flush()) throw std::runtime_error("can't write " + file.string());
}

class OggWriter {
public:
    explicit OggWriter(const Sound& sound);
    ~OggWriter();
    OggWriter(const OggWriter&) = delete;

    std::string Write();

private:
    void WriteHeader();
    void WriteSamples(size_t start, size_t count);
    void FlushPackets();
    void WritePages(int (*nextPage)(ogg_stream_state*, ogg_page*));

    const Sound& sound;
    std::string bytes;
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
};

OggWriter::OggWriter(const Sound& sound) : sound(sound) {
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, static_cast<long>(sound.channels.size()), sampleRate, sound.quality) != 0) {
        vorbis_info_clear(&info);
        throw std::runtime_error("cannot initialize the Vorbis encoder");
    }
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 1);   // fixed serial number, for reproducible files
}

OggWriter::~OggWriter() {
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
}

std::string OggWriter::Write() {
    WriteHeader();
    constexpr size_t chunkSize = 4096;
    for (size_t start = 0; start < sound.Length(); start += chunkSize) {
        WriteSamples(start, std::min(chunkSize, sound.Length() - start));
    }
    WriteSamples(sound.Length(), 0);   // marks the end
    return std::move(bytes);
}

void OggWriter::WriteHeader() {
    if (sound.loopEnd) {
        vorbis_comment_add_tag(&comment, "LOOPSTART", std::to_string(sound.loopStart).c_str());
        vorbis_comment_add_tag(&comment, "LOOPLENGTH", std::to_string(sound.loopEnd - sound.loopStart).c_str());
    }
    ogg_packet packets[3];
    vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
    WritePages(ogg_stream_flush);   // audio data must start on a new page
}

void OggWriter::WriteSamples(size_t start, size_t count) {
    float** buffer = vorbis_analysis_buffer(&state, static_cast<int>(count));
    for (size_t channelIndex = 0; channelIndex < sound.channels.size(); ++channelIndex) {
        std::copy_n(sound.channels[channelIndex].begin() + start, count, buffer[channelIndex]);
    }
    vorbis_analysis_wrote(&state, static_cast<int>(count));
    FlushPackets();
}

void OggWriter::FlushPackets() {
    while (vorbis_analysis_blockout(&state, &block) == 1) {
        vorbis_analysis(&block, nullptr);
        vorbis_bitrate_addblock(&block);
        ogg_packet packet;
        while (vorbis_bitrate_flushpacket(&state, &packet)) {
            ogg_stream_packetin(&stream, &packet);
            WritePages(ogg_stream_pageout);
        }
    }
}

void OggWriter::WritePages(int (*nextPage)(ogg_stream_state*, ogg_page*)) {
    ogg_page page;
    while (nextPage(&stream, &page)) {
        bytes.append(reinterpret_cast<char*>(page.header), page.header_len);
        bytes.append(reinterpret_cast<char*>(page.body), page.body_len);
    }
}

void Append(std::string& bytes, uint32_t number, int size) {
    for (int index = 0; index < size; ++index) bytes += static_cast<char>(number >> (8 * index));
}

void AppendChunk(std::string& bytes, const char* name, const std::string& content) {
    bytes += name;
    Append(bytes, content.size(), 4);
    bytes += content;
}

}   // namespace

void WriteOgg(const Sound& sound, const std::filesystem::path& file) { Save(OggWriter(sound).Write(), file); }

void WriteWav(const Sound& sound, const std::filesystem::path& file) {
    uint32_t channelCount = sound.channels.size();
    std::string format;
    Append(format, 1, 2);   // PCM
    Append(format, channelCount, 2);
    Append(format, sampleRate, 4);
    Append(format, sampleRate * channelCount * 2, 4);
    Append(format, channelCount * 2, 2);
    Append(format, 16, 2);

    std::string samples;
    for (size_t index = 0; index < sound.Length(); ++index) {
        for (const Samples& channel : sound.channels) {
            Append(samples, static_cast<uint32_t>(std::lround(std::clamp(channel[index], -1.0f, 1.0f) * 32767)), 2);
        }
    }

    std::string content = "WAVE";
    AppendChunk(content, "fmt ", format);
    AppendChunk(content, "data", samples);
    if (sound.loopEnd) {
        std::string sampler;
        for (uint32_t value : {0, 0, 1000000000 / sampleRate, 60, 0, 0, 0, 1, 0}) Append(sampler, value, 4);
        for (uint32_t value : {size_t{0}, size_t{0}, sound.loopStart, sound.loopEnd - 1, size_t{0}, size_t{0}}) {
            Append(sampler, value, 4);
        }
        AppendChunk(content, "smpl", sampler);
    }
    std::string bytes;
    AppendChunk(bytes, "RIFF", content);
    Save(bytes, file);
}
