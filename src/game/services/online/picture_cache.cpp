#include "game/services/online/picture_cache.h"

#include "platform/io/files.h"
#include "platform/net/web.h"

namespace {

struct ScopedRequest : WebRequest {
    ~ScopedRequest() { Cancel(); }
};

}   // namespace

Coroutine LoadPicture(std::string url, std::string cacheFile,
                      std::function<void(std::shared_ptr<const Texture>)> onPicture) {
    if (auto cached = Texture::Decode(ReadFile(cacheFile).value_or(""))) {
        co_await NextFrame();
        co_return onPicture(std::move(cached));
    }
    ScopedRequest request{Web::Get(url)};
    co_await WebRequest(request);
    const WebResponse& response = request.Response();
    auto picture = response.succeeded ? Texture::Decode(response.text) : nullptr;
    if (!picture) co_return LogDebug(url + ": " + (response.succeeded ? "not a picture" : response.text));
    WriteFile(cacheFile, response.text);
    onPicture(std::move(picture));
}
