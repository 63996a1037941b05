#pragma once

#include "game/data/static.h"

// The shop's popups that the home screen brings up one after the other. There is none to show yet, so each is closed as
// soon as it is opened: `indexShowPopupOnHome` tells how far the home screen has come.

// The gift of the day.
class PopupDailyGift {
public:
    static void Open() { Static::indexShowPopupOnHome = 1; }
};

// What the trading licence brings each day.
class TradingLicensePopup {
public:
    static void Open() { Static::indexShowPopupOnHome = 2; }
};
