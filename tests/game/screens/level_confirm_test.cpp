#include <set>

#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/screens/hangar/select_ship_drone_controller.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/map/tab_play_mode.h"
#include "game/screens/shop/popup_confirm_bought.h"
#include "game/session/check_live_time.h"
#include "harness/world.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/tooltip.h"

namespace {

PopupLevelConfirm* Open(World& world, int level, MODE_PLAY mode = MODE_PLAY::CAMPAIGN) {
    world.Run(0.2f);   // the scene opens its own screen first
    PopupLevelConfirm* popup = PopupLevelConfirm::GetInstance();
    popup->ShowPopup(level, mode);
    popup->Show(LAYER_TYPE::POPUP);
    world.Run(0.3f);
    return popup;
}

std::string ShieldCountText(PopupLevelConfirm* popup) {
    return popup->GetNode()->Child("Frame/Slots/SHIELD/Slot/Count/Text")->Get<Text>()->text;
}

}   // namespace

// Playing consumes one booster of each selected kind, and the selection is kept for the next play.
TEST(LevelConfirm, ConsumesBoosters) {
    World world("HomeScene");
    Save().AddBoosterShield(2 - Save().BoosterShieldCount());
    Save().AddBoosterOverload(2 - Save().BoosterOverloadCount());
    Save().AddBoosterGun(2 - Save().BoosterGunCount());
    PopupLevelConfirm* popup = Open(world, 1);
    EXPECT_EQ(ShieldCountText(popup), "x2");
    for (const char* slot : {"SHIELD", "OVERLOAD", "GUN"})
        popup->GetNode()->Child("Frame/Slots")->Child(slot)->Get<Button>()->Tap();
    EXPECT_EQ(ShieldCountText(popup), "x1");
    EXPECT_TRUE(UIPlayerInfor::Instance()->isShieldBoostActived);
    popup->Play_OnClick();
    popup->Play_OnClick();
    EXPECT_EQ(Save().BoosterShieldCount(), 1);
    EXPECT_EQ(Save().BoosterOverloadCount(), 1);
    EXPECT_EQ(Save().BoosterGunCount(), 1);

    ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "SceneInGame"; }, 3));
    world.Run(1);
    world.LoadScene("HomeScene");
    EXPECT_EQ(ShieldCountText(Open(world, 1)), "x0");
    EXPECT_TRUE(UIPlayerInfor::Instance()->isShieldBoostActived);
}

TEST(LevelConfirm, BuysBoosterWithExactGold) {
    World world("HomeScene");
    Save().AddBoosterShield(-Save().BoosterShieldCount());
    float price = UIConfig::Instance().GetBoostConfig().GetBoosterConfig(BOOSTER_TYPE::SHIELD)->price;
    UIPlayerInfor::Instance()->AddGold(static_cast<double>(price) - Save().Gold());
    PopupLevelConfirm* popup = Open(world, 1);
    popup->GetNode()->Child("Frame/Slots/SHIELD")->Get<Button>()->Tap();
    world.Run(0.6f);
    PopupConfirmBought::Instance()->Buy_OnClick();
    world.Run(0.3f);
    EXPECT_EQ(Save().Gold(), 0);
    EXPECT_EQ(Save().BoosterShieldCount(), 1);
    EXPECT_TRUE(UIPlayerInfor::Instance()->isShieldBoostActived);
}

TEST(LevelConfirm, TutorialPointsAtTheGunBoosterFirst) {
    World world("HomeScene");
    Save().AddBoosterShield(1);
    Save().AddBoosterGun(1);
    Node* slots = Open(world, 1)->GetNode()->Child("Frame/Slots");
    EXPECT_TRUE(slots->Child("GUN/TeachBooster")->IsActive());
    EXPECT_FALSE(slots->Child("SHIELD/TeachBooster")->IsActive());
}

TEST(LevelConfirm, EachRewardIsExplainedAtTheFirstTap) {
    World world("HomeScene");
    Node* row = Open(world, 2)->GetNode()->Child("Frame/Rewards/Row");
    std::set<std::string> texts;
    for (const char* reward : {"Reward1", "Reward2", "Reward3"}) {
        world.Tap(row->Child(reward)->Child("Cell"));
        world.Run(0.3f);
        auto* tooltip = Scene::Find<Tooltip>();
        ASSERT_TRUE(tooltip) << reward;
        texts.insert(tooltip->GetNode()->GetInChildren<Text>()->text);
    }
    EXPECT_EQ(texts.size(), 3u);
}

TEST(LevelConfirm, AShipThatWasChosenIsNoLongerNew) {
    World world("HomeScene");
    Save().AddUnlockShip(1, SHIP_NAME::SPITFIRE);
    Save().AddNewShipUnlocked(1);
    Open(world, 1)->GetNode()->Child("Frame/Ship/Buttons/Change")->Get<Button>()->Tap();
    EXPECT_EQ(Save().CurrentSelectedShipId(), 1);
    EXPECT_FALSE(Save().IsNewShip(1));
}

TEST(LevelMap, BackgroundFollowsTheMode) {
    World world("HomeScene");
    Save().SetCurrentLevelUnlock(100);
    world.Run(0.2f);
    using enum MODE_PLAY;
    for (MODE_PLAY mode : {HARD_CAMPAIGN, CAMPAIGN, HARD_CAMPAIGN, HOME, ENDLESS}) {
        if (mode == HOME) UINavigatorController::Instance()->BackMenu_OnClick();
        else UINavigatorController::Instance()->SwitchToPlay(mode);
        world.Run(0.4f);
        const Sprite* hard = TabPlayMode::GetInstance()->GetNode()->Child("HardGround")->Get<Sprite>();
        EXPECT_EQ(hard->alpha, mode == HARD_CAMPAIGN ? 1 : 0) << EnumName(mode);
    }
}

// Star requirements apply only to the normal campaign. Earned rewards are ticked, also when the popup is reused.
TEST(EndlessPage, APlayerWithOneShipCanStillChooseDrones) {
    World world;
    Save().SetCurrentLevelUnlock(30);
    CheckLiveTime::isDailyGiftShowed = true;
    world.LoadScene("HomeScene");
    world.Run(0.1f);
    UINavigatorController::Instance()->SwitchToPlay(MODE_PLAY::ENDLESS);
    world.Run(0.4f);
    world.Tap(TabPlayMode::Instance()->GetNode()->Child("EndlessPage/Top/Change"));
    EXPECT_TRUE(SelectShipDroneController::IsOpen());
}

TEST(LevelConfirm, StarLocksAndRewardTicks) {
    World world("HomeScene");
    for (int level = 1; level <= 11; ++level) Save().UpdateLevelProgress(level, true, true, true, false, false);
    struct Case {
        int level;
        MODE_PLAY mode;
        bool isOpen;
        size_t ticks;
    };
    for (Case row : {Case{1, MODE_PLAY::CAMPAIGN, true, 2}, Case{24, MODE_PLAY::CAMPAIGN, true, 0},
                     Case{32, MODE_PLAY::CAMPAIGN, false, 0}, Case{32, MODE_PLAY::HARD_CAMPAIGN, true, 0}}) {
        Node* frame = Open(world, row.level, row.mode)->GetNode()->Child("Frame");
        EXPECT_EQ(frame->Child("Play/Button")->Get<Button>()->IsInteractable(), row.isOpen) << row.level;
        const bool isHard = row.mode == MODE_PLAY::HARD_CAMPAIGN;
        EXPECT_EQ(frame->Child("Ship/Words/Power")->IsActive(), !isHard);
        EXPECT_EQ(frame->Child("Ship/Words/HardEqual")->IsActive(), isHard);
        size_t ticks = 0;
        for (const char* cell : {"Reward1", "Reward2", "Reward3"}) {
            ticks += frame->Child("Rewards/Row")->Child(cell)->Child("Cell/Tick")->IsActive();
        }
        EXPECT_EQ(ticks, row.ticks) << row.level;
    }
}

// After a battle there is no screen behind the popup, so closing it returns to the level map.
TEST(LevelConfirm, BackAfterBattleOpensMap) {
    World world("SceneInGame", {.level = 2});
    Open(world, 2)->OnBack();
    ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "HomeScene"; }, 3));
    world.Run(1);
    EXPECT_TRUE(TabPlayMode::IsOpen());
    EXPECT_FALSE(PopupLevelConfirm::IsOpen());
    TabPlayMode::GetInstance()->OnBack();
    world.Run(0.3f);
    EXPECT_TRUE(UIHomeController::IsOpen());
}

// A battle returns to the home screen while there is an unseen unlock, and to the level map otherwise.
TEST(Home, ShowsUnlocksOnce) {
    World world;
    Save().SetCurrentLevelUnlock(8);
    EXPECT_TRUE(CheckLiveTime::CheckHasNewUnLockProgress());
    world.LoadScene("HomeScene");
    world.Run(0.2f);
    EXPECT_FALSE(CheckLiveTime::CheckHasNewUnLockProgress());
    Save().SetCurrentLevelUnlock(12);
    EXPECT_TRUE(CheckLiveTime::CheckHasNewUnLockProgress());
}
