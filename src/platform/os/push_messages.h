#pragma once

#include <functional>
#include <string>

namespace engine {

// Key-value push messages from our server. None are delivered until there is a server.
class PushMessages {
public:
    using Listener = std::function<void(const std::string& key, const std::string& value)>;

    static void SetListener(Listener value) { listener = std::move(value); }   // null removes the listener
    static void Deliver(const std::string& key, const std::string& value) {
        if (listener) listener(key, value);
    }

private:
    static inline Listener listener;
};

}   // namespace engine
