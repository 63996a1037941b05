#include "game/services/online/picture_cache.h"

#include "platform/io/files.h"
#include "platform/net/web.h"

namespace {

constexpr size_t maxFileSize = 4 << 20;   // bytes
constexpr int maxDownloads = 4;           // at once, which bounds their memory

int downloadCount = 0;

// Is cancelled when its coroutine stops.
struct Download : WebRequest {
    explicit Download(const std::string& url) : WebRequest(Web::Get(url, Web::defaultTimeout, maxFileSize)) {
        ++downloadCount;
    }
    Download(const Download&) = delete;
    ~Download() {
        Cancel();
        --downloadCount;
    }
};

}   // namespace

Coroutine LoadPicture(std::string url, std::string cacheFile,
                      std::function<void(std::shared_ptr<const Texture>)> onPicture) {
    if (!IsFileMissing(cacheFile)) {
        co_await NextFrame();   // before decoding, so that many requests don't hold their pixels all at once
        if (auto cached = Texture::Decode(ReadFile(cacheFile).value_or(""))) co_return onPicture(std::move(cached));
    }
    while (downloadCount >= maxDownloads) co_await NextFrame();
    Download request(url);
    co_await WebRequest(request);
    const WebResponse& response = request.Response();
    if (!response.succeeded) co_return LogDebug(url + ": " + response.text);
    auto picture = Texture::Decode(response.text);
    if (!picture) co_return LogDebug(url + ": not a picture, or one with too many pixels");
    WriteFile(cacheFile, response.text);
    onPicture(std::move(picture));
}
