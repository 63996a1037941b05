/*
 * Fills a cell with one item or a whole reward, and builds rows of such cells. The overload for a
 * UIReward runs the plain one first, which sets every part of the cell, and then replaces the
 * background and the amount text where the reward asks for it. The tooltip uses the item stored by
 * the latest Show.
 */
#include "game/screens/rewards/reward_cell.h"

#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/static.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/tooltips.h"

constexpr Color receivedTint{0.5f, 0.5f, 0.55f};

void ChangeSlotColor::UpdateImageSlotItem(ITEM_NAME item) {
    item_name = item;
    if (auto* sprite = GetNode()->Get<Sprite>())
        sprite->SetPicture(UIConfig::Instance().GetItemConfig().GetSpriteBgItem(item));
}

void RewardCell::Show(ITEM_NAME item, float amount, bool isReceived) {
    this->item = item;
    background->SetPicture(UIPlayerInfor::Instance()->GetSpBgItemPieceShipFromItem(item));
    background->color = isReceived ? receivedTint : Color{};
    icon->SetPicture(UIConfig::Instance().GetItemConfig().GetSpriteItemWithName(item));
    icon->alpha = isReceived ? 0.4f : 1;
    SetAmount(amount);
    amountText->alpha = isReceived ? 0.6f : 1;
    const bool isDronePart = item >= ITEM_NAME::FALCON_PART && item <= ITEM_NAME::HORNET_PART;
    // The range test relies on the drone parts standing side by side in ITEM_NAME. The mark is
    // left off when no amount is shown or the reward is already received.
    pieceMark->SetActive((Static::ItemNameIsShipParts(item) || isDronePart) && amount != 0 && !isReceived);
    tick->SetActive(isReceived);
}

void RewardCell::Show(const UIReward& reward) {
    Show(reward.itemReward, reward.sumReward);
    if (!reward.BGReward.empty()) background->SetPicture(reward.BGReward);
    // Must follow the plain Show, which has just decided on the mark. A marked piece keeps the
    // bare number from SetAmount.
    if (!pieceMark->IsActive())
        SetAmountText(Static::GetNumberItemNameFormatString(item, static_cast<int>(reward.sumReward)));
}

std::vector<RewardCell*> RewardCell::Fill(Node& row, std::span<const UIReward> rewards) {
    for (size_t index = 0; index < row.ChildCount(); ++index) row.Child(index)->Destroy();
    std::vector<RewardCell*> cells;
    for (const UIReward& reward : rewards) {
        cells.push_back(Instantiate("UI/Menu/RewardCell", &row)->Get<RewardCell>());
        cells.back()->Show(reward);
    }
    return cells;
}

// Only an exact 0 gives an empty text; other amounts are rounded, so 2.6 is passed on as 3.
void RewardCell::SetAmount(float amount) { amountText->text = amount != 0 ? FormatAmount(std::lrint(amount)) : ""; }

void RewardCell::ShowTooltip() { ShowToolTip(*GetNode(), Translate(Static::GetTooltipTextby(item)), tooltipTime); }

COMPONENT(ChangeSlotColor)   // dormant
COMPONENT(RewardCell)
