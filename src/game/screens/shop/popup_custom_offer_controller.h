#pragma once

#include <string>
#include <vector>

enum class ScreenOffer { START, DEFEAT, BACK_TO_MAIN_MENU };

// Limited-time offers. Not implemented yet.
class PopupCustomOfferController {
public:
    static std::vector<std::string> GetListItemCanOffer(ScreenOffer) { return {}; }
    static void ShowPopupCustomOffer(ScreenOffer) {}
};
