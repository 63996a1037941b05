/*
 * Advances a 64-bit state by a constant and scrambles it into 32 bits, which Int and Float scale
 * to their ranges.
 */
#include "platform/base/random.h"

#include <random>

namespace engine {

Random Random::gameplay = Random::FromEntropy();
Random Random::cosmetic = Random::FromEntropy();

Random::Random(uint64_t seed) : state(seed) {}

Random Random::FromEntropy() {
    std::random_device device;
    uint64_t upper = device();
    return Random(upper << 32 | device());
}

// SplitMix64: gives good sequences for any seed, including consecutive ones.
uint32_t Random::Next() {
    uint64_t mixed = state += 0x9E3779B97F4A7C15;
    mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9;
    mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
    return static_cast<uint32_t>((mixed ^ mixed >> 31) >> 32);
}

int Random::Int(int from, int end) {
    if (end <= from) return from;
    uint64_t count = static_cast<uint64_t>(int64_t{end} - from);
    // Scales without a modulo: for 0 to 6, a draw of 0x80000000 gives 3.
    return static_cast<int>(from + static_cast<int64_t>(Next() * count >> 32));
}

float Random::Float(float from, float to) {
    // A float holds 24 bits exactly, so `t` stays below 1.
    float t = static_cast<float>(Next() >> 8) * 0x1p-24f;
    return from + (to - from) * t;
}

}   // namespace engine
