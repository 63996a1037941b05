#include "game/screens/shop/popup_detail_box.h"

#include "game/core/format_text.h"
#include "game/screens/hangar/craft.h"
#include "game/session/shop/loot_boxes.h"
#include "game/ui/screen_preview.h"

// At most two decimals.
static std::string PercentText(float percent) { return FormatText("{0} %", {std::round(percent * 100.0) / 100}); }

void PopupDetailBoxController::ShowDetailBox(BOX_TYPE box) {
    if (IsOpen()) return;
    OpenPopup();
    Instance()->Fill(box);
}

void PopupDetailBoxController::Fill(BOX_TYPE box) {
    LootTable table = LootBoxes::TableOf(box);
    float focusPercent = 0;
    for (const LootTable::Entry& entry : table.Entries()) {
        size_t rarity = entry.reward.itemType == ITEM_TYPE::OTHER ? 0 : static_cast<size_t>(entry.reward.itemType);
        Node* cell = Instantiate("UI/Shop/OddsCell", grids.at(rarity));
        cell->GetInChildren<RewardCell>()->Show(entry.reward);
        auto* chance = cell->Child("Chance")->Get<Text>();
        chance->text = PercentText(table.Percent(entry));
        if (!table.IsFocus(entry.reward)) continue;
        chance->color = focusChance->color;
        focusPercent += table.Percent(entry);
        cell->SetSiblingIndex(0);
    }
    focusO->SetActive(table.Focus().has_value());
    if (!table.Focus()) return;
    itemFocus->Show(table.Focus()->itemReward, 0);
    focusChance->text = PercentText(focusPercent);
    focusShip->SetPicture(Craft::Ship(LootBoxes::ShipOf(box)).portraits.front());
}

COMPONENT(PopupDetailBoxController)

static const Node* PreviewOdds() {
    PopupDetailBoxController::ShowDetailBox(BOX_TYPE::PROXIMO_BOX);
    return PopupDetailBoxController::Instance()->GetNode();
}

SCREEN_PREVIEW(.name = "loot_odds", .open = PreviewOdds)
