#include "game/screens/rewards/popup_rewards_received.h"

#include "game/core/out_game_sound.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/ui/screen_preview.h"
#include "platform/ui/layout_group.h"

constexpr float popTime = 0.3f, popInterval = 0.1f;   // s

void PopupRewardsReceived::Open(const std::vector<UIReward>& rewards, int maxInOneRow) {
    PopupRewardsReceived* popup = rewards.empty() ? nullptr : OpenPopup();
    if (!popup) return;
    popup->cells->Get<Grid>()->columns = std::ssize(rewards) > maxInOneRow && rewards.size() < 7 ? 3 : maxInOneRow;
    float delay = 0;
    for (RewardCell* cell : RewardCell::Fill(*popup->cells, rewards)) {
        cell->GetNode()->SetLocalScale(0.0f);
        TweenLocalScale(cell->GetNode(), 1.1f, popTime, {.ease = Ease::OutBack, .delay = delay += popInterval});
    }
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClaimGem();
}

COMPONENT(PopupRewardsReceived)

static const Node* PreviewReceived() {
    using enum ITEM_NAME;
    PopupRewardsReceived::Open(
        {{CRYSTAL_SMALL_AMOUNT, 18}, {SPITFIRE_PIECES, 6}, {GOLD_SMALL_AMOUNT, 40000}, {DAMAGE_BOOST, 3}});
    return PopupRewardsReceived::Instance()->GetNode();
}

SCREEN_PREVIEW(.name = "received", .open = PreviewReceived, .settleTime = 0.8f)
