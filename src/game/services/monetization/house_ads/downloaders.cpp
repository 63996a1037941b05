/*
 * Decides when cached house ad data is out of date, and keeps texts and pictures on disk.
 * CacheValidity compares a stored stamp with the clock for both downloaders. A picture request is
 * answered from cachedTexture or joins the waiting list in downloadingUrls; the first one for an
 * address starts LoadSDCardOrDownload, which stores the picture through Keep and then calls those
 * who wait.
 */
#include "game/services/monetization/house_ads/downloaders.h"

#include <charconv>
#include <filesystem>

#include "platform/base/clock.h"
#include "platform/graphics/texture.h"
#include "platform/io/encoding.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* writtenKey = "configExit";
constexpr size_t memoryBudget = 96 << 20;   // bytes of decoded pictures; a small file can decode to 16 MB

// A stamp is the decimal text of a 64-bit value: bit 63 marks a local time, and the low 62 bits count ticks of 100 ns
// since the year 1, in UTC.
constexpr int64_t ticksPerSecond = 10'000'000, secondsBefore1970 = 62'135'596'800;
constexpr int64_t localTimeBit = INT64_MIN, ticksMask = (int64_t{1} << 62) - 1;

std::string CacheFolder() { return DataFolder() + "/cache"; }

}   // namespace

bool CacheValidity::IsNeedReload() const {
    const std::string text = Preferences::Get(stampKey, "0");
    int64_t stamp = 0;   // stays so if the text is no number
    std::from_chars(text.data(), text.data() + text.size(), stamp);
    const int64_t now = (Clock::UtcSeconds() + secondsBefore1970) * ticksPerSecond;
    // The default stamp of 0 lies in the year 1, so the first call answers true. A period of 24
    // hours adds 864,000,000,000 ticks to the stamp.
    if (now <= (stamp & ticksMask) + int64_t{hours} * 3600 * ticksPerSecond) return false;
    Preferences::Set(stampKey, std::to_string(now | localTimeBit));
    Preferences::SaveSoon();
    return true;
}

// The stamp's key doesn't contain the file name, so all instances share one period.
TxtDownloader::TxtDownloader(const std::string& fileName, int reloadDurationInHours)
    : filePath(CacheFolder() + "/" + fileName + ".txt"), validity{"LastConfigLoad1", reloadDurationInHours} {}

bool TxtDownloader::IsFileExit() const { return Preferences::Get(writtenKey, 0) == 1; }

void TxtDownloader::WriteSDCard(std::string_view text) const {
    if (!WriteFile(filePath, text)) return;
    Preferences::Set(writtenKey, 1);
    Preferences::SaveSoon();
}

std::string TxtDownloader::ReadFromSDCard() const { return ReadFile(filePath).value_or(""); }

void TextureDownloader::Init(int reloadDurationInHours, bool forceClearCached) {
    // IsNeedReload comes first so that it runs, and renews a stamp that is due, even when clearing
    // is forced.
    if (!CacheValidity{"LastTextureLoad1", reloadDurationInHours}.IsNeedReload() && !forceClearCached) return;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(CacheFolder(), error)) {
        if (entry.path().extension() == ".png") fs::remove(entry.path(), error);
    }
}

void TextureDownloader::GetCachedOrLoadTexture(const std::string& url, OnAdPicture callback) {
    if (const AdPicture* picture = GetCachedTexture(url)) {
        if (callback) callback(*picture);
        return;
    }
    auto [entry, isNew] = downloadingUrls.try_emplace(url);
    // Queued before the load starts, so that the callback is in the list however soon the load
    // ends.
    if (callback) entry->second.push_back(std::move(callback));
    if (isNew) StartCoroutine(LoadSDCardOrDownload(url));
}

const AdPicture* TextureDownloader::GetCachedTexture(const std::string& url) const {
    auto found = cachedTexture.find(url);
    return found == cachedTexture.end() ? nullptr : &found->second;
}

std::string TextureDownloader::CacheFile(const std::string& url) { return CacheFolder() + "/" + Md5(url) + ".png"; }

Coroutine TextureDownloader::LoadSDCardOrDownload(std::string url) {
    co_await LoadAdPicture(url, CacheFile(url), [&](const AdPicture& picture) { Keep(url, picture); });
    // Taken out of the map before the callbacks run, so that one of them may ask for the same
    // address again.
    const std::vector<OnAdPicture> waiting = std::move(downloadingUrls.extract(url).mapped());
    if (const AdPicture* picture = GetCachedTexture(url)) {
        for (const OnAdPicture& callback : waiting) callback(*picture);
    }
}

void TextureDownloader::Keep(const std::string& url, const AdPicture& picture) {
    const Vec2 size = picture.texture ? picture.texture->Size() : Vec2{};
    // Four bytes a pixel: a picture of 1024 x 1024 takes 4 MB, so 24 of them fill the budget and
    // the next is refused.
    const size_t bytes = 4 * static_cast<size_t>(size.x * size.y);
    if (usedMemory + bytes > memoryBudget) return LogDebug(url + ": no memory left for house ads");
    usedMemory += bytes;
    cachedTexture[url] = picture;
}

COMPONENT(TextureDownloader)
