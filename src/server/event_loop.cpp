#include "server/event_loop.h"

#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <csignal>
#include <system_error>
#include <utility>

namespace server {

namespace {

constexpr int eventsAtOnce = 256;

int Check(int result) {
    if (result < 0) throw std::system_error(errno, std::generic_category(), "event loop");
    return result;
}

int CreateWaker() { return Check(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)); }

void Wake(int waker) { eventfd_write(waker, 1); }

// Never closed, as signals may still arrive when the loop has ended.
int SignalWaker() {
    static const int waker = CreateWaker();
    return waker;
}

// As nohup does with SIGHUP, so that the server outlives its terminal.
bool IsIgnored(int signal) {
    struct sigaction current {};
    sigaction(signal, nullptr, &current);
    return current.sa_handler == SIG_IGN;
}

}   // namespace

double MonotonicSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

EventLoop::EventLoop() : poller(Check(epoll_create1(EPOLL_CLOEXEC))) {}

EventLoop::~EventLoop() {
    watches.clear();
    for (int waker : wakers) close(waker);
    close(poller);
}

EventLoop::Watch::Watch(EventLoop& loop, int descriptor, Callback callback)
    : loop(loop), descriptor(descriptor), callback(std::move(callback)) {}

EventLoop::Watch::~Watch() { WaitFor(false); }

// The system reports a broken connection even to who waits for nothing, so such a descriptor is taken out.
void EventLoop::Watch::WaitFor(bool input, bool output) {
    const uint32_t wanted = (input ? EPOLLIN : 0u) | (output ? EPOLLOUT : 0u), previous = std::exchange(events, wanted);
    if (wanted == previous) return;
    epoll_event event{wanted, {.ptr = this}};
    Check(epoll_ctl(loop.poller,
                    wanted == 0     ? EPOLL_CTL_DEL
                    : previous == 0 ? EPOLL_CTL_ADD
                                    : EPOLL_CTL_MOD,
                    descriptor, &event));
}

void EventLoop::Every(int milliseconds, Callback callback) {
    timers.push_back({milliseconds / 1000.0, MonotonicSeconds(), std::move(callback)});
}

EventLoop::Callback EventLoop::OnWake(Callback callback) {
    const int waker = wakers.emplace_back(CreateWaker());
    OnWaker(waker, std::move(callback));
    return [waker] { Wake(waker); };
}

void EventLoop::OnSignals(std::initializer_list<int> signals, Callback callback) {
    OnWaker(SignalWaker(), std::move(callback));
    for (int signal : signals) {
        if (!IsIgnored(signal)) std::signal(signal, [](int) { Wake(SignalWaker()); });
    }
}

void EventLoop::OnWaker(int waker, Callback callback) {
    auto onReady = [waker, callback = std::move(callback)] {
        eventfd_t count = 0;
        eventfd_read(waker, &count);
        callback();
    };
    watches.emplace_back(*this, waker, onReady).WaitFor(true);
}

void EventLoop::Run() {
    epoll_event ready[eventsAtOnce];
    while (isRunning) {
        double next = INFINITY;
        for (const Timer& timer : timers) next = std::min(next, timer.next);
        const double wait = std::clamp(next - MonotonicSeconds(), 0.0, 1.0);
        const int count = epoll_wait(poller, ready, eventsAtOnce, static_cast<int>(std::ceil(wait * 1000)));
        for (int index = 0; index < count; ++index) static_cast<Watch*>(ready[index].data.ptr)->callback();
        RunTimers();
    }
}

void EventLoop::RunTimers() {
    for (Timer& timer : timers) {
        const double now = MonotonicSeconds();
        if (now < timer.next) continue;
        timer.next = now + timer.interval;
        timer.callback();
    }
}

}   // namespace server
