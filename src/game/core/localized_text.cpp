#include "game/core/localized_text.h"

#include "game/core/ui_localization.h"
#include "platform/graphics/text.h"

namespace Localization {

void LocalizedText::ChangeText(const std::string& newKey, const Filling& value, const Filling& value2) {
    key = newKey;
    replaceValue = value.Write("");
    replaceValue2 = value2.Write("");
    Show();
}

// Also refreshes text that was hidden when the language changed.
void LocalizedText::Enabled() {
    LocalizationManager::Instance().WhenLanguageChanges(*this, [this] { Show(); });
    Show();
}

void LocalizedText::Disabled() {
    if (LocalizationManager::HasInstance()) LocalizationManager::Instance().ForgetListener(*this);
}

void LocalizedText::Show() {
    Text* text = GetNode()->Get<Text>();
    std::string localized = LocalizationManager::Instance().GetLocalizedValue(key, replaceValue, replaceValue2);
    if (!text || localized.empty()) return;
    text->text = localized;
    if (styled) UILocalization::SetStyleText(key, text);
}
COMPONENT(LocalizedText)
COMPONENT(ListLocalize)

Routine StartupLanguageLoader::LoadFirstScene() {
    co_await Until{[] { return LocalizationManager::Instance().GetIsReady(); }};
    Stage::LoadScene(firstScenceName);
}
COMPONENT(StartupLanguageLoader)

}   // namespace Localization
