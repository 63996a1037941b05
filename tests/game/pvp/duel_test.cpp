// Whole duels through the real screens, against a scripted second player or a computer pilot.

#include <gtest/gtest.h>

#include "game/battle/player/ship_controller.h"
#include "game/data/game_data.h"
#include "game/pvp/battle/pvp_controller.h"
#include "game/pvp/duel_config.h"
#include "game/pvp/league.h"
#include "game/pvp/match/online_game_controller.h"
#include "game/pvp/simulated_opponent.h"
#include "game/screens/duel/tab_pvp_mode.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/shop/loot_box_controller.h"
#include "game/screens/shop/popup_custom_offer_controller.h"
#include "game/screens/shop/popup_daily_gift.h"
#include "game/screens/shop/trading_license_popup.h"
#include "game/services/online/context.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/session/check_live_time.h"
#include "game/session/quests/quest_keeper.h"
#include "harness/playthrough.h"
#include "harness/rival.h"
#include "harness/shopper.h"
#include "platform/base/clock.h"
#include "platform/input/keys.h"
#include "platform/io/files.h"
#include "platform/scene/monotonic_clock.h"

namespace {

using LobbyState = OnlineGameLobbyController::State;
using Phase = OnlineGameDataView::Phase;
using Status = PlayerOnlineStatus;
using protocol::ErrorCode;

constexpr int startGold = 2000, startPoints = 30;
constexpr int practiceIndex = 0, entryIndex = 2, fee = 600, prize = 1100, points = 14;
constexpr const char* startCall = "[5.0, 185.0, 6, [0, 1, 2, 3]]";

struct Duel : ShopperTest {
    Duel() {
        Save().AddGold(startGold - Save().Gold());
        MyPlayFabManager::Instance();
        world.RunUntil(MyPlayFabManager::IsLoggedOnPlayFab, 1);
        const protocol::ScoreChange change{startPoints, OnlineService::Main().AccountId()};
        TestDevice::Await(OnlineService::Main().Call(protocol::RunFunction{"AddScorePvP", WriteRecord(change)}));
        PlumDataManager::SetSettled(INT_MAX, 0);   // or the new season's box would cover the tab
        world.LoadScene("HomeScene");
        world.Run(0.1f);
        UIHomeController::Instance()->OnClickPvP();
        world.Run(0.3f);
    }

    static OnlineGameData& Match() { return OnlineGameData::Instance(); }
    static LobbyState Lobby() { return OnlineGameLobbyController::Instance()->GetState(); }
    static bool IsIn(Phase phase) {
        return OnlineGameController::Instance() && OnlineGameController::Instance()->View().GetPhase() == phase;
    }
    static bool Shows(const char* path) { return Scene::Find(path) != nullptr; }
    static bool HasWon() { return Shows("UICanvas/Duel/Result/Frame/Title"); }

    void Search(int entry = entryIndex) {
        TabPvPMode::Instance()->Entries().OnClickEntryButton(entry);
        world.Run(1);
    }
    void PressBack() {
        Keys::Press(Key::Back);
        world.Run(0.05f);
        world.Run(0.05f);
    }
    // With the rival's pings, and without deaths.
    bool PlayUntil(const std::function<bool()>& condition, int seconds) {
        for (; seconds > 0 && !condition(); --seconds) {
            rival.Send("SendPing");
            world.RunUntil(
                [&] {
                    if (GameController* battle = GameController::Instance()) battle->playerShip->invulnerable = true;
                    return condition();
                },
                1);
        }
        return condition();
    }
    bool PlayUntil(Phase phase, int seconds) {
        return PlayUntil([phase] { return IsIn(phase); }, seconds);
    }
    void Play(int seconds) {
        PlayUntil([] { return false; }, seconds);
    }

    void LoadMatchAsMaster(int entry = entryIndex) {
        Search(entry);
        ASSERT_EQ(rival.JoinAnyRoom(), ErrorCode::None);
        ASSERT_TRUE(PlayUntil(Phase::Waiting, 4));
    }
    void LoadMatchAsGuest() {
        ASSERT_EQ(rival.CreateRoom(), ErrorCode::None);
        Search();
        rival.OpenMatch();
        ASSERT_TRUE(PlayUntil(Phase::Waiting, 3));
    }
    void StartPlaying() {
        rival.Publish(Status::ReadyToStartLevel);
        ASSERT_TRUE(PlayUntil(Phase::CountDown, 1));
        rival.Publish(Status::PlayGame);
        MonotonicClock::AddLostTime(OnlineGameData::startCountDown);
        ASSERT_TRUE(PlayUntil(Phase::Playing, 1));
    }
    void StartMatch() {
        LoadMatchAsMaster();
        StartPlaying();
    }
    // Runs the clock out. The rival's final score is `lead` more than the player's.
    void FinishMatch(int lead) {
        MonotonicClock::AddLostTime(OnlineGameData::Online_LevelTimeOut);
        ASSERT_TRUE(PlayUntil([this] { return rival.player.status == Status::WaitForEnd; }, 8));
        rival.properties.status = Status::WaitForEnd;
        rival.SetScore(rival.player.infor.score + lead);
        ASSERT_TRUE(PlayUntil(Phase::Over, 1));
        world.Run(0.5f);
    }
    void LoseLife() {
        ShipController* ship = GameController::Instance()->playerShip;
        ship->invulnerable = ship->shielding = false;
        ship->ShipGetHit();
        Play(1);
    }

    // Leaves the match first, so that nothing can be settled later.
    void ExpectBalance(int goldChange, int pointChange) {
        world.Service().SetNetwork(Network::Online);
        world.LoadScene("HomeScene");
        OnlineService::Main().Open();
        world.Run(0.5f);
        auto profile = TestDevice::Await(OnlineService::Main().Call(protocol::GetProfile{}));
        ASSERT_FALSE(profile.error);
        EXPECT_EQ(Save().Gold(), startGold + goldChange);
        EXPECT_EQ(profile.result.statistics.back(), startPoints + pointChange);
        EXPECT_FALSE(RoomClient::Instance().IsConnected());
    }
    void ExpectWin() {
        EXPECT_TRUE(HasWon());
        ExpectBalance(prize - fee, points);
    }
    void ExpectLoss() {
        EXPECT_TRUE(Shows("UICanvas/Duel/Result/Frame/Defeat"));
        ExpectBalance(-fee, -points);
    }

    Rival rival{world};
};

// The lobby

TEST_F(Duel, GoingBackAtAnyMomentRefundsOnce) {
    for (int frames : {0, 1, 2, 3, 5, 8, 12, 16, 20, 60}) {
        SCOPED_TRACE(frames);
        TabPvPMode::Instance()->Entries().OnClickEntryButton(entryIndex);
        TabPvPMode::Instance()->Entries().OnClickEntryButton(entryIndex);   // a double tap
        EXPECT_EQ(Save().Gold(), startGold - fee);
        world.Run(static_cast<float>(frames) * Time::frame);
        OnlineGameLobbyController::Instance()->Back();
        OnlineGameLobbyController::Instance()->Back();
        world.Run(0.2f);
        EXPECT_EQ(Save().Gold(), startGold);
        EXPECT_EQ(rival.JoinAnyRoom(), ErrorCode::RoomGone);
    }
    world.Run(23);
    EXPECT_EQ(Scene::SceneName(), "HomeScene");   // no computer pilot came

    Search();
    ASSERT_EQ(rival.JoinAnyRoom(), ErrorCode::None);
    world.Run(1);
    rival.Drop();
    world.Run(1);
    world.Tap(Scene::Find<LobbyScreen>()->GetNode()->Child("Room/Waiting/Back"));
    EXPECT_EQ(Lobby(), LobbyState::Idle);
    ExpectBalance(0, 0);
}

TEST_F(Duel, LeavingTheTabOrTheGameRefunds) {
    Search();
    UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_PLAY);
    EXPECT_EQ(Save().Gold(), startGold);
    UINavigatorController::Instance()->SwitchToPlayPvP();
    Search();
    Scene::NotifyQuit();
    ExpectBalance(0, 0);
}

TEST_F(Duel, KilledSearchIsRefundedAtTheNextStart) {
    Search();
    const std::string file = DataFolder() + "/preferences.json";
    const std::string saved = ReadFile(file).value();
    Scene::Clear();   // unlike a kill, this lets the lobby refund
    WriteFile(file, saved);
    for (int start = 0; start < 2; ++start) {
        Kill();
        world.Run(0.1f);
        EXPECT_EQ(Save().Gold(), startGold);
    }
}

TEST_F(Duel, EntryNeedsItsFee) {
    TabPvPMode::Instance()->Entries().OnClickEntryButton(entryIndex + 1);
    EXPECT_EQ(Lobby(), LobbyState::Idle);
    EXPECT_EQ(Save().Gold(), startGold);
}

TEST_F(Duel, ProposedStakeIsATenthOfTheGoldAtMost) {
    PvPEntryButton& entries = TabPvPMode::Instance()->Entries();
    for (auto [gold, cost] : {std::pair{500, "600"}, {21'000, "600"}, {40'000, "4,000"}, {200'000, "20,000"}}) {
        Save().AddGold(gold - Save().Gold());
        entries.OnEnable();
        EXPECT_EQ(entries.GetNode()->Child("Stake/Enter/Fee/Text")->Get<Text>()->text, cost);
    }
}

TEST_F(Duel, FreePrizeNeedsAWatchedVideo) {
    for (bool watches : {false, true}) {
        TabPvPMode::Instance()->Entries().OnClickEntryButton(1);
        world.Run(0.3f);
        WatchVideo(watches);
        EXPECT_EQ(Lobby() != LobbyState::Idle, watches);
    }
}

TEST_F(Duel, SearchPrefersTheNearestLeague) {
    Rival elite(world);
    elite.CreateRoom(RankingEnum::Elite);
    rival.CreateRoom(RankingEnum::Bronze);
    Search();
    EXPECT_EQ(rival.TimesHeard("SendPlayerInfor"), 1);
    EXPECT_EQ(Match().OtherPlayerProperties.infor, rival.properties.infor);
    PressBack();
    EXPECT_EQ(Lobby(), LobbyState::Met);

    rival.Drop();   // the search goes on, for the same fee
    world.Run(1);
    EXPECT_EQ(elite.TimesHeard("SendPlayerInfor"), 1);
    EXPECT_EQ(Save().Gold(), startGold - fee);

    world.Run(45);   // this master never starts
    EXPECT_EQ(Lobby(), LobbyState::Idle);
    EXPECT_FALSE(Match().isAI);
    ExpectBalance(0, 0);
}

TEST_F(Duel, ComputerPilotReplacesAnOpponentWhoIsNeverReady) {
    for (bool isGuest : {true, false}) {
        Rival silent(world);
        silent.properties.status = Status::Disconnect;
        if (!isGuest) silent.CreateRoom();
        Search();
        if (isGuest) silent.JoinAnyRoom();
        silent.OpenMatch();
        EXPECT_EQ(Lobby(), LobbyState::Met);
        EXPECT_FALSE(world.RunUntil([] { return Match().isAI; }, 13));
        ASSERT_TRUE(world.RunUntil([] { return Match().isAI; }, 6.5f));
        OnlineGameLobbyController::Instance()->OnQuit();
    }
}

TEST_F(Duel, SilentOpponentsWhoTakeTurnsPutNoDuelOff) {
    Search();
    for (int turn = 0; turn < 25 && !Match().isAI; ++turn) {
        Rival silent(world);
        silent.properties.status = Status::Disconnect;
        silent.JoinAnyRoom();
        world.RunUntil([] { return Match().isAI; }, 1);
    }
    EXPECT_TRUE(Match().isAI);
}

// Each search costs calls, and too many of them would end the connection and the computer pilot's countdown.
TEST_F(Duel, AnOpponentWhoComesAndGoesPutsNoDuelOff) {
    Search();
    for (int turn = 0; turn < 100 && !Match().isAI; ++turn) {
        rival.JoinAnyRoom();
        world.RunUntil([] { return Match().isAI; }, 0.2f);
        rival.Drop();
    }
    EXPECT_TRUE(Match().isAI);
    EXPECT_LT(Time::Now(), 25);
}

TEST_F(Duel, AnOpponentWhoOpensTheMatchAndLeavesPutsNoDuelOff) {
    rival.CreateRoom();
    Search();
    rival.OpenMatch();
    world.Run(0.1f);
    rival.Drop();
    EXPECT_TRUE(world.RunUntil([] { return Match().isAI; }, 22));
    EXPECT_EQ(Save().Gold(), startGold - fee);
}

TEST_F(Duel, AnOpponentWhoNeverBeginsPutsOffOneDuelOnly) {
    for (auto [isGuest, entry] : {std::pair{true, entryIndex}, {true, practiceIndex}, {false, entryIndex}}) {
        SCOPED_TRACE(std::to_string(isGuest) + " " + std::to_string(entry));
        Rival idle(world);
        if (isGuest) {
            LoadMatchAsMaster(entry);
        } else {
            idle.CreateRoom();
            Search();
        }
        world.Run(46);
        Scene::Find<ConfirmBox>()->OnClickCloseButton();
        ASSERT_TRUE(world.RunUntil(TabPvPMode::IsOpen, 3));
        EXPECT_EQ(Save().Gold(), startGold);

        ASSERT_EQ(idle.CreateRoom(), ErrorCode::None);
        Search();
        EXPECT_TRUE(world.RunUntil([] { return Match().isAI; }, 20));
        GoHome();
        UIHomeController::Instance()->OnClickPvP();
        world.Run(0.3f);
    }
}

TEST_F(Duel, AnInvitedFriendWhoNeverBeginsPutsOffNoDuel) {
    for (bool isGuest : {true, false}) {
        SCOPED_TRACE(isGuest);
        OnlineGameLobbyController& lobby = *OnlineGameLobbyController::Instance();
        Rival idle(world), stranger(world);
        if (isGuest) {
            lobby.OnClickCreateRoomButton();
            world.Run(1);
            ASSERT_EQ(idle.Join(RoomClient::Instance().RoomName()), ErrorCode::None);
        } else {
            ASSERT_EQ(idle.CreateRoom(), ErrorCode::None);
            lobby.JoinRoom(idle.room.name);
        }
        world.Run(50);
        Scene::Find<ConfirmBox>()->OnClickCloseButton();
        ASSERT_TRUE(world.RunUntil(TabPvPMode::IsOpen, 3));

        ASSERT_EQ(stranger.CreateRoom(), ErrorCode::None);
        Search();
        EXPECT_EQ(Lobby(), LobbyState::Met);
        OnlineGameLobbyController::Instance()->OnQuit();
    }
}

TEST_F(Duel, PlayersWhoCreateRoomsTogetherMeetInTheSecondSearch) {
    Search();
    rival.CreateRoom();
    EXPECT_TRUE(world.RunUntil([] { return Lobby() == LobbyState::Met; }, 15));
}

TEST_F(Duel, LobbyReconnectsOrGivesUp) {
    Search();
    world.Service().SetNetwork(Network::Offline);
    world.Run(2);
    EXPECT_EQ(Lobby(), LobbyState::Reconnecting);
    world.Service().SetNetwork(Network::Online);
    world.Run(3);
    EXPECT_EQ(Lobby(), LobbyState::Waiting);
    EXPECT_FALSE(BaseBox::CurrentBaseBox());

    world.Service().SetNetwork(Network::Offline);
    world.Run(1);
    PressBack();   // closes the message
    world.Service().SetNetwork(Network::Online);
    world.Run(4);
    EXPECT_EQ(Lobby(), LobbyState::Idle);

    Search();
    world.Service().SetNetwork(Network::Offline);
    world.Run(17);
    EXPECT_EQ(Lobby(), LobbyState::Idle);
    ExpectBalance(0, 0);
}

TEST_F(Duel, PrivateRoomIsJoinedFromTheChatOnly) {
    std::vector<Json> chat;
    auto reader = world.Service().NewPlayer();
    reader->connection.On<protocol::ChatBatch>([&](const auto& batch) {
        for (const protocol::ChatMessage& message : batch.messages) chat.push_back(Json::Parse(message.text));
    });
    reader->Call(protocol::Subscribe{protocol::chatChannels[0]});
    auto invite = [&] {
        OnlineGameLobbyController::Instance()->OnClickCreateRoomButton();
        world.Run(21);
        EXPECT_EQ(rival.JoinAnyRoom(), ErrorCode::RoomGone);
        world.Tap("Share");
        Scene::Find<ConfirmBox>()->OnClickYesButton();
        world.Run(0.5f);
    };
    invite();
    ASSERT_EQ(chat.size(), 1u);
    PressBack();
    world.Run(0.5f);
    EXPECT_EQ(chat.size(), 2u);   // the invitation has expired

    invite();
    ASSERT_EQ(chat.size(), 3u);
    ASSERT_EQ(rival.Join(chat[2]["roomId"].AsString()), ErrorCode::None);
    ASSERT_TRUE(PlayUntil(Phase::Waiting, 4));
    EXPECT_EQ(chat.size(), 4u);
    StartPlaying();
    FinishMatch(-1);
    ExpectBalance(0, 0);

    Context::RoomName() = "gone";
    UINavigatorController::Instance()->SwitchToPlayPvP();
    world.Run(1);
    EXPECT_EQ(Lobby(), LobbyState::Idle);
    EXPECT_TRUE(BaseBox::CurrentBaseBox());
}

TEST_F(Duel, PrivateRoomsHostWaitsOnWhenAGuestLeaves) {
    OnlineGameLobbyController::Instance()->OnClickCreateRoomButton();
    world.Run(1);
    for (float stay : {0.0f, 1.0f}) {
        Rival guest(world);
        ASSERT_EQ(guest.Join(RoomClient::Instance().RoomName()), ErrorCode::None);
        world.Run(stay);
        guest.Drop();
        world.Run(2);
        EXPECT_EQ(Lobby(), LobbyState::Waiting);
    }
    world.Tap("Share");
    EXPECT_TRUE(Scene::Find<ConfirmBox>());
    ASSERT_EQ(rival.Join(RoomClient::Instance().RoomName()), ErrorCode::None);
    EXPECT_TRUE(PlayUntil(Phase::Waiting, 4));
}

// Without a guest, the room may expire meanwhile. With one, it may be closed for the match.
TEST_F(Duel, PrivateRoomsHostCanBeJoinedAfterALostLine) {
    OnlineGameLobbyController::Instance()->OnClickCreateRoomButton();
    world.Run(1);
    for (LobbyState state : {LobbyState::Waiting, LobbyState::Met, LobbyState::Starting}) {
        Rival guest(world);
        if (state == LobbyState::Met) guest.properties.status = Status::Disconnect;   // never ready
        const std::string room = RoomClient::Instance().RoomName();
        if (state != LobbyState::Waiting) ASSERT_EQ(guest.Join(room), ErrorCode::None);
        world.Run(0.5f);
        ASSERT_EQ(Lobby(), state);
        world.Service().SetNetwork(Network::Offline);
        world.Run(state == LobbyState::Waiting ? 12 : 1);
        guest.Drop();   // as its game does when the host has gone
        world.Service().SetNetwork(Network::Online);
        ASSERT_TRUE(world.RunUntil([] { return Lobby() == LobbyState::Waiting; }, 4));
    }
    ASSERT_EQ(rival.Join(RoomClient::Instance().RoomName()), ErrorCode::None);
    EXPECT_TRUE(PlayUntil(Phase::Waiting, 4));
}

// The match

TEST_F(Duel, AFingerThatCameDownBesideBothPlayersSteers) {
    Search();
    ASSERT_EQ(rival.JoinAnyRoom(), ErrorCode::None);
    ASSERT_TRUE(PlayUntil([] { return Scene::Find<LobbyScreen>()->IsShowingOpponent(); }, 2));
    world.Run(0.1f);
    Touch::Press({0, -3}, 1);
    ASSERT_TRUE(PlayUntil(Phase::Waiting, 4));
    StartPlaying();
    ASSERT_TRUE(
        PlayUntil([] { return GameController::Instance()->playerShip->moveAble && Touch::SteeringFinger(); }, 5));
    const Node* ship = GameController::Instance()->playerShip->GetNode();
    const Vec2 start = ship->WorldPosition();
    Touch::Move({1, -3}, 1);
    world.Run(0.3f);
    EXPECT_NEAR(ship->WorldPosition().x, start.x + 1, 0.01f);
    Touch::Release(1);
}

TEST_F(Duel, EqualScoresWin) {
    StartMatch();
    GameController::Instance()->AddMatchScore(300);
    Play(6);
    EXPECT_GE(rival.player.PlayerScore, 300);
    EXPECT_GT(rival.TimesHeard("SendPing"), 0);
    LoseLife();
    EXPECT_EQ(rival.player.PlayerLive, 2);
    FinishMatch(0);
    EXPECT_EQ(rival.player.infor.score, GameScene::Instance()->Score() + 2 * 5000);
    EXPECT_EQ(rival.TimesHeard("StartGame"), 1);
    EXPECT_EQ(rival.TimesHeard("EndGame"), 1);
    rival.Send("EndGame");
    world.Run(0.2f);
    EXPECT_EQ(PlumDataManager::CachedPoints(), startPoints + points);
    ExpectWin();
}

TEST_F(Duel, LowerScoreLosesEvenIfTheWinnerLeaves) {
    StartMatch();
    FinishMatch(1);
    rival.Publish(Status::Disconnect);
    rival.Send("EndGame");
    rival.Drop();
    world.Run(6);
    EXPECT_TRUE(Shows("UICanvas/Duel/Result/Frame/NewOpponent"));
    ExpectLoss();
}

TEST_F(Duel, LastLifeLosesWhateverTheScore) {
    StartMatch();
    Play(2);
    GameScene::Instance()->AddScore(50'000);
    for (int life = 0; life < 3; ++life) LoseLife();
    MonotonicClock::AddLostTime(OnlineGameData::Online_LevelTimeOut);   // while the ship explodes
    ASSERT_TRUE(PlayUntil(Phase::Over, 5));
    world.Run(0.2f);
    EXPECT_EQ(rival.TimesHeard("UpdateOtherLife"), 3);
    EXPECT_EQ(rival.player.status, Status::EndGame);
    ExpectLoss();
}

TEST_F(Duel, OpponentsLastLifeWins) {
    StartMatch();
    rival.SetScore(90'000);
    rival.Send("UpdateOtherLife", "[0]");
    ASSERT_TRUE(PlayUntil(Phase::Over, 10));
    ExpectWin();
}

TEST_F(Duel, BackKeyAsksBeforeGivingUp) {
    StartMatch();
    Play(1);
    PressBack();
    PressBack();
    EXPECT_TRUE(IsIn(Phase::Playing));
    EXPECT_EQ(Time::Scale(), 1);
    PressBack();
    ASSERT_TRUE(Scene::Find<ConfirmBox>());
    Scene::Find<ConfirmBox>()->OnClickYesButton();
    ExpectLoss();
}

TEST_F(Duel, LeavingTheSceneLoses) {
    StartMatch();
    ExpectBalance(-fee, -points);
    EXPECT_EQ(rival.player.status, Status::Disconnect);
}

TEST_F(Duel, QuittingTheGameLoses) {
    StartMatch();
    const std::string account = OnlineService::Main().AccountId();
    Scene::NotifyQuit();
    Kill();
    auto board = world.Service().NewPlayer()->Call(protocol::BoardPage{.board = "PvPLeague", .count = 50}).result;
    auto own = std::ranges::find(board.entries, account, [](const auto& entry) { return entry.profile.id; });
    ASSERT_NE(own, board.entries.end());
    EXPECT_EQ(own->value, startPoints - points);
    EXPECT_EQ(Save().Gold(), startGold - fee);
}

TEST_F(Duel, MatchThatNeverStartsIsRefunded) {
    LoadMatchAsMaster();
    ASSERT_TRUE(PlayUntil(Phase::Aborted, 31));
    world.Run(0.2f);
    EXPECT_EQ(rival.TimesHeard("OtherDisconectedTimeOut"), 1);
    ExpectBalance(0, 0);
}

// A line that breaks as the match starts loses the call.
TEST_F(Duel, GuestWhoMissedTheStartHearsItOnRejoining) {
    LoadMatchAsMaster();
    rival.Publish(Status::ReadyToStartLevel);
    ASSERT_TRUE(PlayUntil(Phase::CountDown, 1));
    rival.Drop();
    world.Run(0.5f);
    rival.heard.clear();
    ASSERT_EQ(rival.Rejoin(), ErrorCode::None);
    world.Run(0.2f);
    EXPECT_EQ(rival.TimesHeard("StartGame"), 1);
}

// The service ends the connection of a player who sends too many calls.
TEST_F(Duel, AGuestWhoReturnsWithoutEndIsAnsweredForAWhile) {
    LoadMatchAsMaster();
    rival.Publish(Status::ReadyToStartLevel);
    ASSERT_TRUE(PlayUntil(Phase::CountDown, 1));
    for (int count = 0; count < 50; ++count) ASSERT_EQ(rival.Rejoin(), ErrorCode::None);
    world.Run(0.2f);
    EXPECT_LT(rival.TimesHeard("StartGame"), 30);
}

TEST_F(Duel, GuestFollowsAMasterWhoBeganAlone) {
    LoadMatchAsGuest();
    rival.Publish(Status::PlayGame);
    rival.Drop();
    world.Run(0.5f);
    EXPECT_TRUE(IsIn(Phase::Waiting));
    ASSERT_EQ(rival.Rejoin(), ErrorCode::None);
    rival.Publish(Status::PlayGame);
    EXPECT_TRUE(PlayUntil(Phase::CountDown, 1));
}

TEST_F(Duel, InvitationLeadsToTheHostsRoom) {
    rival.CreateRoom();
    Context::RoomName() = rival.room.name;
    world.Run(0.5f);
    EXPECT_EQ(Lobby(), LobbyState::Met);
    EXPECT_EQ(Save().Gold(), startGold);
    // Also after a lost line, even if the match has begun to load.
    rival.OpenMatch();
    world.Service().SetNetwork(Network::Offline);
    world.Run(1);
    EXPECT_EQ(Lobby(), LobbyState::Reconnecting);
    world.Service().SetNetwork(Network::Online);
    EXPECT_TRUE(PlayUntil(Phase::Waiting, 7));
}

TEST_F(Duel, GuestTakesOnlyAValidStartFromTheMaster) {
    LoadMatchAsGuest();
    for (const char* invalid : {"[5.0, 185.0, 0, []]", "[5.0, 185.0, 100000, []]", "[0.0, 1.0, 6, []]", "[5.0, 185.0]",
                                R"([5.0, 185.0, "6", []])", "{}", "null"}) {
        rival.Send("StartGame", invalid);
    }
    rival.Send("StartGame", startCall, 1);
    world.Run(0.2f);
    EXPECT_TRUE(IsIn(Phase::Waiting));
    rival.Send("StartGame", startCall);
    ASSERT_TRUE(PlayUntil(Phase::Playing, 6));
    world.Run(0.1f);
    EXPECT_EQ(GameController::Instance()->WaveNumber(), 6);

    for (WaveType type :
         {WaveType::Formation, WaveType::Free, WaveType::Formation, WaveType::Free, WaveType::Formation}) {
        EXPECT_EQ(GameController::Instance()->CurrentGameWave().waveType, type);
        const int wave = GameController::Instance()->WaveNumber();
        ASSERT_TRUE(PlayUntil(
            [wave] {
                GameController::Instance()->ClearAllEnemyCheckWaveEnd();
                return GameController::Instance()->WaveNumber() > wave;
            },
            20));
    }
}

TEST_F(Duel, DamagedAndOutOfTurnMessagesHarmNothing) {
    LoadMatchAsMaster();
    rival.Send("StartGame", startCall);
    world.Run(0.2f);
    EXPECT_TRUE(IsIn(Phase::Waiting));
    StartPlaying();
    const double endTime = Match().EndTime;
    rival.Send("StartGame", startCall);
    for (const char* method : {"EndGame", "ReplyReplay", "RequestReplay", "QuitGame", "OtherDisconectedTimeOut", "?"})
        rival.Send(method);
    for (const char* arguments : {"[-1]", "[9]", "[null]", "[[0]]", "[0, 0]", "[1e99]"})
        rival.Send("UpdateOtherLife", arguments);
    for (const char* table : {R"({"PlayerStatus": 99})", R"({"PlayerInfor": "AAEAAAD/"})", R"({"PlayerInfor": 7})",
                              R"({"PlayerScore": 2147483647, "PlayerLive": 1000})", R"({"countryCode": -5})"}) {
        rival.SetProperties(rival.room.actor, Json::Parse(table));
    }
    rival.SetProperties(0, Json::Parse(R"({"scene": "HomeScene", "ROOM_STATE": 2})"));
    rival.SetProperties(RoomClient::Instance().LocalActor(), Json::Parse(R"({"PlayerStatus": 7})"));
    Play(1);
    ASSERT_TRUE(IsIn(Phase::Playing));
    EXPECT_EQ(Match().EndTime, endTime);
    EXPECT_EQ(Match().OtherPlayerProperties.infor, rival.properties.infor);
    FinishMatch(-1);
    rival.Send("ReplyReplay");   // nobody asked
    world.Run(0.2f);
    ExpectWin();
}

// Or an opponent could stop the match while ahead, and then win it on points.
TEST_F(Duel, OpponentCannotTakeBackALostLife) {
    StartMatch();
    rival.Send("UpdateOtherLife", "[0]");
    ASSERT_TRUE(PlayUntil(Phase::Ending, 1));
    rival.SetScore(90'000);   // with three lives
    ASSERT_TRUE(PlayUntil(Phase::Over, 10));
    ExpectWin();
}

TEST_F(Duel, OpponentCannotTakeBackLeaving) {
    StartMatch();
    rival.Publish(Status::Disconnect);
    ASSERT_TRUE(PlayUntil(Phase::Ending, 1));
    rival.properties.status = Status::WaitForEnd;
    rival.SetScore(90'000);
    ASSERT_TRUE(PlayUntil(Phase::Over, 10));
    ExpectWin();
}

TEST_F(Duel, OpponentCannotEndTheMatchWhileAhead) {
    StartMatch();
    rival.SetScore(90'000);
    rival.Publish(Status::EndGame);   // with three lives
    ASSERT_TRUE(PlayUntil(Phase::Over, 10));
    ExpectWin();
}

TEST_F(Duel, OpponentCannotSendAnybodyElseIntoTheMatch) {
    LoadMatchAsGuest();
    const std::string room = rival.room.name;
    rival.CreateRoom();   // frees the slot
    EXPECT_EQ(Rival(world).Join(room), ErrorCode::RoomClosed);
}

// Connections

TEST_F(Duel, SilentOpponentLosesUnlessPaused) {
    StartMatch();
    rival.SetScore(90'000);
    rival.Send("OtherPause");
    auto survive = [] {
        GameController::Instance()->playerShip->invulnerable = true;
        return !IsIn(Phase::Playing);
    };
    EXPECT_FALSE(world.RunUntil(survive, 22));
    rival.Publish(Status::PlayGame);
    EXPECT_TRUE(world.RunUntil(survive, 16));
    ASSERT_TRUE(PlayUntil(Phase::Over, 8));
    ExpectWin();
}

TEST_F(Duel, OpponentMayRejoinForFiveSeconds) {
    StartMatch();
    rival.SetScore(90'000);
    rival.Drop();
    Play(4);
    ASSERT_EQ(rival.Rejoin(), ErrorCode::None);
    Play(3);
    ASSERT_TRUE(IsIn(Phase::Playing));

    rival.Drop();
    Play(6);
    ASSERT_EQ(rival.Rejoin(), ErrorCode::None);
    EXPECT_EQ(rival.room.players.back().properties["PlayerStatus"], WriteValue(Status::Disconnect));
    ASSERT_TRUE(PlayUntil(Phase::Over, 5));
    ExpectWin();
}

TEST_F(Duel, PlayerRejoinsAndCatchesUp) {
    StartMatch();
    // The room's state must stay readable, whatever the opponent has put there.
    const std::string deep = std::string(199, '[') + std::string(199, ']');
    rival.SetProperties(rival.room.actor, Json::Parse(R"({"deep": )" + deep + "}"));
    const auto expectReconnecting = [](bool isReconnecting) {
        for (const char* card : {"Own", "Opponent"})
            EXPECT_EQ(Shows(("UICanvas/Duel/Top/" + std::string(card) + "/Avatar/Reconnecting").c_str()),
                      isReconnecting);
    };
    expectReconnecting(false);
    world.Service().SetNetwork(Network::Offline);
    Play(3);
    EXPECT_TRUE(rival.hasPlayerLeft);
    expectReconnecting(true);
    rival.SetScore(700);
    LoseLife();
    world.Service().SetNetwork(Network::Online);
    Play(1);   // a second later, the opponent's game would give up
    EXPECT_FALSE(rival.hasPlayerLeft);
    expectReconnecting(false);
    EXPECT_EQ(rival.player.PlayerLive, 2);
    EXPECT_EQ(Match().OtherPlayerProperties.PlayerScore, 700);
    FinishMatch(-1);
    ExpectWin();
}

TEST_F(Duel, PlayerWhoRejoinsTooLateHasLost) {
    StartMatch();
    world.Service().SetNetwork(Network::Offline);
    Play(5);
    rival.SetProperties(RoomClient::Instance().LocalActor(), Json::Parse(R"({"PlayerStatus": 7})"));
    world.Service().SetNetwork(Network::Online);
    ASSERT_TRUE(PlayUntil(Phase::Over, 3));
    ExpectLoss();
}

// Only an opponent who has waited in vain may declare it.
TEST_F(Duel, AShortBreakOfTheLineIsNoLoss) {
    StartMatch();
    world.Service().SetNetwork(Network::Offline);
    Play(1);
    rival.SetProperties(RoomClient::Instance().LocalActor(), Json::Parse(R"({"PlayerStatus": 7})"));
    world.Service().SetNetwork(Network::Online);
    Play(1);
    ASSERT_TRUE(IsIn(Phase::Playing));
    FinishMatch(-1);
    ExpectWin();
}

TEST_F(Duel, FinalScoresDecideAMatchThatEndedWithoutThePlayer) {
    for (int lead : {1, 0}) {
        SCOPED_TRACE(lead);
        StartMatch();
        GameScene::Instance()->AddScore(300);
        world.Service().SetNetwork(Network::Offline);
        Play(1);
        rival.SetProperties(0, Json::Parse(R"({"ROOM_STATE": 2})"));
        rival.properties.status = Status::WaitForEnd;
        rival.SetScore(GameScene::Instance()->Score() + 3 * OnlineGameData::Score_Online_LiveScore + lead);
        world.Service().SetNetwork(Network::Online);
        Play(1);
        ASSERT_TRUE(IsIn(Phase::Over));
        EXPECT_EQ(HasWon(), lead == 0);
        GoHome();
        UIHomeController::Instance()->OnClickPvP();
        world.Run(0.3f);
        rival.properties.status = Status::ReadyToPlay;
    }
}

TEST_F(Duel, ServerRestartCostsNothing) {
    for (bool hasStarted : {false, true}) {
        SCOPED_TRACE(hasStarted);
        LoadMatchAsMaster();
        if (hasStarted) StartPlaying();
        Clock::Advance(60);
        world.Service().Restart();
        ASSERT_TRUE(PlayUntil(Phase::Aborted, 3));
        MonotonicClock::AddLostTime(OnlineGameData::Online_LevelTimeOut);
        world.Run(1);
        EXPECT_EQ(Save().Gold(), startGold);
        Scene::Find<ConfirmBox>()->OnClickCloseButton();
        ASSERT_TRUE(world.RunUntil(TabPvPMode::IsOpen, 3));
        rival.properties.status = Status::ReadyToPlay;
    }
    ExpectBalance(0, 0);
}

// The game gives up before the server is back, and the player may close it.
TEST_F(Duel, LongServerRestartCostsNothingEither) {
    for (bool isClosed : {false, true}) {
        SCOPED_TRACE(isClosed);
        StartMatch();
        Clock::Advance(60);
        world.Service().SetNetwork(Network::Offline);
        ASSERT_TRUE(PlayUntil(Phase::Over, 17));
        EXPECT_EQ(Save().Gold(), startGold - fee);
        world.Service().Restart();
        if (isClosed) {
            Scene::NotifyQuit();
            Kill();
            MyPlayFabManager::Instance();
        }
        world.Service().SetNetwork(Network::Online);
        ASSERT_TRUE(world.RunUntil([] { return Save().Gold() == startGold; }, 40));
        GoHome();
        UIHomeController::Instance()->OnClickPvP();
        world.Run(0.3f);
        rival.properties.status = Status::ReadyToPlay;
    }
    Kill();   // the next start must not refund it again
    MyPlayFabManager::Instance();
    world.Run(1);
    ExpectBalance(0, 0);
}

TEST_F(Duel, RefundWaitsUntilItsAccountIsBack) {
    StartMatch();
    Clock::Advance(60);
    world.Service().SetNetwork(Network::Offline);
    ASSERT_TRUE(PlayUntil(Phase::Over, 17));
    world.Service().Restart();
    world.Service().SetNetwork(Network::Online);
    // Another one waits for an account elsewhere.
    constexpr const char* key = "PVP_OFFLINE_LOSS";
    Json losses = Json::Parse(Preferences::Get(key, "")), elsewhere = losses[0];
    elsewhere.Set("account", "elsewhere");
    losses.Add(elsewhere);
    Preferences::Set(key, losses.Write());
    Preferences::Save();
    TestService other;   // poses as the first one
    other.verifiedName = "another";
    other.PoseAs(OnlineService::Main().Info().identity, OnlineService::Main().AccountId());
    for (TestService* service : {&other, &world.Service()}) {
        Kill();
        OnlineService::SetEndpoint(service->GameEndpoint());
        MyPlayFabManager::Instance();
        world.Run(20);
        EXPECT_EQ(Save().Gold(), service == &other ? startGold - fee : startGold);
    }
    losses = Json::MakeArray();
    losses.Add(elsewhere);
    EXPECT_EQ(Preferences::Get(key, ""), losses.Write());
}

// The silence of the opponent's pings must not count as the opponent's fault.
TEST_F(Duel, PullingTheCableLoses) {
    StartMatch();
    world.Service().SetNetwork(Network::Silent);
    ASSERT_TRUE(PlayUntil(Phase::Over, 27));
    world.Run(11);   // the main connection gives up too
    ExpectLoss();
}

TEST_F(Duel, PauseIsToldAndEndsTheMatchAfterHalfAMinute) {
    StartMatch();
    Scene::NotifyPause(true);
    MonotonicClock::AddLostTime(20);
    Scene::NotifyPause(false);
    Play(1);
    EXPECT_EQ(rival.TimesHeard("OtherPause"), 1);
    ASSERT_TRUE(IsIn(Phase::Playing));
    Scene::NotifyPause(true);
    MonotonicClock::AddLostTime(31);
    Scene::NotifyPause(false);
    ASSERT_TRUE(PlayUntil(Phase::Over, 1));
    ExpectLoss();
}

// After the result

TEST_F(Duel, RematchChargesAndSettlesAgain) {
    StartMatch();
    FinishMatch(-1);
    world.Tap("UICanvas/Duel/Result/Frame/Rematch");
    EXPECT_EQ(rival.TimesHeard("RequestReplay"), 1);
    rival.Send("ReplyReplay");
    rival.Send("ReplyReplay");
    ASSERT_TRUE(PlayUntil(Phase::Waiting, 1));
    EXPECT_FALSE(rival.hasPlayerLeft);
    rival.SetScore(0);
    StartPlaying();
    EXPECT_EQ(rival.player.infor.score, 0);
    FinishMatch(1);
    EXPECT_EQ(AnalyticDataCollector::counters.session.endlessPlayed, 2);

    rival.Send("RequestReplay");
    world.Run(0.2f);
    world.Tap("UICanvas/Duel/Result/Frame/Accept");
    ASSERT_TRUE(PlayUntil(Phase::Waiting, 1));
    EXPECT_EQ(Save().Gold(), startGold + prize - 3 * fee);
    rival.Drop();   // the third match never starts
    ASSERT_TRUE(PlayUntil(Phase::Aborted, 6));
    ExpectBalance(prize - 2 * fee, 0);
}

TEST_F(Duel, ATapForANewOpponentAcceptsNoRematch) {
    StartMatch();
    FinishMatch(-1);
    rival.Drop();
    world.Run(1);
    ASSERT_EQ(rival.Rejoin(), ErrorCode::None);
    rival.Send("RequestReplay");
    world.Run(0.2f);
    world.Tap("UICanvas/Duel/Result/Frame/Accept");
    EXPECT_TRUE(IsIn(Phase::Over));
    EXPECT_EQ(Save().Gold(), startGold + prize - fee);
    world.Run(0.5f);
    world.Tap("UICanvas/Duel/Result/Frame/Accept");
    EXPECT_TRUE(PlayUntil(Phase::Waiting, 1));
}

// The opponent might leave meanwhile.
TEST_F(Duel, RematchAsksForNoVideo) {
    TabPvPMode::Instance()->Entries().OnClickEntryButton(1);
    world.Run(0.3f);
    WatchVideo(true);
    world.Run(1);
    ASSERT_EQ(rival.JoinAnyRoom(), ErrorCode::None);
    ASSERT_TRUE(PlayUntil(Phase::Waiting, 4));
    StartPlaying();
    FinishMatch(-1);
    EXPECT_FALSE(Shows("UICanvas/Duel/Result/Frame/Rematch/Lines/Fee/Icon"));
    world.Tap("UICanvas/Duel/Result/Frame/Rematch");
    EXPECT_EQ(rival.TimesHeard("RequestReplay"), 1);
    rival.Send("ReplyReplay");
    EXPECT_TRUE(PlayUntil(Phase::Waiting, 1));
}

TEST_F(Duel, RematchThatThePlayerCanNoLongerAffordIsOff) {
    StartMatch();
    FinishMatch(-1);
    world.Tap("UICanvas/Duel/Result/Frame/Rematch");
    Save().AddGold(fee - 1 - Save().Gold());
    rival.Send("ReplyReplay");
    world.Run(0.5f);
    EXPECT_TRUE(IsIn(Phase::Over));
    EXPECT_EQ(rival.TimesHeard("QuitGame"), 1);
    GoHome();
    EXPECT_EQ(Save().Gold(), fee - 1) << "a fee that was never paid came back";
}

// A hostile server can give both players the same number. So it could stake the player's gold in match after match.
TEST_F(Duel, NobodyElseAcceptsARematchForThePlayer) {
    const std::function<void(Json&)> makeActorZero = [&](Json& value) {
        for (const char* key : {"actor", "master"}) {
            if (value[key] == Json(1)) value.Set(key, 0);
        }
        std::ranges::for_each(value.Items(), makeActorZero);
    };
    world.Service().forge = [&](Json& message) {
        makeActorZero(message);
        if (message["method"] == Json("Become0")) message = Json::Parse(R"({"event": "playerEntered", "actor": 0})");
    };
    StartMatch();
    EXPECT_EQ(RoomClient::Instance().LocalActor(), 0);
    rival.Send("UpdateOtherLife", "[0]");
    ASSERT_TRUE(PlayUntil(Phase::Over, 10));
    rival.Send("Become0");
    rival.Send("ReplyReplay");
    world.Run(0.5f);
    EXPECT_TRUE(IsIn(Phase::Over));
    EXPECT_EQ(Save().Gold(), startGold + prize - fee);
}

// Each further property would take longer to store than the last.
TEST_F(Duel, AHostileServerCannotMakeTheRoomLarger) {
    StartMatch();
    world.Service().forge = [this, sent = 0](Json& message) mutable {
        if (message["method"] != Json("Fill")) return;
        Json properties;
        for (int count = 0; count < 100; ++count) properties.Set(std::to_string(++sent), 1);
        message = Json::Parse(R"({"event": "propertiesChanged"})");
        message.Set("actor", sent % 200 == 0 ? 0 : rival.room.actor);
        message.Set("properties", properties);
    };
    for (int count = 0; count < 4; ++count) rival.Send("Fill");
    world.Run(0.5f);
    const RoomClient& client = RoomClient::Instance();
    EXPECT_LT(client.RoomProperties().Size(), 100u);
    EXPECT_LT(client.PlayerProperties(rival.room.actor).Size(), 100u);
}

TEST_F(Duel, NewOpponentTakesTheFeeIfItCan) {
    for (bool canPay : {true, false}) {
        if (canPay) StartMatch();
        rival.Send("UpdateOtherLife", "[0]");
        ASSERT_TRUE(PlayUntil(Phase::Over, 10));
        rival.Drop();
        world.Run(0.5f);
        if (!canPay) Save().AddGold(fee - 1 - Save().Gold());
        const int gold = Save().Gold();
        world.Tap("UICanvas/Duel/Result/Frame/NewOpponent");
        world.Run(2);
        ASSERT_TRUE(TabPvPMode::IsOpen());
        EXPECT_EQ(Lobby(), canPay ? LobbyState::Waiting : LobbyState::Idle);
        EXPECT_EQ(Save().Gold(), canPay ? gold - fee : gold);
        if (!canPay) break;
        rival.properties.status = Status::ReadyToPlay;
        ASSERT_EQ(rival.JoinAnyRoom(), ErrorCode::None);
        ASSERT_TRUE(PlayUntil(Phase::Waiting, 4));
        StartPlaying();
    }
}

// Each of these would cover the search or end it.
TEST_F(Duel, WhatOpensByItselfWaitsForTheEndOfASearch) {
    struct Case {
        const char* name;
        std::function<void()> prepare;
        bool (*isOpen)();
    };
    const Case cases[] = {
        {"free supply box", [] { Static::flags.isFreeClassicSupplyBoxFromNoti = true; }, LootBoxController::IsOpen},
        {"daily gift", [] { CheckLiveTime::isDailyGiftShowed = false; }, PopupDailyGift::IsOpen},
        {"licence",
         [] {
             CheckLiveTime::isDailyGiftShowed = false;
             Save().CreateSubscriptionPackPurchaseTime();
             Clock::Advance(Clock::secondsPerDay);
             Quests().CheckRefeshDailyQuest();
             Quests().RemoveDailyGiftQuest();   // or it would come first
         },
         TradingLicensePopup::IsOpen},
        {"offer",
         [] {
             Static::flags.useCustomOffers = true;
             Save().SetGetStaterPack1stWinLevel(1);
             Static::flags.canShowPopupCustomOfferBackToMain = true;
         },
         PopupCustomOfferController::IsOpen},
        {"gift for a purchase", [] { Save().Purchase("rare_evolve_pack_10", 0, 9.99f, 0); },
         [] { return BaseBox::CurrentBaseBox() != nullptr; }},
    };
    TabPvPMode::Instance()->Entries().OnClickEntryButton(1);   // costs a video
    WatchVideo(true);
    for (const auto& [name, prepare, isOpen] : cases) {
        SCOPED_TRACE(name);
        UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_PLAY);
        Match().quick_rematch = Match().isClickFromPvP = true;   // "New opponent"
        prepare();
        world.LoadScene("RoomPvP");
        world.Run(1);
        WatchVideo(true);
        world.Run(1);
        EXPECT_TRUE(TabPvPMode::IsOpen() && Lobby() == LobbyState::Waiting);
        EXPECT_FALSE(isOpen());
        PressBack();
        EXPECT_TRUE(world.RunUntil(isOpen, 1));
    }
}

TEST_F(Duel, AGiftThatWasDueBeforeASearchOpensAfterIt) {
    CheckLiveTime::isDailyGiftShowed = false;
    Match().isClickFromPvP = true;
    world.LoadScene("RoomPvP");
    world.Run(0.2f);
    Search();
    ASSERT_EQ(rival.JoinAnyRoom(), ErrorCode::None);
    world.Run(0.5f);
    EXPECT_FALSE(UINavigatorController::Instance()->IsActiveAndEnabled()) << "makes way for the two players";
    rival.Drop();
    world.Run(2);
    EXPECT_FALSE(PopupDailyGift::IsOpen());
    PressBack();
    EXPECT_TRUE(world.RunUntil(PopupDailyGift::IsOpen, 1));
}

// The computer pilot

// With all lives on both sides and no score, that would be a draw, which wins.
TEST_F(Duel, SuspendingTheGameDoesNotStopTheComputerPilot) {
    Search();
    ASSERT_TRUE(PlayUntil(Phase::CountDown, 23));
    MonotonicClock::AddLostTime(3.5);
    world.Run(1.2f);
    EXPECT_EQ(Match().OtherPlayerProperties.infor.score, 0) << "the match hasn't begun";
    MonotonicClock::AddLostTime(OnlineGameData::startCountDown + OnlineGameData::Online_LevelTimeOut);
    ASSERT_TRUE(PlayUntil(Phase::Over, 10));
    ExpectLoss();
}

struct LongDuel : Duel {};

TEST_F(LongDuel, ComputerPilotStepsInAndKeepsTheMatchClose) {
    Search();
    EXPECT_FALSE(world.RunUntil([] { return Match().isAI; }, 13.5f));
    ASSERT_TRUE(world.RunUntil([] { return Match().isAI; }, 6));
    EXPECT_EQ(rival.JoinAnyRoom(), ErrorCode::RoomGone);
    ASSERT_TRUE(PlayUntil(Phase::Playing, 9));
    Bot bot(world);
    int largestGap = 0;
    while (IsIn(Phase::Playing)) {
        bot.Play();
        largestGap =
            std::max(largestGap, std::abs(GameScene::Instance()->Score() - Match().OtherPlayerProperties.PlayerScore));
    }
    world.Release();
    ASSERT_TRUE(PlayUntil(Phase::Over, 10));
    EXPECT_GT(GameController::Instance()->WaveNumber(), 1);
    EXPECT_LT(largestGap, 2 * OnlineGameData::Score_Online_LiveScore);
    HasWon() ? ExpectWin() : ExpectLoss();
}

// For tuning, DUEL_TRIES=20 plays 20 matches in each league, with a ship that is likely there. DUEL_SEED sets the first
// seed, and DUEL_SLOW=1 lets the slow player fly.
TEST(LongDuelBalance, WinsByLeague) {
    const char *const tries = std::getenv("DUEL_TRIES"), *const seed = std::getenv("DUEL_SEED");
    if (!tries) GTEST_SKIP() << "set DUEL_TRIES";
    constexpr int campaignLevels[] = {14, 24, 36, 50, 66, 84, 104};   // by league
    uint64_t nextSeed = seed ? std::stoull(seed) : 1;
    for (int league = 0; int campaignLevel : campaignLevels) {
        int wins = 0, waves = 0, lostLives = 0;
        float seconds = 0, shotSeconds = 0;
        std::array<int, OnlineGameData::Online_Live + 1> matchesByLives{};
        for (int attempt = 0; attempt < std::stoi(tries); ++attempt) {
            World world({}, {.seed = nextSeed++});
            GiveExpectedShip(campaignLevel);
            OnlineGameData& match = Duel::Match();
            match.MyPvPLeague = static_cast<RankingEnum>(league);
            SimulatedOpponent::Choose(match, std::min(match.MyPvPLeague, OnlineGameLobbyController::maxFakeAILeague),
                                      Random::gameplay);
            world.LoadScene("Mutiplayer");
            ASSERT_TRUE(world.RunUntil([] { return Duel::IsIn(Phase::Playing); }, 10));
            const GameController& battle = *GameController::Instance();
            for (Bot bot(world, std::getenv("DUEL_SLOW") ? Bot::slow : Bot::modest); Duel::IsIn(Phase::Playing);) {
                const float start = Time::Now();
                bot.Play();
                seconds += Time::Now() - start;
                shotSeconds += (Time::Now() - start) * static_cast<float>(battle.EnemyBullets().size());
            }
            ASSERT_TRUE(world.RunUntil([] { return Duel::IsIn(Phase::Over); }, 15));
            world.Run(0.5f);
            wins += Duel::HasWon();
            waves += battle.WaveNumber() - match.wave;
            const int lives = GameScene::Instance()->life;
            lostLives += OnlineGameData::Online_Live - lives;
            ++matchesByLives.at(static_cast<size_t>(lives));
        }
        std::printf(
            "%-8s ship of level %3d: %2d of %s won, %4.1f s a wave, %.1f shots, %.2f lives lost a minute, matches with "
            "0 to 3 lives left %s\n",
            std::string(EnumName(static_cast<RankingEnum>(league++))).c_str(), campaignLevel, wins, tries,
            seconds / static_cast<float>(waves), shotSeconds / seconds, 60 * static_cast<float>(lostLives) / seconds,
            testing::PrintToString(matchesByLives).c_str());
    }
}

}   // namespace
