#include "game/screens/results/popup_die_count_down.h"

#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/event_dispatcher.h"
#include "game/core/in_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/monetization/ads_manager.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/shop/packs.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"
#include "game/ui/video_button.h"
#include "platform/graphics/window.h"

COMPONENT(PopupDieCountDown)

namespace {

constexpr float timeToDecide = 5;   // s
constexpr int dialSteps = 10, lateSteps = 3;

constexpr int lastFreeLevel = 4;   // up to this level the first revive is free
constexpr int tutorialLevel = 2;   // here all revives are free

const Color affordableColor{0.039f, 0.055f, 0.102f, 1}, unaffordableColor{0.75f, 0.09f, 0.16f, 1};

const ItemCrystalsPacksData& CrystalPack() { return *ItemCrystalsPacksData::Find("crystal_small_2"); }
GameController& Battle() { return *GameController::Instance(); }
int LevelNumber() { return UIPlayerInfor::Instance()->currentLevel; }
bool IsCampaign() { return !Battle().isEndless() && !Battle().isHardMode(); }

}   // namespace

void PopupDieCountDown::Init() {
    numberCrystalIap->text = "+" + FormatAmount(CrystalPack().Contents().front().sumReward);
    while (Node* cell = shipSelectContainer->Child(size_t{0})) {
        cell->SetParent(nullptr);
        cell->Destroy();
    }
    numRevive = 0;
    playableShipCount = 1;
    reviveSelectedShipId = -1;
}

void PopupDieCountDown::ShowPopupDieCountDown(bool increasePrice, bool isPurchase) {
    bool isHard = Battle().isHardMode();
    Open();
    chooseShipDialog->SetActive(isHard);
    canCountDown = !isPurchase && !isHard;
    timeCountDown = timeToDecide;
    dial->SetActive(canCountDown);
    ShowTime();
    txt_crystal->text = FormatAmount(Save().Crystal());
    txt_revive->text = std::to_string(Save().FreeRevive());

    if (increasePrice) reviveSelectedShipId = isHard ? -1 : 0;
    bool canRevive = !isHard || SetPopupSelectShip(increasePrice);
    btn_Revive->GetNode()->SetActive(canRevive);
    btBuyIap->GetNode()->SetActive(false);
    // Without a countdown the player needs another way out.
    btn_Surrender->GetNode()->SetActive(!canRevive || numRevive > 0 || !canCountDown);
    OfferVideo(canRevive && numRevive == 0);
    if (!canRevive) {
        lbl_revive_ask->text = UILocalization::GetLocalizedValue("lbl_revive_no_backup");
        return;
    }
    lbl_revive_ask->text = UILocalization::GetLocalizedValue(isHard ? "lbl_revive_ask_hard" : "lbl_revive_ask",
                                                             numRevive + 1, UINaviInGame::maxRevives);
    SetPrice();
    ShowPrice();
    SetButton();
}

// Price

// Costs 1, 2, 4... crystals. Free in the first levels, in a ship trial or with a free revive.
void PopupDieCountDown::SetPrice() {
    useFreeRevive = false;
    priceRevive = 0;
    if (Battle().isTestShip()) return;
    bool isFreeLevel = numRevive == 0 ? LevelNumber() <= lastFreeLevel : LevelNumber() == tutorialLevel;
    if (IsCampaign() && isFreeLevel) return;
    useFreeRevive = Save().FreeRevive() > 0;
    if (!useFreeRevive) priceRevive = static_cast<float>(1 << numRevive);
}

void PopupDieCountDown::ShowPrice() {
    bool canAfford = priceRevive <= static_cast<float>(Save().Crystal());
    lb_price_revive->text = std::to_string(static_cast<int>(priceRevive));
    lb_price_revive->color = canAfford ? affordableColor : unaffordableColor;
    btBuyIap->GetNode()->SetActive(!canAfford);
    priceIap->text = Purchaser::GetPriceLocalProduct(CrystalPack().mProductId);
    priceLabel->SetActive(priceRevive > 0);
    ticketLabel->SetActive(useFreeRevive);
    freeLabel->SetActive(priceRevive == 0 && !useFreeRevive);
}

void PopupDieCountDown::OfferVideo(bool isFirst) {
    btn_ReviveAds->GetNode()->SetActive(isFirst);
    bool isReady = LabelVideoButton(*btn_ReviveAds, "btn_reviveads");
    if (isFirst && isReady) AnalyticsManager::ShowAdsRevive(LevelNumber());
}

void PopupDieCountDown::SetButton() {
    bool isSelected = reviveSelectedShipId >= 0;
    btn_Revive->SetInteractable(isSelected && priceRevive <= static_cast<float>(Save().Crystal()));
    btn_ReviveAds->SetInteractable(isSelected && AdsManager::IsNetworkAvailable());
}

// Countdown

void PopupDieCountDown::Update() {
    if (!IsOpen() || !canCountDown) return;
    timeCountDown -= Time::RealDelta();
    ShowTime();
    if (timeCountDown <= 0) EndBattle();
}

// While the store or a video has the player's attention. They may never answer, so there has to be another way out.
void PopupDieCountDown::StopCountDown() {
    canCountDown = false;
    dial->SetActive(false);
    btn_Surrender->GetNode()->SetActive(true);
}

void PopupDieCountDown::ShowTime() {
    lb_countDown->text = FormatText("[{0}]", {static_cast<int>(std::nearbyint(std::max(timeCountDown, 0.0f)))});
    float steps = std::ceil(timeCountDown / timeToDecide * dialSteps);
    bool isLate = steps <= lateSteps;
    dialFill->fillAmount = isLate ? 0 : steps / dialSteps;
    dialFillLate->fillAmount = isLate ? steps / dialSteps : 0;
}

// Reviving

void PopupDieCountDown::CrystalRevive() {
    if (!IsOpen()) return;
    int price = static_cast<int>(priceRevive);
    UIPlayerInfor::Instance()->AddCrystal(-price);
    if (std::exchange(useFreeRevive, false)) Save().AddFreeRevive(-1);
    CompleteRevive(false, price);
}

void PopupDieCountDown::ReviveAds() {
    AnalyticsManager::ShowAdsReviveClick(LevelNumber());
    bool isShown = AdsManager::ShowRewardVideoAds([self = Ref(this)](bool watched) {
        if (!self || !self->IsOpen()) return;
        AnalyticsManager::ShowAdsReviveClickComplete();
        if (watched) self->CompleteRevive(true, 0);
        else self->EndBattle();
    });
    if (isShown) StopCountDown();
}

void PopupDieCountDown::CompleteRevive(bool byVideo, int price) {
    Window::KeepAwake(true);
    canCountDown = false;
    Close();
    Battle().ReviveShip();
    PostEvent(EventID::REVIVE_SHIP, false);
    --UINaviInGame::Instance()->reviveCount;
    ++numRevive;
    std::erase(shipPowerSortIds, Battle().playerShip->currentShipIndex);
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonRevive();
    if (Battle().isTestShip()) return;
    AnalyticInGame::Revive(byVideo, price);
    if (Battle().isHardMode()) AnalyticInGame::UseShip(numRevive + 1, Battle().playerShip->currentShipIndex);
    QuestDataCollection::Instance().UseRevive();
    if (!Battle().isEndless()) Battle().FailScoreRevive(price > 0, std::max(price, 1));
}

// Surrendering

void PopupDieCountDown::Surrender_OnClick() {
    if (!IsOpen()) return;
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonClick();
    EndBattle();
}

void PopupDieCountDown::EndBattle() {
    canCountDown = false;
    Close();
    Battle().LoseBattle(true);
}

// Buying crystals

void PopupDieCountDown::BuyCrystalOnclick() {
    auto purchased = [this](const std::vector<UIReward>&) {
        if (IsOpen()) ShowPopupDieCountDown(false, true);
    };
    auto failed = [this](PurchaseFailureReason) {
        if (IsOpen()) EndBattle();
    };
    if (CrystalPack().Buy({this, purchased, failed})) StopCountDown();
}

// Ship selection (hard mode)

bool PopupDieCountDown::SetPopupSelectShip(bool blockShip) {
    int lostShipId = Battle().playerShip->currentShipIndex;
    if (shipSelectContainer->ChildCount() == 0) CreateShipCells();
    if (blockShip) {
        if (Node* cell = Cell(lostShipId)) {
            cell->Get<Button>()->SetInteractable(false);
            cell->Child("Lost")->SetActive(true);
            cell->Child("Picked")->SetActive(false);
        }
        --playableShipCount;
    }
    if (!shipPowerSortIds.empty()) StartCoroutine(AutoSelectShip());
    return playableShipCount > 0;
}

void PopupDieCountDown::CreateShipCells() {
    const UpgradeConfig& config = UIConfig::Instance().GetUpgradeConfig();
    std::vector<ShipInfo> others;
    for (const ShipInfo& ship : Save().GetListShips()) {
        Node* cell = Instantiate("UI/Battle/ShipCell", shipSelectContainer);
        cell->name = std::to_string(ship.shipId);
        cell->Get<Sprite>()->SetPicture(config.GetBackgoundShipRarity(ship.shipId));
        cell->Child("Ship")->Get<Sprite>()->SetPicture(config.GetSpriteEvoleShip(ship.shipId, ship.evolve));
        cell->Child("Level")->Get<Text>()->text = UILocalization::GetLocalizedValue("txt_short_level", ship.level);
        cell->Get<Button>()->onTap = [this, id = ship.shipId] { SelectShip(id); };
        if (ship.shipId != Battle().playerShip->currentShipIndex) others.push_back(ship);
    }
    playableShipCount = static_cast<int>(Save().GetListShips().size());
    std::ranges::stable_sort(others, std::greater(), &ShipInfo::power);
    shipPowerSortIds.clear();
    for (const ShipInfo& ship : others) shipPowerSortIds.push_back(ship.shipId);
}

Coroutine PopupDieCountDown::AutoSelectShip() {
    co_await EndOfFrame();
    if (!shipPowerSortIds.empty()) SelectShip(shipPowerSortIds.front());
}

void PopupDieCountDown::SelectShip(int shipId) {
    Battle().playerShip->SwitchShip(shipId);
    reviveSelectedShipId = shipId;
    for (size_t index = 0; index < shipSelectContainer->ChildCount(); ++index) {
        Node* cell = shipSelectContainer->Child(index);
        cell->Child("Picked")->SetActive(cell->name == std::to_string(shipId));
    }
    SetButton();
}

static const Node* PreviewRevive() {
    UINaviInGame::Instance()->ShowPopupDieCownDown(0.6f);
    return Scene::Find("UICanvas")->Child("Revive");
}

SCREEN_PREVIEW(.name = "revive", .scene = "SceneInGame", .open = PreviewRevive)
