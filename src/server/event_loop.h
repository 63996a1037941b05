#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <list>

namespace server {

double MonotonicSeconds();

// The server's one thread waits here, and every callback runs on it.
class EventLoop {
public:
    using Callback = std::function<void()>;

    EventLoop();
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

    void OnSignals(std::initializer_list<int> signals, Callback callback);

    // Until Stop.
    void Run();
    void Stop() { isRunning = false; }

private:
    struct Timer {
        double interval, next;
        Callback callback;
    };

    void OnWaker(int waker, Callback callback);
    void RunTimers();

    const int poller;
    std::list<Timer> timers;
    std::list<int> wakers;
    std::list<Watch> watches;   // of `wakers` and the signals
    bool isRunning = true;
};

}   // namespace server
