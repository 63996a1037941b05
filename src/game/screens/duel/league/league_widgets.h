#pragma once

#include "game/pvp/league.h"
#include "game/services/online/leaderboard_static.h"
#include "game/ui/back_handler.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/list.h"
#include "platform/ui/progress_bar.h"
#include "platform/ui/toggle.h"

// A page over the duel tab's entries. A back button, its own or the header's, and the back key close it.
class LeaguePage : public Component, public BackHandler {
public:
    void Close();
    bool OnBack() override;
    void OnDisable() override;   // leaving the tab closes it too

    METHODS(Close)
    PROPERTIES(Component)
};

// A step of the ladder: its cup and badge, and whichever of name, prizes and progress the prefab has room for.
class PvPRewardReview : public Component {
public:
    void ShowInfo(const DataRewardPvPInfo& step);
    void ShowStanding(int points);   // the step of that total, and how far along it is

private:
    Sprite *cupImage = nullptr, *rankImage = nullptr;
    Optional<Text*> rankText, goldText, gemText, pointsText, percentText;   // a prize's text hides with its parent
    Optional<ProgressBar*> apSlider;
    Tween progress;
    PROPERTIES(Component, cupImage, rankImage, rankText, goldText, gemText, pointsText, percentText, apSlider)
};

// A player on a league leaderboard.
class RankingCell : public Component {
public:
    void SetRankingData(const UserProfile& player);
    void ShowUserInfoOther();

private:
    Text *rankingNumber = nullptr, *usernameText = nullptr;
    Sprite *avatarImage = nullptr, *flagImage = nullptr;
    Node *topMark = nullptr, *ownMark = nullptr;
    PvPRewardReview* standing = nullptr;
    std::vector<Color> nameColors;   // by place; the last is for all others

    std::optional<UserProfile> shown;
    METHODS(ShowUserInfoOther)
    PROPERTIES(Component, rankingNumber, usernameText, avatarImage, flagImage, topMark, ownMark, standing, nameColors)
};

// The world's list and the one around the player, as two tabs above the player's own row.
class RankingBoard : public Component {
public:
    void Clear();   // both lists are loading
    void AppendWorld(const std::vector<UserProfile>& players);
    void SetAroundMe(std::vector<UserProfile> players);
    void ShowFailure() { hasFailed = true; }

    size_t WorldCount() const { return world ? world->size() : 0; }
    bool IsEndOfWorldInView() const;
    const UserProfile* OwnRow() const;   // null until the list around the player has it

    void GlobalOnClick();
    void CountryOnClick();

    void OnEnable() override;
    void Update() override;

private:
    using Rows = std::optional<std::vector<UserProfile>>;   // nullopt while loading
    const Rows& ShownRows() const { return worldTab->IsOn() ? world : aroundMe; }
    void Fill();

    Toggle* worldTab = nullptr;
    Text* aroundMeLabel = nullptr;
    List* list = nullptr;
    RankingCell* userCell = nullptr;
    Node *loading = nullptr, *failure = nullptr;

    Rows world, aroundMe;
    bool hasFailed = false;
    METHODS(GlobalOnClick, CountryOnClick)
    PROPERTIES(Component, worldTab, aroundMeLabel, list, userCell, loading, failure)
};
