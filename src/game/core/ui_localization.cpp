/*
 * Looks up texts by key and applies the entry's style to a Text. Localize walks a node tree and
 * fills the tagged nodes. It runs as the instantiation hook, and GetSceneUIText runs it over both
 * roots to refresh nodes that already exist.
 */
#include "game/core/ui_localization.h"

#include <charconv>

#include "platform/graphics/text.h"
#include "platform/scene/instantiate_hook.h"

using Localization::LocalizationItem;
using Localization::LocalizationManager;

namespace {

// Returns 0 if the string isn't a number.
float ParseFloat(const std::string& text) {
    // On failure from_chars leaves the value untouched. It also ignores the locale, so the decimal
    // separator is always a point.
    float value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

// The tables call the display font Anton-Regular and have two names for the body font, which comes in two weights.
Typeface ChooseTypeface(const LocalizationItem& item, Typeface current) {
    // An unknown font name keeps display text in the display face, while other text falls back to
    // the body font.
    bool isBodyFont = item.Font.empty() || item.Font == "Teko-Light" || item.Font == "YanoneKaffeesatz-Regular";
    if (item.Font == "Anton-Regular" || (!isBodyFont && current == Typeface::Display)) return Typeface::Display;
    bool isBold = item.FontStyle == "Bold" || item.FontStyle == "BoldAndItalic";
    return isBold ? Typeface::Bold : Typeface::Regular;
}

void Localize(Node& node) {
    if (node.tag == "Localize" && LocalizationManager::Instance().LocalizedTextHasKey(node.name)) {
        if (Text* text = node.Get<Text>()) text->text = UILocalization::GetLocalizedValue(node.name, text);
    }
    for (size_t index = 0; index < node.ChildCount(); ++index) Localize(*node.Child(index));
}

const bool localizeHookInstalled = (onInstantiate = Localize, true);

}   // namespace

std::string UILocalization::GetLocalizedValue(const std::string& key, Text* text) {
    SetStyleText(key, text);
    return LocalizationManager::Instance().GetLocalizedValue(key);
}

std::string UILocalization::GetLocalizedValue(LocalizationKey key, Text* text) {
    return GetLocalizedValue(std::string(EnumName(key)), text);
}

void UILocalization::SetStyleText(const std::string& key, Text* text) {
    const LocalizationItem* item = text ? LocalizationManager::Instance().Find(key) : nullptr;
    if (!item) return;
    // Fractions are dropped, and a size that is missing or below 1 keeps the current one.
    if (float size = std::floor(ParseFloat(item->FontSize)); size > 0) text->fontSize = size;
    // An empty spacing resets to 1, whereas an unreadable or non-positive one changes nothing.
    if (item->LineSpacing.empty()) text->lineSpacing = 1;
    else if (float spacing = ParseFloat(item->LineSpacing); spacing > 0) text->lineSpacing = spacing;
    text->typeface = ChooseTypeface(*item, text->typeface);
}

void UILocalization::GetSceneUIText() {
    Localize(*Scene::SceneRoot());
    Localize(*Scene::PersistentRoot());
}
