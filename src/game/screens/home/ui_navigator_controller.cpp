#include "game/screens/home/ui_navigator_controller.h"

#include "game/core/event_dispatcher.h"
#include "game/core/out_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/duel/league/league_pages.h"
#include "game/screens/duel/tab_pvp_mode.h"
#include "game/screens/hangar/ui_upgrade_controller.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/map/tab_play_mode.h"
#include "game/screens/quests/quest_screen.h"
#include "game/screens/rewards/popup_rewards_received.h"
#include "game/screens/settings/ui_setting_controller.h"
#include "game/screens/shop/loot_box_controller.h"
#include "game/screens/shop/popup_custom_offer_controller.h"
#include "game/screens/shop/popup_daily_gift.h"
#include "game/screens/shop/shop_screen.h"
#include "game/screens/shop/trading_license_popup.h"
#include "game/screens/social/leaderboard.h"
#include "game/screens/social/profile_popups.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/purchaser.h"
#include "game/services/online/avatar.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/session/quests/quest_keeper.h"
#include "game/session/shop/offers.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/tooltips.h"
#include "platform/ui/layout.h"

namespace {

// Returns null for a tab without a screen.
BaseLayer* ScreenOf(TAB_TYPE tab) {
    switch (tab) {
        case TAB_TYPE::TAB_PLAY: return UIHomeController::GetInstance();
        case TAB_TYPE::TAB_UPGRADE: return UIUpgradeController::GetInstance();
        case TAB_TYPE::TAB_QUEST: return IQuestMNG::GetInstance();
        case TAB_TYPE::TAB_SHOP: return ShopCrystalSupplyController::GetInstance();
        case TAB_TYPE::TAB_GACHA: return LootBoxController::GetInstance();
        default: return nullptr;
    }
}

}   // namespace

void TabButton::SetLocked(bool value) {
    notActive = value;
    if (lock) lock->SetActive(value);
    if (icon) icon->alpha = value ? 0.55f : 1;
}

void TabButton::SetBadge(bool value) {
    if (badge) badge->SetActive(value && !notActive);
}

void UINavigatorController::OnCreate() {
    SceneSingleton::OnCreate();
    RegisterListener(*this, EventID::UpdateGoldAndRuby, &UINavigatorController::UpdateUI);
    RegisterListener(*this, EventID::HasFinishQuest, &UINavigatorController::NotiFinishQuest);
    RegisterListener(*this, EventID::NOTI_CAN_EVOLVE, &UINavigatorController::NotiCanEvolve);
    RegisterListener(*this, EventID::NOTI_FREE_SUPPLY_BOX, &UINavigatorController::NotiHasFreeSupplyBox);
    RegisterListener(*this, EventID::LoadAvatarDone, &UINavigatorController::ShowOwnAvatar);
}

void UINavigatorController::Start() {
    for (TabButton* tab : listTabs) {
        tab->GetToggle()->onChange = [this, tab](bool on) {
            if (on) SwitchTab_OnClick(*tab);
        };
    }
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundTrackHome();
    CheckTutorial();
    ShowOwnAvatar();
    ShowAddButtons(CheckLiveTime::IsUnlockProgression(UNLOCK_PROGRESS::UNLOCK_SHOP));
    UpdateUI();
    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    if (player.isAtLevelMap) SwitchToPlay(player.curModePlay, true);
    else ShowFirstTab();
    CheckLiveTime& timedChecks = CheckLiveTime::Instance();
    timedChecks.ShowNotiCanEvolve();
    timedChecks.ShowNotiFinishQuest();
    timedChecks.ShowNotiWatchAdsGacha();
}

// Tabs

TabButton* UINavigatorController::Find(TAB_TYPE type) const {
    auto found = std::find_if(listTabs.begin(), listTabs.end(), [&](TabButton* tab) { return tab->tabType == type; });
    return found == listTabs.end() ? nullptr : *found;
}

void UINavigatorController::SetBadge(TAB_TYPE type, bool value) {
    if (TabButton* tab = Find(type)) tab->SetBadge(value);
}

void UINavigatorController::SwitchTab(TAB_TYPE type) {
    if (TabButton* tab = Find(type)) SwitchTab_OnClick(*tab);
}

void UINavigatorController::ShowFirstTab() {
    TAB_TYPE tab = UIPlayerInfor::Instance()->curTab;
    AnalyticDataCollector::nextTab = tab;   // no tab was left, so this one is the last, too
    SwitchTab(tab);
}

void UINavigatorController::ShowTabSelected(const TabButton& selected) {
    for (TabButton* tab : listTabs) tab->GetToggle()->Set(tab == &selected);
}

void UINavigatorController::SwitchTab_OnClick(TabButton& tab) {
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
    if (tab.notActive) return RejectTab(tab);
    AnalyticDataCollector::lastTab = std::exchange(AnalyticDataCollector::nextTab, tab.tabType);
    BaseLayer* screen = ScreenOf(tab.tabType);   // a new one reports at once where the player came from
    if (!screen) return RejectTab(tab);
    UIPlayerInfor::Instance()->curTab = tab.tabType;
    ShowTabSelected(tab);
    SetHeaderDefault();
    screen->Show(LAYER_TYPE::BELOW_NAVIGATOR);
}

// Keeps the current tab, or opens home if there is none. A locked tab says when it opens.
void UINavigatorController::RejectTab(const TabButton& tab) {
    if (!LayerManager::Instance()->Top()) SwitchTab(TAB_TYPE::TAB_PLAY);
    else if (TabButton* selected = Find(UIPlayerInfor::Instance()->curTab)) ShowTabSelected(*selected);
    if (tab.notActive) ShowLockedToolTip(*tab.GetNode(), *tab.unlockedBy);
}

void UINavigatorController::CheckTutorial() {
    for (TabButton* tab : listTabs) {
        tab->SetLocked(tab->unlockedBy && !CheckLiveTime::IsUnlockProgression(*tab->unlockedBy));
    }
}

// The header

void UINavigatorController::SetHeaderDefault() {
    for (Node* button : {btnBack, goLeaderboard, goReward, goShopPvP}) button->SetActive(false);
    img_ava->SetActive(true);
}

void UINavigatorController::SetHeaderForLevelMap() {
    btnBack->SetActive(true);
    img_ava->SetActive(false);
}

void UINavigatorController::ShowOverlay(Node& overlay) {
    overlay.SetActive(true);
    img_ava->SetActive(false);
}

void UINavigatorController::HideLeaderboard() {
    SetHeaderDefault();
    CreateLeaderboard::Instance().CloseBoard();
    CreateLeaderboardPvP::Instance().CloseBoard();
}

void UINavigatorController::HideRankPvP() {
    SetHeaderDefault();
    CreateInstanceRewardPvP::Instance().CloseBoard();
}

void UINavigatorController::HideShopPvP() {
    SetHeaderDefault();
    CreateInstanceShopPvP::Instance().CloseBoard();
}

void UINavigatorController::ShowOwnAvatar() { SetAvatar(MyPlayFabManager::FacebookUserId()); }

void UINavigatorController::SetAvatar(const std::string& pilotId) {
    constexpr size_t shortestId = 6;
    ShowAvatar(*avatarPicture, pilotId.size() < shortestId ? "" : MyPlayFabManager::AvatarURL(), true);
}

void UINavigatorController::UpdateUI() {
    DataKeeper& keeper = Save();
    goldCounter->Show(keeper.Gold());
    crystalCounter->Show(keeper.Crystal());
}

// The add buttons are hidden until the shop is unlocked.
void UINavigatorController::ShowAddButtons(bool value) {
    constexpr float marginWithButton = 72, marginWithoutButton = 24;   // right margin of the number
    const std::pair<Button*, const char*> counters[] = {{btnAddGold, "gold"}, {btnAddRuby, "crystal"}};
    for (auto [button, name] : counters) {
        button->SetInteractable(value);
        button->GetNode()->Get<Sprite>()->SetPicture("Menu/Parts/counter_" + std::string(name) +
                                                     (value ? "" : "_plain"));
        button->GetNode()->Child("Text")->Get<Layout>()->right = value ? marginWithButton : marginWithoutButton;
    }
}

void UINavigatorController::ShowPlayerInfor_OnClick() {
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
    PopupUserInfor::OpenPopup();
}

void UINavigatorController::OnClickRestore() {
    CreateToastMessage& toast = CreateToastMessage::Instance();
    const std::optional<int> restored = Purchaser::Instance().RestorePurchases();
    if (!restored) toast.ShowMessage("txt_no_store", 2.5f);
    else if (*restored == 0) toast.ShowMessage("txt_nothing_to_restore", 2.5f, ToastKind::Info);
    else toast.ShowMessage("txt_purchases_restored", 2.5f, ToastKind::Success);
}

void UINavigatorController::Setting_OnClick() {
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
    UISettingController::OpenPopup();
}

void UINavigatorController::AddGold_OnClick() { ShopCrystalSupplyController::Open(ShopPage::Supplies); }
void UINavigatorController::AddRuby_OnClick() { ShopCrystalSupplyController::Open(ShopPage::Packs); }

// Popups on entering the home screen

void UINavigatorController::BeginPopups() {
    Static::flags.indexShowPopupOnHome = 0;
    // The upgrade tutorial takes priority.
    if (CheckLiveTime::isDailyGiftShowed || CheckLiveTime::IsShowTutProgression(UNLOCK_PROGRESS::UNLOCK_UPGRADESHIP)) {
        return;
    }
    CheckLiveTime::isDailyGiftShowed = true;
    // Chosen now, because a card that comes later would push the other one aside.
    if (Static::flags.typePackInHome == TypeCrystalsPacks::None) Offers::SelectPackInHomeDefault();
    if (Quests().isHasDailyGift) LayerManager::Instance()->StartCoroutine(ShowPopupDailyGift());
    else Static::flags.indexShowPopupOnHome = 1;
}

// Lets the player see the home screen first. Runs on the layer manager, as this node is inactive while duellists meet.
Coroutine UINavigatorController::AwaitPopup() {
    LayerManager::Instance()->isPopupDue = true;
    co_await Seconds(0.5f);
    co_await Until{[] { return !OnlineGameLobbyController::IsSearching(); }};   // one may have begun meanwhile
    LayerManager::Instance()->isPopupDue = false;
}

Coroutine UINavigatorController::ShowPopupDailyGift() {
    co_await AwaitPopup();
    int& step = Static::flags.indexShowPopupOnHome;
    if (!PopupDailyGift::Open() && step == 0) step = 1;
}

Coroutine UINavigatorController::ShowPopupRecevedTradingLicense() {
    co_await AwaitPopup();
    TradingLicensePopup::OpenPopup();
}

void UINavigatorController::Update() {
    if (OnlineGameLobbyController::IsSearching()) return;
    if (!std::exchange(havePopupsBegun, true)) BeginPopups();
    PopupRewardsReceived::Open(Purchaser::Instance().TakeUnannouncedGoods());
    if (Static::flags.isFreeClassicSupplyBoxFromNoti && !std::exchange(gachaIsActive, true)) QuickOpenGacha();
    int& step = Static::flags.indexShowPopupOnHome;
    bool& isAfterStart = Static::flags.canShowPopupCustomOfferSessionStart;
    bool& isAfterBattle = Static::flags.canShowPopupCustomOfferBackToMain;
    // The offer waits for the licence popup, which advances the step when it closes.
    if (step == 1 && !LayerManager::Instance()->isPopupDue && !TradingLicensePopup::IsOpen()) {
        if (Save().NumberDayBonusSubscriptionPack() < 1) step = 2;
        else LayerManager::Instance()->StartCoroutine(ShowPopupRecevedTradingLicense());
    }
    // In the same frame, or the player would glimpse what the offer covers.
    if (step == 2 && isAfterStart && !isAfterBattle) {
        isAfterStart = false;
        PopupCustomOfferController::ShowPopupCustomOffer(ScreenOffer::START);
    }
    if (std::exchange(isAfterBattle, false)) {
        PopupCustomOfferController::ShowPopupCustomOffer(ScreenOffer::BACK_TO_MAIN_MENU);
        step = 3;
    }
}

// The map

void UINavigatorController::SwitchToPlay(MODE_PLAY mode, bool isFromInGame) {
    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    if (player.curTab != TAB_TYPE::TAB_PLAY || isFromInGame) SelectPlayTab();
    SetHeaderForLevelMap();
    player.curModePlay = mode;
    if (TabPlayMode* map = TabPlayMode::GetInstance()) {
        map->Show(LAYER_TYPE::BELOW_NAVIGATOR);
        map->SwitchTab(mode);   // it may already be open on another page
    }
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
}

void UINavigatorController::SwitchToPlayPvP() {
    SelectPlayTab();
    SetHeaderDefault();
    UIPlayerInfor::Instance()->curModePlay = MODE_PLAY::PvP;
    if (TabPvPMode* duel = TabPvPMode::GetInstance()) duel->Show(LAYER_TYPE::BELOW_NAVIGATOR);
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
}

void UINavigatorController::SelectPlayTab() {
    UIPlayerInfor::Instance()->curTab = TAB_TYPE::TAB_PLAY;
    if (TabButton* tab = Find(TAB_TYPE::TAB_PLAY)) ShowTabSelected(*tab);
}

void UINavigatorController::BackMenu_OnClick() {
    AnalyticDataCollector::ExitMap();
    AnalyticsManager::ExitMap();
    SetHeaderDefault();
    UIPlayerInfor::Instance()->curModePlay = MODE_PLAY::HOME;
    UIPlayerInfor::Instance()->isAtLevelMap = false;
    if (UIHomeController* home = UIHomeController::GetInstance()) home->Show(LAYER_TYPE::BELOW_NAVIGATOR);
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
}

COMPONENT(TabButton)
COMPONENT(UINavigatorController)
