// Whole games in processes of their own, at wall-clock speed, against real servers.

#include <gtest/gtest.h>

#include <csignal>
#include <thread>

#include "game/app/asset_loader.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/pvp/match/online_game_controller.h"
#include "game/screens/duel/tab_pvp_mode.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/social/chat_panel.h"
#include "game/services/online/b_main.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/services/online/reply.h"
#include "game/services/online/sync_data_manager.h"
#include "game/session/check_live_time.h"
#include "game/ui/popup_manager.h"
#include "harness/fresh_profile.h"
#include "platform/base/clock.h"
#include "platform/graphics/window.h"
#include "platform/io/files.h"
#include "server/postgres_database.h"
#include "server/server_process.h"

namespace {

// Carries the server's address from StartGame to the game it starts.
constexpr const char* serverVariable = "SCRIPTED_GAME_SERVER";
constexpr const char* password = "correct horse";
// Two different levels, so that the order on the leaderboards is certain.
constexpr int anasLevel = 9, bensLevel = 4;
// The fee is what the chosen entry costs: StartDuel gives the player exactly this much beforehand.
// The points are what the winner's league score shows after one duel.
constexpr int entryIndex = 2, fee = 600, winPoints = 14;
// One short and one long outage. Both the players and the test that restarts their server loop
// over this array, which keeps the number of matches and restarts equal.
constexpr double restartPauses[] = {0.3, 5};   // s
// Each player prints this once per match, and the test that started the games counts it in their
// output to know when to stop the server.
constexpr const char* matchMark = "both players score\n";

// One player's game, from the start-up scene on. LongGames runs each of its tests in a process of its own.
class ScriptedGame : public testing::Test {
protected:
    void SetUp() override {
        const char* server = std::getenv(serverVariable);
        ASSERT_TRUE(server) << "LongGames starts this test";
        // The server is another process and runs on real time, so the game has to as well.
        Clock::UseSystemTime();
        Window::Resize(720, 1280);
        Static::flags.useCustomOffers = false;
        OnlineService::ChooseServer(backend::ServerAddress::Parse(server));
        Scene::LoadScene("StartingScene");
        Await("the first level", [] { return Scene::SceneName() == "SceneInGame"; });
        ASSERT_TRUE(MyPlayFabManager::IsLoggedOnPlayFab());
        // The gift counts as shown and the tutorial as done, so that neither gets in the way of
        // the script.
        CheckLiveTime::isDailyGiftShowed = true;
        Save().ChangeEnableTutorial(false);
    }
    // The scene is cleared first, so that errors logged while it is taken down count too.
    void TearDown() override {
        Scene::Clear();
        EXPECT_EQ(ErrorCount(), 0);
    }

    // Throws because a failed assertion in a helper would only leave the helper. The exception
    // ends the whole test, and GoogleTest reports it as a failure.
    static void Await(const std::string& what, const std::function<bool()>& condition) {
        if (!PlayUntil(condition, 90)) throw std::runtime_error("waited in vain for " + what);
    }
    static void Play(double seconds) {
        PlayUntil([] { return false; }, seconds);
    }

    static void GoHome() {
        Scene::LoadScene("HomeScene");
        Play(0.5);
    }
    // Writes the progress straight into the save, level by level from the first, instead of
    // playing.
    static void WinLevels(int last) {
        for (int level = 1; level <= last; ++level) Save().UpdateLevelProgress(level, true, true, true, true, false);
        GoHome();
    }
    // With `create` false, the account must exist already, as when Ana signs in on her tablet.
    static void SignIn(const std::string& name, bool create) {
        Reply<std::optional<protocol::Error>> link;
        MyPlayFabManager::LogOnPlayFabFb({name, password, create, protocol::AvatarName(3)}, link.Callback());
        Await("the pilot account", [&] { return !link.IsRunning(); });
        ASSERT_FALSE(*link) << (*link)->message;
    }

    // Reads a leaderboard until it lists these pilots with these values, in this order.
    static void AwaitBoard(BoardKind kind, const std::vector<std::pair<std::string, int>>& expected) {
        Await("the leaderboard", [&] {
            // Asks again only every sixtieth frame, while the comparison looks at the latest
            // records in each.
            if (Time::FrameCount() % 60 == 0) BMain::Instance().ReadLeaderboard(kind);
            std::vector<std::pair<std::string, int>> listed;
            for (const UserProfile& row : LeaderboardStatic::Get(kind).records) {
                // Rows of other pilots are skipped, so they can't disturb the comparison.
                if (row.name == "Ana" || row.name == "Ben")
                    listed.emplace_back(row.name, kind == BoardKind::GlobalPvP ? row.pvpScore : row.level);
            }
            return listed == expected;
        });
    }

    static Plumwing::Chat::ChatWrapper& Chat() {
        using Plumwing::Chat::ChatWrapper;
        Await("the chat", [] { return Scene::Find<ChatWrapper>() && Scene::Find<ChatWrapper>()->CanChat(); });
        return *Scene::Find<ChatWrapper>();
    }
    static void Hear(const std::string& name, const std::string& text) {
        // Chat() runs once, when the lambda is made, so the wait for the chat comes before the
        // wait for the text. A message that arrived earlier counts as well. The reference is into
        // the chat object, so the scene must not change meanwhile.
        Await(text, [&, &messages = Chat().MessageList] {
            return std::ranges::any_of(messages,
                                       [&](const auto& heard) { return heard.username == name && heard.msg == text; });
        });
    }

    // There may be no controller yet, which counts as not being in the phase.
    static bool IsIn(OnlineGameDataView::Phase phase) {
        return OnlineGameController::Instance() && OnlineGameController::Instance()->View().GetPhase() == phase;
    }
    // Ends when the player has seen the other one score.
    static void StartDuel(const std::string& opponent) {
        // Covers the entry fee, so the balance after entering is what it was before this call.
        Save().AddGold(fee);
        UINavigatorController::Instance()->SwitchToPlayPvP();
        Play(0.5);
        TabPvPMode::Instance()->Entries().OnClickEntryButton(entryIndex);
        Await("the match", [] { return IsIn(OnlineGameDataView::Phase::Playing); });
        const OnlineGameData& match = OnlineGameData::Instance();
        // A computer opponent would let the test pass without the two games ever meeting.
        EXPECT_FALSE(match.isAI);
        EXPECT_EQ(match.OtherPlayerProperties.infor.playerName, opponent);
        Await("both scores", [&] {
            // Set anew in each frame, so that the player can't be shot down before both have
            // scored.
            GameController::Instance()->playerShip->invulnerable = true;
            return match.MyPlayerProperties.infor.score > 0 && match.OtherPlayerProperties.infor.score > 0;
        });
    }
    // Each game decides its own side: the winner can't be harmed, and the loser takes a hit every
    // sixtieth frame until the match is over. One player has to call this with true and the other
    // with false.
    static void FinishDuel(bool wins) {
        Await("the result", [&] {
            // Looked up in each frame, since the ship may be missing at times.
            if (ShipController* ship = GameController::Instance()->playerShip) {
                ship->invulnerable = ship->shielding = wins;
                if (!wins && Time::FrameCount() % 60 == 0) ship->ShipGetHit();
            }
            return IsIn(OnlineGameDataView::Phase::Over);
        });
        Await("the verdict", [&] {
            return Scene::Find(wins ? "UICanvas/Duel/Result/Frame/Title" : "UICanvas/Duel/Result/Frame/Defeat") !=
                   nullptr;
        });
        GoHome();
    }

    // `delay` lets the other player's room be there first.
    static void DuelThroughRestarts(double delay) {
        GoHome();
        // Gives the account 14 points before the matches. None of these is finished, so the score
        // must still be 14 at the end, and any points won or lost through a restart would show.
        const protocol::ScoreChange change{winPoints, MyPlayFabManager::AccountId()};
        OnlineService::Main().Post(protocol::RunFunction{"AddScorePvP", WriteRecord(change)});
        for (size_t match = 0; match < std::size(restartPauses); ++match) {
            const int gold = Save().Gold();
            Play(delay);
            StartDuel("No Name");
            std::fputs(matchMark, stderr);
            // The restart of the server brings this about. Nothing in this process ends the match.
            Await("the end of the match", [] { return IsIn(OnlineGameDataView::Phase::Aborted); });
            // With 1,000 gold before, StartDuel makes it 1,600, the entry takes 600 and the
            // aborted match must return them, which gives 1,600 again.
            EXPECT_EQ(Save().Gold(), gold + fee);   // StartDuel has given it
            GoHome();
        }
        // The last restart may still be under way, so the profile is requested only once the
        // connection is back.
        Await("the server", [] { return OnlineService::Main().IsConnected(); });
        const auto profile = OnlineService::Main().Call(protocol::GetProfile{});
        Await("the profile", [&] { return !profile.IsRunning(); });
        EXPECT_EQ(profile->result.statistics.at(static_cast<size_t>(protocol::Statistic::League)), winPoints);
    }

    // A member of the fixture, so it exists before SetUp and outlasts TearDown.
    FreshProfile profile;
};

// The prefix keeps these scripts out of a normal run, where no server would be waiting for them.
// StartGame asks for them by name.
TEST_F(ScriptedGame, DISABLED_Host) { DuelThroughRestarts(0); }
TEST_F(ScriptedGame, DISABLED_Guest) { DuelThroughRestarts(3); }

// Runs side by side with Ben's script, each waiting for what the other does: the shared
// leaderboard, then the question and its answer, then the duel. A change to one script usually
// needs its counterpart in the other.
TEST_F(ScriptedGame, DISABLED_Ana) {
    WinLevels(anasLevel);
    SignIn("Ana", true);
    AwaitBoard(BoardKind::Global, {{"Ana", anasLevel}, {"Ben", bensLevel}});
    Chat().SendMessage("Duel?");
    Hear("Ben", "Yes!");
    StartDuel("Ben");
    FinishDuel(true);
    AwaitBoard(BoardKind::GlobalPvP, {{"Ana", winPoints}, {"Ben", 0}});
    // Level 10 is won only after everything else, so the tablet can find it only if the backup at
    // the pause below reached the server.
    Save().UpdateLevelProgress(anasLevel + 1, true, true, true, true, false);
    Scene::NotifyPause(true);   // backs up, and the game ends at once
}

TEST_F(ScriptedGame, DISABLED_Ben) {
    WinLevels(bensLevel);
    SignIn("Ben", true);
    AwaitBoard(BoardKind::Country, {{"Ana", anasLevel}, {"Ben", bensLevel}});
    Hear("Ana", "Duel?");
    Chat().SendMessage("Yes!");
    Play(3);   // so that Ana's room is there
    StartDuel("Ana");
    FinishDuel(false);
    AwaitBoard(BoardKind::GlobalPvP, {{"Ana", winPoints}, {"Ben", 0}});
}

// Starts from an empty profile after Ana's game has ended, so signing in finds two different saves
// and asks which to keep. The script takes the server's.
TEST_F(ScriptedGame, DISABLED_AnasTablet) {
    GoHome();
    SignIn("Ana", false);
    Await("the choice of saves", [] { return PopupManager::IsShowing(); });
    PopupManager::Instance().Call("ServerSaveOnClick");
    Await("her progress", [] { return Save().GetLevelMaxCurrent(false) == anasLevel + 1; });
}

// Runs the test program itself again, limited to one script. The sharding variables are reset
// because a child that inherited them from a sharded run might skip its only test.
Process StartGame(const std::string& player, const ServerProcess& server) {
    return {"tests",
            {"--gtest_also_run_disabled_tests", "--gtest_filter=ScriptedGame.DISABLED_" + player},
            {serverVariable + ("=" + server.address.Text()), "GTEST_TOTAL_SHARDS=1", "GTEST_SHARD_INDEX=0"}};
}

void ExpectSuccess(Process& game) {
    EXPECT_EQ(game.ExitCode(400), 0) << game.Output();
    // GoogleTest may also exit with 0 when the filter matches nothing, so the summary must say
    // that one test passed.
    EXPECT_NE(game.Output().find("[  PASSED  ] 1 test"), std::string::npos);
}

}   // namespace

TEST(LongGames, RankChatDuelAndMoveASaveOnTwoServers) {
    if (!HasPostgreSQL()) GTEST_SKIP() << "needs tools/with_postgresql.sh";
    Deployment deployment(DatabaseKind::PostgreSQL);
    // Both servers share one database, and the second is given the first as the address for rooms.
    // Ana and Ben play on different servers and still have to meet.
    ServerProcess first(deployment), second(deployment, {"--rooms", first.address.Text()});
    // Both must be running before either is awaited, as each waits for the other.
    Process ana = StartGame("Ana", first), ben = StartGame("Ben", second);
    ExpectSuccess(ana);
    ExpectSuccess(ben);
    // ExpectSuccess doesn't end the test, and without Ana's backup the tablet would only wait in
    // vain.
    if (HasFailure()) return;
    Process tablet = StartGame("AnasTablet", second);
    ExpectSuccess(tablet);
    first.Stop();
    second.Stop();
}

TEST(LongGames, ARestartOfTheServerCostsNeitherDuellistAnything) {
    Deployment deployment;
    // Optional, so that the server can be replaced in place, with the same deployment and
    // therefore the same data.
    std::optional<ServerProcess> server(std::in_place, deployment);
    // The games know only the address they were started with, so every later server has to take
    // the port the first one was given.
    const std::vector<std::string> samePort{"--port", std::to_string(server->address.port)};
    Process host = StartGame("Host", *server), guest = StartGame("Guest", *server);
    auto matches = [](const Process& game) {
        const std::string output = game.Output();
        size_t count = 0;
        for (size_t at = 0; (at = output.find(matchMark, at)) != std::string::npos; ++at) ++count;
        return count;
    };
    // Waits until both games have printed their first mark, then their second, so each stop falls
    // into a match that both are playing.
    for (size_t expected = 1; double pause : restartPauses) {
        ASSERT_TRUE(WaitUntil([&] { return matches(host) == expected && matches(guest) == expected; }, 200))
            << host.Output() << guest.Output();
        server->Stop();
        std::this_thread::sleep_for(std::chrono::duration<double>(pause));
        server.emplace(deployment, samePort);
        ++expected;
    }
    ExpectSuccess(host);
    ExpectSuccess(guest);
}

TEST(LongGames, TheGameRemembersItsServerAndNeverFallsBackByItself) {
    if (!HasPostgreSQL()) GTEST_SKIP() << "needs tools/with_postgresql.sh";
    Deployment deployment(DatabaseKind::PostgreSQL);
    ServerProcess server(deployment);
    const auto database = server::OpenPostgres(deployment.database);
    const std::string home = deployment.folder + "/home";
    // Starts the real game, waits for the condition, sends the signal and expects an orderly exit,
    // with code 0.
    auto play = [&](const std::vector<std::string>& options, const std::function<bool(Process&)>& until, int signal) {
        Process game("skyrovant", options,
                     {"XDG_DATA_HOME=" + home, "SDL_VIDEODRIVER=offscreen", "SDL_AUDIODRIVER=dummy"});
        EXPECT_TRUE(WaitUntil([&] { return until(game); }, 120)) << game.Output();
        game.Signal(signal);
        EXPECT_EQ(game.ExitCode(), 0) << game.Output();
    };
    // Deletes what it finds, so one statement both detects a backup and clears it.
    auto takeBackup = [&](Process&) { return !database->Run("DELETE FROM user_data RETURNING account").empty(); };
    auto hasEmbeddedService = [&] {
        return std::ranges::any_of(std::filesystem::recursive_directory_iterator(home),
                                   [](const auto& entry) { return entry.path().filename() == "service.sqlite"; });
    };

    play({"--size", "90x160", "--server", server.address.Text()}, takeBackup, SIGTERM);
    // The game may have saved once more on its way out. That must not pass for a backup by the
    // next run.
    database->Run("DELETE FROM user_data");
    // No server is named this time, so a backup can only arrive if the game remembered the
    // address.
    play({"--size", "90x160"}, takeBackup, SIGHUP);   // its terminal is closed
    // Both runs share a home folder and must have logged in as the same device.
    EXPECT_EQ(database->Run("SELECT * FROM devices").size(), 1u);
    server.Stop();

    // With its server gone, the game must keep running without creating a local service. The run
    // after it asks for one, which also proves that the search finds the file when it exists.
    Process offline("skyrovant", {"--frames", "600"}, {"XDG_DATA_HOME=" + home, "SDL_VIDEODRIVER=offscreen"});
    EXPECT_EQ(offline.ExitCode(120), 0) << offline.Output();
    EXPECT_FALSE(hasEmbeddedService());
    Process local("skyrovant", {"--frames", "60", "--server", "local"},
                  {"XDG_DATA_HOME=" + home, "SDL_VIDEODRIVER=offscreen"});
    EXPECT_EQ(local.ExitCode(120), 0) << local.Output();
    EXPECT_TRUE(hasEmbeddedService());
}
