#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

struct WebResponse {
    bool succeeded = false;
    std::string text;        // the body, or an error message
    int status = 0;          // the HTTP status; 0 if no server answered
    std::string errorBody;   // what a server sent with a status of 400 or more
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
    void Cancel();                         // ends a running request as failed

private:
    std::shared_ptr<State> state;
};

class Web {
public:
    static constexpr float defaultTimeout = 10;          // s
    static constexpr size_t defaultMaxSize = 16 << 20;   // bytes

    // Starts a GET request. The transfer fails as soon as its body exceeds `maxSize`. A URL without "http://" or
    // "https://" is read from the game's resources, as a placeholder for a page that isn't published yet.
    static WebRequest Get(const std::string& url, float timeout = defaultTimeout, size_t maxSize = defaultMaxSize);

    // Starts a POST request with a form-encoded body.
    using Form = std::vector<std::pair<std::string, std::string>>;
    static WebRequest Post(const std::string& url, Form form, float timeout = defaultTimeout);

    // Handles the addresses that begin with "service:", given what follows that. `form` is empty for a GET. Without
    // a handler they fail.
    using Finish = std::function<void(WebResponse)>;
    using Service = std::function<void(const std::string& path, const Form& form, Finish finish)>;
    static void SetService(Service service);

    // Whether a network interface is up. The internet may still be unreachable.
    static bool HasNetwork();
    // A service in this process or on loopback counts as a network.
    static void SetLocalNetwork(bool value);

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
