#include "platform/base/random.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

namespace {

TEST(Random, SameSeedSameSequence) {
    Random first(7), second(7), other(8);
    int draw = first.Int(0, 1'000'000);
    EXPECT_EQ(second.Int(0, 1'000'000), draw);
    EXPECT_NE(other.Int(0, 1'000'000), draw);
    Random copy = first;
    draw = first.Int(0, 1'000'000);
    EXPECT_EQ(copy.Int(0, 1'000'000), draw);
}

TEST(Random, UpperBoundIsExclusive) {
    Random random(1);
    std::map<int, int> counts;
    for (int draw = 0; draw < 6000; ++draw) ++counts[random.Int(-1, 2)];
    EXPECT_EQ(counts.size(), 3u);
    for (auto [number, count] : counts) EXPECT_NEAR(count, 2000, 200) << number;
    EXPECT_EQ(random.Int(4, 4), 4);
    int low = random.Int(INT32_MIN, INT32_MAX);
    EXPECT_LT(low, INT32_MAX);
}

TEST(Random, ShuffleIsUniform) {
    Random random(3);
    std::map<std::string, int> orders;
    for (int round = 0; round < 6000; ++round) {
        std::string letters = "abc";
        random.Shuffle(letters);
        ++orders[letters];
    }
    EXPECT_EQ(orders.size(), 6u);
    for (const auto& [order, count] : orders) EXPECT_NEAR(count, 1000, 200) << order;
}

}   // namespace
