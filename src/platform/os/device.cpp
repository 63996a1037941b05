/*
 * Reads facts about the installation from the data folder, SDL and the XDG folders. Only DeviceId
 * writes anything: it stores a new id when the file holds none of the right length.
 */
#include "platform/os/device.h"

#include <SDL.h>

#include <filesystem>
#include <sstream>

#include "platform/base/random.h"
#include "platform/io/files.h"

namespace engine {

const std::string& DeviceId() {
    static std::string id, folder;
    // The cached id holds only for the folder it came from.
    if (!id.empty() && folder == DataFolder()) return id;
    folder = DataFolder();
    id = ReadFile(folder + "/device").value_or("");
    if (id.size() == 32) return id;
    Random random = Random::FromEntropy();
    id.clear();
    for (int digit = 0; digit < 32; ++digit) id += "0123456789abcdef"[random.Int(0, 16)];
    WriteFile(folder + "/device", id);
    return id;
}

std::string DeviceLanguage() {
    SDL_Locale* locales = SDL_GetPreferredLocales();   // terminated by a null entry
    // SDL lists the locales by preference, so the first one decides; the list itself can be null.
    std::string language = locales && locales->language ? locales->language : "en";
    SDL_free(locales);
    return language;
}

std::string DeviceRegion() {
    SDL_Locale* locales = SDL_GetPreferredLocales();
    // Looks at the first preference only: "vi" without a country, followed by "en" with "US",
    // gives an empty region.
    std::string region = locales && locales->language && locales->country ? locales->country : "";
    SDL_free(locales);
    return region;
}

bool IsAppInstalled(const std::string& package) {
    // A slash could lead out of the applications folders.
    if (package.empty() || package.find('/') != std::string::npos) return false;
    auto variable = [](const char* name, const std::string& fallback) {
        const char* value = std::getenv(name);
        // An empty variable counts as unset, as the XDG rules demand.
        return value && *value ? value : fallback;
    };
    std::istringstream folders(variable("XDG_DATA_HOME", variable("HOME", "") + "/.local/share") + ":" +
                               variable("XDG_DATA_DIRS", "/usr/local/share:/usr/share"));
    std::error_code error;
    for (std::string folder; std::getline(folders, folder, ':');) {
        if (std::filesystem::exists(folder + "/applications/" + package + ".desktop", error)) return true;
    }
    return false;
}

}   // namespace engine
