#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

namespace engine {

// What a Ref can remember.
class Mortal {
public:
    Mortal();
    virtual ~Mortal();
    Mortal(const Mortal&) = delete;
    Mortal& operator=(const Mortal&) = delete;

    // From now on every Ref made so far reads as none.
    void EndRefs() { ++lives[slot]; }

private:
    template <class Type>
    friend class Ref;

    static std::vector<uint32_t> lives;   // of each slot: how many have ended
    uint32_t slot;
};

// How to remember anything across a wait, a frame or a scene: it reads as none from the call that destroys
// the thing or gives it back to the pool.
template <class Type>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(Type* target) : target(target) {
        if (!target) return;
        slot = target->slot;
        life = Mortal::lives[slot];
    }
    template <class Other>
        requires std::is_convertible_v<Other*, Type*>
    Ref(const Ref<Other>& other) : Ref(other.Get()) {}

    Type* Get() const { return target && Mortal::lives[slot] == life ? target : nullptr; }
    operator Type*() const { return Get(); }
    Type* operator->() const { return Get(); }
    Type& operator*() const { return *Get(); }

private:
    Type* target = nullptr;
    uint32_t slot = 0, life = 0;
};

}   // namespace engine
