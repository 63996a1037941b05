#include "game/screens/home/ui_home_controller.h"

#include "game/core/app_settings.h"
#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/save/supply_keeper.h"
#include "game/data/static.h"
#include "game/pvp/online_game_data.h"
#include "game/screens/hangar/create_select_ship_drone.h"
#include "game/screens/home/popup_announce.h"
#include "game/screens/home/quit_popup.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/settings/customer_support_controller.h"
#include "game/screens/social/chat_panel.h"
#include "game/screens/social/leaderboard.h"
#include "game/screens/social/service_notice.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/device/api_utils.h"
#include "game/services/monetization/ads_manager.h"
#include "game/services/online/b_main.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/session/check_live_time.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"
#include "game/ui/tooltips.h"
#include "platform/graphics/page_cache.h"

namespace {

struct PackDisplay {
    const char* label;
    const char* sprite;
};
const PackDisplay* DisplayOf(TypeCrystalsPacks pack) {
    using enum TypeCrystalsPacks;
    static const std::map<TypeCrystalsPacks, PackDisplay> displays{
        {StarterPack, {"txt_shop_starter_smallpack", "Menu/Offers/starter"}},
        {ReinforcementPack, {"txt_shop_reinforcement_smallpack", "Menu/Offers/reinforcement"}},
        {SubscriptionPack, {"txt_shop_trading_license_smallpack", "Menu/Offers/licence"}},
        {SurvivalKit, {"txt_shop_survival_kit_smallpack", "Menu/Offers/survival"}},
        {EnhancementPack, {"txt_shop_enhancement_smallpack", "Menu/Offers/enhancement"}},
        {BravePack, {"txt_shop_brave_smallpack", "Menu/Offers/brave"}},
        {EvolvePackRareShip, {"txt_shop_evolve_smallpack", "Menu/Offers/rare-evolve"}},
        {EvolvePackEpicShip, {"txt_shop_evolve_smallpack", "Menu/Offers/epic-evolve"}}};
    auto found = displays.find(pack);
    return found == displays.end() ? nullptr : &found->second;
}

constexpr int adSlotIndex = 5;   // in the supply shop

UINavigatorController& Navigator() { return *UINavigatorController::Instance(); }

}   // namespace

void UIHomeController::OnEnable() {
    AnalyticDataCollector::EnterHome();
    AnalyticsManager::EnterHome();
    img_cur_ship->SetPicture(CreateSelectShipDrone::SelectedShipSprite());
    UIPlayerInfor::Instance()->curModePlay = MODE_PLAY::HOME;
    CheckLiveTime::SetShownUnlocks();
    itSupplyInHome = ITEM_NAME::NONE_ITEM;
    SetPackInHome();
    ShowAccount();
}

void UIHomeController::Start() {
    PageCache::Prefetch({"Menu", "Shop", "Hangar", "Online", "Duel", "Screens.Hangar.Parts.bay"});
    for (EventID event : {EventID::LOGIN_FB_SUCCESS, EventID::LOGOUT_FB_SUCCESS, EventID::LoadAvatarDone})
        RegisterListener(*this, event, &UIHomeController::ShowAccount);
    RegisterListener(*this, EventID::CHANGE_LANG, &UIHomeController::Relabel);
    Static::flags.packInHomeclicked = false;
    SupplyKeeper::Instance().LoadContent();
    if (std::exchange(OnlineGameData::Instance().isClickFromPvP, false)) Navigator().SwitchToPlayPvP();
}

void UIHomeController::Update() {
    SetPackInHome();
    pvpNeedsAccount->SetActive(!MyPlayFabManager::IsLoggedOnPlayFab());
    if (pvpNeedsAccount->IsActive()) pvpNotice->ChangeText(ObstacleText(MyPlayFabManager::LoginObstacle()));
    btLeaderboard->SetActive(!LeaderboardStatic::Get(BoardKind::Global).records.empty());
}

void UIHomeController::OnDisable() {
    SingletonLayer::OnDisable();
    AnalyticDataCollector::ExitHome();
    AnalyticsManager::ExitHome(AnalyticDataCollector::GetTabDirectpoint(AnalyticDataCollector::nextTab));
}

// Game modes

void UIHomeController::OnClickUIHome() { Navigator().SwitchToPlay(MODE_PLAY::CAMPAIGN); }

void UIHomeController::Endless_OnClick() { Navigator().SwitchToPlay(MODE_PLAY::ENDLESS); }

void UIHomeController::OnClickPvP() {
    if (MyPlayFabManager::IsLoggedOnPlayFab()) Navigator().SwitchToPlayPvP();
    else SaveFbOnClick();
}

// Offers

void UIHomeController::Relabel() {
    packInHome = TypeCrystalsPacks::None;
    SetPackInHome();
    textSupply->text = ItemConfig::GetName(itSupplyInHome);
}

// Called every frame, because network availability can change.
void UIHomeController::SetPackInHome() {
    bool isShopOpen = CheckLiveTime::IsUnlockProgression(UNLOCK_PROGRESS::UNLOCK_SHOP);
    buttonComingsoon->SetActive(!isShopOpen);
    if (isShopOpen) {
        ShowPack();
        ShowSupply();
    } else {
        buttonPack->SetActive(false);
        buttonComingsoon->GetInChildren<Text>()->text = GetToolTipContentProgression(UNLOCK_PROGRESS::UNLOCK_SHOP);
    }
}

void UIHomeController::ShowPack() {
    const PackDisplay* display = DisplayOf(Static::flags.typePackInHome);
    buttonPack->SetActive(display);
    if (std::exchange(packInHome, Static::flags.typePackInHome) == Static::flags.typePackInHome || !display) return;
    imgPack->SetPicture(display->sprite);
    textPack->text = UILocalization::GetLocalizedValue(display->label);
}

void UIHomeController::ShowSupply() {
    ITEM_NAME item = Static::flags.itemNameSupplyInHome;
    bool isForAds = SupplyKeeper::Instance().indexItemSupplySlect == adSlotIndex;
    if (item == ITEM_NAME::NONE_ITEM || (isForAds && !AdsManager::IsNetworkAvailable())) {
        itSupplyInHome = ITEM_NAME::NONE_ITEM;
        buttonSupply->SetActive(false);
        return;
    }
    if (std::exchange(itSupplyInHome, item) == item) return;
    AnalyticsManager::SupplyShopShowButtonOffer();
    adsSupply->SetActive(isForAds);
    imgSupplyShopInHome->SetPicture(UIConfig::Instance().GetItemConfig().GetSpriteItemWithName(item));
    int sale = Static::flags.itemNameSupplyInHomeSale;
    textSale->GetNode()->Parent()->SetActive(sale >= 1);
    textSale->text = "-" + std::to_string(sale) + "%";
    textSupply->GetNode()->SetActive(sale < 1);
    textSupply->text = ItemConfig::GetName(item);
    buttonSupply->SetActive(true);
}

void UIHomeController::ShowPackOnClick() {
    Static::flags.packInHomeclicked = true;
    Navigator().ShowPackFromHomeOnClick();
}

void UIHomeController::ShowSupplyShop() {
    Static::flags.supplyShopInHomeclicked = true;
    Navigator().ShowPackFromHomeOnClick();
    AnalyticsManager::SupplyShopShowButtonOfferClick();
}

void UIHomeController::ShowShopToolTip() { ShowLockedToolTip(*buttonComingsoon, UNLOCK_PROGRESS::UNLOCK_SHOP); }

// The small buttons

void UIHomeController::OnClickSetting() { Navigator().Setting_OnClick(); }

void UIHomeController::SaveFbOnClick() { PopupConfirmSaveFb::OpenPopup(); }

// A battle or a new pilot account may also have changed what the leaderboards should show.
void UIHomeController::ShowAccount() {
    btLoginFB->SetActive(!MyPlayFabManager::IsLoggedOnFacebook());
    if (BMain::HasInstance()) BMain::Instance().RefreshIfChanged();
}

void UIHomeController::LeaderBoardOnClick() {
    Static::flags.canRequestLeaderBoard = true;
    CreateLeaderboard::Instance().Init();
    Navigator().ShowHeaderLeaderboard();
}

void UIHomeController::ChatOnClick() { Plumwing::Chat::ChatPanel::Instance()->ToggleChatPanel(); }

void UIHomeController::ShowUserInfor() { Navigator().ShowPlayerInfor_OnClick(); }

void UIHomeController::ShowAnnounce_OnClick() { PopupAnnounce::OpenPopup(); }

void UIHomeController::OnClickRestore() { Navigator().OnClickRestore(); }

// Without a mail program, a server's support form is the only way to write.
void UIHomeController::OnClickSupport() {
    const std::string& address = AppSettings::Instance().supportMail;
    if (OnlineService::IsLocal()) APIUtils::SendMail(address);
    else if (!APIUtils::OpenMail(address)) PopupContactUs::OpenPopup();
}

bool UIHomeController::OnBack() {
    QuitPopup::OpenPopup();
    return true;
}

COMPONENT(UIHomeController)

static void OfferPack() { Static::flags.typePackInHome = TypeCrystalsPacks::ReinforcementPack; }

static const Node* PreviewHome() {
    UINavigatorController::Instance()->BackMenu_OnClick();
    return LayerManager::Instance()->GetNode();
}

static const Node* PreviewSupply() {
    SupplyKeeper::Instance().indexItemSupplySlect = adSlotIndex;   // with the mark of a video
    Static::flags.itemNameSupplyInHome = ITEM_NAME::SHIELD_BOOST;
    Static::flags.itemNameSupplyInHomeSale = 0;
    return PreviewHome();
}

SCREEN_PREVIEW(.name = "home", .prepare = OfferPack, .open = PreviewHome)
SCREEN_PREVIEW(.name = "home_supply", .prepare = OfferPack, .open = PreviewSupply)
SCREEN_PREVIEW(.name = "home_early", .levelsWon = 0, .prepare = OfferPack, .open = PreviewHome)
