#include "game/screens/shop/popup_custom_offer_controller.h"

#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/shop/offers.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"

void PopupCustomOfferController::ShowPopupCustomOffer(ScreenOffer screen) {
    const ItemCrystalsPacksData* pack = Offers::Choose(screen);
    if (!pack) return;
    PopupCustomOfferController* popup = OpenPopup();
    popup->card->Show(*pack);

    constexpr const char* directPoints[] = {"SESSION_START", "DEFEAT_SCREEN", "BACK_TO_MAIN_MENU"};
    AnalyticsManager::ShowButtonOffer(pack->mProductId);
    AnalyticsManager::ShowOfferDirectPoint(pack->mProductId, directPoints[static_cast<size_t>(screen)]);
}

void PopupCustomOfferController::ShowPopupConfirmBuyPack() {
    const std::string& productId = card->Pack()->mProductId;
    AnalyticsManager::ShowButtonOfferClick(productId);
    if (int level = UIPlayerInfor::Instance()->currentLevel; level > 0)
        AnalyticsManager::ShowOfferLastGameClickBuy(productId, level);
    Close();
    card->Confirm();
}

void PopupCustomOfferController::Update() {
    if (card->Pack() && !Offers::IsOnSale(*card->Pack())) Close();
}

COMPONENT(PopupCustomOfferController)

static const Node* PreviewOffer() {
    DataKeeper& save = Save();
    save.SetItemQuantity("VALIANT_PIECES", 30);
    save.CheckCanOfferEvolveRare(0);
    Static::flags.useCustomOffers = true;
    PopupCustomOfferController::ShowPopupCustomOffer(ScreenOffer::BACK_TO_MAIN_MENU);
    return PopupCustomOfferController::Instance()->GetNode();
}

SCREEN_PREVIEW(.name = "offer", .open = PreviewOffer)
