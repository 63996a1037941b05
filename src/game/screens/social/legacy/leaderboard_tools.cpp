// Components that a developer places in a scene by hand to try the leaderboards.

#include "game/screens/social/leaderboard.h"
#include "game/services/online/context.h"
#include "game/services/online/legacy_messages.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/sprite.h"
#include "platform/net/web.h"
#include "platform/ui/input_field.h"

// The moderation tool of the first game server. With that server gone, it only logs its requests.
class LeaderboardManager : public Component {
public:
    void PetchOnClick() {
        LogDebug(WriteRecord(ReadLeaderboardRequest{.id = "1", .size = 50, .country = inputField->Value()}).Write());
    }
    void BlockUser(std::string userId) { LogDebug(WriteRecord(::BlockUser{.userId = userId, .hack = true}).Write()); }

    // Keeps the pictures in memory.
    void LoadSpriteImageFromUrl(const std::string& url, Sprite* target) {
        if (!target || url.size() <= 2 || url.find(".gif") != std::string::npos) return;
        if (auto cached = avatarCache.find(url); cached != avatarCache.end()) return target->SetTexture(cached->second);
        if (!Web::HasNetwork()) return;
        StartCoroutine(Context::DownloadOrCache(url, url, [this, url, sprite = Ref(target)](auto picture) {
            if (avatarCache.size() < maxCachedPictures) avatarCache.emplace(url, picture);
            if (sprite) sprite->SetTexture(picture);
        }));
    }

private:
    static constexpr size_t maxCachedPictures = 1000;

    InputField* inputField = nullptr;
    std::map<std::string, std::shared_ptr<const Texture>> avatarCache;
    METHODS(PetchOnClick, BlockUser)
    PROPERTIES(Component, inputField)
};
COMPONENT(LeaderboardManager)

SCREEN_PREVIEW(
        .name = "leaderboard_tools", .open = [] { return PreviewPrefab("UI/Online/Legacy/LeaderboardTools"); })

// Opens the leaderboard by itself, and again each time it is removed.
class TestAdLeaderboardPopup : public Component {
public:
    void Start() override { CallLater("AddPopup", delay); }
    void AddPopup() { CreateLeaderboard::Instance().Init(); }
    void RemovePopup() {
        CreateLeaderboard::Instance().CloseBoard();
        CallLater("AddPopup", delay);
    }

private:
    static constexpr float delay = 2;   // s
    METHODS(AddPopup, RemovePopup)
    PROPERTIES(Component)
};
COMPONENT(TestAdLeaderboardPopup)
