#pragma once

#include <string>
#include <vector>

enum class ScreenOffer { START, DEFEAT, BACK_TO_MAIN_MENU };

// Packs that are offered for a while. There are none yet.
class PopupCustomOfferController {
public:
    static std::vector<std::string> GetListItemCanOffer(ScreenOffer) { return {}; }
    static void ShowPopupCustomOffer(ScreenOffer) {}
};
