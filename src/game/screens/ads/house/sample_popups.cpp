/*
 * Puts the given texts into the ready-made popups and passes the overlay choice on to
 * BasePopup::Show. ConfirmPopup and QuestionPopup store their callback first and then show
 * themselves through MessagePopup::Show. Their buttons run that callback and close the popup.
 */
#include "game/screens/ads/house/sample_popups.h"

void MessagePopup::Show(const std::string& titleText, const std::string& messageText, bool overlay) {
    title->text = titleText;
    message->text = messageText;
    BasePopup::Show({.overlay = overlay});
}

void ConfirmPopup::Show(const std::string& titleText, const std::string& messageText, bool overlay,
                        std::function<void()> onOk) {
    // Replaces a callback left from an earlier Show that nobody confirmed; that one will never
    // run.
    OnOKClickCallback = std::move(onOk);
    MessagePopup::Show(titleText, messageText, overlay);
}

void ConfirmPopup::OnOKClick() {
    // The member is emptied before the call, so a second tap finds no callback and only hides the
    // popup.
    if (auto callback = std::exchange(OnOKClickCallback, nullptr)) callback();
    Hide();
}

void QuestionPopup::Show(const std::string& titleText, const std::string& messageText, bool overlay,
                         std::function<void(bool)> onAnswer) {
    OnButtonClickCallback = std::move(onAnswer);
    MessagePopup::Show(titleText, messageText, overlay);
}

// Both buttons end here, and only they report an answer. A popup closed in another way leaves its
// callback unrun.
void QuestionPopup::Answer(bool yes) {
    if (auto callback = std::exchange(OnButtonClickCallback, nullptr)) callback(yes);
    Hide();
}

void ScorePopup::Show(int score, bool overlay) {
    yourScore->text = std::to_string(score);
    BasePopup::Show({.overlay = overlay});
}

void Loader::Show(const std::string& messageText, bool overlay) {
    message->text = messageText;
    BasePopup::Show({.overlay = overlay});
}

void ExamplePopup::Show(const std::string& text) {
    content->text = text;
    BasePopup::Show({});
}

COMPONENT(InfoPopup)
COMPONENT(ConfirmPopup)
COMPONENT(QuestionPopup)
COMPONENT(WinPopup)
COMPONENT(LosePopup)
COMPONENT(Loader)
COMPONENT(ExamplePopup)
COMPONENT(TemplatePopup)
