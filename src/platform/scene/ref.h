#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

namespace engine {

// Base class of everything that a Ref can point to. Each object owns a slot in a table of generation counters; a Ref is
// valid while the generation it stored matches the slot's.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Makes all existing Refs to this object null.
    void InvalidateRefs() { ++generations[slot]; }

private:
    template <class Type>
    friend class Ref;

    static std::vector<uint32_t> generations;   // per slot
    uint32_t slot;
};

// A weak reference, safe to keep across suspensions, frames and scenes. It becomes null as soon as the target is
// destroyed or returned to the pool.
template <class Type>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(Type* target) : target(target) {
        if (!target) return;
        slot = target->slot;
        generation = Object::generations[slot];
    }
    template <class Other>
        requires std::is_convertible_v<Other*, Type*>
    Ref(const Ref<Other>& other) : Ref(other.Get()) {}

    Type* Get() const { return target && Object::generations[slot] == generation ? target : nullptr; }
    operator Type*() const { return Get(); }
    Type* operator->() const { return Get(); }
    Type& operator*() const { return *Get(); }

private:
    Type* target = nullptr;
    uint32_t slot = 0, generation = 0;
};

}   // namespace engine
