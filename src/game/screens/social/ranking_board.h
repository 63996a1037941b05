#pragma once

#include "game/services/online/leaderboard_static.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/list.h"
#include "platform/ui/toggle.h"

// A player on a leaderboard. A tap opens their profile.
class LeaderboardRow : public Component {
public:
    void Show(UserProfile player, bool isMine);
    void ShowUserInfoOther();

protected:
    // The place and the figures of this kind of leaderboard.
    virtual void ShowDetails(const UserProfile& player) = 0;

    Text* name = nullptr;

private:
    Sprite *avatar = nullptr, *flag = nullptr;
    Node* highlight = nullptr;       // marks the player's own row
    std::vector<Color> nameColors;   // by place; the last is for all others
    std::optional<UserProfile> shown;

    METHODS(ShowUserInfoOther)
    PROPERTIES(Component, name, avatar, flag, highlight, nameColors)
};

// The world's list and the one around the player, as two tabs above the player's own row.
class RankingBoard : public Component {
public:
    void Clear();   // both lists are loading
    void AppendWorld(const std::vector<UserProfile>& players);
    void SetAroundMe(std::vector<UserProfile> players);   // also takes the own row from it
    void SetOwnRow(UserProfile player);
    void ShowFailure() { hasFailed = true; }

    size_t WorldCount() const { return world ? world->size() : 0; }
    bool IsEndOfWorldInView() const;
    const std::optional<UserProfile>& OwnRow() const { return own; }

    void GlobalOnClick();
    void CountryOnClick();

    void OnEnable() override;
    void Update() override;

private:
    using Rows = std::optional<std::vector<UserProfile>>;   // nullopt while loading
    const Rows& ShownRows() const { return worldTab->IsOn() ? world : aroundMe; }
    void Fill();
    void SwitchList(int firstRow);

    Toggle* worldTab = nullptr;
    Text* aroundMeLabel = nullptr;
    List* list = nullptr;
    FadingGroup* listFade = nullptr;
    LeaderboardRow* myRow = nullptr;
    Node *loading = nullptr, *failure = nullptr;
    Rows world, aroundMe;
    std::optional<UserProfile> own;
    int ownIndex = 0;   // in `aroundMe`
    bool hasFailed = false;

    METHODS(GlobalOnClick, CountryOnClick)
    PROPERTIES(Component, worldTab, aroundMeLabel, list, listFade, myRow, loading, failure)
};
