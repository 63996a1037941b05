/*
 * Passes music from a decoding thread to the audio thread without a lock. The counters decoded and
 * played only grow; their difference is the number of samples waiting, and their remainders by
 * ringSize are the ring positions. DecodeAhead alone advances the first and Read the second, so
 * each needs a single caller at a time.
 */
#include "platform/audio/music_stream.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

constexpr size_t ringSize = 1 << 16;    // samples: one and a half seconds
constexpr size_t chunkSize = 1 << 12;   // samples; small, so playback can start before the buffer is full

}   // namespace

MusicStream::MusicStream(std::filesystem::path path, bool loop) : path(std::move(path)), loop(loop), ring(ringSize) {}

void MusicStream::DecodeAhead() {
    if (complete) return;
    try {
        if (!file) file.emplace(path);
        for (size_t space = ringSize - (decoded - played); space > 0 && !complete;) {
            size_t writeIndex = decoded % ringSize;
            // Keeps each chunk contiguous: at index 65000 at most 536 samples are decoded before
            // wrapping to 0.
            size_t wanted = std::min({space, chunkSize, ringSize - writeIndex});
            size_t got = Decode(&ring[writeIndex], wanted);
            decoded += got;
            space -= got;
            if (got < wanted) complete = true;
        }
    } catch (const std::runtime_error& exception) {
        // Stored before complete is set, because Error() looks at it only after that.
        error = exception.what();
        complete = true;
    }
}

size_t MusicStream::Decode(StereoSample* out, size_t count) {
    if (!loop) return file->Read(out, count);
    size_t done = 0;
    while (done < count) {
        // With next at 900 and a loop end of 1000, a request for 300 gets 100 here and continues
        // from the loop start.
        size_t got = file->Read(out + done, std::min(count - done, file->LoopEnd() - next));
        done += got;
        next += got;
        if (next < file->LoopEnd() && got > 0) continue;
        if (next <= file->LoopStart()) break;   // corrupt file: nothing to loop
        file->Seek(next = file->LoopStart());
    }
    return done;
}

size_t MusicStream::Read(StereoSample* out, size_t count) {
    const bool last = complete;   // read before `decoded`, which may still grow
    size_t ready = std::min(count, decoded - played);
    const auto first = ring.begin() + static_cast<ptrdiff_t>(played % ringSize);
    const size_t upToEnd = std::min(ready, ringSize - played % ringSize);
    // The inner copy runs first and returns where the part that wrapped to the ring's start
    // belongs.
    std::copy_n(ring.begin(), ready - upToEnd, std::copy_n(first, upToEnd, out));
    // Advanced after copying, as this frees the slots for the decoder to overwrite.
    played += ready;
    if (last) return ready;
    std::fill(out + ready, out + count, StereoSample());
    return count;
}

}   // namespace engine
