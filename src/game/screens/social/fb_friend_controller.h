#pragma once

#include "game/services/online/leaderboard_static.h"
#include "platform/graphics/sprite.h"

// A friend's picture. A tap opens their profile.
class FbFriendController : public Component {
public:
    void SetUserProfile(const UserProfile& profile);
    void AvatarOnclick();

private:
    Sprite* avatar_img = nullptr;
    std::optional<UserProfile> userProfile;
    METHODS(AvatarOnclick)
    PROPERTIES(Component, avatar_img)
};
