#include "game/screens/shop/loot_box_controller.h"

#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/hangar/craft.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/shop/popup_detail_box.h"
#include "game/screens/shop/popup_open_box.h"
#include "game/screens/shop/shop_screen.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/ads_manager.h"
#include "game/session/shop/loot_boxes.h"
#include "game/ui/screen_preview.h"
#include "game/ui/tut_focus_controller.h"
#include "game/ui/ui_tweens.h"
#include "game/ui/video_button.h"
#include "platform/graphics/group.h"
#include "platform/ui/layout.h"

namespace {

constexpr float selectedScale = 1.3f, otherScale = 0.8f, otherAlpha = 0.6f;
constexpr float selectTime = 0.2f;   // s

constexpr const char* boxNames[LootBoxes::typeCount] = {"txt_classic_box", "txt_valiant_box", "txt_spitfire_box",
                                                        "txt_redtail_box", "txt_fizard_box",  "txt_proximo_box",
                                                        "txt_tempest_box", "txt_corvus_box",  "txt_cryo_box"};

using Collector = AnalyticDataCollector;

}   // namespace

void LootBoxController::OnCreate() {
    TabScreen::OnCreate();
    for (int index = 0; index < LootBoxes::typeCount; ++index) {
        Node* page = Instantiate("UI/Shop/BoxPage", swipeBox->Content());
        page->GetInChildren<BoxView>()->ChangeViewBox(BOX_TYPE{index});
        page->Get<Button>()->onTap = [this, index] { SelectBox_OnClick(index); };
    }
    swipeBox->GetNode()->Get<Layout>()->UpdateLayout();
    swipeBox->onPageChange = [this](int page) {
        SelectBox_OnClick(page);
        PlayClick();
    };
}

void LootBoxController::OnEnable() {
    if (CheckLiveTime::IsWatchAdsGacha()) Save().SetViewedNotiAdsSupplyBox();
    CheckLiveTime::Instance().ShowNotiWatchAdsGacha();
    Collector::EnterGacha();
    AnalyticsManager::GachaEnter();
    SelectBox_OnClick(static_cast<int>(curBoxType));
}

void LootBoxController::Update() {
    if (std::exchange(Static::flags.isFreeClassicSupplyBoxFromNoti, false)) Save().AddFreeSupplyBox(1);
    const bool wasOffered = btnWatchAds->IsActive();
    UpdateButtons();
    if (!wasOffered) ReportOffer();
}

void LootBoxController::OnDisable() {
    TabScreen::OnDisable();
    Collector::ExitGacha();
    AnalyticsManager::GachaExit(Collector::GetTabDirectpoint(Collector::nextTab));
}

// Choosing a box

void LootBoxController::SelectBox_OnClick(int index) {
    if (index < 0 || index >= LootBoxes::typeCount) return;
    curBoxType = BOX_TYPE{index};
    txt_box_name->text = UILocalization::GetLocalizedValue(boxNames[index]);
    btnPreBox->SetActive(index > 0);
    btnNextBox->SetActive(index + 1 < LootBoxes::typeCount);
    swipeBox->ShowPage(index);
    for (int page = 0; page < LootBoxes::typeCount; ++page) {
        Node* box = swipeBox->Content()->Child(page)->Child("Stand");
        Tweens::StopAll(*box);
        TweenLocalScale(box, page == index ? selectedScale : otherScale, selectTime);
        TweenAlpha(box->Get<Group>(), page == index ? 1 : otherAlpha, selectTime);
    }
    ShowShip();
    UpdateButtons();
    ReportOffer();
}

void LootBoxController::ShowShip() {
    bool isShipBox = curBoxType != BOX_TYPE::CLASSIC_BOX;
    stand->SetPicture("Screens/Hangar/Parts/box_stand_" + StyleOf(curBoxType));
    questionMark->SetActive(!isShipBox);
    for (Node* node : {imgEpicFocus->GetNode(), itemFocus->GetNode(), hint->GetNode()}) node->SetActive(isShipBox);
    if (!isShipBox) return;
    Craft ship = Craft::Ship(LootBoxes::ShipOf(curBoxType));
    itemFocus->Show(ship.piece, 0);
    hint->ChangeText(ship.IsLastForm() ? "txt_tooltip_max_evolve" : "txt_box_hint");
    imgEpicFocus->SetPicture(ship.portraits.front());
    Pop(imgEpicFocus->GetNode(), 0.6f, selectTime);
    Blink(imgEpicFocus, selectTime);
}

// The gold button is the free way to a box if there is one, and otherwise the five boxes.
void LootBoxController::UpdateButtons() {
    bool isClassic = curBoxType == BOX_TYPE::CLASSIC_BOX;
    bool isVideo = isClassic && LootBoxes::IsVideoOffered();
    bool isOneBest = isVideo || (LootBoxes::IsFree(curBoxType, 1) && !LootBoxes::IsFree(curBoxType, 5));
    btnWatchAds->SetActive(isVideo);
    LabelVideoButton(*btnWatchAds->Get<Button>(), "btn_reviveads");
    btnOpen1Box->GetNode()->SetActive(!isVideo);
    btnOpen1Box->Show(curBoxType);
    btnOpen5Box->Show(curBoxType);
    btnOpen1Box->SetPrimary(isOneBest);
    btnOpen5Box->SetPrimary(!isOneBest);

    std::optional<int> wait = LootBoxes::TimeUntilVideo();
    txt_remain_free_time->GetNode()->Parent()->SetActive(wait.has_value());
    txt_remain_free_time->text = Static::FormatTimeLong(wait.value_or(0));
}

void LootBoxController::ReportOffer() {
    if (btnWatchAds->IsActive()) AnalyticsManager::ShowAdsGacha();
}

// The buttons

void LootBoxController::OpenBoxes(int count) {
    if (PopupOpenBox::IsOpen()) return;
    if (!LootBoxes::CanAfford(curBoxType, count))
        return ShopCrystalSupplyController::OfferPacks(ItemSupplyTypeCurrency::Crystal);
    std::vector<UIReward> rewards = LootBoxes::Open(curBoxType, count);
    if (rewards.empty()) return;
    ReportOffer();
    TutFocusController::Complete(TutorialData::Gacha);
    PopupOpenBox::Open(rewards, curBoxType, [this](int next) { OpenBoxes(next); });
}

void LootBoxController::OpenBoxWatchAds_OnClick() {
    AnalyticsManager::ShowAdsGachaClick();
    AdsManager::ShowRewardVideoAds([](bool watched) {
        if (watched) LootBoxes::ClaimForVideo();
    });
}

void LootBoxController::ShowDetail_OnClick() { PopupDetailBoxController::ShowDetailBox(curBoxType); }

COMPONENT(LootBoxController)

static const Node* PreviewLoot(BOX_TYPE box) {
    UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_GACHA);
    LootBoxController::Instance()->SelectBox_OnClick(static_cast<int>(box));
    return LootBoxController::Instance()->GetNode();
}

static const Node* PreviewClassicBox() { return PreviewLoot(BOX_TYPE::CLASSIC_BOX); }

static void UseFreeBox() { Save().AddFreeSupplyBox(-Save().GetNumberSupplyBox()); }

static const Node* PreviewSpareBox() {
    while (!Craft::Ship(0).IsLastForm()) Save().EvolveShip(0);
    return PreviewLoot(BOX_TYPE::VALIANT_BOX);
}

static void WaitForVideo() {
    UseFreeBox();
    Save().SetTimeWatchAdsGacha();
}

SCREEN_PREVIEW(.name = "loot_free", .open = PreviewClassicBox)
SCREEN_PREVIEW(
        .name = "loot_many_free", .prepare = [] { Save().AddFreeSupplyBox(156); }, .open = PreviewClassicBox)
SCREEN_PREVIEW(.name = "loot_spare_box", .open = PreviewSpareBox)
SCREEN_PREVIEW(.name = "loot_video", .prepare = UseFreeBox, .open = PreviewClassicBox)
SCREEN_PREVIEW(.name = "loot_waiting", .prepare = WaitForVideo, .open = PreviewClassicBox)
SCREEN_PREVIEW(
        .name = "loot_ship_box", .prepare = WaitForVideo, .open = [] { return PreviewLoot(BOX_TYPE::PROXIMO_BOX); })
