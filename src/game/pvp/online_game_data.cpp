#include "game/pvp/online_game_data.h"

#include "game/data/save/data_keeper.h"
#include "game/pvp/player_properties.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/services/online/room_client.h"
#include "game/ui/base_box.h"
#include "game/ui/create_toast_message.h"
#include "platform/io/preferences.h"

COMPONENT(OnlineGameData)

static_assert(OnlineGameData::Online_Live == DataKeeper::Online_Live);

namespace {

constexpr float probeInterval = 5;                             // s
constexpr const char* offlineLossesKey = "PVP_OFFLINE_LOSS";   // a preference
constexpr size_t maxOfflineLosses = 20;                        // since their servers may never come back

// A match against a player, lost without a connection.
struct OfflineLoss {
    std::string account;   // its key; older games stored the account's id
    int64_t serverStartTime = 0;
    PvPEntryButtonInfo entry;
    RECORD(account, serverStartTime, entry)
};

// Those that aren't settled yet, each on its own server.
std::vector<OfflineLoss> LoadOfflineLosses() {
    const std::string text = Preferences::Get(offlineLossesKey, "");
    std::vector<OfflineLoss> losses;
    OfflineLoss only;   // as older games stored it
    if (protocol::ReadText(text, losses)) return losses;
    if (protocol::ReadText(text, only)) return {only};
    return {};
}

void SaveOfflineLosses(const std::vector<OfflineLoss>& losses) {
    Preferences::Set(offlineLossesKey, WriteValue(losses).Write());
    Preferences::SaveSoon();
}

// The player may use another account or service meanwhile. A connection can be dead for a minute before it knows, so
// only an answer proves it.
Coroutine WaitForAccount(std::string accountKey) {
    for (;; co_await RealSeconds(probeInterval)) {
        co_await Until{[&accountKey] { return MyPlayFabManager::IsConnectedTo(accountKey); }};
        const auto probe = OnlineService::Main().Call(protocol::GetProfile{});
        co_await probe;
        if (!probe->error) co_return;
    }
}

// A computer pilot loses what the player wins. A call that fails is never repeated, since it may have counted; so after
// a match that ended offline, the calls wait until they can get through.
Coroutine AddScorePvP(int value, std::string computerPilot, bool isOnline) {
    if (!isOnline) co_await WaitForAccount(MyPlayFabManager::StoredAccountKey());
    auto add = [](const protocol::ScoreChange& change, std::function<void(const Json&)> done = {}) {
        PlayfabUtils::ExecuteCloudScript("AddScorePvP", WriteRecord(change), std::move(done));
    };
    add({value, MyPlayFabManager::AccountId()}, [](const Json& result) {
        protocol::LeagueScore total;
        if (!protocol::Read(result, total) && total.version > 0)
            PlumDataManager::SetPvPLeagueCacheValue(total.version, total.currentScore);
    });
    if (!computerPilot.empty()) add({-value, computerPilot});
}

// Asks the server for duels, which may be another one than the main connection's.
Coroutine SettleOfflineLoss(OfflineLoss loss) {
    Connection duels({.isDuel = true});
    for (;; co_await RealSeconds(probeInterval)) {
        co_await WaitForAccount(loss.account);
        duels.Open();
        co_await Until{[&duels] { return duels.GetState() != Connection::State::Connecting; }};
        if (duels.IsConnected() && MyPlayFabManager::IsConnectedTo(loss.account)) break;
    }
    duels.Close();
    std::vector<OfflineLoss> others = LoadOfflineLosses();
    const auto isSettled = [&loss](const OfflineLoss& each) {
        return each.account == loss.account && each.serverStartTime == loss.serverStartTime;
    };
    if (const auto found = std::ranges::find_if(others, isSettled); found != others.end()) others.erase(found);
    SaveOfflineLosses(others);
    const DuelStake stake(loss.entry);
    if (duels.Info().startTime == loss.serverStartTime)
        co_return co_await AddScorePvP(stake.PointChange(false), "", false);
    stake.ReturnKeptFee();
    co_await Until{[] { return !BaseBox::CurrentBaseBox(); }};   // it would cover the message
    CreateToastMessage::Instance().ShowMessage("txt_duel_restarted", 5, ToastKind::Info);
}

}   // namespace

void OnlineGameData::SetPlayerProperties(OnlinePlayerProperties& properties) {
    RoomClient& client = RoomClient::Instance();
    int actor = &properties == &MyPlayerProperties ? client.LocalActor() : client.OpponentActor();
    client.SetPlayerProperties(actor, ToPropertyTable(properties));
}

void OnlineGameData::SetPlayerStatus(PlayerOnlineStatus status) {
    MyPlayerProperties.status = status;
    SetPlayerProperties(MyPlayerProperties);
}

// This player's own record is the source of its pushes. Merging their echo could only put old values over newer ones.
void OnlineGameData::UpdatePlayerPropertiesOnChange(int actor, const Json& changes) {
    if (actor == RoomClient::Instance().LocalActor()) return;
    OnlinePlayerProperties& other = OtherPlayerProperties;
    MergePropertyTable(changes, other);
    other.PlayerLive = std::clamp(other.PlayerLive, 0, Online_Live);
    other.PlayerScore = std::clamp(other.PlayerScore, 0, OnlinePlayerInfor::maxScore);
}

void OnlineGameData::SetRoomState(MatchState state) {
    RoomClient::Instance().SetRoomProperty(ROOM_STATE, WriteValue(state));
}

void OnlineGameData::ResetScores() {
    for (OnlinePlayerProperties* player : {&MyPlayerProperties, &OtherPlayerProperties}) {
        player->PlayerScore = player->infor.score = player->PlayerPower = 0;
        player->PlayerLive = player->infor.life = Online_Live;
    }
}

void OnlineGameData::MyPlayerUpdateValuesAfterMatch(bool isWin) {
    if (std::exchange(IsUpdateValueAfterMatch, true)) return;
    stake.KeepFee();
    if (isWin) stake.PayPrize();
    const int points = stake.PointChange(isWin);
    if (points == 0 || !MyPlayFabManager::IsLoggedOnPlayFab()) return;
    const bool isOnline = OnlineService::Main().IsConnected() && (isAI || RoomClient::Instance().IsInRoom());
    if (isWin || isAI || isOnline) {
        StartCoroutine(AddScorePvP(points, isAI ? OtherPlayerProperties.IdPlayfab : "", isOnline));
        return;
    }
    const OfflineLoss loss{MyPlayFabManager::StoredAccountKey(), serverStartTime, stake.Entry()};
    std::vector<OfflineLoss> losses = LoadOfflineLosses();
    if (losses.size() >= maxOfflineLosses) losses.erase(losses.begin());
    losses.push_back(loss);
    SaveOfflineLosses(losses);
    StartCoroutine(SettleOfflineLoss(loss));
}

void OnlineGameData::ResumeSettlement() {
    for (const OfflineLoss& loss : LoadOfflineLosses()) Instance().StartCoroutine(SettleOfflineLoss(loss));
}
