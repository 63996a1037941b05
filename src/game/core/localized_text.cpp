/*
 * Copies the string for a key into the Text of the same node. Enabling registers Show as a
 * language listener and also runs it at once; disabling unregisters it. ChangeText stores its
 * arguments before calling Show, so a later language change can rebuild the same text.
 */
#include "game/core/localized_text.h"

#include "game/core/ui_localization.h"
#include "platform/graphics/text.h"

namespace Localization {

void LocalizedText::ChangeText(const std::string& newKey, const FormatArg& value, const FormatArg& value2) {
    key = newKey;
    // Kept as finished strings, since Show needs them again after this call.
    replaceValue = value.Format("");
    replaceValue2 = value2.Format("");
    Show();
}

// Also refreshes text that was hidden when the language changed.
void LocalizedText::OnEnable() {
    LocalizationManager::Instance().AddLanguageListener(*this, [this] { Show(); });
    Show();
}

void LocalizedText::OnDisable() {
    if (LocalizationManager::HasInstance()) LocalizationManager::Instance().RemoveLanguageListener(*this);
}

void LocalizedText::Show() {
    Text* text = GetNode()->Get<Text>();
    std::string localized = LocalizationManager::Instance().GetLocalizedValue(key, replaceValue, replaceValue2);
    if (!text || localized.empty()) return;
    text->text = localized;
    if (styled) UILocalization::SetStyleText(key, text);
}
COMPONENT(LocalizedText)
COMPONENT(ListLocalize)   // dormant
COMPONENT(SrtingUtils)    // dormant

Coroutine StartupLanguageLoader::LoadFirstScene() {
    // Instance() creates the manager if there is none, so this wait can itself start the loading.
    co_await Until{[] { return LocalizationManager::Instance().GetIsReady(); }};
    Scene::LoadScene(firstScenceName);
}
COMPONENT(StartupLanguageLoader)   // dormant

}   // namespace Localization
