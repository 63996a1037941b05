/*
 * Checks what a player earns from campaign levels, endless waves and quests. Progress is recorded
 * first, through UpdateLevelProgress or CountFinishQuest on the keeper, and the reward code is
 * asked afterwards, because its answers depend on what the keeper holds. Where a piece reward is
 * expected, its name and amount come from the level's own table row, so those checks pin the
 * selection and order of rewards rather than the table's contents.
 */
#include "game/data/config/ui_config.h"
#include "game/data/formula.h"
#include "game/data/static.h"
#include "game/session/quests/quest_keeper.h"
#include "harness/player.h"

namespace {

using RewardsTest = PlayerTest;

// Joins the rewards into one text such as "CRYSTAL_SMALL_AMOUNT 3; ", so a single comparison
// covers names, amounts and order. Amounts are cut to whole numbers, and an empty list gives an
// empty text.
std::string Describe(const std::vector<UIReward>& rewards) {
    std::string text;
    for (const UIReward& reward : rewards) {
        text +=
            std::string(EnumName(reward.itemReward)) + " " + std::to_string(static_cast<int>(reward.sumReward)) + "; ";
    }
    return text;
}

TEST_F(RewardsTest, AmountsDependOnLevelType) {
    const CampaignRewardConfig& rewards = UIConfig::Instance().GetCampaignRewardConfig();
    struct Case {
        int level, crystals, gold;
    };
    for (const Case& expected : std::vector<Case>{{6, 1, 0}, {8, 3, 3000}, {12, 2, 2000}, {16, 3, 3000}}) {
        EXPECT_EQ(rewards.GetSumRewardFromLevel(expected.level, ITEM_NAME::CRYSTAL_SMALL_AMOUNT, false),
                  expected.crystals);
        EXPECT_EQ(rewards.GetSumRewardFromLevel(expected.level, ITEM_NAME::GOLD_SMALL_AMOUNT, false), expected.gold);
        // An item that the level doesn't pay out gives 0 instead of failing.
        EXPECT_EQ(rewards.GetSumRewardFromLevel(expected.level, ITEM_NAME::ENTRY, false), 0);
    }
}

TEST_F(RewardsTest, EarnedRewardsAreNotListed) {
    const CampaignRewardConfig& rewards = UIConfig::Instance().GetCampaignRewardConfig();
    const LevelCfg& row = *UIConfig::Instance().GetLevelConfig().GetConfig(8);
    std::string gold = "GOLD_SMALL_AMOUNT " + std::to_string(Formula::LevelReward(8, false)) + "; ";
    std::string piece = std::string(EnumName(row.rwPeice2Star)) + " " + std::to_string(row.sumReward) + "; ";
    std::string crystals = "CRYSTAL_SMALL_AMOUNT 3; ";
    EXPECT_EQ(Describe(rewards.GetAllLevelReward(8)), gold + piece + crystals);
    // The same three rewards as in GetAllLevelReward, but in reverse order.
    EXPECT_EQ(Describe(rewards.GetRewardLevel(8)), crystals + piece + gold);
    // Each of the three calls meets one condition and removes one reward: the first takes the
    // gold, the second the piece, the third the crystals. Conditions met earlier stay met even
    // though later calls pass false for them.
    keeper->UpdateLevelProgress(8, true, true, false, false, false);
    EXPECT_EQ(Describe(rewards.GetRewardLevel(8)), crystals + piece);
    keeper->UpdateLevelProgress(8, true, false, true, false, false);
    EXPECT_EQ(Describe(rewards.GetRewardLevel(8)), crystals);
    keeper->UpdateLevelProgress(8, true, false, false, true, false);
    EXPECT_EQ(Describe(rewards.GetRewardLevel(8)), "");
    EXPECT_NE(Describe(rewards.GetRewardLevelHardMode(8)), "");   // hard mode is tracked separately
}

TEST_F(RewardsTest, GrantedOnce) {
    const CampaignRewardConfig& rewards = UIConfig::Instance().GetCampaignRewardConfig();
    (void)rewards.GetRewardLevel(5);   // viewing another level's rewards must not interfere
    const LevelCfg& row = *UIConfig::Instance().GetLevelConfig().GetConfig(2);
    std::string piece = std::string(EnumName(row.rwPeice2Star)) + " " + std::to_string(row.sumReward) + "; ";
    keeper->UpdateLevelProgress(2, true, true, true, true, false);
    // The end-of-game list holds what the latest progress update newly earned, so
    // UpdateLevelProgress has to run before it.
    EXPECT_EQ(Describe(rewards.GetRewardEndGame(3, 2, 3, false)), piece + "OVERLOAD_BOOST 2; ");
    keeper->UpdateLevelProgress(2, true, true, true, true, false);
    // Repeating the same result earns nothing new, so the list is empty.
    EXPECT_EQ(Describe(rewards.GetRewardEndGame(3, 2, 3, false)), "");

    keeper->UpdateLevelProgress(4, true, true, true, false, true);
    EXPECT_EQ(rewards.GetRewardEndGame(2, 4, 2, true).size(), 1u);
    keeper->UpdateLevelProgress(4, true, true, true, false, true);
    EXPECT_EQ(rewards.GetRewardEndGame(2, 4, 2, true).size(), 0u);
    // Only the third condition is new here. The first two were met before, so the crystals are the
    // single reward left.
    keeper->UpdateLevelProgress(4, true, false, false, true, true);
    EXPECT_EQ(Describe(rewards.GetRewardEndGame(3, 4, 3, true)), "CRYSTAL_SMALL_AMOUNT 2; ");
}

TEST_F(RewardsTest, EndlessWaveGold) {
    data->difficultScaling.normalWaveGold = 100;
    data->difficultScaling.bossWaveGold = 200;
    int normal = 0, bosses = 0;
    // The first wave pays 100 x 0.8 = 80. The next two expected amounts rise by 16, a fifth of
    // that first payment.
    EXPECT_EQ(Formula::GetEndlessWaveGold(WaveType::Formation, false, normal), 80);   // no level won yet
    EXPECT_EQ(Formula::GetEndlessWaveGold(WaveType::Stalk, false, normal), 96);
    EXPECT_EQ(Formula::GetEndlessWaveGold(WaveType::Formation, true, normal), 112);
    // Bosses have their own counter, so the normal waves before don't raise this amount: 200 x 0.8
    // = 160.
    EXPECT_EQ(Formula::GetEndlessWaveGold(WaveType::Boss, false, bosses), 160);
    for (int level = 1; level <= 16; ++level) keeper->UpdateLevelProgress(level, true, true, false, false, false);
    data->formulaType = FormulaType::LowInflation;
    // Starts the count again, so that the next payment is that of a first wave.
    normal = 0;
    EXPECT_EQ(Formula::GetEndlessWaveGold(WaveType::Formation, false, normal), 48);   // 120 x 0.4
}

TEST_F(RewardsTest, QuestLevelFollowsClaims) {
    InventoryQuest asset;
    asset.cfgkillingQuest = {{QUEST_KILLER::ANY_ENEMY, {QuestReward{}, QuestReward{}, QuestReward{}}}};
    for (int level = 0; level < 3; ++level) {
        // The three quest levels get the targets 10, 20 and 30.
        asset.cfgkillingQuest[0].listConfigReward[static_cast<size_t>(level)].sumValQuest =
            static_cast<float>(level + 1) * 10;
    }
    IQuestConfig quests(asset);
    for (int claims = 0; claims < 5; ++claims) {
        // The targets run 10, 20, 30, 30, 30: once the last level is claimed, the target stays at
        // 30 and only IsHasNextLevelQuest tells that nothing is left.
        EXPECT_EQ(quests.GetValueTargetQuest("KILLER", "ANY_ENEMY"), std::min(claims + 1, 3) * 10) << claims;
        EXPECT_EQ(quests.IsHasNextLevelQuest("KILLER", "ANY_ENEMY"), claims < 3) << claims;
        keeper->CountFinishQuest("KILLER", "ANY_ENEMY");
    }
    EXPECT_EQ(quests.GetValueTargetQuest("KILLER", "NOBODY"), 0);
    EXPECT_EQ(quests.GetRewardQuest("KILLER", "NOBODY"), nullptr);
    EXPECT_FALSE(quests.IsHasNextLevelQuest("KILLER", "NOBODY"));
}

}   // namespace
