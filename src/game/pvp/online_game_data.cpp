#include "game/pvp/online_game_data.h"

#include "game/data/save/data_keeper.h"
#include "game/pvp/player_properties.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/room_client.h"

COMPONENT(OnlineGameData)

static_assert(OnlineGameData::Online_Live == DataKeeper::Online_Live);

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
    AddScorePvP(stake.PointChange(isWin));
}

// A computer pilot loses what the player wins.
void OnlineGameData::AddScorePvP(int value) const {
    if (value == 0 || !MyPlayFabManager::IsLoggedOnPlayFab()) return;
    auto add = [](const protocol::ScoreChange& change, std::function<void(const Json&)> done = {}) {
        PlayfabUtils::ExecuteCloudScript("AddScorePvP", WriteRecord(change), std::move(done));
    };
    add({value, MyPlayFabManager::AccountId()}, [](const Json& result) {
        protocol::LeagueScore total;
        if (!protocol::Read(result, total) && total.version > 0)
            PlumDataManager::SetPvPLeagueCacheValue(total.version, total.currentScore);
    });
    if (isAI) add({-value, OtherPlayerProperties.IdPlayfab});
}
