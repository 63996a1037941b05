// The real game, from its splash screen on, with its saves on disk and the embedded service. Every frame is simulated
// and drawn, as fast as possible. Caches start empty; only the system's file cache may be warm.

#include <cstdio>

#include "bench/benchmarks.h"
#include "bench/stopwatch.h"
#include "game/app/managers.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/ui_localization.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/online/flag_manager.h"
#include "game/ui/fader_scene.h"
#include "game/ui/screen_preview.h"
#include "harness/heap.h"
#include "harness/playthrough.h"
#include "platform/audio/mixer.h"
#include "platform/collision/collider.h"
#include "platform/graphics/batch.h"
#include "platform/graphics/page_cache.h"
#include "platform/graphics/window.h"
#include "platform/input/touch.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"
#include "platform/io/save_files.h"

namespace {

using Localization::LanguageSetting;

constexpr double frameTarget = 8, rulesTarget = 1, firstPictureTarget = 300;   // ms
constexpr float battleTimeLimit = 300;                                         // s
constexpr int shipCount = static_cast<int>(SHIP_NAME::CRYO) + 1;

struct Frame {
    Cost cost;
    double rules = 0;   // ms, our own time before drawing
    size_t textureBytes = 0;
    bool isCovered = false;   // by the splash screen or the black cover of a scene change
};

// Sums up frames.
class Tally {
public:
    void Add(const Frame& frame, const std::string& place) {
        ++frames;
        total = total + frame.cost;
        slowFrames += frame.cost.own > frameTarget;
        largestUpload = std::max(largestUpload, frame.cost.uploadedMegabytes);
        textureBytes = std::max(textureBytes, frame.textureBytes);
        if (frame.cost.own <= slowest.back().cost.own) return;
        slowest.back() = {frame.cost, place};
        std::ranges::sort(slowest, std::greater(), [](const Entry& entry) { return entry.cost.own; });
    }

    void Print(const std::string& title, int textureBudget) const {
        std::printf("%s: %d of %d frames over %.0f ms (target: none), mean %.2f ms\n", title.c_str(), slowFrames,
                    frames, frameTarget, total.own / frames);
        std::printf("  textures: at most %zu MB (budget: %d), %.1f MB uploaded in one frame\n",
                    textureBytes / 1'000'000, textureBudget, largestUpload);
        for (const Entry& entry : slowest) PrintCost("  " + entry.place, entry.cost);
    }

    static void PrintCost(const std::string& title, const Cost& cost) {
        std::printf("%s: %.1f ms ours (%.1f of it waiting), %.1f ms the driver's, %.1f MB uploaded\n", title.c_str(),
                    cost.own, std::max(cost.waiting, 0.0), cost.driver, cost.uploadedMegabytes);
    }

private:
    struct Entry {
        Cost cost;
        std::string place;
    };

    int frames = 0, slowFrames = 0;
    Cost total;
    double largestUpload = 0;   // MB
    size_t textureBytes = 0;
    std::array<Entry, 3> slowest;
};

bool IsCovered() {
    return Scene::SceneName() == "StartingScene" || (FaderScene::HasInstance() && FaderScene::Instance().alpha >= 1);
}

// `input` is what a press would do in this frame.
Frame RunFrame(const std::function<void()>& input = {}) {
    Mixer& mixer = Mixer::Instance();
    mixer.SetDeviceDriven(true);
    Stopwatch stopwatch;
    if (input) input();
    Scene::AdvanceFrame();
    const Cost rules = stopwatch.Lap();
    Scene::Draw();
    Window::Present();
    Scene::EndFrame();
    const Frame frame{rules + stopwatch.Lap(), rules.own, PageCache::LoadedBytes(), IsCovered()};
    // The audio threads' work, which has to keep pace with our faster clock.
    mixer.SetDeviceDriven(false);
    mixer.Advance(Time::frame);
    return frame;
}

Frame ShowFirstPicture() {
    return RunFrame([] {
        Preferences::Load();
        Window::Open("Bench", 720, 1280);
        Scene::LoadScene("StartingScene");
    });
}

// Runs the splash screen until the new player's first level shows. Returns its cost.
Cost FinishStartUp(DriverWork driverWork) {
    Batch::SetMode(Batch::Mode::Skip);
    SetDriverWork(driverWork);
    Mixer::Instance().Preload({});   // the game does this on another thread
    Cost cost;
    while (Scene::SceneName() != "SceneInGame") cost = cost + RunFrame().cost;
    for (int frame = 0; frame < 3; ++frame) cost = cost + RunFrame().cost;
    return cost;
}

void StartGame(DriverWork driverWork) {
    SeedRandomGenerators(1);
    SetDriverWork(driverWork);
    ShowFirstPicture();
    FinishStartUp(driverWork);
}

// Replaces the save by a new one, as if the game had been restarted with its caches filled.
void LoadProfile(const ScreenPreview& progress) {
    Scene::Clear();
    SaveFiles::Flush();
    std::filesystem::remove_all(DataFolder());
    Preferences::Load();
    CreateManagers();
    FlagManager::Instance().LoadSheet();   // as the splash screen does
    StartOnline();
    progress.Prepare();
    Save().ChangeEnableTutorial(false);
}

// Changes the scene as the menus do, and passes on each frame until the cover is gone.
void GoTo(SCREEN_NAME screen, const std::function<void(const Frame&)>& onFrame) {
    onFrame(RunFrame([screen] { FaderScene::Instance().GotoScreen(screen); }));
    while (FaderScene::Instance().isFade) onFrame(RunFrame());
}

// Screens

// Each screen is opened once, in a newly loaded scene. What screens share is new only to the first of them.
void MeasureScreensIn(LanguageSetting language) {
    const SaveFiles::BackgroundWriter writer;
    UILocalization::SetLanguage(static_cast<int>(language));
    StartGame(DriverWork::Uploads);
    Tally menus, battles;
    for (const ScreenPreview& preview : ScreenPreview::All()) {
        LoadProfile(preview);
        UILocalization::SetLanguage(static_cast<int>(language));
        Scene::LoadScene(preview.scene);
        for (float time = 0; time < 1.5f; time += Time::frame) RunFrame();
        Tally& tally = GameController::Instance() ? battles : menus;
        tally.Add(RunFrame([&] { preview.open(); }), preview.name);
        for (float time = 0; time < preview.settleTime + 1; time += Time::frame) tally.Add(RunFrame(), preview.name);
    }
    const std::string suffix = " in " + std::string(EnumName(language));
    menus.Print("opening each screen of the menus" + suffix, 100);
    battles.Print("opening each screen of the battles" + suffix, 150);
}

// Battles

struct Battle {
    SCREEN_NAME screen;
    MODE_PLAY mode;
    int level;

    static Battle Campaign(int level) { return {SCREEN_NAME::PLAY, MODE_PLAY::CAMPAIGN, level}; }
    static Battle Hard(int level) { return {SCREEN_NAME::HARDMODEPLAY, MODE_PLAY::HARD_CAMPAIGN, level}; }
    std::string Name() const { return std::string(EnumName(mode)) + " " + std::to_string(level); }
};

// An invulnerable ship that weaves below the first enemy.
void Steer(const GameController& battle) {
    battle.playerShip->invulnerable = true;
    const float x = battle.Enemies().empty() ? 0 : battle.Enemies().front()->GetNode()->WorldPosition().x;
    const auto swing = static_cast<float>(std::sin(2 * Time::Now()));
    Touch::Move({std::clamp(x + swing, -2.5f, 2.5f), -3});
}

// From the home screen through the battle and its result, and back. Returns whether it was won in time.
bool Play(const Battle& battle, const std::function<void(const Frame&)>& onFrame) {
    UIPlayerInfor::Instance()->SetCurrentLevel(battle.level);
    UIPlayerInfor::Instance()->SetCurrentModePlay(battle.mode);
    GoTo(battle.screen, onFrame);
    const GameController& controller = *GameController::Instance();
    Touch::Press({0, -3});
    onFrame(RunFrame());   // the ship keeps its offset from where the finger is in this frame
    while (!controller.IsOver() && Time::Now() < battleTimeLimit) {
        Steer(controller);
        onFrame(RunFrame());
    }
    Touch::Release();
    const bool isWon = controller.isWinLevel();
    for (float time = 0; time < 5; time += Time::frame) onFrame(RunFrame());
    GoTo(SCREEN_NAME::HOME, onFrame);
    return isWon;
}

// The rules' time in boss and miniboss waves.
class BossFrames {
public:
    void Add(const Frame& frame, const std::string& place) {
        const GameController* battle = GameController::Instance();
        if (!battle || !battle->waveTiming) return;
        const WaveType wave = battle->CurrentGameWave().waveType;
        if (wave != WaveType::Boss && wave != WaveType::MiniBoss) return;
        if (std::exchange(lastStep, Scene::StepNumber()) == Scene::StepNumber()) return;
        samples.push_back({frame.rules, Scene::FindAll<Collider>().size(), place});
    }

    void Print() {
        const Sample fullest = std::ranges::max(samples, {}, &Sample::colliders);
        std::printf("rules in the fullest boss frame (%s, %zu colliders): %.2f ms (target: below %.0f)\n",
                    fullest.place.c_str(), fullest.colliders, fullest.rules, rulesTarget);
        std::ranges::sort(samples, {}, &Sample::rules);
        const size_t count = samples.size();
        std::printf(
            "  in all %zu boss frames with a physics step: median %.2f ms, p99.9 %.2f ms, slowest %.2f ms (%s)\n",
            count, samples[count / 2].rules, samples[count * 999 / 1000].rules, samples.back().rules,
            samples.back().place.c_str());
    }

private:
    struct Sample {
        double rules;
        size_t colliders;
        std::string place;
    };

    std::vector<Sample> samples;
    uint32_t lastStep = 0;
};

}   // namespace

void MeasureStartUp() {
    const SaveFiles::BackgroundWriter writer;
    const Cost first = ShowFirstPicture().cost;
    Tally::PrintCost("the first picture (target: below " + std::to_string(int(firstPictureTarget)) + " ms ours)",
                     first);
    Tally::PrintCost("  from there to the first level, without the splash screen's pauses",
                     FinishStartUp(DriverWork::Uploads));
}

void MeasureScreens() {
    for (LanguageSetting language : {LanguageSetting::English, LanguageSetting::Japanese})
        RunIsolated([language] { MeasureScreensIn(language); });
}

// Every level that ends with a boss or miniboss, with the ships in turn, then endless mode.
void MeasureBattles() {
    const SaveFiles::BackgroundWriter writer;
    std::vector<Battle> battles;
    for (int level = 4; level <= 104; level += 4) battles.push_back(Battle::Campaign(level));
    for (int level = 1; level <= Static::maxHardModeLevel; ++level) battles.push_back(Battle::Hard(level));
    battles.push_back({SCREEN_NAME::ENDLESSPLAY, MODE_PLAY::ENDLESS, 1});

    StartGame(DriverWork::Uploads);
    Tally shown;
    BossFrames bossFrames;
    Cost covered, longestCovered;
    int played = 0, won = 0;
    for (const Battle& battle : battles) {
        const bool isHard = battle.mode == MODE_PLAY::HARD_CAMPAIGN;
        const int level = isHard ? Formula::GetCampaignLevelOfHardLevel(battle.level) : battle.level;
        LoadProfile({.levelsWon = level - 1});
        GiveExpectedShip(level, static_cast<SHIP_NAME>(played++ % shipCount));
        GoTo(SCREEN_NAME::HOME, [](const Frame&) {});
        won += Play(battle, [&](const Frame& frame) {
            covered = frame.isCovered ? covered + frame.cost : Cost();
            if (covered.own > longestCovered.own) longestCovered = covered;
            if (frame.isCovered) return;
            const std::string place =
                battle.Name() + ", " + Scene::SceneName() + " at " + std::to_string(int(Time::Now())) + " s";
            shown.Add(frame, place);
            bossFrames.Add(frame, place);
        });
    }
    shown.Print(std::to_string(played) + " battles, " + std::to_string(won) + " played to the victory", 150);
    Tally::PrintCost("  not among them, the longest scene change behind the black cover", longestCovered);
    bossFrames.Print();
}

// What a machine without a graphics card does for each picture. One thread draws everything, so its time hardly depends
// on what else is running.
void MeasurePictures() {
    StartGame(DriverWork::Untimed);
    Batch::SetMode(Batch::Mode::Draw);
    auto measure = [](const std::string& name) {
        constexpr int pictures = 20;
        RunFrame();   // loads the last textures
        double total = 0, slowest = 0;
        for (int picture = 0; picture < pictures; ++picture) {
            const Cost cost = RunFrame().cost;
            total += cost.own + cost.driver;
            slowest = std::max(slowest, cost.own + cost.driver);
        }
        std::printf("  %s: %.1f ms, at most %.1f, in %d draw calls\n", name.c_str(), total / pictures, slowest,
                    Batch::DrawCallCount());
    };
    std::printf("a picture of 720 x 1280, drawn in software on one thread\n");
    for (const char* name : {"home", "map", "level", "loot_five_opened", "victory"}) {
        const ScreenPreview& preview = *ScreenPreview::Find(name);
        LoadProfile(preview);
        Scene::LoadScene(preview.scene);
        for (float time = 0; time < ScreenPreview::openDelay; time += Time::frame) RunFrame();
        preview.open();
        for (float time = 0; time < preview.settleTime + 1; time += Time::frame) RunFrame();
        measure(name);
    }

    constexpr int lastLevel = 104;
    LoadProfile({.levelsWon = lastLevel - 1});
    GiveExpectedShip(lastLevel);
    UIPlayerInfor::Instance()->SetCurrentLevel(lastLevel);
    UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::CAMPAIGN);
    Static::flags.firstWave = 99;   // the last one is the boss's
    Batch::SetMode(Batch::Mode::Skip);
    Scene::LoadScene("SceneInGame");
    Touch::Press({0, -3});
    while (Time::Now() < 20) {
        RunFrame();
        Steer(*GameController::Instance());
    }
    Batch::SetMode(Batch::Mode::Draw);
    measure("the last boss");
}

// Ten levels, ten times over. The first round fills the caches.
void MeasureMemory() {
    const SaveFiles::BackgroundWriter writer;
    StartGame(DriverWork::None);
    LoadProfile({.levelsWon = 20});
    GiveExpectedShip(100);
    std::string sizes;
    size_t first = 0;
    for (int round = 0; round < 10; ++round) {
        for (int level = 3; level <= 12; ++level) Play(Battle::Campaign(level), [](const Frame&) {});
        if (round == 0) first = HeapBytes();
        sizes += " " + std::to_string(HeapBytes() / 1000);
    }
    std::printf("heap after 100 battles vs. 10: %.3f (target: 1.00); in KB after every ten:%s\n",
                static_cast<double>(HeapBytes()) / static_cast<double>(first), sizes.c_str());
}
