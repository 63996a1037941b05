// A player who presses anything at any moment, through every screen and battle. World fails on logged errors and leaks.
// For a long run, preferably under the sanitizers: RANDOM_PLAY_MINUTES=60 RANDOM_PLAY_SEED=100.

#include <gtest/gtest.h>

#include "game/app/managers.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/online/flag_manager.h"
#include "game/session/check_live_time.h"
#include "game/ui/screen_preview.h"
#include "harness/heap.h"
#include "harness/world.h"
#include "platform/audio/mixer.h"
#include "platform/base/clock.h"
#include "platform/base/random.h"
#include "platform/input/keys.h"
#include "platform/input/touch.h"
#include "platform/io/resources.h"
#include "platform/io/save_files.h"
#include "platform/os/links.h"

namespace {

constexpr float lockTime = 300;   // s without any control; longer than a duel, which has none
// The heap's growth since the first home screen, however long the run: at any time, and whenever that scene is entered.
constexpr size_t maxGrowth = 25'000'000, maxGrowthAtHome = 15'000'000;   // bytes

// Or their first use would look like growth.
void FillCaches() {
    Mixer::Instance().Preload({});
    FlagManager::Instance().LoadSheet();
    for (const char* folder : {"Scenes", "UI", "Prefabs"}) {
        for (const std::string& file : ListResources(folder)) {
            if (file.ends_with(".json")) Prefab::Load(file.substr(0, file.rfind('.')));
        }
    }
}

int Setting(const char* name, int fallback) { return std::getenv(name) ? std::atoi(std::getenv(name)) : fallback; }

std::vector<Node*> ControlsInReach() {
    std::vector<Node*> controls;
    for (Touchable* control : Scene::FindAll<Touchable>()) {
        if (control->IsActiveAndEnabled() && Touch::TouchableAt(control->GetNode()->WorldPosition()) == control)
            controls.push_back(control->GetNode());
    }
    return controls;
}

// The parameter is the number of levels won.
struct RandomPlay : testing::TestWithParam<int> {
    RandomPlay() {
        linkOpener = [](const std::string&) { return true; };
    }
    ~RandomPlay() override { linkOpener = nullptr; }

    void Act(const std::vector<Node*>& controls) {
        const int choice = random.Int(0, 100);
        if (choice < 70 && !controls.empty()) Tap(controls, choice < 12 ? 2 : 1);
        else if (choice < 76) Keys::Press(Key::Back);
        else if (choice < 78) LoseFocus();
        else if (choice < 79) Clock::Advance(random.Int(-Clock::secondsPerDay, 3 * Clock::secondsPerDay));
        else if (choice < 80 && GameController::Instance() && Scene::SceneName() == "SceneInGame") WinSoon();
        else Drag();
        world.Run(random.Chance(0.5f) ? random.Float(0, 0.1f) : random.Float(0, 1.2f));
    }

    // Prefers the controls that were pressed least, so that it gets deep into the menus.
    void Tap(const std::vector<Node*>& controls, int times) {
        auto name = [](const Node* node) { return node->Parent()->name + "/" + node->name; };
        const Node *first = random.Pick(controls), *second = random.Pick(controls);
        const Node* control = presses[name(first)] <= presses[name(second)] ? first : second;
        ++presses[name(control)];
        LogDebug("tap " + name(control));
        for (const Vec2 position = control->WorldPosition(); times > 0; --times) {
            world.Press(position);
            world.Run(0.02f);
            world.Release();
            world.Run(0.02f);
        }
    }

    void Drag() {
        auto anywhere = [this] { return Vec2{random.Float(-2.7f, 2.7f), random.Float(-4.9f, 4.9f)}; };
        world.Press(anywhere());
        world.DragTo(anywhere(), random.Float(0.05f, 1));
        world.Release();
    }

    void LoseFocus() {
        Touch::CancelAll();
        Scene::NotifyFocus(false);
        Scene::NotifyPause(true);
        world.Run(0.05f);
        Scene::NotifyPause(false);
        Scene::NotifyFocus(true);
    }

    // Random steering wins nothing, so the victory screen needs this.
    static void WinSoon() {
        auto* battle = GameController::Instance();
        const bool hasStarted = battle->playerShip->currentShip;
        if (hasStarted && battle->CanPause() && Time::Scale() > 0) battle->GameWin();
    }

    const uint64_t seed = static_cast<uint64_t>(Setting("RANDOM_PLAY_SEED", 1) + GetParam());
    World world{{}, {.seed = seed}};
    SaveFiles::BackgroundWriter writer;
    Random random{seed};
    std::map<std::string, int> presses;
};

}   // namespace

TEST_P(RandomPlay, NothingBreaks) {
    ScreenPreview{.levelsWon = GetParam()}.Prepare();
    DataKeeper& keeper = Save();
    keeper.AddGold(5000 * GetParam());
    keeper.AddCrystal(10 * GetParam());
    CheckLiveTime::isDailyGiftShowed = false;
    Static::flags.useCustomOffers = true;
    StartOnline();
    FillCaches();
    world.LoadScene("HomeScene");
    const size_t heapAtStart = HeapBytes();

    float lastControlTime = 0;
    const auto duration = static_cast<float>(60 * Setting("RANDOM_PLAY_MINUTES", 2));
    while (Time::RealNow() < duration) {
        const std::vector<Node*> controls = ControlsInReach();
        if (!controls.empty()) lastControlTime = Time::RealNow();
        ASSERT_LT(Time::RealNow() - lastControlTime, lockTime) << "locked in " << Scene::SceneName();
        const bool wasAtHome = Scene::SceneName() == "HomeScene";
        Act(controls);
        const bool cameHome = !wasAtHome && Scene::SceneName() == "HomeScene";
        ASSERT_LT(HeapBytes(), heapAtStart + (cameHome ? maxGrowthAtHome : maxGrowth)) << "in " << Scene::SceneName();
        const DataKeeper& save = Save();
        ASSERT_GE(save.Gold(), 0);
        ASSERT_GE(save.Crystal(), 0);
        ASSERT_LT(Scene::NodeCount(), 30'000u) << "in " << Scene::SceneName();
    }
    EXPECT_GT(presses.size(), 20u) << "it got nowhere";
    std::printf("%zu controls seen; the heap went from %zu to %zu KB\n", presses.size(), heapAtStart / 1000,
                HeapBytes() / 1000);
}

INSTANTIATE_TEST_SUITE_P(LevelsWon, RandomPlay, testing::Values(3, 24, 90));
