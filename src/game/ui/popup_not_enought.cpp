/*
 * Tells the player that something is missing and offers a way to get it. Offer opens the popup,
 * sets the text with its icon, and adds the centre button unless the tab it leads to is still
 * locked. A button's action is kept in a slot until CloseAndRun closes the popup and runs it.
 */
#include "game/ui/popup_not_enought.h"

#include "game/core/ui_localization.h"
#include "game/session/check_live_time.h"
#include "game/ui/screen_preview.h"

// Whether the tab that the button leads to is still locked.
static bool IsLocked(const std::string& buttonKey) {
    static const std::map<std::string, UNLOCK_PROGRESS> tabs{{"btn_gotoshop", UNLOCK_PROGRESS::UNLOCK_SHOP},
                                                             {"btn_gotogacha", UNLOCK_PROGRESS::UNLOCK_GACHA}};
    // A key that isn't in the table counts as unlocked, so other buttons are offered without a
    // check.
    auto tab = tabs.find(buttonKey);
    return tab != tabs.end() && !CheckLiveTime::IsUnlockProgression(tab->second);
}

void PopupNotEnought::Offer(const std::string& contentKey, const std::string& buttonKey, Action action) {
    PopupNotEnought* popup = OpenPopup();
    if (!popup) return;
    popup->SetTextContent(contentKey);
    if (IsLocked(buttonKey)) {
        popup->txt_content->text += "\n" + UILocalization::GetLocalizedValue("txt_win_for_more");
        // Returns before the button gets a label or an action; a hint to win more levels stands in
        // for it.
        return;
    }
    popup->SetTextCenterButton(buttonKey);
    popup->SetActionCenterButton(std::move(action));
}

void PopupNotEnought::SetTextHeader(const std::string& text) { txt_title->text = text; }

void PopupNotEnought::SetTextContent(const std::string& key) {
    static const std::map<std::string, const char*> icons{
        {"txt_tooltip_not_enought_gold", "Menu/Items/GOLD_BIG_AMOUNT"},
        {"txt_tooltip_not_enought_crystal", "Menu/Items/CRYSTAL_MEDIUM_AMOUNT"},
        {"txt_tooltip_not_enought_piece", "Menu/Items/PIECE"}};
    txt_content->text = UILocalization::GetLocalizedValue(key);
    auto icon = icons.find(key);
    // A key without a picture of its own gets the warning icon.
    img_missing->SetPicture(icon == icons.end() ? "Menu/Icons/warning" : icon->second);
}

void PopupNotEnought::SetLabel(Button* button, const std::string& key) {
    button->GetNode()->GetInChildren<Text>()->text = UILocalization::GetLocalizedValue(key);
}

void PopupNotEnought::SetAction(Button* button, Action& slot, Action action) {
    slot = std::move(action);
    // Giving a button an action is also what shows it. Its row has to be active too, as a node
    // under an inactive parent stays hidden.
    button->GetNode()->SetActive(true);
    Node* row = button->GetNode()->Parent();
    row->SetActive(true);
}

void PopupNotEnought::CloseAndRun(Action& action) {
    if (!action) return;
    // Moved to a local first, because the slot belongs to the popup and may not outlive Dismiss.
    // Running the callback last lets it open another popup after this one has been dismissed. With
    // an empty action the popup stays open.
    Action callback = std::move(action);
    Dismiss();
    callback();
}

COMPONENT(PopupNotEnought)

static const Node* PreviewNotEnough() {
    // Offer fills only the centre button; the left and right ones are added by hand, so that the
    // preview shows all three.
    PopupNotEnought::Offer("txt_tooltip_not_enought_piece", "btn_gotogacha", [] {});
    PopupNotEnought* popup = PopupNotEnought::GetInstance();
    popup->SetTextLeftButton("btn_later");
    popup->SetActionLeftButton([] {});
    popup->SetTextRightButton("btn_gotoshop");
    popup->SetActionRightButton([] {});
    return popup->GetNode();
}

static const Node* PreviewNotEnoughEarly() {
    PopupNotEnought::Offer("txt_tooltip_not_enought_gold", "btn_gotoshop", [] {});
    return PopupNotEnought::GetInstance()->GetNode();
}

SCREEN_PREVIEW(.name = "not_enough", .open = PreviewNotEnough)
SCREEN_PREVIEW(.name = "not_enough_early", .levelsWon = 1, .open = PreviewNotEnoughEarly)
