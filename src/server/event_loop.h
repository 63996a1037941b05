#pragma once

#include <functional>
#include <initializer_list>
#include <list>
#include <string>

#include "backend/rate_limit.h"

namespace server {

double MonotonicSeconds();

// The server's one thread waits here, and every callback runs on it. Its time is shared out by IP address: whoever works
// for one of them charges it, and leaves the rest for later once it has used up its share.
class EventLoop {
public:
    using Callback = std::function<void()>;

    explicit EventLoop(const backend::Limits& limits);
    ~EventLoop();
    EventLoop(const EventLoop&) = delete;

    // Calls back whenever a descriptor is ready for what it waits for, or broken. Must not be destroyed by a watch's
    // callback.
    class Watch {
    public:
        Watch(EventLoop& loop, int descriptor, Callback callback);
        ~Watch();
        Watch(const Watch&) = delete;
        // At first for nothing.
        void WaitFor(bool input, bool output = false);

    private:
        friend EventLoop;
        EventLoop& loop;
        const int descriptor;
        const Callback callback;
        uint32_t events = 0;
    };

    void Every(int milliseconds, Callback callback);
    // Returns a function that any thread may call to have the callback run soon. Several calls may run it only once.
    Callback OnWake(Callback callback);

    // Until Stop, or one of the signals.
    void Run();
    void Stop() { isRunning = false; }
    void StopOn(std::initializer_list<int> signals);

    // Charges an address for the thread's time since `start`, which becomes now. Returns whether it may use more.
    bool Charge(const std::string& address, double& start);
    bool HasTimeFor(const std::string& address);

private:
    struct Timer {
        double interval, next;
        Callback callback;
    };

    void RunTimers();

    const int poller;
    std::list<Timer> timers;
    std::list<int> wakers;
    std::list<Watch> watches;   // of `wakers` and the signals
    bool isRunning = true;
    backend::RateLimits shares, sharesAtOnce;   // s, by address
};

}   // namespace server
