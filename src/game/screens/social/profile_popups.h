#pragma once

#include "game/services/online/leaderboard_static.h"
#include "game/ui/popup_creator.h"
#include "game/ui/singleton_layer.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// The body of both profile popups: picture, records, training and ships. A profile without ships gets the short form.
class ProfileCard : public Component {
public:
    void Show(const UserProfile& profile);

private:
    void ShowTraining(const UserProfile& profile);
    void ShowShips(const UserProfile& profile);

    Sprite* avatarIcon = nullptr;
    Text *lb_campaign_stars = nullptr, *lb_campaign_max_level = nullptr;
    Text *lb_endless_highest_wave = nullptr, *lb_campaign_hard_level = nullptr;
    Node *details = nullptr, *training = nullptr;
    std::vector<Node*> shipRows;
    PROPERTIES(Component, avatarIcon, lb_campaign_stars, lb_campaign_max_level, lb_endless_highest_wave,
               lb_campaign_hard_level, details, training, shipRows)
};

// The player's own profile.
class PopupUserInfor : public SingletonLayer<PopupUserInfor> {
public:
    void Close_OnClick();
    bool OnBack() override;
    void OnEnable() override;

private:
    ProfileCard* card = nullptr;
    METHODS(Close_OnClick)
    PROPERTIES(SingletonLayer, card)
};

// Opens another player's profile.
class CreateUserInfoOther : public PopupCreator<CreateUserInfoOther> {
public:
    void Init(const UserProfile& profile);
};
