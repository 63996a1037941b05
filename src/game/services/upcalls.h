#pragma once

#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "game/core/upcall.h"
#include "game/data/reward.h"
#include "game/services/online/save_compare.h"

struct AdsItem;
struct AdPicture;
class AdRotation;

// What the services need from higher layers.
namespace upcall {

// Does nothing in a scene without a UI canvas.
inline constinit Upcall<void(const std::string& message, float seconds)> showToast;
// A message that the player has to confirm.
inline constinit Upcall<void(const std::string& textKey)> showNotice;

// Answers true once a pilot account is linked, or false if the player closes the dialog.
inline constinit Upcall<void(std::function<void(bool)> done)> showPilotDialog;
// Answers true for the online save. If that can't be read, the question is a plain yes or no.
inline constinit Upcall<void(const SaveCompare& local, const std::optional<SaveCompare>& online,
                             std::function<void(bool)> answer)>
    chooseSave;
inline constinit Upcall<void()> restartScene;

inline constinit Upcall<std::string()> questJson;
// Loads the quests from that text, or starts them afresh if it is empty, and saves everything.
inline constinit Upcall<void(const std::string& json)> replaceQuests;

// The gold and the crystals that a search for a duel has charged, and returns if none begins.
inline constinit Upcall<std::pair<int, int>()> refundableFees;

// Adds a paid product to the save and returns its goods.
inline constinit Upcall<std::vector<UIReward>(const std::string& productId, const std::string& payload)> grantPurchase;
// The sandbox store's dialog and the trailer's screen, whose node is returned. Neither answers after a scene change.
inline constinit Upcall<void(const std::string& productId, std::optional<int> walletCents,
                             std::function<void(bool isConfirmed)>)>
    askTestPurchase;
inline constinit Upcall<Node*(std::function<void(bool watched)>)> showTrailerAd;

// The views of the house ads. Opening an interstitial closes the one on screen.
inline constinit Upcall<void(const AdsItem&, const AdPicture& banner, const AdPicture& icon,
                             std::function<void()> onClosed)>
    showImageAd;
inline constinit Upcall<void(const AdsItem&, const std::string& video, const AdPicture& icon,
                             std::function<void()> onClosed)>
    showVideoAd;
inline constinit Upcall<void(const AdRotation& games)> initFloatAd;
inline constinit Upcall<void(Vec2 position, Vec2 size, float rotation)> showFloatAd;
inline constinit Upcall<void()> hideFloatAd;

}   // namespace upcall
