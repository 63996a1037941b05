#pragma once

#include "game/core/singleton.h"
#include "game/services/online/connection.h"

// The player's account on the online service: login, the linked pilot account, user data, mail, statistics and
// leaderboards. Creating it starts the device login. Callbacks come in a later frame; one that uses a component must
// hold it by Ref.
class MyPlayFabManager : public TSingleton<MyPlayFabManager> {
public:
    using Action = std::function<void()>;
    using Values = std::map<std::string, std::string>;

    // Login

    enum class Status { Pending, Failed, LoggedOn };
    Status statusLogin = Status::Pending;   // for start-up, which sets Failed when it stops waiting

    // Stays true while the connection is down; calls then fail.
    static bool IsLoggedOnPlayFab() { return !AccountId().empty(); }
    static std::string AccountId();   // safe to show; empty before the login
    // What keeps the device from logging in, for the screens that say so.
    enum class Obstacle { None, NoConnection, TooManyPlayers, OldGame };
    static Obstacle LoginObstacle();
    static bool IsSyncCloudFirstTime();   // this installation created the account
    // The key (see AccountPreferences) of the latest login, in this run or an earlier one.
    static std::string StoredAccountKey();
    // Whether a call made now would certainly reach that account.
    static bool IsConnectedTo(const std::string& key);

    // `create` allows a new account. If already logged in, only `forceCallback` makes anything happen.
    void LogOnPlayFabDevice(bool create, Action callback = {}, Action fail = {}, bool forceCallback = false);

    // The pilot account, which stands in for a social network. These are remembered between runs.

    static bool IsLoggedOnFacebook() { return !FacebookUserId().empty(); }
    static std::string FacebookUserId();
    static std::string FacebookUserName();
    static std::string AvatarURL();   // for ShowAvatar

    // Opens the pilot account's dialog, unless there is a pilot already. `done` gets false if the player gives up.
    static void LogOnFacebook(std::function<void(bool)> done);
    // Signs the pilot in and links it to this account. If it has an account already, this device moves there instead.
    // Then offers the cloud save.
    using OnLinked = std::function<void(std::optional<protocol::Error>)>;
    static void LogOnPlayFabFb(protocol::PilotSignIn pilot, OnLinked done);
    static void ShareOnFacebook();

    // Data

    // The read after the login has ended, successfully or not.
    bool isGetTileData() const { return isTitleDataRead; }
    std::string GetDataTile(const std::string& key) const;   // empty if absent

    // Values are stored compressed. Without a login these two never call back, unless `forceLogin` gets them one.
    struct UserValue {
        bool isRead = false;               // false also for an empty or damaged value
        std::optional<std::string> text;   // nullopt if the key was never stored
        std::string version;               // for ReplaceUserData
    };
    static void UpdateUserData(bool forceLogin, const std::string& key, const std::string& data,
                               std::function<void(bool)> complete);
    static void GetUserData(bool forceLogin, const std::string& key, std::function<void(UserValue)> complete);

    // Overwrites only a value of one of these versions, or else fails with ErrorCode::Changed. Needs a login. Returns the
    // new value's version.
    using OnReplaced = std::function<void(protocol::ErrorCode, const std::string& version)>;
    static std::string ReplaceUserData(const std::string& key, const std::string& data,
                                       std::vector<std::string> versions, OnReplaced complete);

    // The account's mailbox: texts by mail id, or nullopt after a failed read. GetMail reads it again.
    using OnMail = std::function<void(const std::optional<Values>&)>;
    void GetMail(OnMail complete = {});
    void CheckMail(OnMail complete);
    void DeleteMail(const std::vector<std::string>& ids);

    // Statistics and leaderboards. Without a login a read fails at once, with the message "Not Login".

    // With `onlyMax`, only replaces a lower value.
    static void PostScore(protocol::Statistic statistic, int value, bool onlyMax = false, Action onPosted = {});
    static std::string BoardName(protocol::Statistic statistic);
    static void GetLeaderboard(const protocol::BoardPage& page, Connection::Callback<protocol::Board> done);
    static void GetLeaderboardAroundMe(const std::string& board, int count, Connection::Callback<protocol::Board> done);
    // Waits for the login. Doesn't call back after a failure.
    static void GetPositionLB(const std::string& board, std::function<void(const protocol::BoardEntry&)> complete);

    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;

private:
    void SendDeviceLogin(bool create, Action callback = {}, Action fail = {});
    void PlayFabLoginSuccessCallback(const protocol::Login& login);
    void PlayFabErrorCallback(const protocol::Error& error, bool mayCreate);
    void PublishProfile(const protocol::Profile& profile);
    Coroutine LinkPilot(protocol::PilotSignIn pilot, OnLinked done);
    Coroutine MoveToPilotsAccount(OnLinked done);
    static void WhenLoggedIn(bool forceLogin, Action send);

    bool isAutoLoginDevice = true;   // start-up waits for the login, which creates an account only if there is none

    std::string playFabUserId;
    int openLogins = 0;
    bool isChangingAccount = false;
    Values listDataTile;
    bool isTitleDataRead = false;
    std::optional<Values> listMail;
    bool isLoadedListMail = false;
    PROPERTIES(TSingleton<MyPlayFabManager>, isAutoLoginDevice)
};

class PlayfabUtils {
public:
    // Runs a function of the service. `onComplete` gets its result, and isn't called after a failure.
    static void ExecuteCloudScript(const std::string& nameFunc, Json arg,
                                   std::function<void(const Json& result)> onComplete = {});
};
