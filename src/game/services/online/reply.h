#pragma once

#include <functional>
#include <memory>
#include <optional>

// Lets a coroutine await a callback. The callback may safely outlive the coroutine.
//
//     Reply<bool> stored;
//     UpdateUserData(key, text, stored.Callback());
//     co_await stored;
//     if (*stored) ...
template <class Value>
class Reply {
public:
    std::function<void(Value)> Callback() const {
        return [value = value](Value received) { *value = std::move(received); };
    }
    bool IsRunning() const { return !value->has_value(); }
    const Value& operator*() const { return value->value(); }
    const Value* operator->() const { return &value->value(); }

private:
    std::shared_ptr<std::optional<Value>> value = std::make_shared<std::optional<Value>>();
};
