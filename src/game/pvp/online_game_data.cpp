#include "game/pvp/online_game_data.h"

#include "game/data/save/data_keeper.h"
#include "game/pvp/player_properties.h"
#include "game/services/online/online_service.h"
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
    Connection& service = OnlineService::Main();
    if (value == 0 || service.AccountId().empty()) return;
    auto change = [](int score, const std::string& id) {
        return protocol::RunFunction{"AddScorePvP", WriteRecord(protocol::ScoreChange{score, id})};
    };
    service.Call(change(value, service.AccountId()), [](const Response<Json>& response) {
        protocol::LeagueScore total;
        if (response.error) Log("the league points weren't moved: " + response.error->message);
        else if (!protocol::Read(response.result, total) && total.version > 0)
            PlumDataManager::SetPvPLeagueCacheValue(total.version, total.currentScore);
    });
    if (isAI) service.Post(change(-value, OtherPlayerProperties.IdPlayfab));
}
