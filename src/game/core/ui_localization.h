#pragma once

#include "game/core/localization_manager.h"

// Texts in the player's language, and how they are set.
//
// In templates a text shows a key by carrying its name and the tag "Localize": it then also gets the key's type, size
// and line spacing. A node that needs a name of its own has a `LocalizedText` instead.
class UILocalization {
public:
    // Empty for a key that isn't there. A text that is given with it gets the key's style.
    static std::string GetLocalizedValue(const std::string& key, Text* text = nullptr);
    static std::string GetLocalizedValue(LocalizationKey key, Text* text = nullptr);
    // With values in place of "{0}" and "{1}".
    template <class Key, class... Values>
        requires(sizeof...(Values) > 0 && (std::is_constructible_v<Filling, Values> && ...))
    static std::string GetLocalizedValue(Key key, Values... values) {
        return FillText(GetLocalizedValue(key), {Filling(values)...});
    }

    // Type, size and line spacing as the key's entry has them; nothing changes for a key that isn't there.
    static void SetStyleText(const std::string& key, Text* text);

    // Brings all texts with the tag "Localize" to the player's language, hidden ones too.
    static void GetSceneUIText();
    // Post `CHANGE_LANG` afterwards, for screens that write their texts themselves.
    static void SetLanguage(int lang) { Localization::LocalizationManager::Instance().ChangeLaguage(lang); }
};
