#include "voice.h"

#include "effects.h"
#include "filter.h"
#include "oscillator.h"

#include <numbers>

namespace {

constexpr size_t steerEvery = 16;   // samples; pitch and filters move slowly enough for it

// From 1 to 0 while the share goes from 0 to 1, fast at first, as struck things die away.
float Fall(float share) {
    constexpr float steepness = 5;
    const float rest = std::exp(-steepness);
    return share >= 1 ? 0 : (std::exp(-steepness * share) - rest) / (1 - rest);
}

float Level(const Envelope& envelope, float time) {
    if (time < envelope.attack) return time / envelope.attack;
    time -= envelope.attack + envelope.hold;
    if (time < 0) return 1;
    float fall = envelope.decay > 0 ? Fall(time / envelope.decay) : 0;
    return envelope.sustain + (1 - envelope.sustain) * fall;
}

float Level(const Envelope& envelope, float time, float length) {
    if (time < length) return Level(envelope, time);
    return Level(envelope, length) * Fall((time - length) / std::max(envelope.release, 0.001f));
}

float At(const Wobble& wobble, float time) {
    if (wobble.depth == 0) return 0;
    float growth = wobble.delay > 0 ? std::min(time / wobble.delay, 1.0f) : 1;
    return wobble.depth * growth * std::sin(2 * std::numbers::pi_v<float> * wobble.rate * time);
}

float At(const Slide& slide, float time) {
    if (slide.by == 0) return 0;
    if (time >= slide.over) return slide.by;
    return slide.by * (1 - std::pow(1 - time / slide.over, slide.curve));
}

float Whole(float count) { return std::max(std::round(count), 1.0f); }

// Fewer bits and fewer samples a second, as old chips had. It stands before the filter, which takes off the fizz.
class Crusher {
public:
    explicit Crusher(const Crush& crush) : crush(crush), steps(std::exp2(crush.bits - 1)) {}

    void Restart() { waited = 1; }

    float Next(float input) {
        if (waited >= 1) {
            waited -= 1;
            held = crush.bits > 0 ? std::round(input * steps) / steps : input;
        }
        waited += crush.rate / sampleRate;
        return held;
    }

private:
    Crush crush;
    float steps;
    float held = 0;
    float waited = 1;
};

// Plays one note: oscillators, crusher, filter, envelope, drive, in this order.
class Player {
public:
    Player(const Voice& voice, Pitch note, uint64_t seed)
        : voice(voice), note(voice.pitch.value_or(note)), crusher(voice.crush) {
        Random random(seed);
        for (int copy = 0; copy < voice.copies; ++copy) {
            float apart = voice.copies > 1 ? copy / (voice.copies - 1.0f) - 0.5f : 0;
            tunings.push_back(std::exp2(voice.detune * apart / 12));
            oscillators.emplace_back(voice, copy ? random.Share() : 0, seed + copy);
        }
    }

    Samples Play(float length);
    Samples PlaySteady(size_t cycle);

private:
    void CloseCycle(size_t cycle);
    float Hertz(float time) const;
    void Steer(float time);
    float Next();
    Samples Finish(Samples samples) const;

    Voice voice;
    Pitch note;
    std::vector<Oscillator> oscillators;
    std::vector<float> tunings;   // of each copy, as a factor
    Crusher crusher;
    StateFilter filter, second;
    float step = 0;   // turns a sample
    float modulation = 1;
    float tremolo = 1;
};

Samples Player::Play(float length) {
    const Envelope& envelope = voice.envelope;
    if (length <= 0) length = envelope.attack + envelope.hold + envelope.decay;
    Samples samples(ToSamples(length + envelope.release));
    for (size_t index = 0; index < samples.size(); ++index) {
        float time = static_cast<float>(index) / sampleRate;
        if (index % steerEvery == 0) Steer(time);
        samples[index] = Next() * Level(envelope, time, length);
    }
    return Finish(std::move(samples));
}

Samples Player::PlaySteady(size_t cycle) {
    CloseCycle(cycle);
    Samples samples(cycle);
    size_t turns = 2 + sampleRate / cycle;   // the first ones bring the filters into their swing
    for (size_t index = 0; index < turns * cycle; ++index) {
        size_t place = index % cycle;
        if (place == 0) {
            for (Oscillator& oscillator : oscillators) oscillator.Restart();
            crusher.Restart();
        }
        if (place % steerEvery == 0) Steer(static_cast<float>(place) / sampleRate);
        samples[place] = Next();
    }
    return Finish(std::move(samples));
}

// Tunes everything that swings so that it has made whole turns when the cycle ends: then there is no seam.
void Player::CloseCycle(size_t cycle) {
    float seconds = static_cast<float>(cycle) / sampleRate;
    for (Wobble* wobble : {&voice.vibrato, &voice.tremolo, &voice.filter.wobble}) {
        wobble->rate = Whole(wobble->rate * seconds) / seconds;
        wobble->delay = 0;
    }
    double turns = 0;
    for (size_t place = 0; place < cycle; place += steerEvery) {
        turns += Hertz(static_cast<float>(place) / sampleRate) / sampleRate * std::min(steerEvery, cycle - place);
    }
    for (size_t copy = 0; copy < oscillators.size(); ++copy) {
        float whole = Whole(turns * tunings[copy]);
        tunings[copy] = whole / turns;
        oscillators[copy].SetRatio(Whole(voice.modulator.ratio * whole) / whole);
    }
}

float Player::Hertz(float time) const {
    return Pitch{note.semitones + voice.tune + At(voice.slide, time) + At(voice.vibrato, time)}.Hertz();
}

void Player::Steer(float time) {
    step = std::min(Hertz(time) / sampleRate, 0.45f);
    modulation = voice.modulator.fade > 0 ? Fall(time / voice.modulator.fade) : 1;
    tremolo = 1 - 0.5f * (voice.tremolo.depth - At(voice.tremolo, time));

    const Filter& shape = voice.filter;
    if (shape.pass == Pass::All) return;
    float cutoff = shape.cutoff * std::exp2(At(shape.wobble, time));
    if (shape.peak > 0) cutoff *= std::pow(shape.peak / shape.cutoff, Level(shape.envelope, time));
    if (shape.follow) cutoff *= note.Hertz() / 440;
    filter.Tune(cutoff, shape.resonance);
    second.Tune(cutoff, 0.3f);
}

float Player::Next() {
    float sum = 0;
    for (size_t copy = 0; copy < oscillators.size(); ++copy) {
        sum += oscillators[copy].Next(step * tunings[copy], modulation);
    }
    sum *= tremolo / std::sqrt(static_cast<float>(oscillators.size()));
    sum = filter.Next(crusher.Next(sum), voice.filter.pass);
    return voice.filter.steep ? second.Next(sum, voice.filter.pass) : sum;
}

Samples Player::Finish(Samples samples) const {
    Drive(samples, voice.drive);
    float factor = ToFactor(voice.volume);
    for (float& sample : samples) sample *= factor;
    return samples;
}

}   // namespace

Samples PlayNote(const Voice& voice, Pitch note, float length, uint64_t seed) {
    return Player(voice, note, seed).Play(length);
}

Samples PlaySteady(const Voice& voice, Pitch note, size_t cycle, uint64_t seed) {
    return Player(voice, note, seed).PlaySteady(cycle);
}
