#include "game/services/online/context.h"

#include <filesystem>

#include "game/core/app_settings.h"
#include "game/services/online/picture_cache.h"
#include "platform/graphics/window.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* countryKey = "country_code";
constexpr std::chrono::minutes cacheLifetime{2000};   // since the last use

// Named by a hash (FNV-1a), because ids may be addresses of any length and with any characters.
std::string CacheFile(std::string_view fileID) {
    uint64_t hash = 0xCBF29CE484222325;
    for (char byte : fileID.empty() ? "temp" : fileID) hash = (hash ^ static_cast<uint8_t>(byte)) * 0x100000001B3;
    return DataFolder() + "/pictures/" + std::to_string(hash);
}

// Renews the file, or deletes it if it has expired.
void RenewOrExpire(const std::string& file) {
    std::error_code error;
    auto now = fs::file_time_type::clock::now(), written = fs::last_write_time(file, error);
    if (error) return;
    if (now - written > cacheLifetime) fs::remove(file, error);
    else fs::last_write_time(file, now, error);
}

}   // namespace

void Context::Init(std::function<void()> callback) {
    Context& context = Instance();
    if (std::exchange(context.isInit, true)) return;
    Window::KeepAwake(true);
    context.StartCoroutine(LookUpCountry(AppSettings::Instance().countryLookup, [&context, callback](Country country) {
        context.countryCode = country;
        Preferences::Set(countryKey, CountryText(country));
        LogDebug("Country=" + CountryText(country));
        if (callback) callback();
    }));
}

Country Context::CountryCode() {
    Country& country = Instance().countryCode;
    if (country == Country::NONE) country = ParseCountry(Preferences::Get(countryKey, ""));
    return country;
}

Coroutine Context::DownloadOrCache(std::string url, std::string fileID, OnPicture onPicture) {
    const std::string file = CacheFile(fileID);
    RenewOrExpire(file);
    co_await LoadPicture(std::move(url), file, std::move(onPicture));
}

COMPONENT(Context)
