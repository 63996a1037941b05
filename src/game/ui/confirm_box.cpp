/*
 * Fills and answers two dialogs, each built from its prefab once and then reused. Setup() gives
 * the open box, and one of the AddMessage calls sets its texts, buttons and callbacks. Those calls
 * all pass through AddMessageYesNo(), and the narrower ones then hide what they do not need. A
 * click on yes or no closes the box first and runs its callback afterwards.
 */
#include "game/ui/confirm_box.h"

#include "game/core/localization_manager.h"
#include "game/ui/screen_preview.h"

ConfirmBox* ConfirmBox::Setup() {
    // The reference turns null when the box is destroyed with its scene, and the next call then
    // builds a new one.
    if (!instance) instance = Instantiate("Dialog/Prefabs/Boxs/ConfirmBox")->Get<ConfirmBox>();
    instance->Show();
    return instance;
}

void ConfirmBox::SetLabel(Button* button, const std::string& text, const char* fallback) {
    button->GetNode()->GetInChildren<Text>()->text = text.empty() ? Translate(fallback) : text;
    // The box is reused, so a button hidden by an earlier AddMessageYes() must be switched on
    // again.
    button->GetNode()->SetActive(true);
}

ConfirmBox* ConfirmBox::AddMessageYesNo(const std::string& titleString, const std::string& messageString,
                                        Action onYesClick, Action onNoClick, const std::string& yesString,
                                        const std::string& noString, Action OnCloseBoxAction) {
    titleMessage->text = titleString;
    messageLabel->text = messageString;
    SetLabel(yesButton, yesString, "Yes");
    SetLabel(noButton, noString, "No");
    _onYesClick = std::move(onYesClick);
    _onNoClick = std::move(onNoClick);
    OnCloseBox = std::move(OnCloseBoxAction);
    return EnableBackground();
}

ConfirmBox* ConfirmBox::AddMessageYes(const std::string& titleString, const std::string& messageString,
                                      Action onYesClick, const std::string& yesString, Action OnCloseBoxAction) {
    AddMessageYesNo(titleString, messageString, std::move(onYesClick), {}, yesString, {}, std::move(OnCloseBoxAction));
    noButton->GetNode()->SetActive(false);
    return ShowCloseButton(false);
}

ConfirmBox* ConfirmBox::AddMessageYesClose(const std::string& titleString, const std::string& messageString,
                                           Action onYesClick, const std::string& yesString, Action OnCloseBoxAction) {
    // The close button is switched on last, because AddMessageYes() hides it.
    return AddMessageYes(titleString, messageString, std::move(onYesClick), yesString, std::move(OnCloseBoxAction))
        ->ShowCloseButton(true);
}

ConfirmBox* ConfirmBox::AddMessageOK(const std::string& titleString, const std::string& messageString, Action onOKClick,
                                     const std::string& okString) {
    // The action goes in as the close callback, not the yes callback, so the OK button and the
    // back key both reach it through Hide(). An empty label becomes "OK" here, as SetLabel() would
    // otherwise write the translated "Yes".
    return AddMessageYes(titleString, messageString, {}, okString.empty() ? "OK" : okString, std::move(onOKClick));
}

ConfirmBox* ConfirmBox::ShowCloseButton(bool isShow) {
    closeButton->GetNode()->SetActive(isShow);
    return this;
}

ConfirmBox* ConfirmBox::EnableBackground() {
    blackGround->SetActive(true);
    return this;
}

// Clears both callbacks before running one, because it may open this box again.
void ConfirmBox::Answer(Action& action) {
    Action callback = std::move(action);
    _onYesClick = _onNoClick = nullptr;
    // Closed before the callback runs, or a box opened by the callback would be the one closed.
    OnClickCloseButton();
    if (callback) callback();
}

InfoBox* InfoBox::Setup() {
    if (!instance) instance = Instantiate("Dialog/Prefabs/Boxs/InfoBox")->Get<InfoBox>();
    instance->Show();
    return instance;
}

InfoBox* InfoBox::Show(const std::string& contentLocalize, const std::string& titleLocalize) {
    BaseBox::Show();
    contentText->text = contentLocalize;
    titleText->text = titleLocalize;
    return this;
}
COMPONENT(ConfirmBox)
COMPONENT(InfoBox)

static const Node* PreviewConfirmBox() {
    auto& texts = Localization::LocalizationManager::Instance();
    return ConfirmBox::Setup()
        ->AddMessageYesNo(texts.Translate("lb_inform"), texts.Translate("lb_restore_asking"), {}, {})
        ->GetNode();
}

SCREEN_PREVIEW(.name = "confirm_box", .open = PreviewConfirmBox)
