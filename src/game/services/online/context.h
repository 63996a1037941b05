#pragma once

#include "game/core/singleton.h"
#include "game/services/online/country.h"

namespace engine {
class Texture;
}

// Who the logged-in player is to other players.
struct PlayerProfile {
    std::string playerId;      // the account's id
    std::string displayName;   // these three are empty without a pilot account
    std::string socialId;
    std::string avatarUrl;   // for ShowAvatar
};

// What the online features share during one run: the player's country and profile, and the picture cache.
class Context : public TSingleton<Context> {
public:
    // Looks the country up, once per run. `callback` runs if there is one.
    static void Init(std::function<void()> callback = {});
    // NONE until a lookup has succeeded, in this run or an earlier one.
    static Country CountryCode();

    // Empty before the first login.
    static std::optional<PlayerProfile>& CurrentUserPlayfabProfile() { return Instance().playfabProfile; }
    // A room that the duel lobby joins when it opens, and then clears.
    static std::string& RoomName() { return Instance().roomName; }

    // Downloads a PNG or JPEG through a file cache, in which `fileID` names it. `onPicture` isn't called after a failure.
    // Stopping the coroutine cancels the download. Never pass an address that came from another player.
    //
    //     StartCoroutine(Context::DownloadOrCache(url, url, [this](auto picture) { icon->SetTexture(picture); }));
    using OnPicture = std::function<void(std::shared_ptr<const Texture>)>;
    static Coroutine DownloadOrCache(std::string url, std::string fileID, OnPicture onPicture);

private:
    bool isInit = false;
    Country countryCode = Country::NONE;
    std::optional<PlayerProfile> playfabProfile;
    std::string roomName;
    PROPERTIES(TSingleton<Context>)
};
