// Login and the pilot account. my_play_fab_manager_data.cpp has the calls that need a login.

#include "game/services/online/my_play_fab_manager.h"

#include "game/core/event_dispatcher.h"
#include "game/services/device/api_utils.h"
#include "game/services/online/account_preferences.h"
#include "game/services/online/auto_load_mail_to_local.h"
#include "game/services/online/context.h"
#include "game/services/online/endpoint.h"
#include "game/services/online/online_service.h"
#include "game/services/online/remote_settings.h"
#include "game/services/online/service_addresses.h"
#include "game/services/online/sync_data_manager.h"
#include "game/services/upcalls.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"

using protocol::ErrorCode;

namespace {

constexpr const char* accountKey = "PlayFabAccount";
// Preferences that hold for one account on one service, and are forgotten when either changes.
constexpr const char* accountKeys[] = {"datasynced", "fbdatasynced", "fbsync", "IS_SYNC_CLOUD_FIRST_TIME",
                                       "game_version"};

std::string CurrentAccountKey() {
    const Connection& connection = OnlineService::Main();
    return OnlineService::GetEndpoint()->VerifiedName() + "/" + connection.Info().identity + "/" +
           connection.AccountId();
}

}   // namespace

void MyPlayFabManager::OnCreate() {
    TSingleton::OnCreate();
    AccountPreferences::Migrate();
    Web::SetService(AnswerServiceAddress);
    Web::SetLocalNetwork(!OnlineService::NeedsNetwork());
}

void MyPlayFabManager::Start() {
    // Also makes up for a first login that failed, and notices if a reconnect has led to another account.
    OnlineService::Main().OnStateChange([self = Ref(this)](Connection::State state) {
        if (self && state == Connection::State::Connected && self->openLogins == 0) self->SendDeviceLogin(false);
    });
    LogOnPlayFabDevice(!isAutoLoginDevice && IsLoggedOnFacebook());
    if (!isAutoLoginDevice && !IsLoggedOnFacebook()) statusLogin = Status::Failed;
    Context::Init();
}

void MyPlayFabManager::OnDestroy() {
    Web::SetService({});
    Web::SetLocalNetwork(false);
}

// Login

std::string MyPlayFabManager::AccountId() { return HasInstance() ? Instance().playFabUserId : ""; }

MyPlayFabManager::Obstacle MyPlayFabManager::LoginObstacle() {
    const Connection& connection = OnlineService::Main();
    switch (connection.Refusal()) {
        case ErrorCode::WrongVersion: return Obstacle::OldGame;
        case ErrorCode::TooOften: return Obstacle::TooManyPlayers;
        default: return connection.IsConnected() ? Obstacle::None : Obstacle::NoConnection;
    }
}

bool MyPlayFabManager::IsSyncCloudFirstTime() { return Preferences::Get("IS_SYNC_CLOUD_FIRST_TIME", 0) == 1; }

std::string MyPlayFabManager::StoredAccountKey() { return Preferences::Get(accountKey, ""); }

bool MyPlayFabManager::IsConnectedTo(const std::string& key) {
    return IsLoggedOnPlayFab() && !Instance().isChangingAccount && OnlineService::Main().IsConnected() &&
           AccountPreferences::IsSameAccount(key, CurrentAccountKey());
}

void MyPlayFabManager::LogOnPlayFabDevice(bool create, Action callback, Action fail, bool forceCallback) {
    if (!IsLoggedOnPlayFab()) SendDeviceLogin(create, std::move(callback), std::move(fail));
    else if (forceCallback && callback) callback();
}

void MyPlayFabManager::SendDeviceLogin(bool create, Action callback, Action fail) {
    ++openLogins;
    OnlineService::Main().Open();
    OnlineService::Main().LogInDevice(create, [self = Ref(this), create, callback, fail](const auto& response) {
        if (!self) return;
        --self->openLogins;
        if (response.error) self->PlayFabErrorCallback(*response.error, create);
        else self->PlayFabLoginSuccessCallback(response.result);
        if (const Action& next = response.error ? fail : callback) next();
    });
}

void MyPlayFabManager::PlayFabErrorCallback(const protocol::Error& error, bool mayCreate) {
    LogDebug("Online service error " + std::to_string(static_cast<int>(error.code)) + ": " + error.message);
    if (error.code == ErrorCode::AccountNotFound && !mayCreate) SendDeviceLogin(true);
    else if (statusLogin == Status::Pending) statusLogin = Status::Failed;
}

void MyPlayFabManager::PlayFabLoginSuccessCallback(const protocol::Login& login) {
    statusLogin = Status::LoggedOn;
    playFabUserId = login.profile.id;
    const std::string previous = StoredAccountKey(), current = CurrentAccountKey();
    if (!previous.empty() && !AccountPreferences::IsSameAccount(previous, current)) {
        for (const char* key : accountKeys) Preferences::Delete(key);
        AccountPreferences::Switch(previous, current);
        isLoadedListMail = false;
        if (AutoLoadMailToLocal::HasInstance()) AutoLoadMailToLocal::Instance().OnAccountChange();
    }
    // Older games kept those of a server that they had left.
    if (!previous.empty() && previous != current) RemoteSettings::ForgetSwitches();
    Preferences::Set(accountKey, current);
    if (login.isNew) Preferences::Set("IS_SYNC_CLOUD_FIRST_TIME", 1);
    PublishProfile(login.profile);

    GetMail();
    RemoteSettings::UpdateSwitches();   // answered first: start-up waits for the title data and then reads the switches
    OnlineService::Main().Call(protocol::GetTitleData{}, [self = Ref(this)](const auto& response) {
        if (!self) return;
        if (!response.error) self->listDataTile = response.result.values;
        self->isTitleDataRead = true;
    });
}

// The service knows whether the account has a pilot, so a linked device needs no token.
void MyPlayFabManager::PublishProfile(const protocol::Profile& profile) {
    for (const char* key : {"IsLoggedOnFacebook", "IsLoggedOnPlayFabFacebook"})
        Preferences::Set(key, profile.pilot.empty() ? 0 : 1);
    for (const char* key : {"FacebookUserId", "fbid", "fbid_leaderboard"}) Preferences::Set(key, profile.pilot);
    for (const char* key : {"FacebookUserName", "fbname"}) Preferences::Set(key, profile.name);
    Preferences::Set("FacebookAvatar", profile.avatar);
    Preferences::SaveSoon();
    Context::CurrentUserPlayfabProfile() = {profile.id, profile.name, profile.pilot, profile.avatar};
    PostEvent(EventID::LoadAvatarDone);
}

// The pilot account

std::string MyPlayFabManager::FacebookUserId() { return Preferences::Get("FacebookUserId", ""); }
std::string MyPlayFabManager::FacebookUserName() { return Preferences::Get("FacebookUserName", ""); }
std::string MyPlayFabManager::AvatarURL() { return Preferences::Get("FacebookAvatar", ""); }

void MyPlayFabManager::LogOnFacebook(std::function<void(bool)> done) {
    if (IsLoggedOnFacebook() && IsLoggedOnPlayFab()) done(true);
    else upcall::showPilotDialog(std::move(done));
}

void MyPlayFabManager::LogOnPlayFabFb(protocol::PilotSignIn pilot, OnLinked done) {
    auto finish = [done = std::move(done)](std::optional<protocol::Error> error) {
        if (!error) SyncDataManager::Instance().CheckAfterLink();
        done(error);
    };
    Instance().StartCoroutine(Instance().LinkPilot(std::move(pilot), std::move(finish)));
}

Coroutine MyPlayFabManager::LinkPilot(protocol::PilotSignIn pilot, OnLinked done) {
    Connection& connection = OnlineService::Main();
    connection.Open();
    if (!IsLoggedOnPlayFab()) {
        auto login = connection.LogInDevice(true);
        co_await login;
        if (login->error) co_return done(login->error);
        PlayFabLoginSuccessCallback(login->result);
    }
    auto signIn = connection.Call(pilot);
    co_await signIn;
    if (signIn->error) co_return done(signIn->error);

    auto link = connection.Call(protocol::LinkPilot{});
    co_await link;
    if (link->error && link->error->code == ErrorCode::PilotHasAccount) {
        // Who creates a pilot doesn't mean to join another player, who happens to have the same name and password.
        if (pilot.create) co_return done(protocol::Error{ErrorCode::NameTaken, "another player has this pilot"});
        co_return co_await MoveToPilotsAccount(done);
    }
    if (!link->error) PublishProfile(link->result);
    done(link->error);
}

// A pilot is never taken away from its account, which would orphan the save stored there.
Coroutine MyPlayFabManager::MoveToPilotsAccount(OnLinked done) {
    Connection& connection = OnlineService::Main();
    isChangingAccount = true;
    auto login = connection.Call(protocol::PilotLogin{});
    co_await login;
    std::optional<protocol::Error> error = login->error;
    if (!error) {
        auto link = connection.LinkDevice();
        co_await link;
        error = link->error;
    }
    isChangingAccount = false;
    if (error) SendDeviceLogin(false);   // back to whichever account the device has now
    else PlayFabLoginSuccessCallback(login->result);
    done(error);
}

void MyPlayFabManager::ShareOnFacebook() {
    if (IsLoggedOnFacebook()) APIUtils::ShareApp();
    else LogDebug("Sharing needs a pilot account");
}

COMPONENT(MyPlayFabManager)
