#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace engine {

struct WebResponse {
    bool succeeded = false;
    std::string text;   // the body, or an error message
};

// An HTTP request. The response arrives in a later frame, and a coroutine can await it:
//
//     WebRequest request = Web::Get(url);
//     co_await request;
//     if (request.Response().succeeded) Read(request.Response().text);
class WebRequest {
public:
    struct State;

    explicit WebRequest(std::shared_ptr<State> state) : state(std::move(state)) {}
    bool IsRunning() const;
    const WebResponse& Response() const;   // valid once IsRunning() is false

private:
    std::shared_ptr<State> state;
};

class Web {
public:
    // Starts a GET request; `timeout` is in seconds. A URL without "http://" or "https://" is read from the game's
    // resources, as a placeholder for a page that isn't published yet.
    static WebRequest Get(const std::string& url, float timeout = 10);

    // Whether a network interface is up. The internet may still be unreachable.
    static bool HasNetwork();

    // Test double for the network. If `respond` returns nullopt, the request times out.
    struct Fake {
        bool hasNetwork = true;
        std::function<std::optional<WebResponse>(const std::string& url)> respond;
    };
    static void SetFake(std::optional<Fake> fake);   // nullopt restores the real network
};

// Percent-encodes a URL component: "50 %" becomes "50%20%25".
std::string UrlEncode(std::string_view text);

}   // namespace engine
