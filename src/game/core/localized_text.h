#pragma once

#include "game/core/localization_manager.h"
#include "game/core/references.h"

namespace Localization {

// Shows a localized string in its node's Text and updates it when the language changes:
//     { "name": "Text", "Text": { ... }, "LocalizedText": { "key": "btn_ok" } }
class LocalizedText : public Component {
public:
    // An unknown key leaves the text unchanged.
    void ChangeText(const std::string& key, const FormatArg& replaceValue = "", const FormatArg& replaceValue2 = "");

    Optional<TextKey> key;
    std::string replaceValue, replaceValue2;   // for "{0}" and "{1}"
    bool styled = false;                       // also apply the key's font, size and line spacing

    void OnEnable() override;
    void OnDisable() override;

private:
    void Show();
    PROPERTIES(Component, key, replaceValue, replaceValue2, styled)
};

// A note for translators listing the keys that a screen shows. The game doesn't read it.
class ListLocalize : public Component {
    std::vector<TextKey> listLocalize;
    PROPERTIES(Component, listLocalize)
};

// A marker without behaviour.
class SrtingUtils : public Component {
    PROPERTIES(Component)
};

// Loads the first scene as soon as localization is ready.
class StartupLanguageLoader : public Component {
public:
    void Start() override { StartCoroutine(LoadFirstScene()); }

private:
    Coroutine LoadFirstScene();
    PrefabName<"Scenes/"> firstScenceName;
    PROPERTIES(Component, firstScenceName)
};

}   // namespace Localization
