#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <utility>
#include <vector>

namespace engine {

// Random number generator. A seed gives the same sequence on every platform, so seeded waves are repeatable; copies are
// independent. C++ leaves the evaluation order of operands unspecified, so draw only once per statement.
class Random {
public:
    explicit Random(uint64_t seed);
    // Seeded from the system's entropy source.
    static Random FromEntropy();
    // Returns a generator with a different sequence, seeded from this one's state. Doesn't advance this one.
    Random Fork() const { return Random(~state); }

    // Use `gameplay` for anything that affects the game and `cosmetic` for visuals and sound, so that gameplay doesn't
    // depend on how many effects are shown.
    static Random gameplay, cosmetic;

    // Uniform in [from, end); returns `from` if the range is empty.
    int Int(int from, int end);
    // Uniform between `from` and `to`.
    float Float(float from = 0, float to = 1);
    bool Chance(float probability) { return Float() < probability; }
    // Returns a random element. `items` must not be empty.
    template <class Items>
    auto& Pick(Items& items) {
        return items[static_cast<size_t>(Int(0, static_cast<int>(std::size(items))))];
    }
    // Fisher-Yates shuffle.
    template <class Items>
    void Shuffle(Items& items) {
        for (size_t count = items.size(); count > 1; --count) {
            size_t other = static_cast<size_t>(Int(0, static_cast<int>(count)));
            std::swap(items[other], items[count - 1]);
        }
    }

private:
    uint32_t Next();

    uint64_t state;
};

}   // namespace engine
