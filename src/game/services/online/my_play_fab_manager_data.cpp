// User data, mail, statistics, leaderboards and the service's functions.

#include "backend/secrets.h"
#include "game/data/static.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/services/online/string_compressor.h"

using CompressString::StringCompressor;

namespace {

template <class Request>
void ReadBoard(const Request& request, Connection::Callback<protocol::Board> done) {
    if (MyPlayFabManager::IsLoggedOnPlayFab()) OnlineService::Main().Call(request, std::move(done));
    else done({.error = protocol::Error{.message = "Not Login"}});
}

Coroutine ReadOwnEntry(std::string board, std::function<void(const protocol::BoardEntry&)> complete) {
    co_await Until{MyPlayFabManager::IsLoggedOnPlayFab};
    MyPlayFabManager::GetLeaderboardAroundMe(board, 1, [complete](const auto& response) {
        if (!response.error && !response.result.entries.empty()) complete(response.result.entries.front());
    });
}

}   // namespace

// Data

std::string MyPlayFabManager::GetDataTile(const std::string& key) const {
    auto found = listDataTile.find(key);
    return found == listDataTile.end() ? "" : found->second;
}

void MyPlayFabManager::WhenLoggedIn(bool forceLogin, Action send) {
    if (IsLoggedOnPlayFab()) send();
    else if (forceLogin) Instance().LogOnPlayFabDevice(true, std::move(send));
}

void MyPlayFabManager::UpdateUserData(bool forceLogin, const std::string& key, const std::string& data,
                                      std::function<void(bool)> complete) {
    WhenLoggedIn(forceLogin,
                 [request = protocol::SetUserData{{{key, StringCompressor::CompressString(data)}}}, complete] {
                     OnlineService::Main().Call(request, [complete](const auto& response) {
                         if (response.error) LogDebug("Cannot store user data: " + response.error->message);
                         complete(!response.error);
                     });
                 });
}

void MyPlayFabManager::GetUserData(bool forceLogin, const std::string& key, std::function<void(UserValue)> complete) {
    WhenLoggedIn(forceLogin, [key, complete] {
        OnlineService::Main().Call(protocol::GetUserData{key}, [key, complete](const auto& response) {
            if (response.error) return complete({});
            auto found = response.result.values.find(key);
            if (found == response.result.values.end()) return complete({.isRead = true});
            std::optional<std::string> text = StringCompressor::DecompressString(found->second);
            complete({text.has_value(), text, backend::Hash(found->second)});
        });
    });
}

std::string MyPlayFabManager::ReplaceUserData(const std::string& key, const std::string& data,
                                              std::vector<std::string> versions, OnReplaced complete) {
    const protocol::SetUserData request{{{key, StringCompressor::CompressString(data)}}, std::move(versions)};
    std::string version = backend::Hash(request.values.at(key));
    OnlineService::Main().Call(request, [version, complete = std::move(complete)](const auto& response) {
        complete(response.error ? response.error->code : protocol::ErrorCode::None, version);
    });
    return version;
}

// Mail

void MyPlayFabManager::GetMail(OnMail complete) {
    OnlineService::Main().Call(protocol::GetMail{}, [self = Ref(this), complete](const auto& response) {
        if (!self) return;
        self->listMail = response.error ? std::nullopt : std::optional(response.result.values);
        self->isLoadedListMail = true;
        if (complete) complete(self->listMail);
    });
}

void MyPlayFabManager::CheckMail(OnMail complete) {
    if (isLoadedListMail) complete(listMail);
    else GetMail(std::move(complete));
}

void MyPlayFabManager::DeleteMail(const std::vector<std::string>& ids) {
    OnlineService::Main().Call(protocol::DeleteMail{ids}, [self = Ref(this), ids](const auto& response) {
        if (!self || !self->listMail || response.error) return;
        for (const std::string& id : ids) self->listMail->erase(id);
    });
}

// Statistics and leaderboards

std::string MyPlayFabManager::BoardName(protocol::Statistic statistic) {
    return protocol::statisticNames[static_cast<size_t>(statistic)];
}

void MyPlayFabManager::PostScore(protocol::Statistic statistic, int value, bool onlyMax, Action onPosted) {
    if (Static::flags.isTest || !IsLoggedOnPlayFab()) return;
    if (onlyMax) {
        OnlineService::Main().Call(protocol::GetProfile{}, [=](const auto& response) {
            const std::vector<int>& stored = response.result.statistics;
            auto index = static_cast<size_t>(statistic);
            // 0 means that there is no value to replace.
            if (index < stored.size() && stored[index] > 0 && stored[index] < value)
                PostScore(statistic, value, false, onPosted);
        });
        return;
    }
    OnlineService::Main().Call(protocol::SetStatistic{BoardName(statistic), value}, [onPosted](const auto& response) {
        if (response.error) LogDebug("Cannot post a statistic: " + response.error->message);
        else if (onPosted) onPosted();
    });
}

void MyPlayFabManager::GetLeaderboard(const protocol::BoardPage& page, Connection::Callback<protocol::Board> done) {
    ReadBoard(page, std::move(done));
}

void MyPlayFabManager::GetLeaderboardAroundMe(const std::string& board, int count,
                                              Connection::Callback<protocol::Board> done) {
    ReadBoard(protocol::BoardAround{board, count}, std::move(done));
}

void MyPlayFabManager::GetPositionLB(const std::string& board,
                                     std::function<void(const protocol::BoardEntry&)> complete) {
    Instance().StartCoroutine(ReadOwnEntry(board, std::move(complete)));
}

void PlayfabUtils::ExecuteCloudScript(const std::string& nameFunc, Json arg,
                                      std::function<void(const Json&)> onComplete) {
    OnlineService::Main().Call(protocol::RunFunction{nameFunc, std::move(arg)}, [onComplete](const auto& response) {
        if (response.error) return LogDebug("RunCloudCode=" + response.error->message);
        LogDebug("score=" + response.result.Write());
        if (onComplete) onComplete(response.result);
    });
}
