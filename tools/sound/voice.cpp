#include "voice.h"

#include "effects.h"
#include "filter.h"
#include "oscillator.h"

#include <numbers>

namespace {

constexpr size_t controlInterval = 16;   // samples between pitch and filter updates

// Exponential decay from 1 to 0 as `t` goes from 0 to 1.
float Decay(float t) {
    constexpr float steepness = 5;
    const float rest = std::exp(-steepness);
    return t >= 1 ? 0 : (std::exp(-steepness * t) - rest) / (1 - rest);
}

float Level(const Envelope& envelope, float time) {
    if (time < envelope.attack) return time / envelope.attack;
    time -= envelope.attack + envelope.hold;
    if (time < 0) return 1;
    float fall = envelope.decay > 0 ? Decay(time / envelope.decay) : 0;
    return envelope.sustain + (1 - envelope.sustain) * fall;
}

float Level(const Envelope& envelope, float time, float length) {
    if (time < length) return Level(envelope, time);
    return Level(envelope, length) * Decay((time - length) / std::max(envelope.release, 0.001f));
}

float Evaluate(const Lfo& wobble, float time) {
    if (wobble.depth == 0) return 0;
    float fadeIn = wobble.delay > 0 ? std::min(time / wobble.delay, 1.0f) : 1;
    return wobble.depth * fadeIn * std::sin(2 * std::numbers::pi_v<float> * wobble.rate * time);
}

float Evaluate(const Slide& slide, float time) {
    if (slide.by == 0) return 0;
    if (time >= slide.over) return slide.by;
    return slide.by * (1 - std::pow(1 - time / slide.over, slide.curve));
}

float RoundToCount(float count) { return std::max(std::round(count), 1.0f); }

// Bit crusher: reduces bit depth and sample rate. It runs before the filter, which removes the harshest aliasing.
class Crusher {
public:
    explicit Crusher(const Crush& crush) : crush(crush), steps(std::exp2(crush.bits - 1)) {}

    void Restart() { holdPhase = 1; }

    float Next(float input) {
        if (holdPhase >= 1) {
            holdPhase -= 1;
            held = crush.bits > 0 ? std::round(input * steps) / steps : input;
        }
        holdPhase += crush.rate / sampleRate;
        return held;
    }

private:
    Crush crush;
    float steps;
    float held = 0;
    float holdPhase = 1;
};

// Renders one note: oscillators, crusher, filter, envelope and drive, in this order.
class NoteRenderer {
public:
    NoteRenderer(const Voice& voice, Pitch note, uint64_t seed)
        : voice(voice), note(voice.pitch.value_or(note)), crusher(voice.crush) {
        Random random(seed);
        for (int copy = 0; copy < voice.copies; ++copy) {
            float offset = voice.copies > 1 ? copy / (voice.copies - 1.0f) - 0.5f : 0;
            tunings.push_back(std::exp2(voice.detune * offset / 12));
            oscillators.emplace_back(voice, copy ? random.Float() : 0, seed + copy);
        }
    }

    Samples Render(float length);
    Samples RenderSteady(size_t cycle);

private:
    void TuneToLoop(size_t cycle);
    float Hertz(float time) const;
    void UpdateControls(float time);
    float Next();
    Samples Finish(Samples samples) const;

    Voice voice;
    Pitch note;
    std::vector<Oscillator> oscillators;
    std::vector<float> tunings;   // frequency ratio of each unison copy
    Crusher crusher;
    StateVariableFilter filter, secondStage;
    float step = 0;   // cycles per sample
    float modulation = 1;
    float tremolo = 1;
};

Samples NoteRenderer::Render(float length) {
    const Envelope& envelope = voice.envelope;
    if (length <= 0) length = envelope.attack + envelope.hold + envelope.decay;
    Samples samples(ToSamples(length + envelope.release));
    for (size_t index = 0; index < samples.size(); ++index) {
        float time = static_cast<float>(index) / sampleRate;
        if (index % controlInterval == 0) UpdateControls(time);
        samples[index] = Next() * Level(envelope, time, length);
    }
    return Finish(std::move(samples));
}

Samples NoteRenderer::RenderSteady(size_t cycle) {
    TuneToLoop(cycle);
    Samples samples(cycle);
    size_t repeats = 2 + sampleRate / cycle;   // the earlier repeats let the filters settle
    for (size_t index = 0; index < repeats * cycle; ++index) {
        size_t position = index % cycle;
        if (position == 0) {
            for (Oscillator& oscillator : oscillators) oscillator.Restart();
            crusher.Restart();
        }
        if (position % controlInterval == 0) UpdateControls(static_cast<float>(position) / sampleRate);
        samples[position] = Next();
    }
    return Finish(std::move(samples));
}

// Retunes all oscillators and LFOs to a whole number of periods per loop, so that the loop is seamless.
void NoteRenderer::TuneToLoop(size_t cycle) {
    float seconds = static_cast<float>(cycle) / sampleRate;
    for (Lfo* wobble : {&voice.vibrato, &voice.tremolo, &voice.filter.wobble}) {
        wobble->rate = RoundToCount(wobble->rate * seconds) / seconds;
        wobble->delay = 0;
    }
    double periods = 0;
    for (size_t position = 0; position < cycle; position += controlInterval) {
        periods +=
            Hertz(static_cast<float>(position) / sampleRate) / sampleRate * std::min(controlInterval, cycle - position);
    }
    for (size_t copy = 0; copy < oscillators.size(); ++copy) {
        float wholePeriods = RoundToCount(periods * tunings[copy]);
        tunings[copy] = wholePeriods / periods;
        oscillators[copy].SetRatio(RoundToCount(voice.modulator.ratio * wholePeriods) / wholePeriods);
    }
}

float NoteRenderer::Hertz(float time) const {
    return Pitch{note.semitones + voice.tune + Evaluate(voice.slide, time) + Evaluate(voice.vibrato, time)}.Hertz();
}

void NoteRenderer::UpdateControls(float time) {
    step = std::min(Hertz(time) / sampleRate, 0.45f);
    modulation = voice.modulator.fade > 0 ? Decay(time / voice.modulator.fade) : 1;
    tremolo = 1 - 0.5f * (voice.tremolo.depth - Evaluate(voice.tremolo, time));

    const Filter& shape = voice.filter;
    if (shape.pass == Pass::All) return;
    float cutoff = shape.cutoff * std::exp2(Evaluate(shape.wobble, time));
    if (shape.peak > 0) cutoff *= std::pow(shape.peak / shape.cutoff, Level(shape.envelope, time));
    if (shape.follow) cutoff *= note.Hertz() / 440;
    filter.Tune(cutoff, shape.resonance);
    secondStage.Tune(cutoff, 0.3f);
}

float NoteRenderer::Next() {
    float sum = 0;
    for (size_t copy = 0; copy < oscillators.size(); ++copy) {
        sum += oscillators[copy].Next(step * tunings[copy], modulation);
    }
    sum *= tremolo / std::sqrt(static_cast<float>(oscillators.size()));
    sum = filter.Next(crusher.Next(sum), voice.filter.pass);
    return voice.filter.steep ? secondStage.Next(sum, voice.filter.pass) : sum;
}

Samples NoteRenderer::Finish(Samples samples) const {
    Drive(samples, voice.drive);
    float factor = ToGain(voice.volume);
    for (float& sample : samples) sample *= factor;
    return samples;
}

}   // namespace

Samples RenderNote(const Voice& voice, Pitch note, float length, uint64_t seed) {
    return NoteRenderer(voice, note, seed).Render(length);
}

Samples RenderSteady(const Voice& voice, Pitch note, size_t cycle, uint64_t seed) {
    return NoteRenderer(voice, note, seed).RenderSteady(cycle);
}
