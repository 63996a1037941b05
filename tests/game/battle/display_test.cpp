#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/data/game_data.h"
#include "game/screens/map/popup_level_confirm.h"
#include "harness/world.h"
#include "platform/input/keys.h"

namespace {

// A battle of the campaign whose ship has flown in.
struct DisplayTest : testing::Test {
    explicit DisplayTest(int level = 7) : world("SceneInGame", {.level = level}) { world.Run(3); }

    Node* Part(const std::string& path) { return Stage::Find<UIInGame>()->GetNode()->Child(path); }
    bool Shows(const std::string& path) { return Part(path)->IsLive(); }
    std::string Says(const std::string& path) { return Part(path)->Get<Text>()->text; }
    // When a part is seen first, in seconds from now.
    float AppearsAfter(const std::string& path) {
        float begun = Time::Now();
        EXPECT_TRUE(world.RunUntil([&] { return Shows(path); }, 10)) << path;
        return Time::Now() - begun;
    }

    World world;
    GameController& battle = *GameController::Instance();
    UINaviInGame& hub = *UINaviInGame::Instance();
    DataKeeper& keeper = *GameData::Instance()->dataKeeper();
};

TEST_F(DisplayTest, ReviveCostsMoreEachTime) {
    const struct {
        int level, revives, crystals, freeRevives;
        int price;
        bool canPay, byTicket;
    } cases[] = {
        {3, 0, 0, 1, 0, true, false},   // the first levels forgive
        {4, 1, 9, 0, 2, true, false}, {2, 2, 0, 0, 0, true, false},  {7, 0, 0, 0, 1, false, false},
        {7, 0, 1, 0, 1, true, false}, {7, 1, 1, 0, 2, false, false}, {7, 2, 4, 0, 4, true, false},
        {7, 2, 0, 1, 0, true, true},
    };
    PopupDieCountDown& popup = *Part("Revive")->Get<PopupDieCountDown>();
    for (const auto& [level, revives, crystals, freeRevives, price, canPay, byTicket] : cases) {
        UIPlayerInfor::Instance()->SetCurrentLevel(level);
        keeper.AddCrystal(crystals - keeper.Crystal());
        keeper.AddFreeRevive(freeRevives - keeper.FreeRevive());
        popup.numRevive = revives;
        popup.ShowPopupDieCountDown(true, false);
        SCOPED_TRACE("level " + std::to_string(level) + ", revive " + std::to_string(revives + 1));
        EXPECT_EQ(popup.priceRevive, static_cast<float>(price));
        EXPECT_EQ(popup.useFreeRevive, byTicket);
        EXPECT_EQ(Part("Revive/Frame/Revive")->Get<Button>()->IsInteractable(), canPay);
        EXPECT_EQ(Shows("Revive/Frame/Buy"), !canPay);
        EXPECT_EQ(Shows("Revive/Frame/Surrender"), revives > 0);
    }
    popup.CrystalRevive();
    EXPECT_EQ(keeper.FreeRevive(), 0);
    EXPECT_EQ(hub.reviveCount, 2);
}

TEST_F(DisplayTest, ALostShipHasFiveSecondsAndThreeRevives) {
    hub.ShowPopupDieCownDown(0.5f);
    world.Run(0.1f);
    EXPECT_EQ(Time::Scale(), 0);
    world.Run(4.8f);
    EXPECT_FALSE(Shows("Defeat"));
    world.Run(0.2f);
    EXPECT_TRUE(Shows("Defeat"));
    EXPECT_TRUE(battle.gameOver);
    EXPECT_EQ(Time::Scale(), 1);
    world.Run(2);
    EXPECT_EQ(Says("Defeat/Frame/Road/Track/Fill/Ship/Percent"), "49%");

    hub.ResetUI();
    hub.reviveCount = 0;
    hub.ShowPopupDieCownDown(0);
    world.Run(0.1f);
    EXPECT_TRUE(Shows("Defeat")) << "none is left";
}

TEST_F(DisplayTest, PauseTellsWhatTheStarsStillAskFor) {
    using enum Objective::State;
    const struct {
        bool tooLate, isLast, isTiming;
        int killed, hoarders;
        bool escaped;
        Objective::State time, hoarder;
    } cases[] = {
        {false, false, true, 0, 2, false, Open, Open},  {true, false, true, 2, 2, false, Failed, Done},
        {false, true, true, 1, 2, true, Open, Failed},  {false, true, false, 0, 0, false, Done, Done},
        {false, false, false, 1, 2, false, Open, Open},
    };
    for (const auto& [tooLate, isLast, isTiming, killed, hoarders, escaped, time, hoarder] : cases) {
        battle.currentWaveIndex = isLast ? battle.WaveCount() - 1 : 0;
        battle.failConditionTwo = tooLate;
        battle.waveTiming = isTiming;
        battle.killedHoarder = killed;
        battle.totalHoarder = hoarders;
        battle.hoarderVanished = escaped;
        hub.ShowPopupMenu();
        EXPECT_EQ(Part("Pause/Frame/Objectives/Win")->Get<Objective>()->Shown(), Open);
        EXPECT_EQ(Part("Pause/Frame/Objectives/Time")->Get<Objective>()->Shown(), time);
        EXPECT_EQ(Part("Pause/Frame/Objectives/Hoarders")->Get<Objective>()->Shown(), hoarder);
        hub.HidePopupMenu();
    }
}

TEST_F(DisplayTest, PauseGivesBackWhatItFound) {
    for (bool couldMove : {true, false}) {
        battle.playerShip->moveAble = couldMove;
        Stage::TellFocus(false);
        Stage::TellFocus(false);
        float now = Time::Now();
        world.Run(0.5f);
        EXPECT_EQ(Time::Now(), now);
        EXPECT_FALSE(battle.playerShip->moveAble);
        Keys::Press(Key::Back);
        world.Run(0.5f);
        Keys::Lift(Key::Back);
        EXPECT_GT(Time::Now(), now);
        EXPECT_EQ(battle.playerShip->moveAble, couldMove);
        EXPECT_FALSE(Shows("Pause"));
    }
    battle.gameOver = true;
    Stage::TellFocus(false);
    EXPECT_FALSE(Shows("Pause"));
}

TEST_F(DisplayTest, VictoryRevealsStarsThenReasonsThenRewards) {
    int gold = keeper.Gold();
    hub.ShowPopupVictory(true, false, true, {250, 300});
    EXPECT_EQ(keeper.Gold(), gold + 550) << "all is given at once";
    EXPECT_EQ(keeper.GetStarRatingByLevel(7, false), 2);
    EXPECT_NEAR(AppearsAfter("Victory/Head/Stars/Star1"), 1.9f, 0.05f);
    EXPECT_NEAR(AppearsAfter("Victory/Head/Stars/Star2"), 0.5f, 0.05f);
    EXPECT_NEAR(AppearsAfter("Victory/Body/Frame/Objectives/Win"), 1.5f, 0.05f);
    EXPECT_NEAR(AppearsAfter("Victory/Body/Frame/Objectives/Hoarders"), 0.6f, 0.05f);
    EXPECT_FALSE(Shows("Victory/Head/Stars/Star3"));
    EXPECT_EQ(Part("Victory/Body/Frame/Objectives/Time")->Get<Objective>()->Shown(), Objective::State::Failed);
    EXPECT_NEAR(AppearsAfter("Victory/Buttons"), 1.9f, 0.05f);

    // Another win; a tap hurries it on.
    hub.ShowPopupVictory(true, true, false, {100});
    EXPECT_EQ(keeper.GetStarRatingByLevel(7, false), 3) << "conditions of different wins add up";
    world.Press({0, 0});
    EXPECT_LT(AppearsAfter("Victory/Buttons"), 1.5f);
}

TEST_F(DisplayTest, AResultIsLeftOnce) {
    for (int level = 1; level < 7; ++level) keeper.UpdateLevelProgress(level, true, true, true, true, false);
    hub.ShowPopupVictory(true, true, true, {100, 100});
    world.Press({0, 0});
    world.Run(2);
    PopupVictory& popup = *Part("Victory")->Get<PopupVictory>();
    popup.NextLevel_Onclick();
    popup.NextLevel_Onclick();
    popup.BackMenu_OnClick();
    world.Run(0.1f);
    popup.Retry_OnClick();
    PopupLevelConfirm::GetInstance()->Play_OnClick();
    world.Run(2);
    EXPECT_EQ(FaderScene::Instance().curScreen, SCREEN_NAME::PLAY);
    EXPECT_EQ(UIPlayerInfor::Instance()->currentLevel, 8);
    EXPECT_EQ(GameController::Instance()->currentLevelNumber, 8);
    EXPECT_FALSE(Shows("Victory"));
}

TEST_F(DisplayTest, BannersAndLabelsTakeTurns) {
    UIInGame& display = *UIInGame::Instance();
    display.StartWaveText(3, 10);
    EXPECT_NE(Says("Banner/Words/Text").find("3/10"), std::string::npos);
    display.StartWaveText(12, 0);
    EXPECT_EQ(Says("Banner/Words/Text").find('/'), std::string::npos);
    display.WaveEndText(3);
    EXPECT_FALSE(Shows("Banner"));
    for (const char* name : {"1", "2", "3", "4", "5"}) display.ShowGetItemText(name, {0, 0});
    EXPECT_EQ(Says("Label1/Plate/Text"), "5");

    display.ShowBossHealthBar(true, true);
    display.SetBossHealth(1, 0.25f);
    display.ResetUIIngame();
    EXPECT_FALSE(Shows("Top/Below/Boss"));
    EXPECT_EQ(Part("Top/Below/Boss/Phases/Second/Health")->Get<Sprite>()->share, 1);
}

}   // namespace
