#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/sound_manager.h"
#include "game/core/ui_localization.h"
#include "game/data/static.h"
#include "game/screens/hangar/craft_page.h"
#include "game/screens/hangar/create_select_ship_drone.h"
#include "game/screens/hangar/evolve_eff_controller.h"
#include "game/screens/hangar/ui_upgrade_controller.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/results/popup_victory.h"
#include "game/screens/shop/popup_open_box.h"
#include "game/screens/social/create_gift_code.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/ui/fader_scene.h"
#include "game/ui/popup_not_enought.h"
#include "harness/bot.h"
#include "harness/world.h"
#include "platform/graphics/window.h"

namespace {

using enum TAB_UPGRADE_SWITCH;

void SetGold(int gold) { Save().AddGold(gold - Save().Gold()); }

struct Hangar : testing::Test {
    void SetUp() override {
        CheckLiveTime::isDailyGiftShowed = true;
        WinLevels(3);
    }

    void WinLevels(int count) {
        for (int level = 1; level <= count; ++level) Save().UpdateLevelProgress(level, true, true, true, true, false);
        Save().SetCurrentLevelUnlock(count);
        world.LoadScene("HomeScene");
        world.Run(0.3f);
    }

    Node* Open(TAB_UPGRADE_SWITCH page) {
        UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_UPGRADE);
        UIUpgradeController::GetInstance()->ShowPage(page);
        world.Run(0.3f);
        return UIUpgradeController::GetInstance()->GetNode();
    }
    CraftPage& OpenCraft(TAB_UPGRADE_SWITCH page) {
        return *Open(page)->GetInChildren<CraftPage>(Node::Filter::Active);
    }

    // Taps wherever the hand points, until there is no hand.
    void FollowTheHand() {
        Save().ChangeEnableTutorial(true);
        world.Run(1.2f);
        for (int taps = 0; taps < 50; ++taps) {
            if (EvolveEffController::IsOpen()) {
                world.Run(2.3f);
                world.Tap(EvolveEffController::GetInstance()->GetNode()->Child("Continue"));
            } else if (PopupOpenBox::IsOpen()) {
                PopupOpenBox::Instance()->ClosePopup_OnClick();
            } else if (Node* marker = Scene::Find("TutorialMarker(Clone)")) {
                world.Tap(marker->Child("Pointer"));
            } else {
                return;
            }
            world.Run(0.4f);
        }
    }

    static bool IsMusicPlaying() {
        return std::ranges::any_of(
            SoundManager::Instance().GetNode()->GetAllInChildren<AudioSource>(),
            [](const AudioSource* source) { return source->clip == "trackHome" && source->IsPlaying(); });
    }

    World world{"HomeScene"};
};

}   // namespace

TEST_F(Hangar, LevelUpChargesOnceAndOnlyWithEnoughGold) {
    Save().UnlockDrone(DRONE_NAME::Falcon);
    for (auto [tab, describe] : {std::pair{TAB_SHIP, &Craft::Ship}, {TAB_DRONE, &Craft::Drone}}) {
        CraftPage& page = OpenCraft(tab);
        Craft before = describe(0);
        SetGold(before.goldCost);
        page.LevelUpOnClick();
        EXPECT_FALSE(PopupNotEnought::IsOpen());
        page.LevelUpOnClick();
        EXPECT_TRUE(PopupNotEnought::IsOpen());
        PopupNotEnought::Close();
        EXPECT_EQ(Save().Gold(), 0);
        EXPECT_EQ(describe(0).level, 2);
        EXPECT_GT(describe(0).power, before.power);

        SetGold(5'000'000);
        for (int tap = 0; tap < 14; ++tap) page.LevelUpOnClick();
        int goldAtCap = Save().Gold();
        page.LevelUpOnClick();
        EXPECT_EQ(describe(0).level, 15);
        EXPECT_EQ(Save().Gold(), goldAtCap);

        const Node* levelUp = page.GetNode()->Child("Actions/LevelUp");
        EXPECT_FALSE(levelUp->Get<Button>()->IsInteractable());
        world.Run(0.6f);   // until the last popup has gone
        world.Tap(levelUp);
        EXPECT_TRUE(std::ranges::any_of(Scene::FindAll<Text>(), [](const Text* label) {
            return label->text == Translate("txt_tooltip_max_upgrade");
        })) << "a tap says how to go on";
        world.Run(2.5f);
    }
    world.Run(0.1f);
    DataKeeper saved;
    EXPECT_EQ(saved.GetShipLevel(0), 15);
    EXPECT_EQ(saved.GetDroneLevel(DRONE_NAME::Falcon), 15);
}

TEST_F(Hangar, DoubleTapUnlocksOnceAndIsSavedBeforeTheCelebrationEnds) {
    for (auto [tab, describe] : {std::pair{TAB_SHIP, &Craft::Ship}, {TAB_DRONE, &Craft::Drone}}) {
        std::string_view piece = EnumName(describe(1).piece);
        Save().SetItemQuantity(piece, 100);
        CraftPage& page = OpenCraft(tab);
        page.Select(1);
        page.EvolveOnClick();
        page.EvolveOnClick();
        world.Run(0.5f);
        EvolveEffController::GetInstance()->OnBack();
        EXPECT_TRUE(EvolveEffController::IsOpen());
        EXPECT_EQ(DataKeeper().GetItemQuantity(piece), 90);

        world.LoadScene("HomeScene");
        world.Run(0.3f);
        EXPECT_TRUE(describe(1).isOwned);
        EXPECT_EQ(describe(1).form, 0);
    }
    EXPECT_EQ(Save().SelectedDrone(0), DRONE_NAME::Grosbeak);
}

TEST_F(Hangar, EvolvingNeedsEveryPieceAndStopsAtTheLastForm) {
    Save().UnlockDrone(DRONE_NAME::Falcon);
    for (auto [tab, describe] : {std::pair{TAB_SHIP, &Craft::Ship}, {TAB_DRONE, &Craft::Drone}}) {
        CraftPage& page = OpenCraft(tab);
        std::string_view piece = EnumName(describe(0).piece);
        for (int form = 1; form <= 3; ++form) {
            Save().SetItemQuantity(piece, describe(0).pieceCost - 1);
            page.EvolveOnClick();
            PopupNotEnought::Close();
            Save().AddItem(piece, 1);
            page.EvolveOnClick();
            EvolveEffController::Close();
            EXPECT_EQ(describe(0).form, form);
            EXPECT_EQ(describe(0).pieces, 0);
        }
        Save().SetItemQuantity(piece, 999);
        page.EvolveOnClick();
        EXPECT_EQ(describe(0).pieces, 999);
    }
}

TEST_F(Hangar, DoubleTapLearnsOneTrainingLevel) {
    Save().EarnTrainingCard(50 - Save().TrainingCardAmount());
    Button& learn = *Open(TAB_TRAINING_CARD)->Child("Training/Learn")->Get<Button>();
    learn.Tap();
    learn.Tap();
    EXPECT_EQ(Save().GetGunUpgradeLevel(), 1);
    EXPECT_EQ(Save().TrainingCardAmount(), 46);
}

TEST_F(Hangar, DroneSitsInOneSlotOnly) {
    Save().UnlockDrone(DRONE_NAME::Falcon);
    CreateSelectShipDrone::Init([] { ADD_FAILURE() << "the ship didn't change"; });
    for (const char* path : {"Slots/Drone1", "Choices/List/0", "Slots/Drone2", "Choices/List/0"}) {
        world.Run(0.4f);
        world.Tap(Scene::Find("SelectShipDrone(Clone)")->Child("Frame")->Child(path));
    }
    EXPECT_EQ(Save().SelectedDrone(0), DRONE_NAME::Falcon);
    EXPECT_EQ(Save().SelectedDrone(1), DRONE_NAME::Empty);
}

TEST_F(Hangar, HandLeadsANewPlayerToTheFirstUpgradeAndBack) {
    SetGold(Craft::Ship(0).goldCost);
    Save().ChangeEnableTutorial(true);
    Open(TAB_DRONE);   // wandering off doesn't lose the hand
    world.Run(1.2f);
    UIUpgradeController::GetInstance()->OnBack();
    world.Run(0.3f);
    FollowTheHand();
    EXPECT_EQ(Save().GetShipLevel(0), 2);
    EXPECT_EQ(Save().GetTutorialSuccess(), (std::vector{TutorialData::UpgradeShip, TutorialData::BackToCampaign}));
}

TEST_F(Hangar, QueuedTutorialsCanAllBeFinished) {
    WinLevels(24);
    Save().AddTutorialSuccess(TutorialData::Booster);   // taught in the level popup
    SetGold(100'000);
    for (const char* piece : {"VALIANT_PIECES", "CRYO_PIECES", "KESTREL_PART"}) Save().SetItemQuantity(piece, 20);
    Save().EarnTrainingCard(4);
    QuestDataCollection::Instance().KillBoss();   // a daily quest; the new ship finishes an achievement
    FollowTheHand();
    EXPECT_EQ(Save().GetTutorialQueue(), std::vector<TutorialData>{});
    EXPECT_EQ(Save().GetTutorialSuccess().size(), 12u);
}

TEST_F(Hangar, ATickMarksWhatThePlayerFlies) {
    Save().AddUnlockShip(1, SHIP_NAME::SPITFIRE);
    Save().SetCurrentSelectedShipId(1);
    Save().UnlockDrone(DRONE_NAME::Falcon);
    Save().SelectDrone2(DRONE_NAME::Falcon);
    for (auto [tab, flown] : {std::pair{TAB_SHIP, 1}, {TAB_DRONE, 0}}) {
        const Node* cells = OpenCraft(tab).GetNode()->FindDescendant("Cells");
        for (int id = 0; const Node* cell = cells->Child(id); ++id)
            EXPECT_EQ(cell->Child("Tick")->IsActive(), id == flown) << cell->name;
    }
}

TEST_F(Hangar, HandLeadsToAnOwnedBoosterAndThenToPlay) {
    WinLevels(7);
    SetGold(0);
    Save().ConsumeShieldBooster(Save().BoosterShieldCount());
    Save().ConsumeOverloadBooster(Save().BoosterOverloadCount());
    Save().AddBoosterGun(1 - Save().BoosterGunCount());
    Save().ChangeTutorialQueue(TutorialData::Booster, true);
    PopupLevelConfirm::GetInstance()->ShowPopup(2, MODE_PLAY::CAMPAIGN);
    PopupLevelConfirm::GetInstance()->Show(LAYER_TYPE::POPUP);
    FollowTheHand();
    EXPECT_EQ(Save().GetTutorialSuccess(), std::vector{TutorialData::Booster});
    EXPECT_EQ(Save().BoosterGunCount(), 0);
    EXPECT_EQ(Save().GetTutorialStep(), 0);
}

TEST_F(Hangar, AnIgnoredBoosterLessonMakesWayForTheOthers) {
    WinLevels(7);
    SetGold(0);
    Save().AddBoosterShield(1);
    Save().ChangeEnableTutorial(true);
    ASSERT_TRUE(world.RunUntil([] { return !Save().GetTutorialQueue().empty(); }, 2));
    ASSERT_EQ(Save().GetTutorialQueue(), std::vector{TutorialData::Booster});
    for (bool isShown : {true, true, false}) {
        PopupLevelConfirm::GetInstance()->ShowPopup(2, MODE_PLAY::CAMPAIGN);
        PopupLevelConfirm::OpenPopup();
        world.Run(1.2f);
        EXPECT_EQ(Scene::Find("TutorialMarker(Clone)") != nullptr, isShown);
        PopupLevelConfirm::GetInstance()->Dismiss();
        world.Run(1.2f);
    }
    EXPECT_TRUE(Save().GetTutorialQueue().empty());
    Static::flags.ignoredBoosterLessons = 0;   // the next start
    world.Run(1.2f);
    EXPECT_EQ(Save().GetTutorialQueue(), std::vector{TutorialData::Booster});
}

TEST_F(Hangar, TheHandHidesWhileItsControlIsCovered) {
    SetGold(Craft::Ship(0).goldCost);
    Save().ChangeEnableTutorial(true);
    auto isShown = [] { return Scene::Find("TutorialMarker(Clone)") != nullptr; };
    ASSERT_TRUE(world.RunUntil(isShown, 2));
    CreateGiftCode::Instance().Init();
    world.Run(0.3f);
    EXPECT_FALSE(isShown());
    CreateGiftCode::Instance().CloseBoard();
    world.Run(0.3f);
    EXPECT_TRUE(isShown());

    Save().AddTutorialSuccess(TutorialData::UpgradeShip);
    for (TutorialData queued : std::vector(Save().GetTutorialQueue())) Save().ChangeTutorialQueue(queued, false);
    Save().ChangeTutorialQueue(TutorialData::Booster, true);
    PopupLevelConfirm::GetInstance()->ShowPopup(96, MODE_PLAY::CAMPAIGN);   // needs more stars
    PopupLevelConfirm::OpenPopup();
    world.Run(0.3f);
    Save().SetTutorialStep(1);
    world.Run(0.1f);
    EXPECT_FALSE(isShown()) << "points at the locked play button";
}

TEST_F(Hangar, ALessonOnATabExplainsItselfOnlyAtHome) {
    WinLevels(24);
    Save().ChangeEnableTutorial(true);
    for (TutorialData lesson : {TutorialData::Gacha, TutorialData::Endless}) {
        for (TAB_TYPE tab : {TAB_TYPE::TAB_PLAY, TAB_TYPE::TAB_SHOP, TAB_TYPE::TAB_QUEST, TAB_TYPE::TAB_PLAY}) {
            UINavigatorController::Instance()->SwitchTab(tab);
            for (TutorialData queued : std::vector(Save().GetTutorialQueue()))
                Save().ChangeTutorialQueue(queued, false);
            Save().ChangeTutorialQueue(lesson, true);
            world.Run(0.1f);
            const Node* marker = Scene::Find("TutorialMarker(Clone)");
            ASSERT_TRUE(marker);
            for (const char* part : {"Caption", "Pointer/Hand"})
                EXPECT_EQ(marker->Child(part)->IsActive(), tab == TAB_TYPE::TAB_PLAY) << part << EnumName(tab);
        }
    }
}

TEST_F(Hangar, DescriptionLeavesTheShipInViewOnALongScreen) {
    Window::Resize(720, 1680);
    world.LoadScene("HomeScene");
    CraftPage& page = OpenCraft(TAB_SHIP);
    page.InfoOnClick();
    world.Run(0.5f);
    auto edge = [&](const char* path, bool isTop) {
        const Node* node = page.GetNode()->Child(path);
        const Rect& rect = node->Get<Layout>()->LocalRect();
        return node->ToWorld(isTop ? rect.max : rect.min).y;
    };
    EXPECT_LT(edge("Stage/Hover/Portrait", true), edge("Board", false));
    EXPECT_GT(edge("Stage/Hover/Portrait", false), edge("Name", true));
}

TEST_F(Hangar, IgnoredHandBeckonsAgain) {
    SetGold(Craft::Ship(0).goldCost);
    Save().ChangeEnableTutorial(true);
    ASSERT_TRUE(world.RunUntil([] { return Scene::Find("TutorialMarker(Clone)"); }, 2));
    const Node* marker = Scene::Find("TutorialMarker(Clone)");
    const Node* ring = marker->Child("Pointer/Ring");
    const Vec2 rest = ring->LocalScale();
    EXPECT_EQ(marker->Child("Caption")->Get<Visual>()->alpha, 1);
    world.Run(5.5f);
    EXPECT_NEAR(ring->LocalScale().x, rest.x, 0.01f);
    world.Run(0.95f);
    EXPECT_LT(ring->LocalScale().x, rest.x - 0.1f);
    EXPECT_EQ(marker->Child("Caption")->Get<Visual>()->alpha, 0) << "covers the screen for good";
}

TEST_F(Hangar, TutorialThatCanNoLongerBePaidWaitsForTheOthers) {
    SetGold(Craft::Ship(0).goldCost);
    Save().SetItemQuantity("CRYO_PIECES", 10);
    Save().ChangeEnableTutorial(true);
    world.Run(1.2f);
    ASSERT_EQ(Save().GetTutorialQueue(), (std::vector{TutorialData::UpgradeShip, TutorialData::UnlockShip}));
    SetGold(0);
    FollowTheHand();
    EXPECT_TRUE(Craft::Ship(7).isOwned);
    SetGold(Craft::Ship(0).goldCost);
    FollowTheHand();
    EXPECT_EQ(Save().GetShipLevel(0), 2);
}

TEST_F(Hangar, RefusedUpgradeIsLogged) {
    SetGold(0);
    OpenCraft(TAB_SHIP).LevelUpOnClick();
    const AnalyticsEvent& event = AnalyticsManager::DeviceSink()->Events().back();
    EXPECT_EQ(event.name, "upgrade_ship");
    EXPECT_EQ(event.parameters.back().value.AsString(), "gold");
}

TEST_F(Hangar, TestFlightReturnsToTheCraftThatWasTried) {
    for (TAB_UPGRADE_SWITCH tab : {TAB_SHIP, TAB_DRONE}) {
        OpenCraft(tab).Select(3);
        Scene::Find("Try")->Get<Button>()->Tap();
        ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "SceneTestShip"; }, 3));
        world.Run(1);
        FaderScene::Instance().GotoScreen(SCREEN_NAME::HOME);
        ASSERT_TRUE(world.RunUntil([] { return UIUpgradeController::IsOpen(); }, 3));
        world.Run(1);
        auto* page = UIUpgradeController::GetInstance()->GetNode()->GetInChildren<CraftPage>(Node::Filter::Active);
        EXPECT_EQ(page->GetNode()->name, tab == TAB_SHIP ? "Ships" : "Drones");
        EXPECT_EQ(page->Selected(), 3);
        EXPECT_TRUE(IsMusicPlaying());
    }
    UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_PLAY);
    Save().SetCurrentSelectedShipId(1);
    EXPECT_EQ(OpenCraft(TAB_SHIP).Selected(), 1) << "the drone's flight brought back an old ship";
}

TEST_F(Hangar, KeepsTheShipBeingLookedAtUntilItCloses) {
    OpenCraft(TAB_SHIP).Select(2);
    for (TAB_UPGRADE_SWITCH other : {TAB_DRONE, TAB_TRAINING_CARD}) {
        Open(other);
        EXPECT_EQ(OpenCraft(TAB_SHIP).Selected(), 2);
    }
    UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_PLAY);
    EXPECT_EQ(OpenCraft(TAB_SHIP).Selected(), Save().CurrentSelectedShipId());
}

using LongHangar = Hangar;

TEST_F(LongHangar, ThreeLevelsLeadToTheFirstUpgrade) {
    Save().NewData();
    Save().ChangeEnableTutorial(true);
    for (int level : {1, 2, 3}) {
        EXPECT_TRUE(Save().GetTutorialQueue().empty()) << "before level " << level;
        UIPlayerInfor::Instance()->SetCurrentLevel(level);
        UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::CAMPAIGN);
        world.LoadScene("SceneInGame");
        Bot bot(world);
        while (!Scene::Find<PopupVictory>() && Time::Now() < 300) {
            if (auto* ship = GameController::Instance()->playerShip) ship->invulnerable = true;
            bot.Play();
        }
        world.Release();
        ASSERT_TRUE(Scene::Find<PopupVictory>());
        world.Run(9);
    }
    EXPECT_GE(Save().Gold(), Craft::Ship(0).goldCost);
    Scene::Find<PopupVictory>()->BackMenu_OnClick();
    ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "HomeScene"; }, 5));
    FollowTheHand();
    EXPECT_EQ(Save().GetShipLevel(0), 2);
}
