#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>

// Carries the messages of one connection, from its opening until it breaks. Destroying it disconnects.
class Transport {
public:
    virtual ~Transport() = default;
    // Messages wait until the other end has been verified.
    virtual void Send(std::string message) = 0;
    virtual std::optional<std::string> Receive() = 0;
    // Why the transport broke, once all that arrived before has been received.
    virtual std::optional<std::string> Failure() const = 0;

protected:
    static std::optional<std::string> TakeFirst(std::deque<std::string>& messages) {
        if (messages.empty()) return {};
        std::string first = std::move(messages.front());
        messages.pop_front();
        return first;
    }
};

// One that never opened.
class FailedTransport : public Transport {
public:
    explicit FailedTransport(std::string reason) : reason(std::move(reason)) {}
    void Send(std::string) override {}
    std::optional<std::string> Receive() override { return {}; }
    std::optional<std::string> Failure() const override { return reason; }

private:
    std::string reason;
};

// A service that the game can connect to: the embedded one, or a server.
class Endpoint {
public:
    virtual ~Endpoint() = default;
    // `address` is one that the service named, for duels; empty for the service itself.
    virtual std::unique_ptr<Transport> Connect(const std::string& address, bool isDuel) = 0;
    // What a transport verifies about the other end. Device keys depend on it, so they are useless elsewhere.
    virtual std::string VerifiedName() const = 0;
    virtual bool IsEmbedded() const = 0;
    virtual bool NeedsNetwork() const = 0;
    // Called once a frame.
    virtual void Update() {}
};
