#include "perform.h"

#include "effects.h"
#include "finish.h"
#include "random.h"
#include "voice.h"

#include <iterator>

namespace {

constexpr float effectCeiling = 0.36f;   // several sound at once, and the music with them

void Stretch(Envelope& envelope, float factor) {
    for (float* time : {&envelope.attack, &envelope.hold, &envelope.decay, &envelope.release}) *time *= factor;
}

// What is lower and slower seems larger; so tone, filter and times move together.
Voice Reshape(Voice voice, float semitones, float stretch) {
    voice.tune += semitones;
    voice.filter.cutoff *= std::exp2(semitones / 12);
    voice.filter.peak *= std::exp2(semitones / 12);
    voice.slide.over *= stretch;
    Stretch(voice.envelope, stretch);
    Stretch(voice.filter.envelope, stretch);
    return voice;
}

// Lets a layer stray as far as its patch allows; variation 0 stays where it is.
void Stray(Layer& layer, const Variance& vary, int variation, uint64_t seed) {
    if (variation == 0) return;
    Random random(seed);
    layer.shift += vary.pitch * random.Signed();
    if (!vary.transpose.empty()) layer.shift += vary.transpose[(variation - 1) % vary.transpose.size()];
    layer.stretch *= 1 + vary.time * random.Signed();
}

struct Strike {
    Samples samples;
    size_t start;
    float volume, pan;
};

std::vector<Strike> PlayOnce(const Layer& layer, uint64_t seed) {
    std::vector<Strike> strikes;
    Random random(seed);
    int times = layer.times ? layer.times : std::max<int>(layer.notes.size(), 1);
    float start = layer.start;
    float pause = layer.every;
    for (int strike = 0; strike < times; ++strike) {
        Pitch note = layer.notes.empty() ? Pitch{} : layer.notes[strike % layer.notes.size()];
        float late = strike ? layer.scatter * random.Share() : 0;   // the first one answers at once
        for (Voice voice : layer.instrument) {
            voice.tune += strike * layer.rise;
            strikes.push_back({PlayNote(voice, note, layer.length, ++seed), ToSamples(start + late),
                               layer.volume + strike * layer.fade, layer.pan});
        }
        start += pause;
        pause *= layer.hurry;
    }
    return strikes;
}

std::vector<Strike> PlayOn(const Layer& layer, size_t cycle, uint64_t seed) {
    std::vector<Strike> strikes;
    Pitch note = layer.notes.empty() ? Pitch{} : layer.notes.front();
    for (const Voice& voice : layer.instrument) {
        strikes.push_back({PlaySteady(voice, note, cycle, ++seed), 0, layer.volume, layer.pan});
    }
    return strikes;
}

std::vector<Strike> PlayLayers(const Patch& patch, int variation) {
    std::vector<Strike> strikes;
    uint64_t seed = 100000 * variation;
    for (Layer layer : patch.layers) {
        seed += 1000;
        Stray(layer, patch.vary, variation, seed);
        for (Voice& voice : layer.instrument) voice = Reshape(voice, layer.shift, layer.stretch);
        size_t cycle = ToSamples(patch.loop);
        std::vector<Strike> more = layer.steady ? PlayOn(layer, cycle, seed) : PlayOnce(layer, seed);
        std::move(more.begin(), more.end(), std::back_inserter(strikes));
    }
    return strikes;
}

// Begins where the wave first rises through zero, or each start of the loop would click.
void KeepLastTurn(Sound& sound, size_t cycle) {
    for (Samples& channel : sound.channels) channel.erase(channel.begin(), channel.end() - cycle);
    const Samples& first = sound.channels.front();
    size_t start = 1;
    while (start < cycle && (first[start - 1] > 0 || first[start] <= 0)) ++start;
    for (Samples& channel : sound.channels) {
        std::rotate(channel.begin(), channel.begin() + start % cycle, channel.end());
    }
    sound.loopEnd = cycle;
}

}   // namespace

Sound Perform(const Patch& patch, int variation) {
    std::vector<Strike> strikes = PlayLayers(patch, variation);
    size_t length = 0;
    bool stereo = false;
    for (const Strike& strike : strikes) {
        length = std::max(length, strike.start + strike.samples.size());
        stereo |= strike.pan != 0;
    }
    length += ToSamples(Tail(patch.echo) + Tail(patch.reverb));

    // A loop is played until its tails have met the next turn; only the last turn is kept.
    size_t cycle = ToSamples(patch.loop);
    size_t turns = cycle ? 1 + (length + cycle - 1) / cycle : 1;
    Sound sound;
    sound.channels.assign(stereo ? 2 : 1, Samples(cycle ? turns * cycle : length));
    for (size_t turn = 0; turn < turns; ++turn) {
        for (const Strike& strike : strikes) {
            Mix(sound, strike.samples, turn * cycle + strike.start, strike.volume, strike.pan);
        }
    }
    for (Samples& channel : sound.channels) Drive(channel, patch.drive);
    Apply(patch.echo, sound);
    Apply(patch.reverb, sound);
    CutRumble(sound);
    if (cycle) KeepLastTurn(sound, cycle);
    else CutSilence(sound);
    float louder = variation ? patch.vary.volume * Random(variation).Signed() : 0;
    SetLoudness(sound, patch.loudness + louder, effectCeiling);
    return sound;
}
