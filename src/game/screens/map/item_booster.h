#pragma once

#include "game/data/names.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

struct BoosterConfig;

// A booster that the player can equip for the next battle, or buy.
class ItemBooster : public Component {
public:
    void SelectItem();

    void Start() override;

private:
    const BoosterConfig& GetConfig() const;
    int GetSumBooster() const;
    void SwitchSelected();
    void Jump();
    void DoBought();
    void UpdateUI();

    BOOSTER_TYPE type = BOOSTER_TYPE::SHIELD;
    Sprite *img_slot_booster = nullptr, *img_booster = nullptr;
    Text *txt_sum_booster = nullptr, *txt_price_bought = nullptr;
    std::vector<Node*> txt_status_active;   // visible while the booster is selected
    Node *txt_status_inactive = nullptr, *g_bought = nullptr, *tooExpensive = nullptr;
    Tween hop;
    bool canActive = false, isActived = false, canBuy = false;
    METHODS(SelectItem)
    PROPERTIES(Component, type, img_slot_booster, img_booster, txt_sum_booster, txt_price_bought, txt_status_active,
               txt_status_inactive, g_bought, tooExpensive)
};
