#pragma once

#include <iterator>

#include "platform/collision/collider.h"
#include "platform/collision/layers.h"

namespace engine {

// Told to both sides, each time with the other one named.
struct Contact {
    Node* other;          // never none; when the contact ends it may be switched off already
    Collider* collider;   // of the other
    Collider* own;

    bool With(std::string_view tag) const { return other->tag == tag; }
};

// What a ray, a circle or a box has found.
struct Hit {
    Node* node = nullptr;
    Ref<Collider> collider;
    Vec2 point;           // where the ray touches it; else its middle
    float distance = 0;   // from the start of the ray or the middle of what asked

    explicit operator bool() const { return node != nullptr; }
};

// The nearest first, as they were when asked for. Going through them passes over those that have been switched off
// since, by the damage done to the ones before.
class Hits {
public:
    std::vector<Hit> all;

    class Iterator {
    public:
        Iterator(const Hit* hit, const Hit* end) : hit(hit), end(end) { PassOver(); }
        const Hit& operator*() const { return *hit; }
        Iterator& operator++() {
            ++hit;
            PassOver();
            return *this;
        }
        bool operator!=(const Iterator& other) const { return hit != other.hit; }

    private:
        void PassOver() {
            while (hit != end && !(hit->collider && hit->collider->IsLive())) ++hit;
        }
        const Hit *hit, *end;
    };
    Iterator begin() const { return {all.data(), all.data() + all.size()}; }
    Iterator end() const { return {all.data() + all.size(), all.data() + all.size()}; }
};

class Contacts {
public:
    // All that is switched on and touched now, on some layers and, if one is given, with a tag:
    //
    //     for (const Hit& hit : Contacts::InCircle(Position(), splash, {"Enemy"})) ...
    static Hits AlongRay(Vec2 start, Vec2 direction, float length, Layers layers, std::string_view tag = {});
    static Hits InCircle(Vec2 middle, float radius, Layers layers, std::string_view tag = {});
    static Hits InBox(Vec2 middle, Vec2 size, float turn, Layers layers, std::string_view tag = {});
    // What a ray touches first; test it before use.
    static Hit FirstAlongRay(Vec2 start, Vec2 direction, float length, Layers layers, std::string_view tag = {});

    // Called by the frame, before anything moves: what has been switched on takes part from now on, and begins its way
    // where it stands.
    static void TakeIn();
    // Called by the frame in each physics step: who touches whom now, and tells both.
    static void Meet();

private:
    friend class Collider;
    static void Join(Collider& collider);
    static void Leave(Collider& collider);
    static void Forget(Collider& collider);

    struct State;
    static State state;
    static Hits Within(const Shape& place, Layers layers, std::string_view tag);
    template <class Touched>
    static Hits Find(Layers layers, std::string_view tag, Touched touched);
};

}   // namespace engine
