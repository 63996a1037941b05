#pragma once

#include <functional>
#include <list>
#include <memory>

struct uv_loop_s;

namespace server {

// The server's one thread waits here, and every callback runs on it. Callbacks are never removed: all end together in
// Drain.
class EventLoop {
public:
    using Callback = std::function<void()>;

    EventLoop();
    ~EventLoop();

    void Every(int milliseconds, Callback callback);
    void OnSignal(int signal, Callback callback);
    // Returns a switch that pauses and resumes the watch.
    std::function<void(bool isOn)> OnReadable(int descriptor, Callback callback);
    // Returns a function that any thread may call to have the callback run soon. Several calls may run it only once.
    Callback OnWake(Callback callback);

    // Until Stop.
    void Run();
    void Stop();
    // Ends all callbacks, and runs until the handles that libraries have closed are gone.
    void Drain();

    uv_loop_s* Native() { return loop.get(); }

private:
    struct Watch;
    Watch& Add(Callback callback);

    std::unique_ptr<uv_loop_s> loop;
    std::list<Watch> watches;
};

}   // namespace server
