#pragma once

#include <source_location>
#include <string>
#include <utility>

#include "platform/base/log.h"

template <class Signature>
class Upcall;

// A callback from a lower layer to a higher one, whose headers it may not include. The lower layer declares and calls
// it; the higher layer binds it once, in a source file, before main() runs:
//
//     inline constinit Upcall<void(int tab)> openShop;            // in session/upcalls.h, namespace upcall
//     upcall::openShop(2);                                        // anywhere in session/ or above
//     BIND_UPCALL(openShop, [](int tab) { Shop::Open(tab); })     // in screens/shop/shop.cpp
//
// Calling an unbound one logs an error and returns a default value.
template <class Result, class... Arguments>
class Upcall<Result(Arguments...)> {
public:
    constexpr Upcall(std::source_location declaration = std::source_location::current()) : declaration(declaration) {}

    Result operator()(Arguments... arguments) const {
        if (target) return target(std::forward<Arguments>(arguments)...);
        LogError(Location() + ": this upcall is not bound");
        return Result();
    }

    // Returns false if it is already bound.
    bool Bind(Result (*function)(Arguments...)) {
        if (target) return LogError(Location() + ": this upcall is bound twice"), false;
        target = function;
        return true;
    }

private:
    std::string Location() const { return declaration.file_name() + (":" + std::to_string(declaration.line())); }

    Result (*target)(Arguments...) = nullptr;
    std::source_location declaration;
};

// Binds upcall::name to a function or a lambda without captures.
#define BIND_UPCALL(name, ...) [[maybe_unused]] static const bool name##IsBound = upcall::name.Bind(__VA_ARGS__);
