#include "server/event_loop.h"

#include <uv.h>

#include <stdexcept>
#include <string>

namespace server {

struct EventLoop::Watch {
    uv_any_handle handle{};
    Callback callback;
};

namespace {

void Check(int status) {
    if (status < 0) throw std::runtime_error(std::string("event loop: ") + uv_strerror(status));
}

template <class Handle, class... Unused>
void Dispatch(Handle* handle, Unused...) {
    (*static_cast<EventLoop::Callback*>(handle->data))();
}

}   // namespace

EventLoop::EventLoop() : loop(std::make_unique<uv_loop_t>()) { Check(uv_loop_init(loop.get())); }

EventLoop::~EventLoop() {
    Drain();
    uv_loop_close(loop.get());
}

EventLoop::Watch& EventLoop::Add(Callback callback) {
    Watch& watch = watches.emplace_back();
    watch.callback = std::move(callback);
    watch.handle.handle.data = &watch.callback;
    return watch;
}

void EventLoop::Every(int milliseconds, Callback callback) {
    uv_timer_t* timer = &Add(std::move(callback)).handle.timer;
    Check(uv_timer_init(loop.get(), timer));
    Check(uv_timer_start(timer, Dispatch, milliseconds, milliseconds));
}

void EventLoop::OnSignal(int signal, Callback callback) {
    uv_signal_t* handle = &Add(std::move(callback)).handle.signal;
    Check(uv_signal_init(loop.get(), handle));
    Check(uv_signal_start(handle, Dispatch, signal));
}

std::function<void(bool)> EventLoop::OnReadable(int descriptor, Callback callback) {
    uv_poll_t* poll = &Add(std::move(callback)).handle.poll;
    Check(uv_poll_init(loop.get(), poll, descriptor));
    auto set = [poll](bool isOn) { Check(isOn ? uv_poll_start(poll, UV_READABLE, Dispatch) : uv_poll_stop(poll)); };
    set(true);
    return set;
}

EventLoop::Callback EventLoop::OnWake(Callback callback) {
    uv_async_t* async = &Add(std::move(callback)).handle.async;
    Check(uv_async_init(loop.get(), async, Dispatch));
    return [async] { uv_async_send(async); };
}

void EventLoop::Run() { uv_run(loop.get(), UV_RUN_DEFAULT); }

void EventLoop::Stop() { uv_stop(loop.get()); }

void EventLoop::Drain() {
    for (Watch& watch : watches) {
        uv_handle_t* handle = &watch.handle.handle;
        if (handle->loop && !uv_is_closing(handle)) uv_close(handle, nullptr);
    }
    uv_run(loop.get(), UV_RUN_DEFAULT);
}

}   // namespace server
