#include "game/ui/popup_manager.h"

#include "game/core/ui_localization.h"
#include "game/data/static.h"
#include "platform/scene/stage.h"
#include "platform/ui/area.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/opening.h"
#include "platform/ui/plate.h"

namespace {

constexpr float around = 186;   // of a frame's height, what isn't text

// The key's text, or what was given.
std::string TextOf(const std::string& keyOrText) {
    std::string text = UILocalization::GetLocalizedValue(keyOrText);
    return text.empty() ? keyOrText : text;
}
std::string LabelOf(const std::string& keyOrText) { return TextOf(keyOrText.empty() ? "btn_ok" : keyOrText); }

void ShowTaken(Node& save, bool taken) {
    save.Get<Plate>()->SetPicture(taken ? "Menu/Parts/button_secondary" : "Menu/Parts/button_quiet");
    save.Child("Taken")->SetActive(taken);
}

}   // namespace

PopupManager& PopupManager::Instance() {
    if (!instance) {
        Node* node = Copy("UI/PopupManager");
        node->KeepAcrossScenes();
        instance = node->Get<PopupManager>();
    }
    return *instance;
}

void PopupManager::Open(Node* popupToShow) {
    StopRoutines();
    panel->SetActive(false);   // begins anew
    normalPopup->SetActive(popupToShow == normalPopup);
    saveComparePopup->SetActive(popupToShow == saveComparePopup);
    panel->SetActive(true);
}

void PopupManager::Show(const std::string& title, const std::string& content, PopupType popupType,
                        const std::string& okText, const std::string& cancelText, std::function<void(bool)> whenOver) {
    action = std::move(whenOver);
    std::string translated = UILocalization::GetLocalizedValue(content);
    titleT->text = translated.empty() ? title : UILocalization::GetLocalizedValue(title);
    contentT->text = translated.empty() ? content : translated;
    okT->text = LabelOf(okText);
    cancelT->text = LabelOf(cancelText);
    cancelButton->GetNode()->SetActive(popupType == PopupType::Confirm);
    Open(normalPopup);
    FitHeight();
}

// A text that is too long for the highest frame scrolls.
void PopupManager::FitHeight() {
    popup->Get<Area>()->Lay();
    float text = contentT->GetNode()->Parent()->Get<Area>()->Size().y;
    float height = std::clamp(text + around, minHeight, maxHeight);
    popup->Get<Area>()->height = height;
    body->Get<Area>()->height = std::min(text, height - around);
}

void PopupManager::ClosePopup() { panel->Get<Opening>()->Hide(); }

void PopupManager::Answer(bool yes) {
    auto answer = std::exchange(action, nullptr);
    ClosePopup();
    if (answer) answer(yes);
}

// Nobody leaves the choice of a save without choosing.
bool PopupManager::Back() {
    if (!panel->IsActive()) return false;
    if (normalPopup->IsActive() && !panel->Get<Opening>()->IsClosing()) Answer(!cancelButton->GetNode()->IsActive());
    return true;
}

void PopupManager::ShowIndicator(bool show) { indicator->SetActive(show); }

// The save chooser

void PopupManager::ShowSaveFileCompare(const SaveCompare& currentSave, const SaveCompare& oldSave,
                                       std::function<void(bool)> whenTaken) {
    action = std::move(whenTaken);
    SetButtonSaveText(*localSave, currentSave);
    SetButtonSaveText(*serverSave, oldSave);
    for (Node* save : {localSave, serverSave}) {
        save->GetOrAdd<FadingGroup>()->alpha = 1;
        ShowTaken(*save, false);
    }
    saveComparePopup->GetOrAdd<FadingGroup>()->interactable = true;
    Open(saveComparePopup);
}

void PopupManager::SetButtonSaveText(Node& buttonTrans, const SaveCompare& compare) {
    auto write = [&](const char* name, const std::string& text) { buttonTrans.Child(name)->Get<Text>()->text = text; };
    write("Rows/Level/Value", std::to_string(compare.maxCampainLevel));
    write("Rows/Ships/Value", std::to_string(compare.shipUnlockedCount));
    write("Rows/Upgrades/Value", std::to_string(compare.totalShipUpgradeLevel));
    write("Rows/Gold/Value", std::to_string(compare.gold));
    write("Rows/Crystals/Value", std::to_string(compare.crystal));
    std::tm date = Static::Seconds2Date(compare.syncTime);
    std::string words =
        Localization::LocalizationManager::Instance().Translate("Data time: {0:00}/{1:00}/{2} {3:00}:{4:00}:{5:00}");
    write("Time", FillText(words, {date.tm_mday, date.tm_mon + 1, date.tm_year + 1900, date.tm_hour, date.tm_min,
                                   date.tm_sec}));
}

Routine PopupManager::TakeSave(bool server) {
    Node *taken = server ? serverSave : localSave, *other = server ? localSave : serverSave;
    saveComparePopup->Get<FadingGroup>()->interactable = false;   // one choice
    ShowTaken(*taken, true);
    FadeTo(other->Get<FadingGroup>(), 0.35f, 0.2f);
    co_await RealSeconds(1);
    ClosePopup();
    co_await RealSeconds(0.5f);
    if (auto answer = std::exchange(action, nullptr)) answer(server);
}

COMPONENT(PopupManager)
