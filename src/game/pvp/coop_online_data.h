#pragma once

#include <vector>

#include "game/core/singleton.h"
#include "game/services/online/country.h"

enum class Coop_PlayerStatus {
    CONNECTING,
    JOIN_ROOM,
    READY,
    LOAD_SCENE_DONE,
    INIT_PHOTON_DONE,
    LOAD_LEVEL_DONE,
    PLAYING,
    PAUSE_GAME,
    ENDGAME,
    DISCONNECT,
    BOT,
    QUIT
};

// What a player publishes in a co-operative room.
struct Coop_PlayerOnlineData {
    bool isPause = false, isRematch = false;
    Coop_PlayerStatus playerStatus = Coop_PlayerStatus::CONNECTING;
    Country countryCode = Country::NONE;
    std::string playerName, idPlayfab, avatarID;
    int onlineID = 0, versionCode = 0, playerPower = 0, score = 0, maxPower = 0, maxLevel = 0, maxZone = 0, life = 0;
    int skinIndex = 0, item = 0;
    std::vector<int> shipID{-1, -1, -1}, coopstate;

    template <class Visitor>
    void VisitKeys(Visitor visit) {
        visit("IsPause", isPause);
        visit("OnlineID", onlineID);
        visit("VersionCode", versionCode);
        visit("CountryCode", countryCode);
        visit("IdPlayfab", idPlayfab);
        visit("Status", playerStatus);
        visit("Name", playerName);
        visit("Power", playerPower);
        visit("Score", score);
        visit("IsRematch", std::as_const(isRematch));
        visit("AvatarID", avatarID);
        visit("MaxPower", maxPower);
        visit("MaxLevel", maxLevel);
        visit("MaxZone", maxZone);
        visit("Life", life);
        visit("Ship", shipID);
        visit("SkinIndex", skinIndex);
        visit("CoopState", coopstate);
        visit("Item", item);
    }
};

// Keys that such a room will use besides those of Coop_PlayerOnlineData: of a player, and of the room itself.
struct PlayerKeyHastable {
    static constexpr const char *Position = "Position", *OnlineAreaPoint = "OnlineAreaPoint",
                                *OnlineRank = "OnlineRank", *OnlineLeague = "OnlineLeague", *OnlineCoin = "OnlineCoin";
};
struct RoomKeyHashtable {
    static constexpr const char *RoomCoin = "C0", *RoomPower = "C1", *RoomName = "C2", *RoomState = "C3",
                                *RoomType = "C4";
};

// The two players of a co-operative match. No mode uses it yet.
class Coop_OnlineData : public TSingleton<Coop_OnlineData> {
public:
    static void SetPlayerProperties(int actor, Coop_PlayerOnlineData data);
    void UpdatePlayerProperties(int actor, const Json& changes);
    void ClearListPlayer();

    Coop_PlayerOnlineData myData, otherPlayerData;
    int numberRematch = 0;
    bool isQuickMatch = false, isOpponentPause = false;

    // Pictures of the other player, and whether they are their own or still the default ones.
    std::string Avatar_OtherPlayer = "Menu/Avatars/unknown", Flag_OtherPlayer;
    bool isLoadAvatarOther = false, IsLoadFlagOther = false;
    PROPERTIES(TSingleton)
};
