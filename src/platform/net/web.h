#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace engine {

struct WebAnswer {
    bool succeeded = false;
    std::string text;   // what has come, or why nothing has
};

// Something that was asked of the web. A routine waits for the answer, which comes in a later frame:
//
//     WebRequest request = Web::Get(address);
//     co_await request;
//     if (request.Answer().succeeded) Read(request.Answer().text);
class WebRequest {
public:
    struct State;

    explicit WebRequest(std::shared_ptr<State> state) : state(std::move(state)) {}
    bool IsRunning() const;
    const WebAnswer& Answer() const;   // once it doesn't run any more

private:
    std::shared_ptr<State> state;
};

class Web {
public:
    // Reads a web page, for so many seconds at most. An address without "http://" or "https://" is that of a resource
    // of the game, which stands in for a page that isn't published yet.
    static WebRequest Get(const std::string& address, float patience = 10);

    // The device is connected to something; that may still lead nowhere.
    static bool HasNetwork();

    // What tests have for a web. It answers an address, or stays silent until the patience ends.
    struct StandIn {
        bool hasNetwork = true;
        std::function<std::optional<WebAnswer>(const std::string& address)> answer;
    };
    static void Use(std::optional<StandIn> standIn);   // none: the real one
};

// As a part of an address: "50 %" becomes "50%20%25".
std::string EscapeForWeb(std::string_view text);

}   // namespace engine
