#include "platform/audio/music_stream.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

constexpr size_t ahead = 1 << 16;     // samples: one and a half seconds
constexpr size_t portion = 1 << 12;   // so that the first samples can sound while the others are decoded

}   // namespace

MusicStream::MusicStream(std::filesystem::path path, bool loop) : path(std::move(path)), loop(loop), ring(ahead) {}

void MusicStream::Feed() {
    if (complete) return;
    try {
        if (!file) file.emplace(path);
        for (size_t room = ahead - (decoded - played); room > 0 && !complete;) {
            size_t place = decoded % ahead;
            size_t wanted = std::min({room, portion, ahead - place});
            size_t got = Decode(&ring[place], wanted);
            decoded += got;
            room -= got;
            if (got < wanted) complete = true;
        }
    } catch (const std::runtime_error& error) {
        fault = error.what();
        complete = true;
    }
}

size_t MusicStream::Decode(StereoSample* into, size_t count) {
    if (!loop) return file->Read(into, count);
    size_t done = 0;
    while (done < count) {
        size_t got = file->Read(into + done, std::min(count - done, file->LoopEnd() - next));
        done += got;
        next += got;
        if (next < file->LoopEnd() && got > 0) continue;
        if (next <= file->LoopStart()) break;   // a damaged file has nothing to repeat
        file->Seek(next = file->LoopStart());
    }
    return done;
}

size_t MusicStream::Read(StereoSample* into, size_t count) {
    const bool last = complete;   // before asking how much there is: it may grow meanwhile
    size_t ready = std::min(count, decoded - played);
    const auto first = ring.begin() + static_cast<ptrdiff_t>(played % ahead);
    const size_t upToEnd = std::min(ready, ahead - played % ahead);
    std::copy_n(ring.begin(), ready - upToEnd, std::copy_n(first, upToEnd, into));
    played += ready;
    if (last) return ready;
    std::fill(into + ready, into + count, StereoSample());
    return count;
}

}   // namespace engine
