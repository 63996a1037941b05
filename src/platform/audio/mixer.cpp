// Software mixer. Each voice resamples its source to its pitch and adds it to a bus (effects or music), a block at a
// time. The buses are scaled by their volumes and summed, then a limiter and a soft clipper keep the result below full
// scale. All gain changes are ramped to avoid clicks, and the audio thread never decodes, allocates or frees.
//
// We mix ourselves because the game needs per-voice pitch, sample-accurate loop points and a limiter, and because
// sounds must run their course without an audio device, as in tests.

#include "platform/audio/mixer.h"

#include <algorithm>
#include <cmath>

#include "platform/audio/music_stream.h"
#include "platform/audio/voice.h"
#include "platform/base/log.h"
#include "platform/base/math.h"

namespace engine {

namespace {

constexpr float silence = -80;             // dB
constexpr float busRampTime = 0.03f;       // s for a bus to ramp from full volume to silence
constexpr float ceiling = 0.9f;            // limiter threshold, as a fraction of full scale
constexpr float knee = 0.8f;               // soft clipping starts here
constexpr float attackTime = 0.0007f;      // s, limiter attack
constexpr float releaseTime = 0.3f;        // s, limiter release from zero gain
constexpr size_t duplicateWindow = 1500;   // samples; identical sounds this close count as simultaneous
constexpr float maxAdvance = 0.25f;        // s; longer stalls are not caught up

float DecibelsToGain(float decibels) { return decibels <= silence ? 0 : std::pow(10.0f, decibels / 20); }

// The result never exceeds full scale.
float SoftClip(float sample) {
    float magnitude = std::abs(sample);
    if (magnitude <= knee) return sample;
    return std::copysign(knee + (1 - knee) * std::tanh((magnitude - knee) / (1 - knee)), sample);
}

}   // namespace

Mixer::Mixer() {
    for (Bus& bus : buses) bus.voices.reserve(256);   // rarely exceeded; growing only slows down Play
}

Mixer::~Mixer() = default;

Mixer& Mixer::Instance() {
    // Never destroyed: if the display goes away, at a logout, Xlib ends the program while the audio thread still plays.
    static Mixer& mixer = *new Mixer;
    return mixer;
}

std::shared_ptr<Playback> Mixer::Play(SoundGroup group, const std::string& name, PlayOptions options) {
    ReleaseEndedVoices();
    auto playback = std::make_shared<Playback>(options.volume, options.pitch);
    std::shared_ptr<SampleSource> source;
    if (group == SoundGroup::Effects) {
        if (auto effect = library.FindEffect(name)) source = std::make_shared<SoundEffectSource>(effect, options.loop);
    } else if (auto file = library.FindMusic(name); !file.empty()) {
        auto stream = std::make_shared<MusicStream>(file, options.loop);
        std::lock_guard lock(mutex);
        streams.push_back(stream);
        source = stream;
    }
    if (source) Start(buses[static_cast<size_t>(group)], std::make_unique<Voice>(name, source, playback));
    else playback->Stop();
    return playback;
}

// Attenuates duplicates: ten coins in one frame play the same waveform ten times and would drown out everything else.
void Mixer::Start(Bus& bus, std::unique_ptr<Voice> voice) {
    std::lock_guard lock(mutex);
    auto duplicates = std::count_if(bus.voices.begin(), bus.voices.end(), [&](const auto& other) {
        return other->Age() < duplicateWindow && other->Name() == voice->Name() && !other->HasEnded();
    });
    voice->SetGain(1 / static_cast<float>(1 + duplicates));
    bus.voices.push_back(std::move(voice));
}

void Mixer::SetVolume(SoundGroup group, float decibels) { buses[static_cast<size_t>(group)].decibels = decibels; }

void Mixer::Advance(float seconds) {
    if (!deviceDriven) Skip(static_cast<size_t>(std::lround(std::min(seconds, maxAdvance) * sampleRate)));
    ReleaseEndedVoices();
}

void Mixer::Skip(size_t count) {
    DecodeMusic();
    std::lock_guard lock(mutex);
    for (size_t done = 0; done < count; done += mixBlock) {
        for (Bus& bus : buses) {
            for (auto& voice : bus.voices) voice->Skip(std::min(mixBlock, count - done));
        }
    }
}

std::vector<float> Mixer::Render(size_t count) {
    std::vector<float> samples(2 * count);
    for (size_t done = 0; done < count;) {
        size_t chunk = std::min<size_t>(count - done, sampleRate);   // music is decoded a second ahead
        DecodeMusic();
        Mix(&samples[2 * done], chunk);
        done += chunk;
    }
    return samples;
}

void Mixer::Mix(float* out, size_t count) {
    std::fill_n(out, 2 * count, 0.0f);
    std::lock_guard lock(mutex);
    for (size_t done = 0; done < count; done += mixBlock) {
        size_t chunk = std::min(mixBlock, count - done);
        for (Bus& bus : buses) AddBus(bus, out + 2 * done, chunk);
        ApplyLimiter(out + 2 * done, chunk);
    }
}

void Mixer::AddBus(Bus& bus, float* out, size_t count) {
    const float target = audible ? DecibelsToGain(bus.decibels) : 0;
    const bool isMusic = &bus == &buses[static_cast<size_t>(SoundGroup::Music)];
    if (!audible && isMusic && bus.gain == 0) return;
    float sum[2 * mixBlock] = {};
    for (auto& voice : bus.voices) voice->AddTo(sum, count);
    for (size_t index = 0; index < count; ++index) {
        bus.gain = MoveTowards(bus.gain, target, 1 / (busRampTime * sampleRate));
        out[2 * index] += bus.gain * sum[2 * index];
        out[2 * index + 1] += bus.gain * sum[2 * index + 1];
    }
}

// Briefly lowers the volume instead of clipping, e.g. when a whole formation explodes.
void Mixer::ApplyLimiter(float* samples, size_t count) {
    float peak = ceiling;
    for (size_t index = 0; index < 2 * count; ++index) peak = std::max(peak, std::abs(samples[index]));
    const float target = ceiling / peak;
    const float step =
        target < limiterGain ? (limiterGain - target) / (attackTime * sampleRate) : 1 / (releaseTime * sampleRate);
    for (size_t index = 0; index < count; ++index) {
        limiterGain = MoveTowards(limiterGain, target, step);
        samples[2 * index] = SoftClip(limiterGain * samples[2 * index]);
        samples[2 * index + 1] = SoftClip(limiterGain * samples[2 * index + 1]);
    }
}

void Mixer::DecodeMusic() {
    std::vector<std::shared_ptr<MusicStream>> playing;
    {
        std::lock_guard lock(mutex);
        std::erase_if(streams, [](auto& stream) { return stream.expired(); });
        for (auto& stream : streams) playing.push_back(stream.lock());
    }
    for (auto& stream : playing) {
        if (stream) stream->DecodeAhead();
    }
}

// Runs on the main thread so that the audio thread never frees memory.
void Mixer::ReleaseEndedVoices() {
    std::vector<std::unique_ptr<Voice>> ended;
    {
        std::lock_guard lock(mutex);
        for (Bus& bus : buses) {
            auto isPlaying = [](auto& voice) { return !voice->HasEnded(); };
            auto first = std::partition(bus.voices.begin(), bus.voices.end(), isPlaying);
            std::move(first, bus.voices.end(), std::back_inserter(ended));
            bus.voices.erase(first, bus.voices.end());
        }
    }
    for (auto& voice : ended) {
        if (auto error = voice->Error(); !error.empty()) LogError("cannot play music " + voice->Name() + ": " + error);
    }
}

}   // namespace engine
