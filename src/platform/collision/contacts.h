#pragma once

#include <iterator>

#include "platform/collision/collider.h"
#include "platform/collision/layers.h"

namespace engine {

// Passed to both nodes of a contact, each from its own point of view.
struct Contact {
    Node* other;          // never null, but may be inactive when the contact ends
    Collider* collider;   // the other node's
    Collider* own;

    bool OtherHasTag(std::string_view tag) const { return other->tag == tag; }
};

// One result of a raycast or overlap query.
struct Hit {
    Node* node = nullptr;
    Ref<Collider> collider;
    Vec2 point;           // the ray's hit point; for overlaps, the collider's centre
    float distance = 0;   // from the ray's origin or the query shape's centre

    explicit operator bool() const { return node != nullptr; }
};

// Query results, nearest first. Iteration skips colliders that have been disabled since the query, for example by
// damage dealt to earlier hits.
class Hits {
public:
    std::vector<Hit> all;

    class Iterator {
    public:
        Iterator(const Hit* hit, const Hit* end) : hit(hit), end(end) { SkipInactive(); }
        const Hit& operator*() const { return *hit; }
        Iterator& operator++() {
            ++hit;
            SkipInactive();
            return *this;
        }
        bool operator!=(const Iterator& other) const { return hit != other.hit; }

    private:
        void SkipInactive() {
            while (hit != end && !(hit->collider && hit->collider->IsActiveAndEnabled())) ++hit;
        }
        const Hit *hit, *end;
    };
    Iterator begin() const { return {all.data(), all.data() + all.size()}; }
    Iterator end() const { return {all.data() + all.size(), all.data() + all.size()}; }
};

class Contacts {
public:
    // Queries against the enabled colliders on the given layers, optionally filtered by tag:
    //
    //     for (const Hit& hit : Contacts::OverlapCircle(WorldPosition(), splash, {"Enemy"})) ...
    static Hits RaycastAll(Vec2 start, Vec2 direction, float length, LayerMask layers, std::string_view tag = {});
    static Hits OverlapCircle(Vec2 center, float radius, LayerMask layers, std::string_view tag = {});
    static Hits OverlapBox(Vec2 center, Vec2 size, float rotation, LayerMask layers, std::string_view tag = {});
    // Returns the nearest hit, which converts to false if there is none.
    static Hit Raycast(Vec2 start, Vec2 direction, float length, LayerMask layers, std::string_view tag = {});

    // Called by the frame loop before anything moves. Newly enabled colliders start taking part, and their sweep starts
    // at their current position.
    static void AddPending();
    // Called in each physics step. Finds all contacts and notifies both sides.
    static void Step();

private:
    friend class Collider;
    static void Register(Collider& collider);
    static void Unregister(Collider& collider);
    static void EndContactsOf(Collider& collider);

    struct State;
    static State state;
    static Hits Overlap(const Shape& area, LayerMask layers, std::string_view tag);
    template <class Test>
    static Hits Query(LayerMask layers, std::string_view tag, Test test);
};

}   // namespace engine
