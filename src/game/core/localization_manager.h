#pragma once

#include <functional>
#include <map>
#include <unordered_map>

#include "game/core/format_text.h"
#include "game/core/singleton.h"

namespace Localization {

// Each enumerator's name is also its table's file name. Players can choose the first seven.
enum class LanguageSetting {
    English,
    Vietnamese,
    Russian,
    Korean,
    Japanese,
    Spanish,
    Portuguese,
    Indonesian,
    Chinese,
    Italian,
    German,
    French
};

// A localized string and its style. All fields are strings, since the tables are written by hand and by other tools.
struct LocalizationItem {
    std::string key, value;
    std::string Font, FontStyle, FontSize, LineSpacing;
    RECORD(key, value, Font, FontStyle, FontSize, LineSpacing)
};

struct LocalizationData {
    std::vector<LocalizationItem> items;
    RECORD(items)
};

}   // namespace Localization

// Keys that code uses often.
enum class LocalizationKey {
    txt_congrat_awesome,
    txt_congrat_excellent,
    txt_congrat_exceptional,
    txt_congrat_outstanding,
    txt_congrat_good,
    txt_congrat_nice,
    txt_congrat_cool,
    lbl_pause_current_level_wave,
    lbl_pause_current_wave,
    lbl_on,
    lbl_off,
    txt_current_level,
    txt_currentwave,
    txt_shield,
    txt_magnet,
    txt_missile,
    txt_overload,
    item_gunupgrade,
    item_magnet,
    item_missile,
    item_overload,
    item_shield,
    lb_btn_gold_ads_double,
    lb_btn_gold_ads_bonus,
    btn_yes,
    btn_no,
    lb_inform,
    lb_restore_asking,
    lb_lockfbsync,
    lb_lockdevicesync,
    btn_ok,
    btn_cancel,
    txt_hoarder_die,
    txt_hoarder_retreated,
    btn_ads_noconnection
};

namespace Localization {

// The strings of the player's language. Created and loaded on first use.
class LocalizationManager : public TSingleton<LocalizationManager> {
public:
    // Returns a `LanguageSetting`, or -1 if no language has been chosen.
    int GetLanguage() const;
    void SetLanguage(int index);
    // On first launch, selects the device's language if it is supported.
    void CheckDeviceSetting();
    std::string LoadLanguageSetting();

    void LoadLocalizedText(const std::string& language);
    void ReloadLanguageData() { LoadLocalizedText(LoadLanguageSetting()); }
    void ChangeLaguage(int lang);

    // Values have "\n" escapes expanded. An unknown key gives an empty string.
    bool LocalizedTextHasKey(const std::string& key) const { return localizedItem.contains(key); }
    std::string GetLocalizedValue(const std::string& key) const;
    std::string GetLocalizedValue(LocalizationKey key) const { return GetLocalizedValue(std::string(EnumName(key))); }
    template <class Key>
    std::string GetLocalizedValue(Key key, const FormatArg& replaceValue, const FormatArg& replaceValue2 = "") const {
        return FormatText(GetLocalizedValue(key), {replaceValue, replaceValue2});
    }
    // Returns the key's entry, including its style, or null.
    const LocalizationItem* Find(const std::string& key) const;
    const std::unordered_map<std::string, LocalizationItem>& LocalizedItem() const { return localizedItem; }
    bool GetIsReady() const { return isReady; }

    // Looks up the online screens' table, whose keys are English sentences. Falls back to the main table, then to the
    // sentence itself.
    std::string Translate(const std::string& sentence) const;

    // Listeners are called in registration order whenever a language is loaded. Destroyed components are skipped.
    void AddLanguageListener(Component& listener, std::function<void()> callback);
    void RemoveLanguageListener(const Component& listener);

    void OnCreate() override;

private:
    struct Listener {
        Ref<Component> component;
        std::function<void()> callback;
    };

    std::vector<Listener> onLanguageSettingChange;
    std::unordered_map<std::string, LocalizationItem> localizedItem, sentences;
    bool isReady = false;
    PROPERTIES(TSingleton<LocalizationManager>)
};

// Loads a table; the first of duplicate keys wins. Logs an error if the table is missing or malformed.
std::unordered_map<std::string, LocalizationItem> LoadTable(const std::string& path);

}   // namespace Localization

inline std::string Translate(const std::string& sentence) {
    return Localization::LocalizationManager::Instance().Translate(sentence);
}
