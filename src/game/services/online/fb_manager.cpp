#include "game/services/online/fb_manager.h"

#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "platform/io/preferences.h"

namespace {

constexpr size_t maxFriends = 100;   // in one answer

void StoreName(const Json& answer) {
    if (!answer["name"].IsString()) return;
    Preferences::Set("fbname", answer["name"].AsString());
    PostEvent(EventID::SET_INFO_PILOT);
}

}   // namespace

void FBManager::QueryPilotAccount(OnAnswer onAnswer) {
    OnlineService::Main().Call(protocol::GetProfile{}, [onAnswer](const auto& response) {
        if (response.error) return;
        Json answer = Json::MakeObject();
        answer.Set("id", response.result.pilot);
        answer.Set("name", response.result.name);
        onAnswer(answer);
    });
}

bool FBManager::isLoggedIn() { return MyPlayFabManager::IsLoggedOnFacebook(); }

void FBManager::Login(std::function<void(bool)> loginDone) {
    MyPlayFabManager::LogOnFacebook([loginDone](bool isSignedIn) {
        if (isSignedIn) {
            if (DataKeeper* save = LoadedSave()) save->SetPlayerFbName(MyPlayFabManager::FacebookUserName());
            Instance().GetFriendsInfo();
        }
        loginDone(isSignedIn);
    });
}

void FBManager::GetUserName(std::function<void(const std::string&)> action, bool refresh) {
    if (!isLoggedIn()) return;
    if (std::string name = Preferences::Get("fbname", ""); !refresh && !name.empty()) return action(name);
    queryMe([action](const Json& answer) {
        StoreName(answer);
        action(answer["name"].AsString());
    });
}

void FBManager::GetFriendsInfo() {
    if (!isLoggedIn()) return;
    queryMe([](const Json& answer) {
        StoreName(answer);
        const Json& friends = answer["friends"]["data"];
        if (!friends.IsArray() || !LoadedSave()) return;
        for (size_t index = 0; index < std::min(friends.Size(), maxFriends); ++index) {
            if (const std::string& id = friends[index]["id"].AsString(); !id.empty()) LoadedSave()->AddFriendFB(id);
        }
        LogDebug("Friends: " + std::to_string(friends.Size()));
    });
}

void FBManager::OnFocusChange(bool focused) {
    if (focused) GetFriendsInfo();
}

COMPONENT(FBManager)
