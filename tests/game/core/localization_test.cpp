/*
 * Checks how texts get their words: placeholder formatting, the choice of language, and lookup by
 * key or sentence. Scene texts take part either through the Localize tag, with the node name as
 * key, or through a LocalizedText component with its own key. A language switch has to reach both
 * kinds, including nodes that are inactive when it happens.
 */
#include <gtest/gtest.h>

#include "game/core/localized_text.h"
#include "game/core/ui_localization.h"
#include "harness/world.h"
#include "platform/graphics/text.h"
#include "platform/io/preferences.h"

using namespace Localization;

namespace {

// Builds a screen with one text node and returns that node. The arguments are pasted into JSON
// unescaped, so components must begin with a comma and names must not contain quotes.
Node* MakeText(const std::string& name, const std::string& tag, const std::string& components = "") {
    std::string text = R"({"children": [{"name": ")" + name + R"(", "tag": ")" + tag +
                       R"(", "Text": {"text": "as drawn", "fontSize": 11, "lineSpacing": 2})" + components + "}]}";
    return Prefab::Read(Json::Parse(text), "a screen")->Instantiate()->Child(size_t{0});
}

const std::string& TextOf(const Node* node) { return node->Get<Text>()->text; }

// Values are inserted in one pass, so a value that reads {0} is not expanded again. A width of 4
// aligns right and -4 left, doubled braces give single ones, and unknown or unclosed placeholders
// stay as written. 2.25 lies exactly between two results and rounds to the even 2.2.
TEST(LocalizationTest, FormatsPlaceholders) {
    const struct {
        const char* text;
        std::vector<FormatArg> values;
        const char* expected;
    } cases[] = {
        {"Wave {0}/{1}", {3, "12"}, "Wave 3/12"},           {"{1} {0}", {"a", "{0}"}, "{0} a"},
        {"{0:00}|{0,4}|{0,-4}|", {7, ""}, "07|   7|7   |"}, {"{0:0.0} {1:N0}", {2.25, 1234567}, "2.2 1,234,567"},
        {"{0} {2} {x} {", {0.1f, ""}, "0.1 {2} {x} {"},     {"{{{0:D2}}} {{1}} }", {7, ""}, "{07} {1} }"},
    };
    // Two values are read for each case, hence the empty fillers.
    for (const auto& [text, values, expected] : cases) EXPECT_EQ(FormatText(text, {values[0], values[1]}), expected);
}

TEST(LocalizationTest, DefaultsToDeviceLanguageOnce) {
    World world;
    auto& manager = LocalizationManager::Instance();
    const struct {
        const char* device;
        LanguageSetting language;
    } cases[] = {
        {"ko", LanguageSetting::Korean}, {"pt", LanguageSetting::Portuguese}, {"de", LanguageSetting::English}};
    for (const auto& [device, language] : cases) {
        Preferences::Delete("Language");
        setenv("LANG", (std::string(device) + "_XX.UTF-8").c_str(), 1);
        EXPECT_EQ(manager.LoadLanguageSetting(), EnumName(language));
        EXPECT_EQ(manager.GetLanguage(), static_cast<int>(language));
    }
    // The preference is not deleted this time, so the English chosen in the last case must outlast
    // a change of the device language.
    setenv("LANG", "ja_JP.UTF-8", 1);
    EXPECT_EQ(manager.LoadLanguageSetting(), "English");
    // The environment belongs to the whole process and would reach later tests.
    unsetenv("LANG");
}

TEST(LocalizationTest, SwitchesLanguageAtRunTime) {
    World world;
    Node* tagged = MakeText("btn_play", "Localize");
    Node* other = MakeText("txt_nobody", "Localize");
    Node* untagged = MakeText("btn_play", "");
    Node* keyed = MakeText("Text", "", R"(, "LocalizedText": {"key": "txt_current_level", "replaceValue": "7"})");
    // The error comes while the node is created, so it has to be announced before.
    world.ExpectError("there is no text key \"txt_nobody\"");
    Node* missing = MakeText("Text", "", R"(, "LocalizedText": {"key": "txt_nobody"})");
    EXPECT_EQ(TextOf(tagged), "PLAY");
    // The tag also applies a size and line spacing, while LocalizedText leaves the drawn 11 alone.
    EXPECT_EQ(tagged->Get<Text>()->fontSize, 60);
    EXPECT_EQ(tagged->Get<Text>()->lineSpacing, 1);
    EXPECT_EQ(TextOf(keyed), "Level 7");
    EXPECT_EQ(keyed->Get<Text>()->fontSize, 11);

    // tagged is checked below while still inactive; keyed is switched on again first.
    tagged->SetActive(false);
    keyed->SetActive(false);
    int changes = 0;
    LocalizationManager::Instance().AddLanguageListener(*other->Get<Text>(), [&] {
        // The new language must already be in force when listeners are called.
        EXPECT_EQ(UILocalization::GetLocalizedValue("btn_yes"), "Sí");
        ++changes;
    });
    UILocalization::SetLanguage(static_cast<int>(LanguageSetting::Spanish));
    UILocalization::GetSceneUIText();
    keyed->SetActive(true);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(TextOf(tagged), "JUGAR");
    EXPECT_EQ(TextOf(keyed), "Nivel 7");
    for (Node* node : {other, untagged, missing}) EXPECT_EQ(TextOf(node), "as drawn");
}

TEST(LocalizationTest, LooksUpKeysAndSentences) {
    World world;
    auto& manager = LocalizationManager::Instance();
    // An unknown key gives an empty text here, while Translate returns its input, so an
    // untranslated sentence stays readable.
    EXPECT_EQ(UILocalization::GetLocalizedValue("txt_nobody"), "");
    EXPECT_EQ(UILocalization::GetLocalizedValue("txt_nobody", 1, 2), "");
    EXPECT_EQ(UILocalization::GetLocalizedValue(LocalizationKey::txt_current_level, 0), "Level 0");
    EXPECT_EQ(manager.Translate("Title"), "DUEL");
    EXPECT_EQ(manager.Translate("btn_yes"), "Yes");
    EXPECT_EQ(manager.Translate("Nobody wrote this"), "Nobody wrote this");
    for (const auto& [key, item] : manager.LocalizedItem()) {
        // Looks for a backslash followed by an n, which players would see if line breaks in the
        // sheet were not converted.
        EXPECT_EQ(manager.GetLocalizedValue(key).find("\\n"), std::string::npos) << key;
    }
}

}   // namespace
