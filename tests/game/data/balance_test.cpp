/*
 * Checks the balance formulas and the lookups of the game configuration. The formula tests put a
 * GameData component with round scaling numbers into the scene, so expected values can be worked
 * out by hand, and clear the scene afterwards. The configuration tests either fill a small asset
 * in place, to reach edge cases, or load the real data through UIConfig, which has to be
 * initialised before its getters are used.
 */
#include <gtest/gtest.h>

#include "game/data/config/ui_config.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/base/log.h"
#include "platform/scene/node.h"
#include "platform/scene/scene.h"

namespace {

// GameData with round numbers for the formulas.
struct FormulaTest : testing::Test {
    void SetUp() override {
        // The formulas take no data argument and find this component themselves, so it must exist
        // before the first call. A test can change a field through the pointer and the next call
        // uses it.
        data = Node::Create("GameData")->Add<GameData>();
        DifficultScaling& scaling = data->difficultScaling;
        scaling.baseShipPower = 350;
        // Upgrades add up while evolutions multiply: level 11 gives 1 + 10 x 0.1 = 2, and two
        // evolutions give 1.5 x 1.5 = 2.25.
        scaling.shipUpgradeAmount = 0.1f;
        scaling.shipEvolvePower = 0.5f;
        // Between rows the difficulty rises linearly. From level 1 to 11 it gains 105 in ten
        // steps, so level 2 is 110.5, expected as 110, and level 8 is 173.5, expected as 173.
        scaling.difficults = {
            {.level = 1, .difficulty = 100}, {.level = 11, .difficulty = 205}, {.level = 42, .difficulty = 515}};
    }
    void TearDown() override { Scene::Clear(); }

    GameData* data = nullptr;
};

TEST_F(FormulaTest, Power) {
    EXPECT_EQ(Formula::GetShipPower(1, 0, 1), 350);
    EXPECT_EQ(Formula::GetShipPower(11, 1, 1.2f), 1260);   // 350 x 2 x 1.5 x 1.2
    EXPECT_EQ(Formula::GetDronePower(1, 2, 1), 158);       // 70 x 1.5 x 1.5 = 157.5
    data->difficultScaling.baseShipPower = 1234.5f;        // rounds half to even
    EXPECT_EQ(Formula::GetShipPower(1, 0, 1), 1234);
    data->difficultScaling.baseShipPower = 1235.5f;
    EXPECT_EQ(Formula::GetShipPower(1, 0, 1), 1236);
}

TEST_F(FormulaTest, Prices) {
    for (auto [level, gold] : std::map<int, int>{{0, 800},
                                                 {1, 1000},
                                                 {2, 1300},
                                                 {3, 1700},
                                                 {5, 2500},
                                                 {10, 5100},
                                                 {14, 7500},
                                                 {20, 11600},
                                                 {29, 18300},
                                                 {30, 19100}}) {
        EXPECT_EQ(Formula::UpgradeShipCost(level), gold) << level;
    }
    // The price rises up to step 3; step 4 lies past that and costs the 10 pieces of step 0 again.
    for (auto [step, pieces] : std::map<int, int>{{0, 10}, {1, 20}, {2, 50}, {3, 80}, {4, 10}}) {
        EXPECT_EQ(Formula::GetPieceCostToEvolveShip(step), pieces) << step;
    }
}

TEST_F(FormulaTest, LevelDifficultyAndReward) {
    // Levels below 1 count as level 8; levels past the last row use that row.
    for (auto [level, difficulty] :
         std::map<int, int>{{-5, 173}, {0, 173}, {1, 100}, {2, 110}, {8, 173}, {11, 205}, {42, 515}, {104, 515}}) {
        EXPECT_EQ(Formula::GetLevelDifficulty(level), difficulty) << level;
    }
    // The fraction is dropped, not rounded, so 468.9 must give 468.
    EXPECT_EQ(Formula::LevelReward(11, false), 468);   // (11 x 20 + 500 + 205 x 0.3) x 0.6 = 468.9
    EXPECT_EQ(Formula::LevelReward(1, true), 896);     // like level 42: (840 + 500 + 154.5) x 0.6 = 896.7
}

TEST_F(FormulaTest, Endless) {
    // The samples fit 1.44 x 1.118 ^ (n - 1): one step gives 1.6099 and nine give 3.9295. The
    // tolerance is wider for the last one because the value is larger and rounding errors add up.
    EXPECT_NEAR(Formula::GetEndLessMobHp(1), 1.44f, 1e-4f);
    EXPECT_NEAR(Formula::GetEndLessMobHp(2), 1.6099f, 1e-4f);
    EXPECT_NEAR(Formula::GetEndLessMobHp(10), 3.9295f, 1e-3f);
    // So little power would put the start far below the first wave; the result stops at 1.
    EXPECT_EQ(Formula::GetEndlessStartWaveNumber(1, 0, 0.01f), 1);
    // 350 x 6.9 x 3.375 = 8151 (rounded); 8151 ^ 0.93 / 350 = 12.4; that is 26.4 waves of 1.1; (26.4 + 1 - 5) / 5 = 4
    EXPECT_EQ(Formula::GetEndlessStartWaveNumber(60, 3, 1), 21);
}

TEST(Configs, LoadWithoutErrors) {
    // The error count runs on through the whole process, so the test compares it with the value
    // before loading instead of with 0.
    int errors = ErrorCount();
    UIConfig::Instance().Init();
    EXPECT_EQ(ErrorCount(), errors) << LastError();
    EXPECT_EQ(UIConfig::Instance().GetLevelCount(), Static::maxLevel);
    EXPECT_EQ(UIConfig::Instance().GetLevelHardModeCount(), Static::maxHardModeLevel);
    EXPECT_EQ(UIConfig::Instance().GetUpgradeConfig().GetSumShip(), 8);
}

TEST(Configs, ShipsAndSkills) {
    InventoryUpgradeConfig asset;
    asset.listBackGroundNumerEvole = {"common", "rare", "epic"};
    asset.listUpgradeConfig.resize(8);
    asset.listUpgradeConfig[2].spriteDefault = "plain";
    asset.listUpgradeConfig[2].listSpriteEvolve = {"0", "1", "2", "3"};
    asset.listTraining.resize(2);
    asset.listTraining[1].nameSkill = PILOT_SKILL::SHIELD;
    asset.listTraining[1].base_gold_to_up_level = 5;
    UpgradeConfig config(asset);
    // No id was set in the asset, so the 7 has to come from the position in the list.
    EXPECT_EQ(config.GetShipConfig(7)->id, 7);
    EXPECT_EQ(config.GetShipConfig(8), nullptr);
    EXPECT_EQ(config.GetShipConfig(-1), nullptr);
    EXPECT_EQ(config.GetSpriteEvoleShip(2, 3), "3");
    // An evolution without a sprite of its own falls back to the default sprite, whereas the
    // background lookup below clamps to the first or last entry.
    EXPECT_EQ(config.GetSpriteEvoleShip(2, 8), "plain");
    EXPECT_EQ(config.GetSpriteBackForEvole(-1), "common");
    EXPECT_EQ(config.GetSpriteBackForEvole(9), "epic");
    // The samples sit at the edges of the groups: ship 0, ships 1 to 3 and ships 4 to 7.
    for (auto [ship, background] :
         std::map<int, std::string>{{0, "common"}, {1, "rare"}, {3, "rare"}, {4, "epic"}, {7, "epic"}}) {
        EXPECT_EQ(config.GetBackgoundShipRarity(ship), background) << ship;
    }
    // The id is the index in the training list, with -1 for a skill that is not listed.
    EXPECT_EQ(config.GetIdSkillFromName(PILOT_SKILL::SHIELD), 1);
    EXPECT_EQ(config.GetIdSkillFromName(PILOT_SKILL::MAGNET), -1);
    EXPECT_EQ(config.GetInforGoldToUpLevelSkill(3, 1), 10000);
}

TEST(Configs, Items) {
    InventoryItem asset;
    asset.listItemShipPiece = {{ITEM_NAME::VALIANT_PIECES, "ship", "a"}};
    asset.listItemTraining = {{ITEM_NAME::GUNERY_CARD, "card", "b"}, {ITEM_NAME::MISSILE_CARD, "card", "b"}};
    // VALIANT_PIECES stands in two lists on purpose. The lookup by name must return the ship
    // piece, the sum counts the name once and gives 5, and the ordered sprite list still holds all
    // 6 entries.
    asset.listItemOther = {{ITEM_NAME::VALIANT_PIECES, "other", "c"}, {ITEM_NAME::ENTRY, "other", "c"}};
    asset.listDronePart = {{ITEM_NAME::FALCON_PART, "drone", "d"}};
    ItemConfig items(asset);
    EXPECT_EQ(items.GetSpriteItemWithName(ITEM_NAME::VALIANT_PIECES), "ship");
    EXPECT_EQ(items.GetSpriteBgItem(ITEM_NAME::FALCON_PART), "d");
    EXPECT_EQ(items.GetSpriteItemWithName(ITEM_NAME::NONE_ITEM), "");
    EXPECT_EQ(items.GetConfig(ITEM_NAME::NONE_ITEM), nullptr);
    EXPECT_EQ(items.GetSumItem(), 5);
    EXPECT_EQ(items.GetListSpriteInOrderType().size(), 6u);
    // Ranges are first and last index, both inclusive, in the order of the lists: one ship piece
    // at 0, then two training cards at 1 and 2.
    EXPECT_EQ(items.GetRangeItemPeiceShip(), std::pair(0, 0));
    EXPECT_EQ(items.GetRangeItemTrainingPilot(), std::pair(1, 2));
}

TEST(Configs, MissingEntriesReturnNull) {
    UIConfig& config = UIConfig::Instance();
    config.Init();
    int days = static_cast<int>(config.GetDailyGiftConfig().GetListDailyGift().size());
    // Gifts are numbered from 0, so the last one is at days - 1; levels, by contrast, start at 1.
    EXPECT_NE(config.GetDailyGiftConfig().GetGiftConfig(days - 1), nullptr);
    EXPECT_EQ(config.GetDailyGiftConfig().GetGiftConfig(days), nullptr);
    EXPECT_EQ(config.GetEndlessConfig().GetReward(6), nullptr);
    EXPECT_EQ(config.GetLevelConfig().GetConfig(0), nullptr);
    EXPECT_EQ(config.GetLevelConfig().GetConfig(104)->level, 104);
    EXPECT_EQ(config.GetLevelConfig().GetConfig(105), nullptr);
    EXPECT_EQ(config.GetPilotTrainingConfig().GetTrainingConfig(TRANING_TYPE::PILOT_DRONES, 3)->level, 3);
    EXPECT_EQ(config.GetPilotTrainingConfig().GetTrainingConfig(TRANING_TYPE::PILOT_DRONES, 4), nullptr);
    // A value outside the enum must also end in null, not in a read past a list.
    EXPECT_EQ(config.GetPilotTrainingConfig().GetTrainingConfig(static_cast<TRANING_TYPE>(9), 1), nullptr);
    EXPECT_EQ(config.GetBuffConfig().GetConfig(ITEM_NAME::ENTRY), nullptr);
    EXPECT_EQ(config.GetIAPConfig().GetKeyProduct(20), "");
    EXPECT_EQ(config.GetIAPConfig().GetProductConfig("nothing"), nullptr);
}

TEST(Configs, FeaturesUnlockByLevel) {
    InventUnLockProgress asset;
    asset.listUnlockConfig = {{5, {UNLOCK_PROGRESS::UNLOCK_SHOP, UNLOCK_PROGRESS::UNLOCK_QUEST}}};
    UnlockProgConfig config(asset);
    EXPECT_FALSE(config.CheckAbleUnlockProgression(UNLOCK_PROGRESS::UNLOCK_SHOP, 4));
    EXPECT_TRUE(config.CheckAbleUnlockProgression(UNLOCK_PROGRESS::UNLOCK_SHOP, 5));
    // A feature that no level lists stays locked however high the level is. Its unlock level reads
    // as 0, so 0 must not be taken for "open from the start".
    EXPECT_FALSE(config.CheckAbleUnlockProgression(UNLOCK_PROGRESS::UNLOCK_GACHA, 100));
    EXPECT_EQ(config.GetLevelUnlockProgress(UNLOCK_PROGRESS::UNLOCK_GACHA), 0);
    EXPECT_EQ(config.GetUnlockProgression(UNLOCK_PROGRESS::UNLOCK_QUEST), 5);
}

TEST(Configs, RandomPieceCoversAllShips) {
    UIConfig::Instance().Init();
    std::set<ITEM_NAME> pieces;
    // The reward swaps the general PIECE for a random ship's piece when it is built. With even
    // odds, the chance that 500 draws miss one of the 8 pieces is about 8 x (7/8) ^ 500,
    // practically nil.
    for (int draw = 0; draw < 500; ++draw) pieces.insert(UIReward(ITEM_NAME::PIECE, 5).itemReward);
    EXPECT_EQ(pieces.size(), 8u);
    EXPECT_FALSE(pieces.contains(ITEM_NAME::PIECE));
}

}   // namespace
