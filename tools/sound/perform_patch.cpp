#include "perform.h"

#include "effects.h"
#include "finish.h"
#include "random.h"
#include "voice.h"

#include <iterator>

namespace {

constexpr float effectCeiling = 0.36f;   // leaves headroom for other effects and the music

void Stretch(Envelope& envelope, float factor) {
    for (float* time : {&envelope.attack, &envelope.hold, &envelope.decay, &envelope.release}) *time *= factor;
}

// Transposes pitch and filter together and stretches the times: lower and slower sounds larger.
Voice Reshape(Voice voice, float semitones, float stretch) {
    voice.tune += semitones;
    voice.filter.cutoff *= std::exp2(semitones / 12);
    voice.filter.peak *= std::exp2(semitones / 12);
    voice.slide.over *= stretch;
    Stretch(voice.envelope, stretch);
    Stretch(voice.filter.envelope, stretch);
    return voice;
}

// Randomizes a layer within the patch's range. Variation 0 is left unchanged.
void Randomize(Layer& layer, const Variance& vary, int variation, uint64_t seed) {
    if (variation == 0) return;
    Random random(seed);
    layer.shift += vary.pitch * random.Signed();
    if (!vary.transpose.empty()) layer.shift += vary.transpose[(variation - 1) % vary.transpose.size()];
    layer.stretch *= 1 + vary.time * random.Signed();
}

struct Hit {
    Samples samples;
    size_t start;
    float volume, pan;
};

std::vector<Hit> RenderHits(const Layer& layer, uint64_t seed) {
    std::vector<Hit> hits;
    Random random(seed);
    int times = layer.times ? layer.times : std::max<int>(layer.notes.size(), 1);
    float start = layer.start;
    float interval = layer.every;
    for (int hit = 0; hit < times; ++hit) {
        Pitch note = layer.notes.empty() ? Pitch{} : layer.notes[hit % layer.notes.size()];
        float late = hit ? layer.scatter * random.Float() : 0;   // the first hit is never delayed
        for (Voice voice : layer.instrument) {
            voice.tune += hit * layer.rise;
            hits.push_back({RenderNote(voice, note, layer.length, ++seed), ToSamples(start + late),
                            layer.volume + hit * layer.fade, layer.pan});
        }
        start += interval;
        interval *= layer.hurry;
    }
    return hits;
}

std::vector<Hit> RenderSteadyLayer(const Layer& layer, size_t cycle, uint64_t seed) {
    std::vector<Hit> hits;
    Pitch note = layer.notes.empty() ? Pitch{} : layer.notes.front();
    for (const Voice& voice : layer.instrument) {
        hits.push_back({RenderSteady(voice, note, cycle, ++seed), 0, layer.volume, layer.pan});
    }
    return hits;
}

std::vector<Hit> RenderLayers(const Patch& patch, int variation) {
    std::vector<Hit> hits;
    uint64_t seed = 100000 * variation;
    for (Layer layer : patch.layers) {
        seed += 1000;
        Randomize(layer, patch.vary, variation, seed);
        for (Voice& voice : layer.instrument) voice = Reshape(voice, layer.shift, layer.stretch);
        size_t cycle = ToSamples(patch.loop);
        std::vector<Hit> more = layer.steady ? RenderSteadyLayer(layer, cycle, seed) : RenderHits(layer, seed);
        std::move(more.begin(), more.end(), std::back_inserter(hits));
    }
    return hits;
}

// Keeps the last cycle, rotated to start at a rising zero crossing so that starting the loop doesn't click.
void KeepLastCycle(Sound& sound, size_t cycle) {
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

Sound Synthesize(const Patch& patch, int variation) {
    std::vector<Hit> hits = RenderLayers(patch, variation);
    size_t length = 0;
    bool stereo = false;
    for (const Hit& hit : hits) {
        length = std::max(length, hit.start + hit.samples.size());
        stereo |= hit.pan != 0;
    }
    length += ToSamples(Tail(patch.echo) + Tail(patch.reverb));

    // Repeat a loop until its tails have wrapped into the next cycle, and keep only the last one.
    size_t cycle = ToSamples(patch.loop);
    size_t repeats = cycle ? 1 + (length + cycle - 1) / cycle : 1;
    Sound sound;
    sound.channels.assign(stereo ? 2 : 1, Samples(cycle ? repeats * cycle : length));
    for (size_t repeat = 0; repeat < repeats; ++repeat) {
        for (const Hit& hit : hits) {
            Mix(sound, hit.samples, repeat * cycle + hit.start, hit.volume, hit.pan);
        }
    }
    for (Samples& channel : sound.channels) Drive(channel, patch.drive);
    Apply(patch.echo, sound);
    Apply(patch.reverb, sound);
    CutRumble(sound);
    if (cycle) KeepLastCycle(sound, cycle);
    else TrimSilence(sound);
    float volumeOffset = variation ? patch.vary.volume * Random(variation).Signed() : 0;
    SetLoudness(sound, patch.loudness + volumeOffset, effectCeiling);
    return sound;
}
