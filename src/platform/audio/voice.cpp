/*
 * Mixes one sound into a float buffer, block by block. Each AddTo picks up the volume and flags
 * that Playback's owner has set, pulls as many source samples as the pitch needs, and interpolates
 * between them. Two samples and a fractional offset carry over, so that blocks join without a
 * seam.
 */
#include "platform/audio/voice.h"

#include <algorithm>

#include "platform/base/math.h"

namespace engine {

namespace {

constexpr float minRampTime = 0.01f;   // s, the shortest volume ramp
constexpr float fullScale = 32768;

float ClampVolume(float volume) { return std::clamp(volume, 0.0f, 1.0f); }

}   // namespace

Voice::Voice(std::string name, std::shared_ptr<SampleSource> source, std::shared_ptr<Playback> playback)
    : name(std::move(name)), source(std::move(source)), playback(std::move(playback)) {
    volume = target = ClampVolume(this->playback->volume);
}

void Voice::UpdateTargetVolume() {
    bool silent = playback->paused || playback->stopped;
    float wanted = silent ? 0 : ClampVolume(playback->volume);
    // An unchanged target keeps its step, so a running fade isn't restarted in each block.
    if (wanted == target) return;
    target = wanted;
    float seconds = std::max(silent ? 0 : playback->fadeSeconds.load(), minRampTime);
    // Going from 0 to 1 in the minimum 0.01 s takes 441 samples, so the step is about 0.0023.
    // Pausing and stopping ignore fadeSeconds and use this minimum.
    step = std::abs(target - volume) / (seconds * sampleRate);
}

void Voice::AddTo(float* out, size_t count) {
    UpdateTargetVolume();
    if (volume == 0 && playback->stopped) playback->ended = true;
    // Once faded out, a paused voice leaves its source untouched and later resumes from there. A
    // voice merely set to volume 0 keeps advancing.
    if (volume == 0 && playback->paused) return;
    if (HasEnded()) return;

    const float pitch = std::clamp(playback->pitch, 0.0f, maxPitch);
    // With offset 0.5, 256 samples and pitch 1.5, end is 384.5, so 384 source samples are consumed
    // and 0.5 is the next offset.
    const float end = offset + static_cast<float>(count) * pitch;
    const size_t consumed = static_cast<size_t>(end);
    FillWindow(consumed);
    if (!out) volume = target;
    for (size_t index = 0; out && index < count; ++index) {
        float position = offset + static_cast<float>(index) * pitch;
        size_t before = static_cast<size_t>(position);
        float t = position - static_cast<float>(before);
        const StereoSample &from = window[before], &to = window[before + 1];
        volume = MoveTowards(volume, target, step);
        float scale = volume * gain / fullScale;
        out[2 * index] += scale * Lerp(from.left, to.left, t);
        out[2 * index + 1] += scale * Lerp(from.right, to.right, t);
    }
    window[0] = window[consumed];
    window[1] = window[consumed + 1];
    offset = end - static_cast<float>(consumed);
    age += count;
}

// Appends to the two samples carried over from the previous block.
void Voice::FillWindow(size_t count) {
    size_t got = source->Read(&window[2], count);
    if (got == count) return;
    std::fill_n(&window[2 + got], count - got, StereoSample());
    // The current block is still mixed, padded with silence; the next AddTo returns early.
    playback->ended = true;
}

}   // namespace engine
