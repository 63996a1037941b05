#pragma once

#include "game/core/singleton.h"
#include "game/pvp/duel_stake.h"
#include "game/pvp/online_player_infor.h"

enum class PlayerOnlineStatus {
    TryToConnect,
    OnRoom,
    ReadyToPlay,         // in the lobby's room, or a rematch is agreed
    ReadyToStartLevel,   // the match scene has started
    PlayGame,
    EndGame,     // the last life is lost
    PauseGame,   // the game is in the background; never published
    Disconnect,
    WaitForEnd,   // the final score is published
};

// What a player publishes in the room.
struct OnlinePlayerProperties {
    PlayerOnlineStatus status = PlayerOnlineStatus::TryToConnect;
    OnlinePlayerInfor infor;
    int VersionCode = 0;
    Country countryCode = Country::NONE;
    std::string IdPlayfab;
    int PlayerLive = 0, PlayerScore = 0, PlayerPower = 0, PlayerShip = 0, PlayerSkin = 0;
    int PlayerPowerMax = 0;   // of a simulated opponent; not published

    static constexpr const char* statusKey = "PlayerStatus";
    template <class Visitor>
    void VisitKeys(Visitor visit) {
        visit(statusKey, status);
        visit("PlayerInfor", infor);
        visit("PlayerVersionCode", VersionCode);
        visit("countryCode", countryCode);
        visit("IdPlayfab", IdPlayfab);
        visit("PlayerLive", PlayerLive);
        visit("PlayerScore", PlayerScore);
        visit("PlayerPower", PlayerPower);
        visit("PlayerShip", PlayerShip);
        visit("PlayerSkin", PlayerSkin);
    }

    // Whether the record holds the match's final score and lives.
    bool HasFinished() const {
        return status == PlayerOnlineStatus::EndGame || status == PlayerOnlineStatus::WaitForEnd;
    }
};

// The value of the room property ROOM_STATE.
enum class MatchState { Created, Started, Ended };

// The state of the current duel, shared by the lobby and the match across their scenes. It isn't saved.
class OnlineGameData : public TSingleton<OnlineGameData> {
public:
    static constexpr const char* matchScene = "Mutiplayer";
    // Keys of room properties.
    static constexpr const char* ROOM_STATE = "ROOM_STATE";
    static constexpr const char* sceneKey = "scene";                         // the match, once the master is there
    static constexpr int Score_Online_LiveScore = 5000;                      // for each life left at the end
    static constexpr double startCountDown = 5, Online_LevelTimeOut = 180;   // s
    static constexpr int Online_Live = 3;

    // Publishes a record as a whole: this player's, or that of an opponent who has left.
    void SetPlayerProperties(OnlinePlayerProperties& properties);
    void SetPlayerStatus(PlayerOnlineStatus status);   // this player's, and publishes it
    void UpdatePlayerPropertiesOnChange(int actor, const Json& changes);
    static void SetRoomState(MatchState state);
    // Gives both players no score and all lives.
    void ResetScores();

    // Pays the prize and moves the league points, once for each match. A match against a player that is lost without a
    // connection is only settled when the server answers again: if it was restarted, the fee is refunded instead.
    void MyPlayerUpdateValuesAfterMatch(bool isWin);
    // Settles such a match of an earlier run.
    static void ResumeSettlement();

    OnlinePlayerProperties MyPlayerProperties, OtherPlayerProperties;
    DuelStake stake;
    RankingEnum MyPvPLeague = RankingEnum::Iron;

    int64_t serverStartTime = 0;   // of the server on which the match began
    bool isAI = false;             // the opponent is simulated
    int ratioFake = 0;             // its strength, in percent

    bool IGameStarted = false;           // the count-down is over
    double StartTime = 0, EndTime = 0;   // on the MonotonicClock
    int wave = 0;                        // the first one
    bool IsUpdateValueAfterMatch = false;

    int Remath_Count = 0;              // rematches since the game started
    bool PvP_ReplayRequest = false;    // the match scene is loading again for a rematch
    bool quick_rematch = false;        // the lobby searches as soon as it opens
    bool isInvitation = false;         // this duel, not one from a search
    bool opponentNeverBegan = false;   // in the last duel from a search
    bool isClickFromPvP = false;       // the home screen opens on the duel tab

private:
    PROPERTIES(TSingleton)
};
