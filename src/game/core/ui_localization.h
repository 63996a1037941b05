#pragma once

#include "game/core/localization_manager.h"
#include "platform/engine.h"

// Localized strings and their styles.
//
// In a prefab, a Text node tagged "Localize" shows the key that matches its name, with that key's font, size and line
// spacing. A node that needs a different name uses `LocalizedText` instead.
class UILocalization {
public:
    // Returns an empty string for an unknown key. Also applies the key's style to `text`, if given.
    static std::string GetLocalizedValue(const std::string& key, Text* text = nullptr);
    static std::string GetLocalizedValue(LocalizationKey key, Text* text = nullptr);
    // Substitutes the values for "{0}", "{1}" ...
    template <class Key, class... Values>
        requires(sizeof...(Values) > 0 && (std::is_constructible_v<FormatArg, Values> && ...))
    static std::string GetLocalizedValue(Key key, Values... values) {
        return FormatText(GetLocalizedValue(key), {FormatArg(values)...});
    }

    // Applies the key's font, size and line spacing. Does nothing for an unknown key.
    static void SetStyleText(const std::string& key, Text* text);

    // Refreshes every node tagged "Localize", including inactive ones.
    static void GetSceneUIText();
    // Post `CHANGE_LANG` afterwards, for screens that set their text in code.
    static void SetLanguage(int lang) { Localization::LocalizationManager::Instance().ChangeLaguage(lang); }
};
