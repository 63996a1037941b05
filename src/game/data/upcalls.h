#pragma once

#include <memory>

#include "game/core/upcall.h"

class QuestKeeper;

// What the data layer needs from higher layers.
namespace upcall {

inline constinit Upcall<bool()> isShowingAd;
inline constinit Upcall<bool()> isAdNetworkAvailable;
inline constinit Upcall<std::shared_ptr<QuestKeeper>()> loadQuests;
inline constinit Upcall<void()> countUpgradeForQuests;   // of a ship or drone

}   // namespace upcall
