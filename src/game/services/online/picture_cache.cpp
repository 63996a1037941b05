#include "game/services/online/picture_cache.h"

#include "platform/io/files.h"
#include "platform/net/web.h"

namespace {

constexpr size_t maxFileSize = 4 << 20;   // bytes

struct ScopedRequest : WebRequest {
    ~ScopedRequest() { Cancel(); }
};

}   // namespace

Coroutine LoadPicture(std::string url, std::string cacheFile,
                      std::function<void(std::shared_ptr<const Texture>)> onPicture) {
    if (!IsFileMissing(cacheFile)) {
        co_await NextFrame();   // before decoding, so that many requests don't hold their pixels all at once
        if (auto cached = Texture::Decode(ReadFile(cacheFile).value_or(""))) co_return onPicture(std::move(cached));
    }
    ScopedRequest request{Web::Get(url)};
    co_await WebRequest(request);
    const WebResponse& response = request.Response();
    if (!response.succeeded) co_return LogDebug(url + ": " + response.text);
    auto picture = response.text.size() <= maxFileSize ? Texture::Decode(response.text) : nullptr;
    if (!picture) co_return LogDebug(url + ": not a picture, or too large");
    WriteFile(cacheFile, response.text);
    onPicture(std::move(picture));
}
