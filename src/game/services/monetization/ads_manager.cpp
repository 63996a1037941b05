#include "game/services/monetization/ads_manager.h"

#include "game/data/upcalls.h"

BIND_UPCALL(isShowingAd, AdsManager::ShowingAds)
BIND_UPCALL(isAdNetworkAvailable, AdsManager::IsNetworkAvailable)
