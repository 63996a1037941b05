#include <gtest/gtest.h>

#include "harness/encounter.h"

namespace {

const Encounter bosses[] = {
    {"Diptera", 1, 4, true},  {"Roach", 16},    {"Coleo", 24},    {"Coleo", 5, 4, true}, {"Gravox", 32},
    {"Gravox", 7, 3, true},   {"MegaSaw", 40},  {"Golem", 48},    {"Golem", 9, 4, true}, {"Cyclops", 56},
    {"Cyclops", 11, 4, true}, {"Fulguros", 64}, {"Overlord", 72}, {"Olipedra", 80},      {"Vision", 88},
};

struct LongBossTest : testing::TestWithParam<Encounter> {};

}   // namespace

TEST_P(LongBossTest, BotWinsAndIdlePlayerLoses) {
    const bool isFirstBoss = GetParam().name == std::string("Diptera");
    GetParam().ExpectFairFight(isFirstBoss ? 30 : 40, 90);
}

INSTANTIATE_TEST_SUITE_P(, LongBossTest, testing::ValuesIn(bosses), [](const auto& row) {
    return std::string(row.param.name) + (row.param.isHard ? "Hard" : "");
});
