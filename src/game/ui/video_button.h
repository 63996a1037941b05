#pragma once

#include "game/core/ui_localization.h"
#include "game/services/monetization/ads_manager.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"

// Labels a button that plays a rewarded video, or says that there is no connection. Returns whether there is one.
inline bool LabelVideoButton(const Button& button, const char* textKey) {
    bool isReady = AdsManager::IsNetworkAvailable();
    button.GetNode()->Child("Icon")->SetActive(isReady);
    button.GetNode()->Child("Text")->Get<Text>()->text = Translate(isReady ? textKey : "btn_ads_noconnection");
    return isReady;
}
