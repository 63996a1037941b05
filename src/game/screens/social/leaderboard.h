#pragma once

#include "game/core/singleton.h"
#include "game/services/online/leaderboard_static.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// Opens and closes the campaign leaderboard, a screen below the navigator.
class CreateLeaderboard : public CreateInstance<CreateLeaderboard> {
public:
    void Init();
    void CloseBoard();
    bool IsActive() const;
};

// One row of the leaderboard. A tap opens the player's profile.
class ItemLeaderboard : public Component {
public:
    void LoadViewUserProfile(const UserProfile& profile, bool isMine);
    void ShowUserInfoOther();

private:
    struct Medal {
        SpriteName picture;
        Color nameColor;
        RECORD(picture, nameColor)
    };

    Sprite *medal = nullptr, *avatar = nullptr, *flag = nullptr;
    Node *highlight = nullptr, *rankBox = nullptr;
    Text *rank = nullptr, *name = nullptr, *level = nullptr, *stars = nullptr, *endless = nullptr, *hardLevel = nullptr;
    std::vector<Medal> medals;   // from the first place on
    Color nameColor;

    std::optional<UserProfile> userProfile;
    METHODS(ShowUserInfoOther)
    PROPERTIES(Component, medal, avatar, flag, highlight, rankBox, rank, name, level, stars, endless, hardLevel, medals,
               nameColor)
};
