/*
 * Drives the battle screen as a player would and checks what it shows and pays: popups, prices,
 * banners, pickup labels, objectives and result buttons. The shared fixture loads level 7 and runs
 * past the fly-in; its tests then set fields of the controller or the save, open popups through
 * the navigator, let time pass and read nodes by path. Tests that start in another scene, alter
 * the level data or need a fresh battle per case build their own World. Popups can stop the game
 * clock while World::Run goes on, so a wait in a test is not always a wait in the battle.
 */
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/results/popup_defeat.h"
#include "game/screens/results/popup_die_count_down.h"
#include "game/screens/results/popup_menu_in_game.h"
#include "game/screens/results/popup_victory.h"
#include "game/screens/results/reward_victory.h"
#include "game/ui/create_toast_message.h"
#include "harness/world.h"
#include "platform/input/keys.h"
#include "platform/io/preferences.h"
#include "platform/ui/fading_group.h"

namespace {

// A campaign battle after the ship's fly-in.
struct HudTest : testing::Test {
    // The body runs after the references below are bound, so the tests find a battle that is
    // already under way. Tests that need a later moment run the difference, as in 75 -
    // Time::Now().
    explicit HudTest(WorldSetup setup = {.level = 7}) : world("SceneInGame", setup) { world.Run(3); }

    // Paths start below the UIInGame node and so leave out the UICanvas prefix that world.Tap
    // gets. The node is looked up on each call, which keeps this usable after a test has loaded
    // the scene again.
    Node* Find(const std::string& path) { return Scene::Find<UIInGame>()->GetNode()->Child(path); }
    // An inactive parent makes a node count as hidden, but a transparent one still counts as
    // shown. Tests of fading things therefore read the alpha of the FadingGroup as well.
    bool IsShown(const std::string& path) { return Find(path)->IsActiveInHierarchy(); }
    std::string TextOf(const std::string& path) { return Find(path)->Get<Text>()->text; }
    // The lowest and highest point of a picture, in world units.
    std::pair<float, float> SpanOf(const std::string& path) { return SpanOf(*Find(path)); }
    // Scales the sprite's local bounds and adds the node's height: bounds from -0.5 to 0.5 with
    // scale 2 at height 3 give 2 to 4. Rotation is left out, and the node itself must carry a
    // Sprite.
    static std::pair<float, float> SpanOf(const Node& node) {
        const Rect bounds = node.Get<Sprite>()->Bounds();
        const float y = node.WorldPosition().y, scale = node.WorldScale().y;
        return {y + bounds.min.y * scale, y + bounds.max.y * scale};
    }
    // Runs until the node is shown and returns the elapsed seconds.
    float AppearsAfter(const std::string& path) {
        float start = Time::Now();
        // Gives up after 10 seconds and records a failure, but the test goes on. A node that is
        // already visible returns about 0, so successive calls measure the gaps between the steps
        // of a sequence.
        EXPECT_TRUE(world.RunUntil([&] { return IsShown(path); }, 10)) << path;
        return Time::Now() - start;
    }

    // The world must stay the first member: members are initialized in the order of declaration,
    // and the instances below exist only once the scene is loaded.
    World world;
    GameController& battle = *GameController::Instance();
    UINaviInGame& navigator = *UINaviInGame::Instance();
    DataKeeper& keeper = Save();
};

TEST_F(HudTest, RevivePrice) {
    // The price doubles with the revives already used: 1, 2, then 4 crystals at level 7. Up to
    // level 3 it is 0, and a free revive in the save stays untouched there; later one brings the
    // price to 0 and sets byTicket.
    const struct {
        int level, revives, crystals, freeRevives;
        int price;
        bool canPay, byTicket;
    } cases[] = {
        {3, 0, 0, 1, 0, true, false},   // free in the first levels
        {4, 1, 9, 0, 2, true, false}, {2, 2, 0, 0, 0, true, false},  {7, 0, 0, 0, 1, false, false},
        {7, 0, 1, 0, 1, true, false}, {7, 1, 1, 0, 2, false, false}, {7, 2, 4, 0, 4, true, false},
        {7, 2, 0, 1, 0, true, true},
    };
    PopupDieCountDown& popup = *Find("Revive")->Get<PopupDieCountDown>();
    for (const auto& [level, revives, crystals, freeRevives, price, canPay, byTicket] : cases) {
        UIPlayerInfor::Instance()->SetCurrentLevel(level);
        // The save offers an addition rather than a setter, so the difference to the current
        // balance is added. It is negative when the previous row left more than this one wants.
        keeper.AddCrystal(crystals - keeper.Crystal());
        keeper.AddFreeRevive(freeRevives - keeper.FreeRevive());
        popup.numRevive = revives;
        popup.ShowPopupDieCountDown(true, false);
        SCOPED_TRACE("level " + std::to_string(level) + ", revive " + std::to_string(revives + 1));
        EXPECT_EQ(popup.priceRevive, static_cast<float>(price));
        EXPECT_EQ(popup.useFreeRevive, byTicket);
        EXPECT_EQ(Find("Revive/Frame/Revive")->Get<Button>()->IsInteractable(), canPay);
        EXPECT_EQ(IsShown("Revive/Frame/Buy"), !canPay);
        EXPECT_EQ(IsShown("Revive/Frame/Surrender"), revives > 0);
    }
    // The popup still has the state of the last row, with no crystals and one free revive, so this
    // call has to use up the free one.
    popup.CrystalRevive();
    EXPECT_EQ(keeper.FreeRevive(), 0);
    EXPECT_EQ(navigator.reviveCount, 2);
}

TEST_F(HudTest, ReviveCountdownAndLimit) {
    // The offer expires between 4.9 and 5.1 seconds after this call. The waits add up although the
    // time scale is 0, because World::Run doesn't depend on the game clock.
    navigator.ShowPopupDieCownDown(0.5f);
    world.Run(0.1f);
    EXPECT_EQ(Time::Scale(), 0);
    world.Run(4.8f);
    EXPECT_FALSE(IsShown("Defeat"));
    world.Run(0.2f);
    EXPECT_TRUE(IsShown("Defeat"));
    EXPECT_TRUE(battle.gameOver());
    // The defeat popup needs a running clock, so the end of the countdown has to undo the stop.
    EXPECT_EQ(Time::Scale(), 1);
    world.Run(2);
    EXPECT_EQ(TextOf("Defeat/Frame/Road/Track/Fill/Ship/Percent"), "49%");

    battle.RestartGame();
    // With a count of 0 the same call skips the offer and leads to the defeat popup within 0.1
    // seconds instead of 5.
    navigator.reviveCount = 0;
    navigator.ShowPopupDieCownDown(0);
    world.Run(0.1f);
    EXPECT_TRUE(IsShown("Defeat")) << "no revives left";
}

TEST_F(HudTest, PauseShowsObjectives) {
    using enum Objective::State;
    // Time is failed once the limit has passed, done when the last wave is no longer timed, and
    // open otherwise. Hoarders are done when the killed equal the total, so 0 of 0 is done as
    // well, and failed when one has escaped.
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
        navigator.ShowPopupMenu();
        // Winning stays open in each row, since a battle that can be paused is not yet won.
        EXPECT_EQ(Find("Pause/Frame/Objectives/Win")->Get<Objective>()->CurrentState(), Open);
        EXPECT_EQ(Find("Pause/Frame/Objectives/Time")->Get<Objective>()->CurrentState(), time);
        EXPECT_EQ(Find("Pause/Frame/Objectives/Hoarders")->Get<Objective>()->CurrentState(), hoarder);
        // The menu is closed before the next row changes the battle, so each row is checked on a
        // newly opened one.
        navigator.HidePopupMenu();
    }
}

TEST_F(HudTest, ResumeRestoresState) {
    for (bool couldMove : {true, false}) {
        battle.playerShip->moveAble = couldMove;
        Scene::NotifyFocus(false);
        // The second loss of focus meets a menu that is already open. It must not replace the
        // remembered steering state with that of the paused ship, or the check of moveAble would
        // fail for true.
        Scene::NotifyFocus(false);
        double now = Time::Now();
        world.Run(0.5f);
        // World::Run has advanced half a second, yet the game clock has not moved at all; hence
        // the exact comparison.
        EXPECT_EQ(Time::Now(), now);
        Keys::Press(Key::Back);
        world.Run(0.5f);
        EXPECT_GT(Time::Now(), now);
        EXPECT_EQ(battle.playerShip->moveAble, couldMove);
        EXPECT_FALSE(IsShown("Pause"));
    }
    // Once the battle is won, losing the focus no longer opens the pause menu.
    battle.GameWin();
    Scene::NotifyFocus(false);
    EXPECT_FALSE(IsShown("Pause"));
}

TEST_F(HudTest, SoundSwitchedOnInThePauseWaitsForTheResume) {
    SoundManager::Instance().SetSoundState(false);
    navigator.ShowPopupMenu();
    world.Run(0.5f);
    world.Tap("UICanvas/Pause/Frame/Switches/Sound/Toggle");
    ASSERT_TRUE(SoundManager::Instance().SoundOn());
    // The setting changes at once, but the effects stay at -80 in the mixer as long as the menu is
    // open. Hiding the menu brings them to 0.
    EXPECT_EQ(Mixer::Instance().Volume(SoundGroup::Effects), -80);
    navigator.HidePopupMenu();
    EXPECT_EQ(Mixer::Instance().Volume(SoundGroup::Effects), 0);
}

TEST_F(HudTest, BossWarningHidesItself) {
    battle.playerShip->invulnerable = true;   // the revive offer would stop the clock
    navigator.ShowPopupWarning();
    world.Run(2);
    navigator.ShowPopupWarning();   // starts it over
    // The warning lasts about 5.5 seconds from its latest start. Had the first start's timer
    // survived, the warning would have vanished 3.5 seconds into this wait.
    world.Run(5.4f);
    EXPECT_TRUE(IsShown("Warning"));
    world.Run(0.2f);
    EXPECT_FALSE(IsShown("Warning"));
}

// The pause comes in the same frame as each popup, once before and once after it.
TEST(BattleEnd, PauseNeverCoversAPopup) {
    const std::pair<const char*, void (*)(GameController&)> ends[] = {
        {"Revive", [](GameController& battle) { battle.GameLose(); }},
        {"Defeat", [](GameController& battle) { battle.LoseBattle(true); }},
        {"Victory", [](GameController& battle) { battle.LevelWin(); }}};
    for (auto [popup, end] : ends) {
        // Each ending gets its own world, because a battle that has ended can't be brought to
        // another end.
        World world("SceneInGame", {.level = 7});
        world.Run(3);
        UINaviInGame::Instance()->ShowPopupMenu();
        end(*GameController::Instance());
        UINaviInGame::Instance()->ShowPopupMenu();
        world.Run(0.5f);
        EXPECT_TRUE(Scene::Find(std::string("UICanvas/") + popup)) << popup;
        EXPECT_FALSE(Scene::Find("UICanvas/Pause")) << popup;
        // The revive offer keeps the clock stopped, while defeat and victory need it to run. A
        // pause that was replaced must therefore neither leave the clock stopped nor start it
        // under the offer.
        EXPECT_EQ(Time::Scale(), popup == std::string("Revive") ? 0 : 1) << popup;
    }
}

TEST_F(HudTest, PauseDuringFlyBackKeepsSteering) {
    // The pause begins while the ship is still flying back. Neither closing it nor the late second
    // tap may put back a steering state from that moment, when the flight is long over.
    battle.playerShip->Revive();
    navigator.ShowPopupMenu();
    navigator.HidePopupMenu();
    world.Run(1.1f);
    navigator.HidePopupMenu();   // a second tap on the closing menu
    EXPECT_TRUE(battle.playerShip->moveAble);
}

TEST_F(HudTest, TheFingerSteersWhileAPopupCloses) {
    Node* ship = battle.playerShip->GetNode();
    for (const char* popup : {"Pause", "Revive"}) {
        if (popup == std::string("Pause")) navigator.ShowPopupMenu();
        else navigator.ShowPopupDieCownDown(0.5f);
        world.Run(0.5f);
        // Both popups are closed through their common base, and the finger goes down right after,
        // while the closing is still in progress.
        Scene::Find(popup)->Get<PausingPopup>()->Close();
        world.Press({0, -3});
        world.Run(0.05f);
        // The start is taken after the press, so the check is about the drag alone: one unit of
        // finger travel has to move the ship by one unit, from wherever it was.
        Vec2 start = ship->WorldPosition();
        world.DragTo({1, -3}, 0.2f);
        EXPECT_NEAR(ship->WorldPosition().x, start.x + 1, 0.01f) << popup;
        world.Release();
        world.Run(0.2f);
    }
}

TEST_F(HudTest, NoWaveStartsBehindTheDefeatPopup) {
    // With no enemies left the next wave would be due. The defeat has to hold the wave timer
    // still, not merely delay the spawning.
    battle.ClearAllEnemyCheckWaveEnd();
    battle.LoseBattle(true);
    float timer = battle.waveTimer;
    world.Run(5);
    EXPECT_TRUE(battle.Enemies().empty());
    EXPECT_EQ(battle.waveTimer, timer);
}

TEST_F(HudTest, DefeatBonusIsPaidOnce) {
    battle.playerShip->invulnerable = true;
    // The ship has to survive until the clock reads 75, since a defeat soon after the start offers
    // no bonus.
    world.Run(75 - Time::Now());
    battle.collectedGold = 50;
    battle.LoseBattle(true);
    world.Run(0.5f);
    int before = keeper.Gold();
    const std::string offer = TextOf("Defeat/Frame/Bonus/Text");
    const float retryY = Find("Defeat/Frame/Retry")->WorldPosition().y;
    world.Tap("UICanvas/Defeat/Frame/Bonus");
    // The handler is called directly in addition to the tap, as a quick second tap would do. If it
    // paid again, the gain would be twice the offer and the comparison with the text would fail.
    Find("Defeat")->Get<PopupDefeat>()->Bonus_OnClick();
    world.Run(0.1f);
    EXPECT_EQ(Find("Defeat/Frame/Retry")->WorldPosition().y, retryY) << "a second tap could hit another button";
    EXPECT_GE(keeper.Gold() - before, 100);
    EXPECT_LT(keeper.Gold() - before, 200);
    EXPECT_EQ(offer, "Salvage coins: " + std::to_string(keeper.Gold() - before));
}

TEST_F(HudTest, AVideoPaysTheBonusThatItShows) {
    // Doubling adds the whole 905 and shows 1,810. The other choice adds half, rounded down to
    // 452, and shows 1,357.
    for (auto [isDouble, bonus, shown] : {std::tuple{true, 905, "1,810"}, {false, 452, "1,357"}}) {
        navigator.ShowPopupVictory(true, true, true, {905});
        // The balance is read after the popup has opened, because opening it already grants the
        // 905; only the bonus is measured.
        int before = keeper.Gold();
        // The list is fetched before it is visible, hence the filter that takes in inactive nodes.
        // The wait below then ends when the sequence reaches it.
        auto* rewards = Find("Victory")->GetInChildren<RewardList>(Node::Filter::All);
        ASSERT_TRUE(world.RunUntil([&] { return rewards->GetNode()->IsActiveInHierarchy(); }, 12));
        rewards->BonusGold(isDouble);
        world.Run(5);
        EXPECT_EQ(keeper.Gold() - before, bonus);
        EXPECT_EQ(rewards->GetNode()->Child(size_t{0})->Child("Text")->Get<Text>()->text, shown);
    }
}

TEST_F(HudTest, AnEarlyDefeatPaysNothing) {
    battle.collectedGold = 50;
    battle.LoseBattle(true);
    world.Run(0.5f);
    int before = keeper.Gold();
    EXPECT_FALSE(IsShown("Defeat/Frame/Bonus"));
    // Hiding the button is not enough: the handler itself must refuse to pay.
    Find("Defeat")->Get<PopupDefeat>()->Bonus_OnClick();
    EXPECT_EQ(keeper.Gold(), before);
}

TEST_F(HudTest, ADefeatInAWonLevelPaysNothing) {
    // Level 7 is marked as won first. The defeat then comes as late as in the paid case, so its
    // timing is no reason to withhold the bonus.
    keeper.UpdateLevelProgress(7, true, true, true, true, false);
    battle.playerShip->invulnerable = true;
    world.Run(75 - Time::Now());
    battle.LoseBattle(true);
    world.Run(0.5f);
    EXPECT_FALSE(IsShown("Defeat/Frame/Bonus"));
}

TEST(BattleEnd, BackKeyDoesNotStopTheFade) {
    World world("SceneInGame", {.level = 7});
    world.Run(3);
    UINaviInGame::Instance()->ShowPopupMenu();
    // Leaving starts a fade to the home screen. The back key, which normally closes the pause
    // menu, arrives 0.2 seconds into it and must not call it off.
    Scene::Find<PopupMenuInGame>()->Back_MainMenu();
    world.Run(0.2f);
    Keys::Press(Key::Back);
    world.Run(1);
    EXPECT_EQ(Scene::SceneName(), "HomeScene");
}

TEST(BattleEnd, CoverBlocksKeysAndFingersThatWereDown) {
    World world("HomeScene");
    world.Run(0.5f);
    PopupLevelConfirm* popup = PopupLevelConfirm::GetInstance();
    popup->ShowPopup(1, MODE_PLAY::CAMPAIGN);
    popup->Show(LAYER_TYPE::POPUP);
    world.Run(0.5f);
    // The finger goes down on the close button before Play is chosen and lifts after it. Neither
    // that release nor the back key may close the popup once the change of scene has begun.
    Touch::Press(popup->GetNode()->FindDescendant("Close")->WorldPosition(), 1);
    world.Run(0.1f);
    popup->Play_OnClick();
    Touch::Release(1);
    Keys::Press(Key::Back);
    world.Run(0.1f);
    EXPECT_TRUE(PopupLevelConfirm::IsOpen());
}

TEST(BattleEnd, MissingBossIsNoVictory) {
    World world;
    // This is a copy, so level 8 keeps its own data. Reduced to its last wave and with the
    // enemies' names emptied out, it is stored as level 1 before the scene is loaded.
    Level level = *GameData::Instance()->levels.Find(8);
    level.levelWaves = {level.levelWaves.back()};
    for (auto& [placeHolder, name] : level.levelWaves[0].enemyBinds) name = "Empty";
    GameData::Instance()->levels.Put(1, level);
    Preferences::Set("ShowTutorial", 0);
    // The expected error has to be announced before the load that causes it.
    world.ExpectError("has no boss");
    world.LoadScene("SceneInGame");
    EXPECT_TRUE(world.RunUntil([] { return Scene::SceneName() == "HomeScene"; }, 10));
    EXPECT_EQ(Save().GetLevelWinTime(1), 0);
}

// The fingers are 4 units apart horizontally. When the first lifts, the ship must stay where it
// is, within 0.01 units, instead of heading for the second one.
TEST_F(HudTest, SecondFingerTakesOverWithoutALeap) {
    Node* ship = battle.playerShip->GetNode();
    Touch::Press({-2, -3}, 0);
    Touch::Press({2, -1}, 1);
    world.Run(0.2f);
    Vec2 before = ship->WorldPosition();
    Touch::Release(0);
    world.Run(0.3f);
    EXPECT_LT(Distance(ship->WorldPosition(), before), 0.01f);
}

TEST_F(HudTest, VictorySequence) {
    int gold = keeper.Gold();
    // The flags stand for the win, the time and the hoarders, so this win earns two stars. Each
    // wait below counts from the previous step: 1.9, 0.5, 1.5, 0.6 and 1.9 seconds put the buttons
    // at about 6.4.
    navigator.ShowPopupVictory(true, false, true, {250, 300});
    EXPECT_EQ(keeper.Gold(), gold + 550) << "rewards are granted immediately";
    EXPECT_EQ(keeper.GetStarRatingByLevel(7, false), 2);
    EXPECT_NEAR(AppearsAfter("Victory/Head/Stars/Star1"), 1.9f, 0.05f);
    EXPECT_NEAR(AppearsAfter("Victory/Head/Stars/Star2"), 0.5f, 0.05f);
    EXPECT_NEAR(AppearsAfter("Victory/Body/Frame/Objectives/Win"), 1.5f, 0.05f);
    EXPECT_NEAR(AppearsAfter("Victory/Body/Frame/Objectives/Hoarders"), 0.6f, 0.05f);
    EXPECT_FALSE(IsShown("Victory/Head/Stars/Star3"));
    EXPECT_EQ(Find("Victory/Body/Frame/Objectives/Time")->Get<Objective>()->CurrentState(), Objective::State::Failed);
    EXPECT_NEAR(AppearsAfter("Victory/Buttons"), 1.9f, 0.05f);

    // A second win; a tap speeds up the sequence.
    navigator.ShowPopupVictory(true, true, false, {100});
    EXPECT_EQ(keeper.GetStarRatingByLevel(7, false), 3) << "conditions of different wins add up";
    world.Press({0, 0});
    EXPECT_LT(AppearsAfter("Victory/Buttons"), 1.5f);
}

TEST_F(HudTest, ResultButtonsActOnce) {
    // With levels 1 to 6 won, the victory in level 7 makes level 8 the next one to play.
    for (int level = 1; level < 7; ++level) keeper.UpdateLevelProgress(level, true, true, true, true, false);
    navigator.ShowPopupVictory(true, true, true, {100, 100});
    world.Press({0, 0});
    world.Run(2);
    PopupVictory& popup = *Find("Victory")->Get<PopupVictory>();
    // The first click decides. A second one that counted would lead to level 9, and the clicks on
    // menu and retry would lead home or back to level 7.
    popup.NextLevel_Onclick();
    popup.NextLevel_Onclick();
    popup.BackMenu_OnClick();
    world.Run(0.1f);
    popup.Retry_OnClick();
    PopupLevelConfirm::GetInstance()->Play_OnClick();
    world.Run(2);
    EXPECT_EQ(FaderScene::Instance().curScreen, SCREEN_NAME::PLAY);
    EXPECT_EQ(UIPlayerInfor::Instance()->currentLevel, 8);
    // The scene has been loaded again, and the fixture's reference was bound to the controller
    // before that, so the instance is asked for anew.
    EXPECT_EQ(GameController::Instance()->currentLevelNumber, 8);
    EXPECT_FALSE(IsShown("Victory"));
}

TEST_F(HudTest, RetriesALevelAheadOfTheCampaign) {
    // The save has no progress, so level 7 isn't open in the campaign. Retrying must work all the
    // same, because the player is already in that level.
    ASSERT_FALSE(keeper.IsLevelPlayable(7, false));
    battle.LoseBattle(true);
    world.Run(3);
    Find("Defeat")->Get<PopupDefeat>()->Retry_Onclick();
    world.Run(1);
    PopupLevelConfirm::GetInstance()->Play_OnClick();
    world.Run(2);
    EXPECT_FALSE(GameController::Instance()->isGameEnd());
    EXPECT_FALSE(IsShown("Defeat"));
}

TEST_F(HudTest, LastVictoryLeadsHome) {
    for (int level = 1; level <= Static::maxHardModeLevel; ++level)
        keeper.UpdateLevelProgress(level, true, true, true, true, true);
    // After the last level there is no next one: the button for it gives way to the closing text
    // and its own way home.
    UIPlayerInfor::Instance()->SetCurrentLevel(Static::maxLevel);
    navigator.ShowPopupVictory(true, true, true, {100, 100});
    world.Press({0, 0});
    world.Run(2);
    EXPECT_FALSE(IsShown("Victory/Buttons/Next"));
    EXPECT_EQ(TextOf("Victory/Buttons/End/Text"), "The campaign is complete!\nStars left: 309");
    Find("Victory/Buttons/End/Home")->Get<Button>()->Tap();
    EXPECT_TRUE(world.RunUntil([] { return Scene::SceneName() == "HomeScene"; }, 3));
}

// Closing the next level's popup leaves the way the victory's home button does.
TEST_F(HudTest, ClosingNextLevelGoesHomeForATutorial) {
    for (int level = 1; level < 7; ++level) keeper.UpdateLevelProgress(level, true, true, true, true, false);
    keeper.ChangeEnableTutorial(false);
    keeper.ChangeTutorialQueue(TutorialData::Endless, true);
    navigator.ShowPopupVictory(true, true, true, {100, 100});
    world.Press({0, 0});
    world.Run(2);
    Find("Victory")->Get<PopupVictory>()->NextLevel_Onclick();
    world.Run(0.1f);
    PopupLevelConfirm::GetInstance()->Dismiss();
    ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "HomeScene"; }, 3));
    // The loaded scene and the fader's record of the current screen are separate, so both have to
    // agree.
    EXPECT_EQ(FaderScene::Instance().curScreen, SCREEN_NAME::HOME);
}

TEST_F(HudTest, BannersAndLabels) {
    UIInGame& hud = *UIInGame::Instance();
    hud.StartWaveText(3, 10);
    EXPECT_NE(TextOf("Banner/Words/Text").find("3/10"), std::string::npos);
    hud.StartWaveText(12, 0);
    EXPECT_EQ(TextOf("Banner/Words/Text").find('/'), std::string::npos);
    hud.WaveEndText(3);
    EXPECT_FALSE(IsShown("Banner"));
    // There are four labels for five pickups, so the fifth takes over the first label, the oldest.
    for (const char* name : {"1", "2", "3", "4", "5"}) hud.ShowGetItemText(name, {0, 0});
    EXPECT_EQ(TextOf("Label1/Plate/Text"), "5");

    hud.ShowBossHealthBar(true, true);
    // Index 1 is the second phase. Its bar is left at a quarter to show that the reset refills it
    // as well as hiding it.
    hud.SetBossHealth(1, 0.25f);
    hud.ResetUIIngame();
    EXPECT_FALSE(IsShown("Top/Below/Boss"));
    EXPECT_EQ(Find("Top/Below/Boss/Phases/Second/Health")->Get<Sprite>()->fillAmount, 1);
}

// The words fly out to the left, and must not be seen on their way back.
TEST_F(HudTest, AWaveIsAnnouncedOnce) {
    UIInGame::Instance()->StartWaveText(6, 9);
    world.Run(1);
    const Node& words = *Find("Banner/Words");
    // Goes frame by frame until the banner is transparent. The exchange returns the previous
    // position and stores the new one, so each frame is compared with the one before it: x may
    // shrink or stay, but not grow.
    for (float last = words.WorldPosition().x; Find("Banner")->Get<FadingGroup>()->alpha > 0; world.Run(Time::frame))
        EXPECT_LE(words.WorldPosition().x, std::exchange(last, words.WorldPosition().x));
}

// Collected just before a banner appears, and just after.
TEST_F(HudTest, PickupLabelsStayClearOfTheBanner) {
    UIInGame& hud = *UIInGame::Instance();
    // A plate is named for each kind of banner, since the praise for the first and second results
    // uses different pictures. The captures rule out plain function pointers here.
    const std::pair<const char*, std::function<void()>> banners[] = {
        {"Banner/Ribbon", [&] { hud.StartWaveText(6, 9); }},
        {"Banner/Great/Rays", [&] { hud.WaveEndText(1); }},
        {"Banner/Great/Rays", [&] { hud.WaveEndText(1, 2); }},
        {"Banner/Cool/Rays", [&] { hud.WaveEndText(2); }},
        {"Warning/Sign/Ground", [&] { navigator.ShowPopupWarning(); }}};
    for (const auto& [plate, show] : banners) {
        for (float height : {-2.0f, -1.4f, 0.0f, 0.8f}) {
            hud.ShowGetItemText("Shield", {0, height});
            show();
            for (int step = 0; step < 20; ++step) {
                // Five steps of 0.05 seconds have passed, so this pickup comes 0.25 seconds into
                // the banner, while the one above came just before it.
                if (step == 5) hud.ShowGetItemText("Magnet", {0, height});
                world.Run(0.05f);
                for (const char* name : {"Label1", "Label2", "Label3", "Label4"}) {
                    if (!IsShown(name) || Find(name)->Get<FadingGroup>()->alpha == 0) continue;
                    const auto [bottom, top] = SpanOf(plate);
                    const auto [labelBottom, labelTop] = SpanOf(std::string(name) + "/Plate");
                    // Two pictures are clear of each other if one lies wholly above or wholly
                    // below the other; their horizontal place doesn't matter.
                    EXPECT_TRUE(labelBottom > top || labelTop < bottom) << plate << ", " << name << " from " << height;
                }
            }
            world.Run(1);
        }
    }
}

// Praise for a miniboss doesn't cover its last explosion, wherever that is.
TEST_F(HudTest, PraiseLeavesTheBlastInView) {
    // For a blast at 0.25 the plate must lie above 1.45 or below -0.95, and in the latter case
    // still above -1.8, where the ship is.
    for (float blast : {-3.5f, -1.0f, 0.25f, 1.8f, 2.5f}) {
        UIInGame::Instance()->WaveEndText(1, blast);
        world.Run(0.3f);
        const auto [bottom, top] = SpanOf("Banner/Great/Rays");
        EXPECT_TRUE(bottom > blast + 1.2f || top < blast - 1.2f) << blast;
        EXPECT_GT(bottom, -1.8f) << "the ship's place";
    }
}

TEST_F(HudTest, PickupLabelsDoNotOverlap) {
    for (float delay : {0.0f, 0.1f, 0.3f}) {
        for (Vec2 position : {Vec2{0, 0}, Vec2{0.3f, 0.2f}, Vec2{-0.2f, 0.5f}, Vec2{0, -0.1f}}) {
            UIInGame::Instance()->ShowGetItemText("Shield", position);
            world.Run(delay);
        }
        std::vector<float> heights;
        for (const char* plate : {"Label1/Plate", "Label2/Plate", "Label3/Plate", "Label4/Plate"})
            heights.push_back(Find(plate)->WorldPosition().y);
        // Labels may be stacked in any order. Once the heights are sorted, it is enough to compare
        // neighbours.
        std::ranges::sort(heights);
        Node* plate = Find("Label1/Plate");
        // The layout size is in the label's own units, so the parent's scale turns it into world
        // units like the heights.
        float plateHeight = plate->Parent()->WorldScale().y * plate->Get<Layout>()->Size().y;
        for (size_t i = 1; i < heights.size(); ++i) EXPECT_GE(heights[i] - heights[i - 1], plateHeight) << delay;
        world.Run(2);
    }
}

// As when a boss near the top collects several.
TEST_F(HudTest, PickupLabelsStayBelowTheCounters) {
    // The fifth pickup reuses a label, which must stay within the limit just like a fresh one.
    for (int pickup = 0; pickup < 5; ++pickup) {
        UIInGame::Instance()->ShowGetItemText("Missiles!", {0, 2.4f});
        world.Run(0.2f);
        for (const char* plate : {"Label1/Plate", "Label2/Plate", "Label3/Plate", "Label4/Plate"})
            EXPECT_LT(SpanOf(plate).second, SpanOf("Top/Gold").first) << "pickup " << pickup;
    }
}

// Runs the same fixture on a taller screen.
struct TallHudTest : HudTest {
    TallHudTest() : HudTest({.height = 1680, .level = 7}) {}
};

TEST_F(TallHudTest, NoticesStayBelowTheCounters) {
    Node* canvas = Scene::Find("UICanvas");
    CreateToastMessage::Instance().ShowMessage("txt_no_video", 2);
    // The toast is created by the call above and can't be found earlier. Its picture is on a
    // child, and SpanOf needs the node with the Sprite.
    Node* toast = Scene::Find("ToastMessage(Clone)")->GetInChildren<Sprite>()->GetNode();
    for (Node* notice : {canvas->FindDescendant("Quest"), canvas->FindDescendant("Offer"), toast}) {
        notice->SetActive(true);
        world.Run(0.5f);
        EXPECT_LT(SpanOf(*notice).second, SpanOf("Top/PauseButton").first) << notice->name;
    }
}

// A notch moves the counters and the health down.
TEST_F(TallHudTest, PickupLabelsStayBelowTheBossHealth) {
    UIInGame::Instance()->ShowBossHealthBar(true, true);
    // The pickups come in one frame and far up, so the stack has to grow without reaching the
    // health bar.
    for (int pickup = 0; pickup < 4; ++pickup) UIInGame::Instance()->ShowGetItemText("Missiles!", {0, 6});
    world.Run(0.3f);
    for (const char* plate : {"Label1/Plate", "Label2/Plate", "Label3/Plate", "Label4/Plate"})
        EXPECT_LT(SpanOf(plate).second, SpanOf("Top/Below/Boss/Phases/First/Health").first) << plate;
}

}   // namespace
