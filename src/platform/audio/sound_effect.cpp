/*
 * Decodes a whole file into memory once, then lets each source copy from that shared data with its
 * own read position.
 */
#include "platform/audio/sound_effect.h"

#include <algorithm>

#include "platform/audio/ogg_file.h"

namespace engine {

SoundEffect::SoundEffect(const std::filesystem::path& path) {
    OggFile file(path);
    samples.resize(file.Length());
    // Shrinks to what was really decoded; the loop points are then clamped to that size.
    samples.resize(file.Read(samples.data(), samples.size()));
    loopStart = std::min(file.LoopStart(), samples.size());
    loopEnd = std::min(file.LoopEnd(), samples.size());
}

size_t SoundEffectSource::Read(StereoSample* out, size_t count) {
    const size_t end = loop ? effect->loopEnd : effect->samples.size();
    size_t done = 0;
    while (done < count && next < end) {
        size_t chunk = std::min(count - done, end - next);
        std::copy_n(effect->samples.begin() + static_cast<ptrdiff_t>(next), chunk, out + done);
        done += chunk;
        next += chunk;
        // With a loop from 100 to 300, a read of 100 at 250 copies 50, jumps to 100 and copies 50
        // more.
        if (loop && next == end) next = effect->loopStart;
    }
    return done;
}

}   // namespace engine
