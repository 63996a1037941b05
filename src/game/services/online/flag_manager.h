#pragma once

#include "game/core/singleton.h"
#include "game/services/online/country.h"
#include "platform/engine.h"

namespace engine {
class Texture;
}

// Flags and names of countries, and the player's own country. Codes have two letters, in either case. The build makes
// the flags and their table (tools/flags).
class FlagManager : public TSingleton<FlagManager> {
public:
    // Finds the player's country: the stored one, or else by one lookup per run. An empty `url` means the usual one.
    void LoadData(const std::string& url = {});

    // Decodes the flags, which takes longer than a frame. Otherwise the first flag that is shown does this.
    void LoadSheet();
    // Shows a flag on the sprite, or nothing for an unknown code. Returns whether there is one.
    bool ShowCountryFlag(Sprite& sprite, std::string_view code);
    bool ShowCountryFlag(Sprite& sprite, Country country) { return ShowCountryFlag(sprite, CountryText(country)); }
    std::string GetCountryNane(std::string_view code) const;   // "unknown" for an unknown code

    // Lower case; "unknown" until the country is found.
    const std::string& GetMyContryCode() const { return myCode; }
    std::string GetMyContryName() const { return GetCountryNane(myCode); }
    bool GetIsReady() const { return cachedData.contains(myCode); }

    static std::string GetSaveCountryCode();
    static void SaveCountryCode(const std::string& code);

    void OnCreate() override;

private:
    struct CodeInfo {
        std::string name, code;
        Vec2 position, size;   // pixels in the sheet
        RECORD(name, code, position, size)
    };
    Coroutine FindCountry(std::string url);

    std::map<std::string, CodeInfo> cachedData;
    std::shared_ptr<const Texture> sheet;
    std::string myCode = "unknown";
    bool isStarted = false;
    PROPERTIES(TSingleton<FlagManager>)
};
