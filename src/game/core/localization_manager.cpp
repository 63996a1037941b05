/*
 * Keeps one language's strings in two maps, one looked up by key and one by whole sentence. A load
 * goes from the stored language index to an enumerator's name, which names the file of both
 * tables, then refills the maps and calls the listeners. Lookups read only the maps, so an index
 * stored by SetLanguage alone changes no text until ReloadLanguageData runs; ChangeLaguage does
 * both in that order.
 */
#include "game/core/localization_manager.h"

#include "platform/io/content.h"
#include "platform/io/preferences.h"
#include "platform/os/device.h"

namespace Localization {

namespace {

constexpr const char* languageKey = "Language";
const std::string folder = "Data/Localization/";

// Tables store a line break as a backslash followed by 'n'.
std::string WithLineBreaks(std::string text) {
    // After a replacement, pos is at the new line break, and ++pos steps past it. In a text of
    // 'a', backslash, 'n', 'b', the match is at 1 and the search goes on at 2, the 'b'.
    for (size_t pos = 0; (pos = text.find("\\n", pos)) != std::string::npos; ++pos) text.replace(pos, 2, "\n");
    return text;
}

}   // namespace

std::unordered_map<std::string, LocalizationItem> LoadTable(const std::string& path) {
    LocalizationData data;
    LoadContent(path, data);
    std::unordered_map<std::string, LocalizationItem> entries;
    for (LocalizationItem& item : data.items) entries.try_emplace(item.key, std::move(item));
    return entries;
}

void LocalizationManager::OnCreate() {
    TSingleton::OnCreate();
    // The base call destroys the node of a duplicate. Returning here keeps that duplicate from
    // loading the tables a second time.
    if (GetNode()->IsPendingDestroy()) return;
    GetNode()->name = "LocalizationManager";
    ReloadLanguageData();
}

int LocalizationManager::GetLanguage() const { return Preferences::Get(languageKey, -1); }

void LocalizationManager::SetLanguage(int index) {
    Preferences::Set(languageKey, index);
    Preferences::SaveSoon();
}

void LocalizationManager::CheckDeviceSetting() {
    // An index that has a name is kept, so the device's language can't override an earlier choice.
    // The -1 of a first launch has no enumerator and goes on to the detection below.
    if (!EnumName(static_cast<LanguageSetting>(GetLanguage())).empty()) return;
    static const std::map<std::string, LanguageSetting> supported = {
        {"vi", LanguageSetting::Vietnamese}, {"ru", LanguageSetting::Russian}, {"ko", LanguageSetting::Korean},
        {"ja", LanguageSetting::Japanese},   {"es", LanguageSetting::Spanish}, {"pt", LanguageSetting::Portuguese}};
    // The map holds only the languages to select automatically. A device reporting "de" gets
    // English, although German is an enumerator.
    auto found = supported.find(DeviceLanguage());
    SetLanguage(static_cast<int>(found == supported.end() ? LanguageSetting::English : found->second));
}

std::string LocalizationManager::LoadLanguageSetting() {
    CheckDeviceSetting();
    return std::string(EnumName(static_cast<LanguageSetting>(GetLanguage())));
}

void LocalizationManager::LoadLocalizedText(const std::string& language) {
    localizedItem.clear();
    sentences.clear();
    // Set ahead of the early return, so code waiting for GetIsReady goes on even when the language
    // name is empty and both maps stay empty.
    isReady = true;
    if (language.empty()) return LogError("Can not find file!" + folder + language + ".json");
    localizedItem = LoadTable(folder + language);
    sentences = LoadTable(folder + "Sentences/" + language);
    std::erase_if(onLanguageSettingChange, [](const Listener& listener) { return !listener.component; });
    // Iterates over a copy, because a callback may add or remove listeners and so invalidate
    // iterators into the member. The component is tested again since an earlier callback may have
    // destroyed it. A listener removed during the pass is still called if its component lives.
    for (const Listener& listener : std::vector(onLanguageSettingChange)) {
        if (listener.component) listener.callback();
    }
}

void LocalizationManager::ChangeLaguage(int lang) {
    SetLanguage(lang);
    ReloadLanguageData();
}

const LocalizationItem* LocalizationManager::Find(const std::string& key) const {
    auto found = localizedItem.find(key);
    return found == localizedItem.end() ? nullptr : &found->second;
}

std::string LocalizationManager::GetLocalizedValue(const std::string& key) const {
    const LocalizationItem* item = Find(key);
    return item ? WithLineBreaks(item->value) : "";
}

std::string LocalizationManager::Translate(const std::string& sentence) const {
    auto found = sentences.find(sentence);
    if (found != sentences.end()) return WithLineBreaks(found->second.value);
    // Tests for the key rather than for an empty result, so an entry whose value is empty stays
    // empty instead of showing the sentence.
    return LocalizedTextHasKey(sentence) ? GetLocalizedValue(sentence) : sentence;
}

void LocalizationManager::AddLanguageListener(Component& listener, std::function<void()> callback) {
    onLanguageSettingChange.push_back({&listener, std::move(callback)});
}

void LocalizationManager::RemoveLanguageListener(const Component& listener) {
    // Removes all entries of the component, so one call undoes repeated registrations, and drops
    // those of destroyed components too.
    std::erase_if(onLanguageSettingChange,
                  [&](const Listener& entry) { return !entry.component || entry.component == &listener; });
}
COMPONENT(LocalizationManager)

}   // namespace Localization
