#pragma once

#include "game/data/static.h"

// Placeholders for the shop popups that the home screen shows in sequence. They have no UI yet, so each only advances
// `indexShowPopupOnHome`, the current step of that sequence.

// The daily gift.
class PopupDailyGift {
public:
    static void Open() { Static::flags.indexShowPopupOnHome = 1; }
};

// The trading licence's daily reward.
class TradingLicensePopup {
public:
    static void Open() { Static::flags.indexShowPopupOnHome = 2; }
};
