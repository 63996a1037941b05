// The first leaderboard screen, which loads page by page. The home screen opens LeaderboardController instead.

#include "game/screens/social/player_name.h"
#include "game/services/online/avatar.h"
#include "game/services/online/flag_manager.h"
#include "game/services/online/legacy_messages.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/scroll_view.h"

class MyLeaderboardEntry : public Component {
public:
    void Show(const protocol::BoardEntry& entry) {
        userPositionText->text = std::to_string(int64_t{entry.position} + 1);
        if (entry.position >= 0 && entry.position < std::ssize(medalColors))
            userPositionBox->color = medalColors[static_cast<size_t>(entry.position)];
        userNameText->text = ShownName(entry.profile.name);
        userScoreText->text = std::to_string(entry.value);
        ShowAvatar(*userPictureImage, entry.profile.avatar);
        FlagManager::Instance().ShowCountryFlag(*imgFlat, entry.profile.country);
    }

private:
    Sprite *userPictureImage = nullptr, *userPositionBox = nullptr, *imgFlat = nullptr;
    Text *userPositionText = nullptr, *userNameText = nullptr, *userScoreText = nullptr;
    std::vector<Color> medalColors;   // gold, silver, bronze
    PROPERTIES(Component, userPictureImage, userPositionBox, imgFlat, userPositionText, userNameText, userScoreText,
               medalColors)
};
COMPONENT(MyLeaderboardEntry)

class LeaderboardMenu : public Component {
public:
    void Start() override {
        scrollView->onScroll = [this] { OnScrollbarValueChanged(); };
        MyPlayFabManager::GetPositionLB(MyConstants::LeaderboardName, [self = Ref(this)](const auto& entry) {
            if (self) self->entryMe->Show(entry);
        });
        StartCoroutine(LoadFirstPage());
    }

    void OnFilterChanged(bool isFriendsOnly) {
        friendsOnly = isFriendsOnly;
        if (!MyPlayFabManager::IsLoggedOnPlayFab()) return;
        Node& rows = *scrollView->Content();
        for (size_t index = rows.ChildCount(); index-- > 0;) rows.Child(index)->Destroy();
        pages = {.generation = pages.generation + 1};
        GetLeaderboard();
    }

    void PostScore() { MyPlayFabManager::PostScore(protocol::Statistic::Campaign, 1000, true); }
    void Back() { Scene::LoadScene("StartingScene"); }
    void Share() { MyPlayFabManager::ShareOnFacebook(); }

private:
    Coroutine LoadFirstPage() {
        co_await Until{MyPlayFabManager::IsLoggedOnPlayFab};
        GetLeaderboard();
    }

    void OnScrollbarValueChanged() {
        if (scrollView->Offset() >= scrollView->MaxOffset()) GetLeaderboard();
    }

    void GetLeaderboard() {
        if (!pages.canLoadMore || std::exchange(pages.isLoading, true)) return;
        protocol::BoardPage page{MyConstants::LeaderboardName, pages.entries, maxResultsCount, friendsOnly};
        MyPlayFabManager::GetLeaderboard(page, [self = Ref(this), generation = pages.generation](const auto& response) {
            if (self && generation == self->pages.generation) self->GetLeaderboardCallback(response);
        });
    }

    void GetLeaderboardCallback(const Response<protocol::Board>& response) {
        pages.isLoading = false;
        if (response.error) return LogDebug("Cannot read the leaderboard: " + response.error->message);
        pages.canLoadMore = std::ssize(response.result.entries) >= maxResultsCount;
        for (const protocol::BoardEntry& entry : response.result.entries) {
            Instantiate(entryPrefab, scrollView->Content())->Get<MyLeaderboardEntry>()->Show(entry);
            ++pages.entries;
        }
    }

    ScrollView* scrollView = nullptr;
    MyLeaderboardEntry* entryMe = nullptr;
    PrefabPath entryPrefab;
    int maxResultsCount = 20;   // on a page

    bool friendsOnly = false;
    struct {
        int generation = 0;   // answers for an earlier filter are dropped
        int entries = 0;
        bool canLoadMore = true, isLoading = false;
    } pages;
    METHODS(OnFilterChanged, PostScore, Back, Share)
    PROPERTIES(Component, scrollView, entryMe, entryPrefab, maxResultsCount)
};
COMPONENT(LeaderboardMenu)

SCREEN_PREVIEW(
        .name = "old_leaderboard", .open = [] { return PreviewPrefab("UI/Online/Legacy/LeaderboardMenu"); })
