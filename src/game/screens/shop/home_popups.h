#pragma once

#include "game/data/static.h"

// Placeholders for the shop popups that the home screen shows in sequence. They have no UI yet, so the sequence just advances
// `indexShowPopupOnHome`, the current step of that sequence.

// The daily gift.
class PopupDailyGift {
public:
    // Returns false if it can't be shown. Collecting the gift calls `onClaimed` or, without one, removes the login quest.
    static bool Open(const std::function<void()>& /*onClaimed*/ = {}) { return false; }
};

// The trading licence's daily reward.
class TradingLicensePopup {
public:
    static void Open() { Static::flags.indexShowPopupOnHome = 2; }
};
