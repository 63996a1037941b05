#pragma once

#include <cstdint>

// Random number generator with the same sequence on every machine, so a patch always renders the same.
class Random {
public:
    explicit Random(uint64_t seed) : state(seed) {}

    float Float() { return static_cast<float>(Next() >> 40) / (1 << 24); }   // 0 to 1
    float Signed() { return 2 * Float() - 1; }                               // -1 to 1

private:
    // SplitMix64: adjacent seeds give unrelated sequences.
    uint64_t Next() {
        uint64_t mixed = state += 0x9E3779B97F4A7C15u;
        mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9u;
        mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EBu;
        return mixed ^ (mixed >> 31);
    }

    uint64_t state;
};
