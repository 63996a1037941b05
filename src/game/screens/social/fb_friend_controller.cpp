#include "game/screens/social/fb_friend_controller.h"

#include "game/screens/social/profile_popups.h"
#include "game/services/online/avatar.h"

void FbFriendController::SetUserProfile(const UserProfile& profile) {
    userProfile = profile;
    ShowAvatar(*avatar_img, profile.avatar);
}

void FbFriendController::AvatarOnclick() {
    if (userProfile) CreateUserInfoOther::Instance().Init(*userProfile);
}

COMPONENT(FbFriendController)
