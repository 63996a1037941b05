#include "game/screens/shop/price_label.h"

#include "game/core/format_text.h"
#include "game/core/ui_localization.h"

void PriceLabel::Show(ItemSupplyTypeCurrency currency, int price, int oldPrice) {
    constexpr const char* icons[] = {"Menu/Icons/gold", "Menu/Icons/crystal", "Menu/Icons/advertisement"};
    bool isVideo = currency == ItemSupplyTypeCurrency::GoldAds;
    icon->SetPicture(icons[static_cast<size_t>(currency)]);
    amount->text = isVideo ? UILocalization::GetLocalizedValue("txt_watch_ads") : FormatAmount(price);
    if (!oldAmount) return;
    oldAmount->GetNode()->SetActive(!isVideo && oldPrice > price);
    oldAmount->text = FormatAmount(oldPrice);
}

COMPONENT(PriceLabel)
