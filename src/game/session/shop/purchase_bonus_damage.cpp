#include "game/session/shop/purchase_bonus_damage.h"

#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/ui_player_infor.h"
#include "game/session/upcalls.h"

namespace {

constexpr float secondsPerPoint = 120;
constexpr float maxBonus = 30;   // percent

bool IsInBattle() { return UIPlayerInfor::Instance() && UIPlayerInfor::Instance()->isInGame(); }

}   // namespace

void PurchaseBonusDamage::AddStackByPurchase(int dollars) {
    stackCur = Save().GetStackPurchaseBonusDamage() + static_cast<float>(2 * dollars + 10);
    SaveStack();
}

void PurchaseBonusDamage::ChangeBuffDamage() {
    if (Static::flags.enble_buff_damage_purchase != 1 || !IsInBattle()) return;
    stackCur = std::min(Stack(), maxBonus);
    upcall::setShipDamageFactor(1 + stackCur / 100);
}

void PurchaseBonusDamage::CountStackPer1Second() {
    if (!IsInBattle() || Stack() == 0) return;
    stackCur = std::max(Stack() - 1 / secondsPerPoint, 0.0f);
    if (stackCur > 0 && std::floor(stackCur) == std::floor(stackOld)) return;
    stackOld = stackCur;
    Save().SetStackPurchaseBonusDamage(stackCur);
    ChangeBuffDamage();
}

void PurchaseBonusDamage::SaveStack() const {
    if (stackCur > 0) Save().SetStackPurchaseBonusDamage(stackCur);
}

float PurchaseBonusDamage::Stack() const { return stackCur > 0 ? stackCur : Save().GetStackPurchaseBonusDamage(); }

COMPONENT(PurchaseBonusDamage)
