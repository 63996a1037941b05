#pragma once

#include "game/core/singleton.h"
#include "game/data/names.h"
#include "game/session/check_live_time.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/currency_counter.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/toggle.h"

// A button in the bottom tab bar.
class TabButton : public Component {
public:
    TAB_TYPE tabType = TAB_TYPE::TAB_PLAY;
    std::optional<UNLOCK_PROGRESS> unlockedBy;
    bool notActive = false;   // locked

    Toggle* GetToggle() const { return GetNode()->Get<Toggle>(); }
    void SetLocked(bool value);
    void SetBadge(bool value);   // shows or hides the notification badge

private:
    Optional<Node*> lock;
    Optional<Visual*> icon;
    Optional<Node*> badge;
    PROPERTIES(Component, tabType, unlockedBy, lock, icon, badge)
};

// The tab bar and the header with the currency counters, shared by all screens outside the battle.
class UINavigatorController : public SceneSingleton<UINavigatorController> {
public:
    void SwitchTab(TAB_TYPE type);
    void SwitchTab_OnClick(TabButton& tab);
    void ShowFirstTab();
    void QuickOpenGacha() { SwitchTab(TAB_TYPE::TAB_GACHA); }
    void ShowPackFromHomeOnClick() { SwitchTab(TAB_TYPE::TAB_SHOP); }

    // Opens the level map of a mode.
    void SwitchToPlay(MODE_PLAY mode, bool isFromInGame = false);
    void SwitchToPlayPvP();   // opens the duel tab
    void BackMenu_OnClick();

    void SetHeaderDefault();
    void SetHeaderForLevelMap();
    // Over the leaderboard, and the duel tab's rewards and shop, a back button replaces the avatar.
    void ShowHeaderLeaderboard() { ShowOverlay(*goLeaderboard); }
    void ShowHeaderReward() { ShowOverlay(*goReward); }
    void ShowHeaderShopPvP() { ShowOverlay(*goShopPvP); }
    void HideLeaderboard();
    void HideRankPvP();
    void HideShopPvP();
    // Shows the avatar of the pilot account with that id, or else the default one.
    void SetAvatar(const std::string& pilotId);

    void CheckTutorial();   // locks or unlocks the tabs

    void ShowPlayerInfor_OnClick();
    void Setting_OnClick();
    void OnClickRestore();
    void AddGold_OnClick();
    void AddRuby_OnClick();
    void UpdateUI();   // refreshes the currency counters

    void OnCreate() override;
    void Start() override;
    void Update() override;

private:
    TabButton* Find(TAB_TYPE type) const;
    void ShowTabSelected(const TabButton& selected);
    void SelectPlayTab();
    void RejectTab(const TabButton& tab);
    void SetBadge(TAB_TYPE type, bool value);
    void NotiFinishQuest(bool hasFinished) { SetBadge(TAB_TYPE::TAB_QUEST, hasFinished); }
    void NotiCanEvolve() { SetBadge(TAB_TYPE::TAB_UPGRADE, CheckLiveTime::canUnlockOrEvolve); }
    void NotiHasFreeSupplyBox(bool hasBox) { SetBadge(TAB_TYPE::TAB_GACHA, hasBox); }
    void ShowOverlay(Node& overlay);
    void ShowOwnAvatar();
    void ShowAddButtons(bool value);

    // Starts the popup sequence on entering the home screen: daily gift, licence reward, offer. If that begins with a
    // search for an opponent, the sequence follows it.
    void BeginPopups();
    static Coroutine AwaitPopup();
    static Coroutine ShowPopupDailyGift();
    static Coroutine ShowPopupRecevedTradingLicense();

    std::vector<TabButton*> listTabs;
    Node *img_ava = nullptr, *btnBack = nullptr;
    Node *goLeaderboard = nullptr, *goReward = nullptr, *goShopPvP = nullptr;
    Sprite* avatarPicture = nullptr;
    Button *btnAddGold = nullptr, *btnAddRuby = nullptr;
    CurrencyCounter *goldCounter = nullptr, *crystalCounter = nullptr;
    bool havePopupsBegun = false;
    bool gachaIsActive = false;   // opened because of a notification
    METHODS(BackMenu_OnClick, HideLeaderboard, HideRankPvP, HideShopPvP, ShowPlayerInfor_OnClick, Setting_OnClick,
            AddGold_OnClick, AddRuby_OnClick)
    PROPERTIES(SceneSingleton, listTabs, img_ava, avatarPicture, btnBack, goLeaderboard, goReward, goShopPvP,
               btnAddGold, btnAddRuby, goldCounter, crystalCounter)
};
