#pragma once

#include <functional>
#include <map>
#include <unordered_map>

#include "game/core/fill_text.h"
#include "game/core/singleton.h"

namespace Localization {

// The value's name is also that of its table. Players can choose the first seven.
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

// A text and how it is set. All are texts, as the tables are written by hand and by other programs.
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

// Keys that code looks up again and again.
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

// The texts of the player's language. It is made, with its tables read, by whoever asks first.
class LocalizationManager : public TSingleton<LocalizationManager> {
public:
    // A `LanguageSetting`, or -1 while none has been chosen.
    int GetLanguage() const;
    void SetLanguage(int index);
    // The first start takes the device's language, if we speak it.
    void CheckDeviceSetting();
    std::string LoadLanguageSetting();

    void LoadLocalizedText(const std::string& language);
    void ReloadLanguageData() { LoadLocalizedText(LoadLanguageSetting()); }
    void ChangeLaguage(int lang);

    // With line breaks in place of their signs; empty for a key that isn't there.
    bool LocalizedTextHasKey(const std::string& key) const { return localizedItem.contains(key); }
    std::string GetLocalizedValue(const std::string& key) const;
    std::string GetLocalizedValue(LocalizationKey key) const { return GetLocalizedValue(std::string(EnumName(key))); }
    template <class Key>
    std::string GetLocalizedValue(Key key, const Filling& replaceValue, const Filling& replaceValue2 = "") const {
        return FillText(GetLocalizedValue(key), {replaceValue, replaceValue2});
    }
    // How a key's text is set; none for a key that isn't there.
    const LocalizationItem* Find(const std::string& key) const;
    const std::unordered_map<std::string, LocalizationItem>& LocalizedItem() const { return localizedItem; }
    bool GetIsReady() const { return isReady; }

    // The online screens' second set, whose keys are English sentences. A sentence that has no translation is shown as
    // it stands; keys of the first set are known here too.
    std::string Translate(const std::string& sentence) const;

    // Called each time that other texts have been loaded, in the order in which they came here. A component that has
    // gone is called no more.
    void WhenLanguageChanges(Component& listener, std::function<void()> call);
    void ForgetListener(const Component& listener);

    void Created() override;

private:
    struct Listener {
        Ref<Component> component;
        std::function<void()> call;
    };

    std::vector<Listener> onLanguageSettingChange;
    std::unordered_map<std::string, LocalizationItem> localizedItem, sentences;
    bool isReady = false;
    AUTHORED(TSingleton<LocalizationManager>)
};

// A table's entries by their keys, the first of each. A missing or broken table is a fault in the log.
std::unordered_map<std::string, LocalizationItem> LoadTable(const std::string& path);

}   // namespace Localization
