/*
 * Downloads a spreadsheet of games and hands them out to icon slots. LoadGoogleSheet turns its
 * rows into Moregames, starts fetching the allowed icons and then raises isMoregameLoaded. GetGame
 * marks an entry as used and returns a copy, and the mark holds until UnUseGame clears it.
 * GetTexture needs no instance, as it works from such a copy alone.
 */
#include "game/services/monetization/house_ads/cross_manager.h"

#include "game/core/app_settings.h"
#include "game/core/format_text.h"
#include "game/core/utils_read_csv.h"
#include "game/services/monetization/house_ads/cross_ads_config.h"
#include "platform/io/encoding.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"
#include "platform/io/resources.h"
#include "platform/net/web.h"
#include "platform/os/device.h"

namespace {

constexpr float loadDelay = 1;          // s
constexpr size_t maxNameLength = 200;   // bytes; file systems allow 255, and writing adds a suffix

enum Column : uint8_t { Label, Package, SmallLink, SmallView, FullLink, FullView, Condition, ColumnCount };

// Base64, changed where that would be no valid file name.
std::string IconFile(const std::string& fileID) {
    // Base64 turns 3 bytes into 4 characters: an ID of 150 bytes gives 200 and keeps its name,
    // while 151 bytes give 204 and are replaced by the hash.
    std::string name = Base64Encode(fileID);
    std::ranges::replace(name, '/', '_');
    return DataFolder() + "/" + (name.size() > maxNameLength ? Md5(fileID) : name);
}

}   // namespace

void CrossManager::OnCreate() {
    KeepFirstInstance();
    // A duplicate that isn't the kept instance must not load the sheet again.
    if (Instance() == this) StartCoroutine(LoadGoogleSheet());
}

Coroutine CrossManager::LoadGoogleSheet() {
    co_await RealSeconds(loadDelay);
    const std::string& address = AppSettings::Instance().moreGamesTable;
    const std::string url = FormatText(address, {UrlEncode(AndroidSheetId), UrlEncode(GridIdSmall)});
    WebRequest request = Web::Get(url, Web::defaultTimeout, maxAdFileSize);
    co_await request;
    const WebResponse& response = request.Response();
    if (!response.succeeded) co_return LogDebug(address + ": " + response.text);
    for (const std::vector<std::string>& cells : UtilsReadCSV::ReadSheet(response.text)) {
        if (Moregames.size() == maxPromotedGames) break;
        // Rows read before a malformed one stay in the list, but isMoregameLoaded stays false.
        if (!ReadRow(cells)) co_return LogDebug(address + ": malformed row " + cells[Label]);
    }
    for (MoregameInfor& game : Moregames) {
        for (bool isFull : {false, true}) {
            if (game.IconOf(isFull).isAllowed) StartCoroutine(GetTexture(game, isFull, {}));   // fills the cache
        }
    }
    isMoregameLoaded = true;
}

bool CrossManager::ReadRow(const std::vector<std::string>& cells) {
    if (cells.size() < ColumnCount) return false;
    // The threshold applies to the whole list, and the last row that has one wins: cells of 3,
    // empty and 5 leave 5.
    if (const std::string& text = cells[Condition]; !text.empty()) {
        const std::optional<int> condition = ParseInt(text);
        if (!condition) return false;
        valueCondition = *condition;
    }
    Moregames.push_back({.package = cells[Package],
                         .small = {cells[SmallLink], FoldCase(cells[SmallView]) == "true"},
                         .full = {cells[FullLink], FoldCase(cells[FullView]) == "true"}});
    return true;
}

Coroutine CrossManager::GetTexture(MoregameInfor game, bool isFull, OnAdPicture onPicture) {
    const std::string fileID = (isFull ? "full_" : "small_") + game.package;
    return LoadAdPicture(game.IconOf(isFull).link, IconFile(fileID), std::move(onPicture));
}

std::optional<MoregameInfor> CrossManager::GetGame(bool isFull) {
    // A counter that was never set counts as 0. With a threshold of 3, a counter of 2 gets no game
    // and 3 does.
    if (isCheckCondition && Preferences::Get(keyCheck, 0) < valueCondition) return std::nullopt;
    for (MoregameInfor& game : Moregames) {
        MoregameInfor::Icon& icon = game.IconOf(isFull);
        if (!icon.isAllowed || icon.isUsed || IsAppInstalled(game.package)) continue;
        // Set through the reference, so the mark lands in the list and not just in the returned
        // copy.
        icon.isUsed = true;
        return game;
    }
    return std::nullopt;
}

void CrossManager::UnUseGame(const std::string& package) {
    auto game = std::ranges::find(Moregames, package, &MoregameInfor::package);
    // Frees the small and the full icon together; an unknown package changes nothing.
    if (game != Moregames.end()) game->small.isUsed = game->full.isUsed = false;
}

void CrossManager::SetCondition(int value) {
    Preferences::Set(keyCheck, value);
    Preferences::SaveSoon();
}

COMPONENT(CrossManager)
