#include "platform/audio/mixer.h"

#include <algorithm>
#include <cmath>

#include "platform/audio/music_stream.h"
#include "platform/audio/voice.h"
#include "platform/base/log.h"
#include "platform/base/math.h"

namespace engine {

namespace {

constexpr float silence = -80;            // dB
constexpr float muting = 0.03f;           // s from full volume to none, when a group's changes
constexpr float ceiling = 0.9f;           // share of full scale that all together may reach
constexpr float knee = 0.8f;              // from which on single peaks are rounded off
constexpr float giveWay = 0.0007f;        // s in which everything becomes softer when too much comes together,
constexpr float recovery = 0.3f;          // and in which it would come back from nothing
constexpr size_t together = 1500;         // samples within which equal sounds count as started at once
constexpr float longestAdvance = 0.25f;   // s: after a longer pause nothing needs to catch up

float ToFactor(float decibels) { return decibels <= silence ? 0 : std::pow(10.0f, decibels / 20); }

// Never goes above full scale.
float RoundOff(float sample) {
    float size = std::abs(sample);
    if (size <= knee) return sample;
    return std::copysign(knee + (1 - knee) * std::tanh((size - knee) / (1 - knee)), sample);
}

}   // namespace

Mixer::Mixer() {
    for (Bus& bus : buses) bus.voices.reserve(256);   // rarely more, and then only starting one takes longer
}

Mixer::~Mixer() = default;

Mixer& Mixer::Instance() {
    static Mixer mixer;
    return mixer;
}

std::shared_ptr<Playback> Mixer::Play(SoundGroup group, const std::string& name, Order order) {
    LetGoOfEnded();
    auto playback = std::make_shared<Playback>(order.volume, order.pitch);
    std::shared_ptr<SampleSource> source;
    if (group == SoundGroup::Effects) {
        if (auto effect = library.FindEffect(name)) source = std::make_shared<EffectSource>(effect, order.loop);
    } else if (auto file = library.FindMusic(name); !file.empty()) {
        auto stream = std::make_shared<MusicStream>(file, order.loop);
        std::lock_guard lock(mutex);
        streams.push_back(stream);
        source = stream;
    }
    if (source) Start(buses[static_cast<size_t>(group)], std::make_unique<Voice>(name, source, playback));
    else playback->Stop();
    return playback;
}

// Ten coins in one frame are the same wave ten times: at full volume each they would drown everything else.
void Mixer::Start(Bus& bus, std::unique_ptr<Voice> voice) {
    std::lock_guard lock(mutex);
    auto equals = std::count_if(bus.voices.begin(), bus.voices.end(), [&](const auto& other) {
        return other->Age() < together && other->Name() == voice->Name() && !other->HasEnded();
    });
    voice->Soften(1 / static_cast<float>(1 + equals));
    bus.voices.push_back(std::move(voice));
}

void Mixer::SetVolume(SoundGroup group, float decibels) { buses[static_cast<size_t>(group)].decibels = decibels; }

void Mixer::Advance(float seconds) {
    if (!driven) Pass(static_cast<size_t>(std::lround(std::min(seconds, longestAdvance) * sampleRate)));
    LetGoOfEnded();
}

void Mixer::Pass(size_t count) {
    Feed();
    std::lock_guard lock(mutex);
    for (size_t done = 0; done < count; done += mixBlock) {
        for (Bus& bus : buses) {
            for (auto& voice : bus.voices) voice->Pass(std::min(mixBlock, count - done));
        }
    }
}

std::vector<float> Mixer::Render(size_t count) {
    std::vector<float> samples(2 * count);
    for (size_t done = 0; done < count;) {
        size_t portion = std::min<size_t>(count - done, sampleRate);   // music is decoded a second ahead
        Feed();
        Mix(&samples[2 * done], portion);
        done += portion;
    }
    return samples;
}

void Mixer::Mix(float* into, size_t count) {
    std::fill_n(into, 2 * count, 0.0f);
    std::lock_guard lock(mutex);
    for (size_t done = 0; done < count; done += mixBlock) {
        size_t portion = std::min(mixBlock, count - done);
        for (Bus& bus : buses) AddBus(bus, into + 2 * done, portion);
        Limit(into + 2 * done, portion);
    }
}

void Mixer::AddBus(Bus& bus, float* into, size_t count) {
    float sum[2 * mixBlock] = {};
    for (auto& voice : bus.voices) voice->AddTo(sum, count);
    const float target = ToFactor(bus.decibels);
    for (size_t index = 0; index < count; ++index) {
        bus.factor = Towards(bus.factor, target, 1 / (muting * sampleRate));
        into[2 * index] += bus.factor * sum[2 * index];
        into[2 * index + 1] += bus.factor * sum[2 * index + 1];
    }
}

// When a whole formation explodes, everything becomes softer for a moment in place of crackling.
void Mixer::Limit(float* samples, size_t count) {
    float peak = ceiling;
    for (size_t index = 0; index < 2 * count; ++index) peak = std::max(peak, std::abs(samples[index]));
    const float target = ceiling / peak;
    const float step = target < room ? (room - target) / (giveWay * sampleRate) : 1 / (recovery * sampleRate);
    for (size_t index = 0; index < count; ++index) {
        room = Towards(room, target, step);
        samples[2 * index] = RoundOff(room * samples[2 * index]);
        samples[2 * index + 1] = RoundOff(room * samples[2 * index + 1]);
    }
}

void Mixer::Feed() {
    std::vector<std::shared_ptr<MusicStream>> playing;
    {
        std::lock_guard lock(mutex);
        std::erase_if(streams, [](auto& stream) { return stream.expired(); });
        for (auto& stream : streams) playing.push_back(stream.lock());
    }
    for (auto& stream : playing) {
        if (stream) stream->Feed();
    }
}

// On the game's thread, so that the device's never frees anything.
void Mixer::LetGoOfEnded() {
    std::vector<std::unique_ptr<Voice>> ended;
    {
        std::lock_guard lock(mutex);
        for (Bus& bus : buses) {
            auto sounding = [](auto& voice) { return !voice->HasEnded(); };
            auto first = std::partition(bus.voices.begin(), bus.voices.end(), sounding);
            std::move(first, bus.voices.end(), std::back_inserter(ended));
            bus.voices.erase(first, bus.voices.end());
        }
    }
    for (auto& voice : ended) {
        if (auto fault = voice->Fault(); !fault.empty())
            LogFault("The music " + voice->Name() + " can't be played: " + fault);
    }
}

}   // namespace engine
