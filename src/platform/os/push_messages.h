#pragma once

#include <functional>
#include <string>

namespace engine {

// Short messages that our server sends to this device: a key with a value. Until there is a server nobody delivers any.
class PushMessages {
public:
    using Listener = std::function<void(const std::string& key, const std::string& value)>;

    static void Listen(Listener value) { listener = std::move(value); }   // none: nobody listens
    static void Deliver(const std::string& key, const std::string& value) {
        if (listener) listener(key, value);
    }

private:
    static inline Listener listener;
};

}   // namespace engine
