#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <utility>
#include <vector>

namespace engine {

// A source of chance. The same seed gives the same numbers on every device, and a copy goes on by itself: so
// seeded waves repeat. The order in which a line's parts are computed is open, therefore draw once in a statement.
class Random {
public:
    explicit Random(uint64_t seed);
    // Another one at each start.
    static Random Fresh();

    // What decides about the game draws from `rules`, what only looks or sounds different each time from `looks`:
    // the first must not depend on how much there is to see.
    static Random rules, looks;

    // From the first number up to, but not including, the second; the first if there is none between them.
    int Whole(int from, int below);
    // Anywhere between the two.
    float Fraction(float from = 0, float to = 1);
    bool Chance(float share) { return Fraction() < share; }
    // One of a list's items, which must not be empty.
    template <class Items>
    auto& Pick(Items& items) {
        return items[static_cast<size_t>(Whole(0, static_cast<int>(std::size(items))))];
    }
    // Every order is equally likely.
    template <class Items>
    void Shuffle(Items& items) {
        for (size_t count = items.size(); count > 1; --count) {
            size_t other = static_cast<size_t>(Whole(0, static_cast<int>(count)));
            std::swap(items[other], items[count - 1]);
        }
    }

private:
    uint32_t Next();

    uint64_t state;
};

}   // namespace engine
