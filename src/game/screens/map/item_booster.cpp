#include "game/screens/map/item_booster.h"

#include "game/core/event_dispatcher.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/shop/popup_confirm_bought.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/popup_not_enought.h"

namespace {

// The save data's accessors for one booster type.
struct Accessors {
    int (DataKeeper::*count)() const;
    void (DataKeeper::*add)(int);
};
const Accessors& AccessorsOf(BOOSTER_TYPE type) {
    static const Accessors accessors[] = {{&DataKeeper::BoosterShieldCount, &DataKeeper::AddBoosterShield},
                                          {&DataKeeper::BoosterOverloadCount, &DataKeeper::AddBoosterOverload},
                                          {&DataKeeper::BoosterGunCount, &DataKeeper::AddBoosterGun}};
    return accessors[static_cast<size_t>(type)];
}

// After a battle the shop is in another scene.
void GoToShop() {
    if (UIPlayerInfor::Instance()->isInGame()) PopupLevelConfirm::GetInstance()->LeaveBattleFor(TAB_TYPE::TAB_SHOP);
    PopupLevelConfirm::Close();
    if (auto* menus = UINavigatorController::Instance()) menus->ShowPackFromHomeOnClick();
}

bool IsFirstOwned(BOOSTER_TYPE type) {
    for (BOOSTER_TYPE other : {BOOSTER_TYPE::GUN, BOOSTER_TYPE::OVERLOAD, BOOSTER_TYPE::SHIELD}) {
        if ((Save().*AccessorsOf(other).count)() > 0) return other == type;
    }
    return false;
}

// The tutorial's hand points at a booster until one is switched on, and then at the play button.
void SetActiveBoost(BOOSTER_TYPE type, bool isOn) {
    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    player.SetActiveBoost(type, isOn);
    const std::vector<TutorialData>& queue = Save().GetTutorialQueue();
    if (queue.empty() || queue.front() != TutorialData::Booster) return;
    bool isAnyOn = player.isShieldBoostActived || player.isOverloadBoostActived || player.isGunBoostActived;
    Save().SetTutorialStep(isAnyOn ? 1 : 0);
}

}   // namespace

const BoosterConfig& ItemBooster::GetConfig() const {
    return *UIConfig::Instance().GetBoostConfig().GetBoosterConfig(type);
}
int ItemBooster::GetSumBooster() const { return (Save().*AccessorsOf(type).count)(); }

void ItemBooster::Start() {
    RegisterListener(*this, EventID::UpdateGoldAndRuby, &ItemBooster::UpdateUI);
    const UIPlayerInfor& player = *UIPlayerInfor::Instance();
    isActived =
        std::ranges::count(player.listBoosterUsed, type) + std::ranges::count(player.listBoosterPreActived, type) > 0;
    UpdateUI();
    if (isActived) Jump();
    SetActiveBoost(type, isActived);
}

void ItemBooster::UpdateUI() {
    const BoosterConfig& config = GetConfig();
    int owned = GetSumBooster();
    canActive = owned >= 1;
    canBuy = !canActive && static_cast<double>(config.price) <= Save().Gold();
    isActived = isActived && canActive;
    g_bought->SetActive(!canActive);
    GetNode()->Child("TeachBooster")->SetActive(IsFirstOwned(type));
    txt_price_bought->text = std::to_string(static_cast<int>(config.price));
    txt_price_bought->color = canBuy ? Color{} : Color{0.9f, 0, 0};
    tooExpensive->SetActive(!canBuy);
    for (Node* part : txt_status_active) part->SetActive(isActived);
    txt_status_inactive->SetActive(canActive && !isActived);
    img_slot_booster->SetPicture(isActived   ? config.spSlotFill
                                 : canActive ? config.spSlotEmtry
                                             : "Menu/Parts/cell_empty");
    img_booster->SetPicture(isActived ? config.spFill : config.spEmtry);
    img_booster->alpha = canActive ? 1 : 0.5f;
    txt_sum_booster->text = "x" + std::to_string(isActived ? owned - 1 : owned);
}

void ItemBooster::SwitchSelected() {
    isActived = !isActived;
    if (isActived) Jump();
    UpdateUI();
    SetActiveBoost(type, isActived);
}

void ItemBooster::Jump() {
    constexpr float height = 6, duration = 0.08f;   // canvas units, s each way
    Node* slot = img_slot_booster->GetNode();
    if (hop.IsRunning()) return;
    hop = TweenLocalY(slot, slot->LocalPosition().y + height, duration,
                      {.loops = 2, .loop = Loop::PingPong, .realTime = true});
}

void ItemBooster::SelectItem() {
    if (canActive) return SwitchSelected();
    const BoosterConfig& config = GetConfig();
    if (!canBuy) {
        PopupNotEnought::Offer("txt_tooltip_not_enought_gold", "btn_gotoshop", GoToShop);
        return;
    }
    PopupConfirmBought::Open(config, [self = Ref(this)] {
        if (self) self->DoBought();
    });
}

void ItemBooster::DoBought() {
    if (!canBuy) return;
    (Save().*AccessorsOf(type).add)(1);
    UIPlayerInfor::Instance()->AddGold(-GetConfig().price);
    AnalyticDataCollector::SpentGold(Spent_gold::booster, static_cast<int>(GetConfig().price));
    if (!isActived) SwitchSelected();
}

COMPONENT(ItemBooster)
