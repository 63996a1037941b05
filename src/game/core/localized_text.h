#pragma once

#include "game/core/localization_manager.h"

namespace Localization {

// Shows a key on the text of its node and follows the player's language:
//     { "name": "Text", "Text": { ... }, "LocalizedText": { "key": "btn_ok" } }
class LocalizedText : public Component {
public:
    // A key that isn't there leaves the text as it is.
    void ChangeText(const std::string& key, const Filling& replaceValue = "", const Filling& replaceValue2 = "");

    std::string key;
    std::string replaceValue, replaceValue2;   // for "{0}" and "{1}"
    bool styled = false;                       // takes the key's type, size and line spacing too

    void Enabled() override;
    void Disabled() override;

private:
    void Show();
    AUTHORED(Component, key, replaceValue, replaceValue2, styled)
};

// A note for those who write texts: which keys a screen shows. The game doesn't read it.
class ListLocalize : public Component {
    std::vector<std::string> listLocalize;
    AUTHORED(Component, listLocalize)
};

// Opens the first scene as soon as there are texts for it.
class StartupLanguageLoader : public Component {
public:
    void Started() override { Start(LoadFirstScene()); }

private:
    Routine LoadFirstScene();
    std::string firstScenceName;
    AUTHORED(Component, firstScenceName)
};

}   // namespace Localization
