#pragma once

#include <functional>
#include <vector>

#include "game/core/upcall.h"
#include "game/data/reward.h"

// What the services need from higher layers.
namespace upcall {

// Does nothing in a scene without a UI canvas.
inline constinit Upcall<void(const std::string& message, float seconds)> showToast;

// Adds a paid product to the save and returns its goods.
inline constinit Upcall<std::vector<UIReward>(const std::string& productId, const std::string& payload)> grantPurchase;
// The sandbox store's dialog and the trailer's screen, whose node is returned. Neither answers after a scene change.
inline constinit Upcall<void(const std::string& productId, std::function<void(bool isConfirmed)>)> askTestPurchase;
inline constinit Upcall<Node*(std::function<void(bool watched)>)> showTrailerAd;

}   // namespace upcall
