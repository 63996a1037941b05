#include "finish.h"

#include "filter.h"

#include <numbers>
#include <numeric>

namespace {

constexpr float speakerLimit = 250;   // Hz, below which a phone fades
constexpr float rumbleLimit = 55;     // Hz

float Round(float sample, float ceiling) {
    float knee = 0.7f * ceiling;   // from here on peaks are rounded
    float size = std::abs(sample);
    if (size <= knee) return sample;
    float room = ceiling - knee;
    return std::copysign(knee + room * std::tanh((size - knee) / room), sample);
}

// Two poles and two zeros.
struct Biquad {
    double b0, b1, b2, a1, a2;
    double first = 0, second = 0;

    double Next(double input) {
        double output = b0 * input + first;
        first = b1 * input - a1 * output + second;
        second = b2 * input - a2 * output;
        return output;
    }
};

// The head lifts the highs,
Biquad HeadShelf() {
    double warp = std::tan(std::numbers::pi * 1681.9745 / sampleRate), damping = warp / 0.7071752;
    double high = std::pow(10, 3.9998439 / 20), middle = std::pow(high, 0.4996668) * damping;
    double scale = 1 / (1 + damping + warp * warp);
    return {scale * (high + middle + warp * warp), scale * 2 * (warp * warp - high),
            scale * (high - middle + warp * warp), scale * 2 * (warp * warp - 1), scale * (1 - damping + warp * warp)};
}

// and the ear cares little for the lows.
Biquad BassCut() {
    double warp = std::tan(std::numbers::pi * 38.135471 / sampleRate), damping = warp / 0.5003270;
    double scale = 1 / (1 + damping + warp * warp);
    return {1, -2, 1, scale * 2 * (warp * warp - 1), scale * (1 - damping + warp * warp)};
}

}   // namespace

float Loudness(const Sound& sound) {
    size_t window = sampleRate / 5;
    std::vector<double> energy(sound.Length() + 1);   // up to each sample
    for (const Samples& channel : sound.channels) {
        StateFilter speaker;
        speaker.Tune(speakerLimit, 0.3f);
        double sum = 0;
        for (size_t index = 0; index < channel.size(); ++index) {
            float heard = speaker.Next(channel[index], Pass::High);
            sum += heard * heard;
            energy[index + 1] += sum;
        }
    }
    double loudest = 0;
    for (size_t end = 1; end < energy.size(); ++end) {
        loudest = std::max(loudest, energy[end] - energy[end > window ? end - window : 0]);
    }
    return ToDecibels(static_cast<float>(std::sqrt(loudest / window / sound.channels.size())));
}

// Weighs the pitches as ITU-R BS.1770 has it, takes the mean of 0.4 s blocks and leaves out the quiet ones.
float WholeLoudness(const Sound& sound) {
    constexpr size_t portion = sampleRate / 10;   // blocks overlap by three of their four portions
    std::vector<double> portions(sound.Length() / portion);
    for (const Samples& channel : sound.channels) {
        Biquad head = HeadShelf(), bass = BassCut();
        for (size_t index = 0; index < portions.size() * portion; ++index) {
            double heard = bass.Next(head.Next(channel[index]));
            portions[index / portion] += heard * heard / portion;
        }
    }
    std::vector<double> blocks;
    for (size_t end = 4; end <= portions.size(); ++end) {
        blocks.push_back(std::accumulate(portions.begin() + end - 4, portions.begin() + end, 0.0) / 4);
    }
    auto mean = [&](double threshold) {
        std::erase_if(blocks, [&](double power) { return power <= threshold; });
        return blocks.empty() ? 0 : std::accumulate(blocks.begin(), blocks.end(), 0.0) / blocks.size();
    };
    double loud = mean(mean(1e-7) / 10);
    return -0.691f + 10 * static_cast<float>(std::log10(std::max(loud, 1e-12)));
}

void SetLoudness(Sound& sound, float decibels, float ceiling, float (*measure)(const Sound&)) {
    const Sound original = sound;
    float gain = 0;
    // Rounding takes some loudness away, so a second and third look add what is missing.
    for (int look = 0; look < 3; ++look) {
        gain += decibels - measure(sound);
        for (size_t side = 0; side < sound.channels.size(); ++side) {
            std::transform(original.channels[side].begin(), original.channels[side].end(), sound.channels[side].begin(),
                           [&, factor = ToFactor(gain)](float sample) { return Round(sample * factor, ceiling); });
        }
    }
}

void CutRumble(Sound& sound) {
    for (Samples& channel : sound.channels) {
        StateFilter filter;
        filter.Tune(rumbleLimit, 0.3f);
        for (float& sample : channel) sample = filter.Next(sample, Pass::High);
    }
}

void CutSilence(Sound& sound) {
    float peak = 0;
    for (const Samples& channel : sound.channels) {
        for (float sample : channel) peak = std::max(peak, std::abs(sample));
    }
    size_t end = 0;
    for (const Samples& channel : sound.channels) {
        for (size_t index = end; index < channel.size(); ++index) {
            if (std::abs(channel[index]) > 0.002f * peak) end = index + 1;
        }
    }
    size_t fade = std::min(end, ToSamples(0.01f));
    for (Samples& channel : sound.channels) {
        channel.resize(end);
        for (size_t index = 0; index < fade; ++index) channel[end - 1 - index] *= static_cast<float>(index) / fade;
    }
}
