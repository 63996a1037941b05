/*
 * Checks that the hard campaign keeps its own levels, difficulty, ship choice and records apart
 * from the normal campaign. The fixture puts a two-wave level into the hard table before each
 * test, so that a win takes only two cleared waves. The tests then enter through the home screen
 * or load the battle scene directly, wait until a wave is timed, and lose, revive, win or leave.
 * The ships matter throughout, because each one can be flown for only one life of a run.
 */
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/results/popup_die_count_down.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/ui/screen_preview.h"
#include "harness/world.h"

namespace {

GameController& Battle() { return *GameController::Instance(); }

struct HardMode : testing::Test {
    // The first hard level is replaced by a short one with the same number.
    void SetUp() override {
        GameData& data = *GameData::Instance();
        data.LoadData();
        // This is a copy, so cutting it to two waves and renumbering it leaves level 2 of the
        // normal campaign as it was.
        Level level = *data.levels.Find(2);
        level.levelNumber = 1;
        level.levelWaves.resize(2);
        data.hardLevels.Put(1, level);
        ScreenPreview{.level = 1, .mode = MODE_PLAY::HARD_CAMPAIGN}.Prepare();
    }
    void WaitForWave() {
        // The controller does not exist while the scene is still loading, so the pointer is tested
        // before Battle() dereferences it.
        ASSERT_TRUE(world.RunUntil([] { return GameController::Instance() && Battle().waveTiming; }, 10));
    }
    void LoseShip() {
        Battle().playerShip->invulnerable = false;
        Battle().playerShip->ShipGetHit();
        ASSERT_TRUE(world.RunUntil([] { return Battle().State() == BattleState::ReviveOffer; }, 5));
        world.Run(0.5f);
    }
    void PressPlay() {
        PopupLevelConfirm::GetInstance()->Play_OnClick();
        world.Run(1.5f);
        WaitForWave();
        ASSERT_EQ(Scene::SceneName(), "SceneHardMode");
    }

    // googletest builds a new fixture for each test, so each one gets its own world, which already
    // exists when SetUp runs.
    World world;
};

}   // namespace

TEST_F(HardMode, IsPlayedRevivedLostRetriedAndLeftFromHome) {
    Save().AddUnlockShip(1, SHIP_NAME{1});
    Save().AddFreeRevive(3);
    world.LoadScene("HomeScene");
    world.Run(1);
    UINavigatorController::Instance()->SwitchToPlay(MODE_PLAY::CAMPAIGN);
    world.Run(1);
    world.Tap(Scene::Find("Modes")->Child("Hard"));
    ASSERT_EQ(UIPlayerInfor::Instance()->curModePlay, MODE_PLAY::HARD_CAMPAIGN);
    PopupLevelConfirm::GetInstance()->ShowPopup(1, MODE_PLAY::HARD_CAMPAIGN);
    PopupLevelConfirm::GetInstance()->Show(LAYER_TYPE::POPUP);
    PressPlay();
    EXPECT_FALSE(Battle().showTutorial);
    // Level 1 is rated like 42, and the last test expects 46 for level 3, which fits 40 + 2 *
    // level.
    EXPECT_EQ(Battle().bossDifficult, Formula::GetLevelDifficulty(42));

    LoseShip();
    world.Run(8);   // there is no countdown
    Scene::Find<PopupDieCountDown>()->Revive_OnClick();
    world.Run(2);
    EXPECT_EQ(Battle().State(), BattleState::Fighting);
    EXPECT_EQ(Battle().playerShip->currentShipIndex, 1);
    // Two of the three free revives are left at this point, yet the button must be hidden: ships 0
    // and 1 have both been flown.
    LoseShip();
    EXPECT_FALSE(Scene::Find<PopupDieCountDown>()->GetNode()->FindDescendant("Revive")->IsActive())
        << "no ship is left";
    Scene::Find<PopupDieCountDown>()->Surrender_OnClick();
    world.Run(1);

    world.Tap(Scene::Find("Defeat")->Child("Frame/Retry"));
    world.Run(1);
    PressPlay();
    // A retry is a new run, so ship 0 can be flown again.
    EXPECT_EQ(Battle().playerShip->currentShipIndex, 0);
    Battle().LeaveBattle();
    world.Run(2.5f);
    EXPECT_EQ(Scene::SceneName(), "HomeScene");
}

TEST_F(HardMode, RecordsTheShipOfEachLife) {
    for (int id : {1, 2}) Save().AddUnlockShip(id, SHIP_NAME{id});
    Save().AddFreeRevive(1);
    world.LoadScene("SceneHardMode");
    WaitForWave();
    LoseShip();
    auto* popup = Scene::Find<PopupDieCountDown>();
    // Picks ship 1 before reviving. The record then holds ship 0, ship 1 and -1 for the third
    // life, which was never flown although ship 2 was unlocked.
    popup->GetNode()->FindDescendant("1")->Get<Button>()->onTap();
    popup->Revive_OnClick();
    world.Run(2);
    EXPECT_EQ(Battle().playerShip->currentShipIndex, 1);
    LoseShip();
    popup->Surrender_OnClick();
    EXPECT_EQ(AnalyticInGame::record.shipsUsed, (std::array{0, 1, -1}));
}

TEST_F(HardMode, AWinCountsForHardModeOnly) {
    // Read before the battle, so the last check can show that a hard win leaves the stars of
    // campaign level 1 alone.
    int campaignStars = Save().GetStarRatingByLevel(1, false);
    world.LoadScene("SceneHardMode");
    const auto* banner = Scene::Find<UIInGame>()->GetNode()->Child("Banner/Words/Text")->Get<Text>();
    EXPECT_TRUE(world.RunUntil([&] { return banner->text == "Hard level 1"; }, 5));
    // Two passes match the two waves that SetUp left in the level.
    for (int wave = 0; wave < 2; ++wave) {
        WaitForWave();
        Battle().ClearAllEnemyCheckWaveEnd();
    }
    ASSERT_TRUE(world.RunUntil([] { return Battle().isWinLevel(); }, 15));
    EXPECT_GT(Save().GetStarRatingByLevel(1, true), 0);
    EXPECT_EQ(Scene::Find("Victory")->Child("Body/Frame/Cleared")->Get<Text>()->text, "Hard level 1 cleared");
    EXPECT_EQ(Save().GetMaxHardLevel(), 2);
    EXPECT_EQ(Save().GetStarRatingByLevel(1, false), campaignStars);
}

TEST_F(HardMode, AMissingLevelPlaysTheCampaignsAtHardDifficulty) {
    // Without a row for hard level 3, the battle must take the waves of campaign level 3 and still
    // use the hard rating.
    GameData::Instance()->hardLevels.Remove(3);
    UIPlayerInfor::Instance()->SetCurrentLevel(3);
    world.LoadScene("SceneHardMode");
    WaitForWave();
    EXPECT_EQ(Battle().Waves().size(), GameData::Instance()->levels.Find(3)->levelWaves.size());
    EXPECT_EQ(Battle().bossDifficult, Formula::GetLevelDifficulty(46));
}
