/*
 * Fills and shows one of two popups on a shared panel: a message with one or two buttons, or a
 * choice between two saves. Both store the caller's callback in `action`, then go through Open,
 * which cancels whatever the previous popup still had pending. A button or the back key leads to
 * Answer or ChooseSave, which take the callback out before calling it, so it runs at most once.
 */
#include "game/ui/popup_manager.h"

#include "game/core/ui_localization.h"
#include "game/data/static.h"
#include "game/services/upcalls.h"
#include "game/ui/screen_preview.h"
#include "platform/scene/scene.h"
#include "platform/ui/button_sprite.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/layout.h"
#include "platform/ui/popup_transition.h"

namespace {

constexpr float framePadding = 224;   // the frame's height minus the text's

// Returns the localized string, or the argument itself if it isn't a key.
std::string Localize(const std::string& keyOrText) {
    // An empty result means that there is no such key, so plain text passes through unchanged.
    std::string text = UILocalization::GetLocalizedValue(keyOrText);
    return text.empty() ? keyOrText : text;
}
std::string LocalizeLabel(const std::string& keyOrText) { return Localize(keyOrText.empty() ? "btn_ok" : keyOrText); }

void ShowSelected(Node& save, bool selected) {
    save.Get<ButtonSprite>()->SetPicture(selected ? "Menu/Parts/button_secondary" : "Menu/Parts/button_quiet");
    save.Child("Taken")->SetActive(selected);
}

}   // namespace

PopupManager* PopupManager::CreateSingleton() {
    Node* node = Instantiate("UI/PopupManager");
    node->KeepAcrossScenes();
    return node->Get<PopupManager>();
}

void PopupManager::Open(Node* popupToShow) {
    // Cancels a pending AllowChoice or ChooseSave. Otherwise an old choice could close the new
    // popup and answer its callback.
    StopCoroutines();
    panel->SetActive(false);   // restarts the transition
    normalPopup->SetActive(popupToShow == normalPopup);
    saveComparePopup->SetActive(popupToShow == saveComparePopup);
    panel->SetActive(true);
}

void PopupManager::Show(const std::string& title, const std::string& content, PopupType popupType,
                        const std::string& okText, const std::string& cancelText, std::function<void(bool)> callback) {
    action = std::move(callback);
    // The content decides for the title too: if it isn't a key, the title is shown as given, even
    // if it happens to be one.
    std::string translated = UILocalization::GetLocalizedValue(content);
    titleT->text = translated.empty() ? title : UILocalization::GetLocalizedValue(title);
    contentT->text = translated.empty() ? content : translated;
    okT->text = LocalizeLabel(okText);
    cancelT->text = LocalizeLabel(cancelText);
    cancelButton->GetNode()->SetActive(popupType == PopupType::Confirm);
    Open(normalPopup);
    // Comes last, since the height depends on the texts set above.
    FitHeight();
}

// Text that doesn't fit the maximum height scrolls.
void PopupManager::FitHeight() {
    popup->Get<Layout>()->UpdateLayout();
    float textHeight = contentT->GetNode()->Parent()->Get<Layout>()->Size().y;
    // With the default limits, a text 300 high gives a frame of 524. A text of 100 would give 324
    // and is raised to 360; one of 600 is cut to 700, which leaves a viewport of 476 to scroll in.
    float height = std::clamp(textHeight + framePadding, minHeight, maxHeight);
    popup->Get<Layout>()->height = height;
    body->Get<Layout>()->height = std::min(textHeight, height - framePadding);
}

void PopupManager::ClosePopup() { panel->Get<PopupTransition>()->Hide(); }

void PopupManager::Answer(bool yes) {
    // Emptied first, so a second tap during the closing transition calls nothing. The callback
    // runs after ClosePopup because it may show another popup, which would otherwise be closed
    // right away.
    auto callback = std::exchange(action, nullptr);
    ClosePopup();
    if (callback) callback(yes);
}

// The save chooser can't be dismissed with the back key.
bool PopupManager::OnBack() {
    if (!panel->IsActive()) return false;
    // With a Cancel button the answer is false, without one it is true. While the popup is
    // closing, or the save chooser is open, the key is swallowed without effect, so nothing behind
    // the panel reacts.
    if (normalPopup->IsActive() && !panel->Get<PopupTransition>()->IsClosing())
        Answer(!cancelButton->GetNode()->IsActive());
    return true;
}

void PopupManager::ShowIndicator(bool show) { indicator->SetActive(show); }

// The save chooser

void PopupManager::ShowSaveFileCompare(const SaveCompare& currentSave, const SaveCompare& oldSave,
                                       std::function<void(bool)> callback) {
    action = std::move(callback);
    SetButtonSaveText(*localSave, currentSave);
    SetButtonSaveText(*serverSave, oldSave);
    // Undoes what an earlier ChooseSave left behind: the faded loser and the highlighted winner.
    for (Node* save : {localSave, serverSave}) {
        save->GetOrAdd<FadingGroup>()->alpha = 1;
        ShowSelected(*save, false);
    }
    saveComparePopup->GetOrAdd<FadingGroup>()->interactable = false;
    Open(saveComparePopup);
    // Must follow Open, which stops all coroutines of this object and would leave the buttons
    // blocked.
    StartCoroutine(AllowChoice());
}

// It opens when the service has answered, perhaps under a finger that taps something else. That must replace no save.
Coroutine PopupManager::AllowChoice() {
    co_await RealSeconds(1);
    saveComparePopup->Get<FadingGroup>()->interactable = true;
}

void PopupManager::SetButtonSaveText(Node& buttonTrans, const SaveCompare& compare) {
    auto write = [&](const char* name, const std::string& text) { buttonTrans.Child(name)->Get<Text>()->text = text; };
    write("Rows/Level/Value", std::to_string(compare.maxCampainLevel));
    write("Rows/Ships/Value", std::to_string(compare.shipUnlockedCount));
    write("Rows/Upgrades/Value", std::to_string(compare.totalShipUpgradeLevel));
    write("Rows/Gold/Value", std::to_string(compare.gold));
    write("Rows/Crystals/Value", std::to_string(compare.crystal));
    if (compare.syncTime == 0) return write("Time", "");   // older backups don't say
    std::tm date = Static::Seconds2Date(compare.syncTime);
    std::string format = Translate("Data time: {0:00}/{1:00}/{2} {3:00}:{4:00}:{5:00}");
    // std::tm counts months from 0 and years from 1900, so a month of 10 and a year of 123 are
    // written as 11 and 2023.
    write("Time", FormatText(format, {date.tm_mday, date.tm_mon + 1, date.tm_year + 1900, date.tm_hour, date.tm_min,
                                      date.tm_sec}));
}

Coroutine PopupManager::ChooseSave(bool server) {
    Node *selected = server ? serverSave : localSave, *other = server ? localSave : serverSave;
    saveComparePopup->Get<FadingGroup>()->interactable = false;   // no second choice
    ShowSelected(*selected, true);
    FadeTo(other->Get<FadingGroup>(), 0.35f, 0.2f);
    // Leaves the choice visible for a second, then gives the closing transition half a second
    // before the callback. If another popup opens in the meantime, Open stops this coroutine and
    // the choice isn't reported.
    co_await RealSeconds(1);
    ClosePopup();
    co_await RealSeconds(0.5f);
    if (auto callback = std::exchange(action, nullptr)) callback(server);
}

COMPONENT(PopupManager)

BIND_UPCALL(showNotice, [](const std::string& textKey) { PopupManager::Instance().Show("lb_inform", textKey); })

BIND_UPCALL(chooseSave,
            [](const SaveCompare& local, const std::optional<SaveCompare>& online, std::function<void(bool)> answer) {
                PopupManager& popup = PopupManager::Instance();
                // With no online save there is nothing to compare, so a plain yes or no question
                // takes the chooser's place, and true then means yes.
                if (online) popup.ShowSaveFileCompare(local, *online, std::move(answer));
                else popup.Show("lb_inform", "lb_restore_asking", PopupType::Confirm, "btn_yes", "btn_no", answer);
            })

static const Node* PreviewMessage() {
    PopupManager::Instance().Show("lb_inform", "lb_require_update", PopupType::Confirm, "btn_update", "btn_later");
    return PopupManager::Instance().GetNode();
}

static const Node* PreviewSaveChoice() {
    // Fields left out are zero, so one side shows small numbers and the other wide ones.
    const SaveCompare local{.syncTime = 1'700'000'000};
    PopupManager::Instance().ShowSaveFileCompare(
        local, {.maxCampainLevel = 104, .gold = 99999999, .syncTime = local.syncTime}, {});
    return PopupManager::Instance().GetNode();
}

SCREEN_PREVIEW(.name = "message", .open = PreviewMessage)
SCREEN_PREVIEW(.name = "save_choice", .open = PreviewSaveChoice)
