#pragma once

#include "game/core/localized_text.h"
#include "game/data/names.h"
#include "game/ui/singleton_layer.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"

// The home screen: the selected ship, the game modes and current offers.
class UIHomeController : public SingletonLayer<UIHomeController> {
public:
    void OnClickUIHome();
    void Endless_OnClick();
    void OnClickPvP();
    void OnClickSetting();
    void SaveFbOnClick();
    void OnClickSupport();
    void OnClickRestore();
    void LeaderBoardOnClick();
    void ChatOnClick();
    void ShowUserInfor();
    void ShowAnnounce_OnClick();
    void ShowPackOnClick();
    void ShowSupplyShop();
    void ShowShopToolTip();
    bool OnBack() override;
    bool HasRoomForCaption() const override { return true; }

    void OnEnable() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;

private:
    void ShowAccount();
    void SetPackInHome();
    void ShowPack();
    void ShowSupply();
    void Relabel();

    Sprite* img_cur_ship = nullptr;
    Node* pvpNeedsAccount = nullptr;
    Localization::LocalizedText* pvpNotice = nullptr;   // why duels are closed
    Node *btLoginFB = nullptr, *btLeaderboard = nullptr;

    Node *buttonPack = nullptr, *buttonComingsoon = nullptr, *buttonSupply = nullptr;
    Sprite *imgPack = nullptr, *imgSupplyShopInHome = nullptr;
    Text *textPack = nullptr, *textSale = nullptr;
    Text* textSupply = nullptr;   // names the item if there is no discount to show
    Node* adsSupply = nullptr;    // shown if the item is a reward for an ad
    TypeCrystalsPacks packInHome = TypeCrystalsPacks::None;
    ITEM_NAME itSupplyInHome = ITEM_NAME::NONE_ITEM;   // currently shown

    METHODS(OnClickUIHome, Endless_OnClick, OnClickPvP, OnClickSetting, SaveFbOnClick, OnClickSupport, OnClickRestore,
            LeaderBoardOnClick, ChatOnClick, ShowUserInfor, ShowAnnounce_OnClick, ShowPackOnClick, ShowSupplyShop,
            ShowShopToolTip)
    PROPERTIES(SingletonLayer, img_cur_ship, pvpNeedsAccount, pvpNotice, btLoginFB, btLeaderboard, buttonPack,
               buttonComingsoon, buttonSupply, imgPack, imgSupplyShopInHome, textPack, textSale, textSupply, adsSupply)
};
