#pragma once

#include "game/core/singleton.h"
#include "game/services/monetization/house_ads/ad_picture.h"

// The house ads keep their downloads in the folder "cache" beside the save, so that they show offline too.

// Tells when cached data is due to be loaded again.
struct CacheValidity {
    const char* stampKey;   // the preference that holds when it was last found out of date
    int hours = 0;

    // Starts a new period when it answers true, whether or not the reload then succeeds.
    bool IsNeedReload() const;
};

// One cached text file.
class TxtDownloader {
public:
    TxtDownloader(const std::string& fileName, int reloadDurationInHours);

    bool IsNeedReload() const { return validity.IsNeedReload(); }
    bool IsFileExit() const;   // whether a file was ever written; it may have been deleted since
    void WriteSDCard(std::string_view text) const;
    std::string ReadFromSDCard() const;   // empty without a file

private:
    std::string filePath;
    CacheValidity validity;
};

// Loads pictures from memory, else from the cache folder, else from the network. They stay in memory, up to a budget
// beyond which further ones fail.
class TextureDownloader : public TSingleton<TextureDownloader> {
public:
    // Deletes the cached files if the period is over or clearing is forced. Pictures in memory stay.
    void Init(int reloadDurationInHours, bool forceClearCached);

    // Requests for one address share a download. After a failure nobody is called, and the next request tries again.
    void GetCachedOrLoadTexture(const std::string& url, OnAdPicture callback = {});
    const AdPicture* GetCachedTexture(const std::string& url) const;   // null unless it is in memory
    bool IsTextureDownloaded(const std::string& url) const { return cachedTexture.contains(url); }
    bool IsDownloading(const std::string& url) const { return downloadingUrls.contains(url); }

    static std::string CacheFile(const std::string& url);

private:
    Coroutine LoadSDCardOrDownload(std::string url);
    void Keep(const std::string& url, const AdPicture& picture);

    size_t usedMemory = 0;   // bytes
    std::map<std::string, AdPicture> cachedTexture;
    std::map<std::string, std::vector<OnAdPicture>> downloadingUrls;   // with those who wait for each
    PROPERTIES(TSingleton)
};
