#include "platform/audio/voice.h"

#include <algorithm>

#include "platform/base/math.h"

namespace engine {

namespace {

constexpr float softness = 0.01f;   // s that the shortest change of a volume takes
constexpr float fullScale = 32768;

float AsShare(float volume) { return std::clamp(volume, 0.0f, 1.0f); }

}   // namespace

Voice::Voice(std::string name, std::shared_ptr<SampleSource> source, std::shared_ptr<Playback> playback)
    : name(std::move(name)), source(std::move(source)), playback(std::move(playback)) {
    volume = target = AsShare(this->playback->volume);
}

void Voice::Aim() {
    bool silent = playback->paused || playback->stopped;
    float wanted = silent ? 0 : AsShare(playback->volume);
    if (wanted == target) return;
    target = wanted;
    float seconds = std::max(silent ? 0 : playback->fade.load(), softness);
    step = std::abs(target - volume) / (seconds * sampleRate);
}

void Voice::AddTo(float* into, size_t count) {
    Aim();
    if (volume == 0 && playback->stopped) playback->ended = true;
    if (volume == 0 && playback->paused) return;
    if (HasEnded()) return;

    const float pitch = std::clamp(playback->pitch.load(), 0.0f, maxPitch);
    const float end = offset + static_cast<float>(count) * pitch;
    const size_t passed = static_cast<size_t>(end);
    FillWindow(passed);
    if (!into) volume = target;
    for (size_t index = 0; into && index < count; ++index) {
        float place = offset + static_cast<float>(index) * pitch;
        size_t before = static_cast<size_t>(place);
        float share = place - static_cast<float>(before);
        const StereoSample &from = window[before], &to = window[before + 1];
        volume = Towards(volume, target, step);
        float factor = volume * strength / fullScale;
        into[2 * index] += factor * Mix(from.left, to.left, share);
        into[2 * index + 1] += factor * Mix(from.right, to.right, share);
    }
    window[0] = window[passed];
    window[1] = window[passed + 1];
    offset = end - static_cast<float>(passed);
    age += count;
}

// Behind the two samples that are left from before.
void Voice::FillWindow(size_t count) {
    size_t got = source->Read(&window[2], count);
    if (got == count) return;
    std::fill_n(&window[2 + got], count - got, StereoSample());
    playback->ended = true;
}

}   // namespace engine
