#include "game/screens/shop/popup_confirm_bought.h"

#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/static.h"
#include "game/session/random_reward.h"
#include "game/ui/screen_preview.h"

void PopupConfirmBought::Open(const BoosterConfig& booster, std::function<void()> buy) {
    PopupConfirmBought* popup = OpenPopup();
    popup->callBack_Buy = std::move(buy);
    popup->txt_name_item->text = UILocalization::GetLocalizedValue(booster.name);
    const ITEM_NAME item = ItemOf(booster.type);
    popup->txt_desc_item->text = Translate(Static::GetTooltipTextby(item));
    popup->cell->Show({item, 1});
    popup->price->Show(ItemSupplyTypeCurrency::Gold, static_cast<int>(booster.price));
}

void PopupConfirmBought::Buy_OnClick() {
    Close();
    if (auto buy = std::exchange(callBack_Buy, nullptr)) buy();
}

COMPONENT(PopupConfirmBought)

static const Node* PreviewBooster() {
    PopupConfirmBought::Open(UIConfig::Instance().GetBoostConfig().GetListBooster().front(), {});
    return PopupConfirmBought::Instance()->GetNode();
}

SCREEN_PREVIEW(.name = "buy_booster", .open = PreviewBooster)
