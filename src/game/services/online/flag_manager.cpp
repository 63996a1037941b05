#include "game/services/online/flag_manager.h"

#include "game/core/app_settings.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/texture.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"
#include "platform/io/resources.h"
#include "platform/net/web.h"

namespace {

constexpr const char* countryKey = "countryCode";
constexpr float networkCheckInterval = 5;   // s

}   // namespace

void FlagManager::OnCreate() {
    TSingleton::OnCreate();
    try {
        Json table = Json::Load(FindResource("Flags/dataFlag.json"));
        for (const Json& entry : table.Items()) {
            if (CodeInfo info; ReadRecord(entry, info, "Flags/dataFlag")) cachedData[info.code] = info;
        }
    } catch (const DataError& error) {
        LogError(std::string("cannot load the flags; build the 'art' target: ") + error.what());
    }
}

void FlagManager::LoadData(const std::string& url) {
    if (std::exchange(isStarted, true)) return;
    if (cachedData.contains(GetSaveCountryCode())) myCode = GetSaveCountryCode();
    else StartCoroutine(FindCountry(url.empty() ? AppSettings::Instance().countryLookup : url));
}

Coroutine FlagManager::FindCountry(std::string url) {
    while (!Web::HasNetwork()) co_await RealSeconds(networkCheckInterval);
    co_await LookUpCountry(url, [this](Country country) { SaveCountryCode(myCode = FoldCase(CountryText(country))); });
}

void FlagManager::LoadSheet() {
    if (!sheet) sheet = Texture::Decode(ReadFile(FindResource("Flags/Flags.png")).value_or(""));
}

bool FlagManager::ShowCountryFlag(Sprite& sprite, std::string_view code) {
    auto found = cachedData.find(FoldCase(code));
    if (found == cachedData.end()) return sprite.SetTexture(nullptr), false;
    LoadSheet();
    const CodeInfo& info = found->second;
    sprite.SetTexture(sheet, Rect{info.position, info.position + info.size});
    return sheet != nullptr;
}

std::string FlagManager::GetCountryNane(std::string_view code) const {
    auto found = cachedData.find(FoldCase(code));
    return found == cachedData.end() ? "unknown" : found->second.name;
}

std::string FlagManager::GetSaveCountryCode() { return Preferences::Get(countryKey, ""); }

void FlagManager::SaveCountryCode(const std::string& code) { Preferences::Set(countryKey, code); }

COMPONENT(FlagManager)
