#include "finish.h"

#include "filter.h"

#include <numbers>
#include <numeric>

namespace {

constexpr float speakerCutoff = 250;   // Hz; a phone speaker rolls off below this
constexpr float rumbleCutoff = 55;     // Hz

float SoftClip(float sample, float ceiling) {
    float knee = 0.7f * ceiling;   // soft clipping starts here
    float size = std::abs(sample);
    if (size <= knee) return sample;
    float headroom = ceiling - knee;
    return std::copysign(knee + headroom * std::tanh((size - knee) / headroom), sample);
}

// Second-order IIR filter, transposed direct form II.
struct Biquad {
    double b0, b1, b2, a1, a2;
    double z1 = 0, z2 = 0;

    double Next(double input) {
        double output = b0 * input + z1;
        z1 = b1 * input - a1 * output + z2;
        z2 = b2 * input - a2 * output;
        return output;
    }
};

// K-weighting, stage 1: a high shelf that models the head.
Biquad HeadShelf() {
    double warp = std::tan(std::numbers::pi * 1681.9745 / sampleRate), damping = warp / 0.7071752;
    double high = std::pow(10, 3.9998439 / 20), middle = std::pow(high, 0.4996668) * damping;
    double scale = 1 / (1 + damping + warp * warp);
    return {scale * (high + middle + warp * warp), scale * 2 * (warp * warp - high),
            scale * (high - middle + warp * warp), scale * 2 * (warp * warp - 1), scale * (1 - damping + warp * warp)};
}

// K-weighting, stage 2: a high-pass filter.
Biquad BassCut() {
    double warp = std::tan(std::numbers::pi * 38.135471 / sampleRate), damping = warp / 0.5003270;
    double scale = 1 / (1 + damping + warp * warp);
    return {1, -2, 1, scale * 2 * (warp * warp - 1), scale * (1 - damping + warp * warp)};
}

}   // namespace

float PeakLoudness(const Sound& sound) {
    size_t window = sampleRate / 5;
    std::vector<double> energy(sound.Length() + 1);   // cumulative
    for (const Samples& channel : sound.channels) {
        StateVariableFilter speaker;
        speaker.Tune(speakerCutoff, 0.3f);
        double sum = 0;
        for (size_t index = 0; index < channel.size(); ++index) {
            float filtered = speaker.Next(channel[index], Pass::High);
            sum += filtered * filtered;
            energy[index + 1] += sum;
        }
    }
    double loudest = 0;
    for (size_t end = 1; end < energy.size(); ++end) {
        loudest = std::max(loudest, energy[end] - energy[end > window ? end - window : 0]);
    }
    return ToDecibels(static_cast<float>(std::sqrt(loudest / window / sound.channels.size())));
}

// ITU-R BS.1770: K-weighting, then the gated mean of 0.4 s blocks.
float IntegratedLoudness(const Sound& sound) {
    constexpr size_t hop = sampleRate / 10;   // a block is four hops long, so blocks overlap by 75%
    std::vector<double> hops(sound.Length() / hop);
    for (const Samples& channel : sound.channels) {
        Biquad head = HeadShelf(), bass = BassCut();
        for (size_t index = 0; index < hops.size() * hop; ++index) {
            double filtered = bass.Next(head.Next(channel[index]));
            hops[index / hop] += filtered * filtered / hop;
        }
    }
    std::vector<double> blocks;
    for (size_t end = 4; end <= hops.size(); ++end) {
        blocks.push_back(std::accumulate(hops.begin() + end - 4, hops.begin() + end, 0.0) / 4);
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
    // Soft clipping lowers the loudness, so two more passes correct the gain.
    for (int pass = 0; pass < 3; ++pass) {
        gain += decibels - measure(sound);
        for (size_t channelIndex = 0; channelIndex < sound.channels.size(); ++channelIndex) {
            std::transform(original.channels[channelIndex].begin(), original.channels[channelIndex].end(),
                           sound.channels[channelIndex].begin(),
                           [&, factor = ToGain(gain)](float sample) { return SoftClip(sample * factor, ceiling); });
        }
    }
}

void CutRumble(Sound& sound) {
    for (Samples& channel : sound.channels) {
        StateVariableFilter filter;
        filter.Tune(rumbleCutoff, 0.3f);
        for (float& sample : channel) sample = filter.Next(sample, Pass::High);
    }
}

void TrimSilence(Sound& sound) {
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
