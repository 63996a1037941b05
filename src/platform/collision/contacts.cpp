// Collision detection. Each physics step rebuilds a uniform grid (the broad phase): for each pair of colliding layers,
// the one with fewer colliders is inserted and the other queries it, so hundreds of bullets are tested against a few
// ships and never against each other unless their layers collide. Candidates get an exact shape test; fast bullets are
// swept from their previous position so that they cannot tunnel. Comparing the sorted pairs with those of the previous
// step gives the begin, stay and end events.
//
// We use no physics library because the game needs only overlaps, in a deterministic order, with callbacks that are
// free to disable, pool or destroy either collider.

#include "platform/collision/contacts.h"

#include <numeric>

namespace engine {

namespace {

// The grid covers the screen plus a margin. Anything outside is clamped to the edge cells.
constexpr float cellSize = 0.5f;
constexpr int columns = 16, rows = 32;

// A bullet that moves farther than this in one step was teleported, and is not swept.
constexpr float maxSweepDistance = 3;

struct CellRange {
    int left, bottom, right, top;

    explicit CellRange(const Rect& bounds)
        : left(Index(bounds.min.x, columns)),
          bottom(Index(bounds.min.y, rows)),
          right(Index(bounds.max.x, columns)),
          top(Index(bounds.max.y, rows)) {}

    static int Index(float coordinate, int count) {
        float index = coordinate / cellSize + static_cast<float>(count) * 0.5f, last = static_cast<float>(count - 1);
        return index > 0 ? static_cast<int>(std::min(index, last)) : 0;
    }
    // Bodies that share several cells are tested only in the first.
    bool IsFirstSharedCell(int column, int row, const CellRange& other) const {
        return column == std::max(left, other.left) && row == std::max(bottom, other.bottom);
    }
};

// A snapshot of a collider for this step.
struct Body {
    Collider* collider;
    Collider* owner;
    Shape shape;
    Rect bounds;
    CellRange cells;
    uint8_t layer;
    bool swept;
};

struct Grid {
    struct Entry {
        uint32_t body, next;
    };
    struct Cell {
        uint32_t first = 0;    // 1-based index of the first entry
        uint32_t layers = 0;   // mask of its entries' layers
    };
    std::array<Cell, columns * rows> cells;
    std::vector<Entry> entries;

    Cell& At(int column, int row) { return cells[static_cast<size_t>(row * columns + column)]; }
    void Clear() {
        cells.fill({});
        entries.clear();
    }
    void Add(uint32_t index, const Body& body) {
        for (int row = body.cells.bottom; row <= body.cells.top; ++row) {
            for (int column = body.cells.left; column <= body.cells.right; ++column) {
                Cell& cell = At(column, row);
                entries.push_back({index, cell.first});
                cell.first = static_cast<uint32_t>(entries.size());
                cell.layers |= 1u << body.layer;
            }
        }
    }
    // Visits each body on the given layers that shares a cell with `body`, once.
    template <class Visitor>
    void ForEach(const Body& body, uint32_t layers, const std::vector<Body>& bodies, Visitor visit) {
        for (int row = body.cells.bottom; row <= body.cells.top; ++row) {
            for (int column = body.cells.left; column <= body.cells.right; ++column) {
                const Cell& cell = At(column, row);
                if (!(cell.layers & layers)) continue;
                for (uint32_t entry = cell.first; entry != 0; entry = entries[entry - 1].next) {
                    const Body& other = bodies[entries[entry - 1].body];
                    if ((layers >> other.layer & 1) && body.cells.IsFirstSharedCell(column, row, other.cells))
                        visit(other);
                }
            }
        }
    }
};

// Returns, for each layer, the layers it looks up in the grid. Of two colliding layers, the one with more colliders
// does the lookup.
std::array<uint32_t, 32> QueryMasks(const std::vector<Body>& bodies) {
    std::array<uint32_t, 32> counts{}, queryMasks{};
    for (const Body& body : bodies) ++counts[body.layer];
    for (size_t layer = 0; layer < counts.size(); ++layer) {
        if (counts[layer] == 0) continue;
        Layer current;
        current.number = static_cast<uint8_t>(layer);
        uint32_t mask = LayerTable::CollisionMask(current).bits;
        for (size_t other = 0; other < counts.size(); ++other) {
            bool smaller = counts[other] < counts[layer] || (counts[other] == counts[layer] && other <= layer);
            if ((mask >> other & 1) && counts[other] > 0 && smaller) queryMasks[layer] |= 1u << other;
        }
    }
    return queryMasks;
}

}   // namespace

struct Contacts::State {
    struct Side {
        Collider* owner;
        uint32_t id, partId;
        Ref<Collider> ownerRef, partRef;   // null once destroyed or returned to the pool
        bool notified = false;             // of the contact's start

        explicit Side(const Body& body)
            : owner(body.owner), id(owner->id), partId(body.collider->id), ownerRef(owner), partRef(body.collider) {}
        bool IsEnabled() const { return ownerRef && partRef && ownerRef->id == id && partRef->id == partId; }
    };

    struct Pair {
        Side first, second;   // ordered by id
        float distance;       // how far a swept bullet travelled in this step before the hit
        bool isNew = true;

        std::pair<uint32_t, uint32_t> Key() const { return {first.id, second.id}; }
        bool operator<(const Pair& other) const { return Key() < other.Key(); }

        // Carries over the state of the same contact from the previous step.
        void ContinueFrom(const Pair& previous) {
            isNew = false;
            first.notified = previous.first.notified;
            second.notified = previous.second.notified;
        }
        void Notify() {
            Notify(first, second);
            Notify(second, first);
        }
        void NotifyEnd() const {
            NotifyEnd(first, second);
            NotifyEnd(second, first);
        }

    private:
        // A callback may disable either collider, which cancels the remaining notifications.
        void Notify(Side& side, const Side& other) {
            const Contact contact{other.owner->node, other.owner, side.owner};
            const auto& components = side.owner->node->Components();
            for (size_t index = 0; index < components.size() && first.IsEnabled() && second.IsEnabled(); ++index) {
                side.notified = true;
                Component& component = *components[index];
                if (!component.activeAndEnabled || !component.started) continue;
                if (isNew) component.OnContactBegin(contact);
                else component.OnContactStay(contact);
            }
        }
        // A side that was notified of the start is also notified of the end, unless it no longer exists.
        static void NotifyEnd(const Side& side, const Side& other) {
            const Contact contact{other.owner->node, other.owner, side.owner};
            for (size_t index = 0; side.notified && side.ownerRef && index < side.ownerRef->node->Components().size();
                 ++index) {
                Component& component = *side.ownerRef->node->Components()[index];
                if (component.started && !component.pendingDestroy) component.OnContactEnd(contact);
            }
        }
    };

    std::vector<Collider*> colliders;
    std::vector<Ref<Collider>> pending;
    uint32_t lastId = 0;
    std::vector<Pair> touching, previous;   // this step and the last, sorted by key

    // Rebuilt in each step.
    std::vector<Body> bodies;
    Grid grid;

    // False for groups, which have no shape, and for colliders that are pending destruction.
    static bool HasShape(const Collider& collider) {
        return !collider.IsGroup() && !collider.pendingDestroy && !collider.node->IsPendingDestroy();
    }
    void GatherBodies();
    void FindPairs();
    void TestPair(const Body& body, const Body& other);
};

Contacts::State Contacts::state;

void Contacts::Register(Collider& collider) {
    state.colliders.push_back(&collider);
    collider.index = static_cast<uint32_t>(state.colliders.size());
    state.pending.push_back(&collider);
}

void Contacts::Unregister(Collider& collider) {
    Collider* last = state.colliders.back();
    state.colliders[collider.index - 1] = last;
    last->index = collider.index;
    state.colliders.pop_back();
    collider.index = collider.id = 0;
}

void Contacts::EndContactsOf(Collider& collider) {
    auto involves = [&](const State::Pair& pair) {
        return pair.first.owner == &collider || pair.second.owner == &collider;
    };
    auto kept = std::stable_partition(state.touching.begin(), state.touching.end(), std::not_fn(involves));
    std::vector<State::Pair> ended(kept, state.touching.end());
    state.touching.erase(kept, state.touching.end());
    for (const State::Pair& pair : ended) pair.NotifyEnd();
}

void Contacts::AddPending() {
    for (Collider* collider : std::exchange(state.pending, {})) {
        if (!collider || collider->index == 0 || collider->id != 0) continue;
        collider->id = ++state.lastId;
        collider->previousCenter = collider->WorldShape().center;
    }
}

void Contacts::Step() {
    state.GatherBodies();
    std::vector<State::Pair>& previous = state.previous;
    previous.swap(state.touching);
    state.FindPairs();
    std::vector<State::Pair> ended;
    std::set_difference(previous.begin(), previous.end(), state.touching.begin(), state.touching.end(),
                        std::back_inserter(ended));
    std::vector<State::Pair*> order;
    for (State::Pair& pair : state.touching) {
        auto known = std::lower_bound(previous.begin(), previous.end(), pair);
        if (known != previous.end() && known->Key() == pair.Key()) pair.ContinueFrom(*known);
        order.push_back(&pair);
    }
    // A bullet hits the first thing in its path first.
    std::stable_sort(order.begin(), order.end(),
                     [](auto* first, auto* second) { return first->distance < second->distance; });

    for (const State::Pair& pair : ended) pair.NotifyEnd();
    for (State::Pair* pair : order) pair->Notify();
}

void Contacts::State::GatherBodies() {
    bodies.clear();
    for (Collider* collider : colliders) {
        Collider* owner = collider->Owner();
        if (!HasShape(*collider) || owner->id == 0 || collider->id == 0) continue;
        Layer layer = owner->node->layer;
        if (LayerTable::CollisionMask(layer).bits == 0) continue;
        Shape shape = collider->WorldShape();
        Vec2 center = shape.center, start = std::exchange(collider->previousCenter, center);
        float movedSquared = (center - start).SquaredLength(), size = std::max(shape.radius, shape.halfSize.y);
        // Slower bullets cannot have tunnelled through anything.
        bool swept = LayerTable::IsSwept(layer) && movedSquared > size * size &&
                     movedSquared < maxSweepDistance * maxSweepDistance;
        if (swept) shape = shape.SweptFrom(start);
        Rect bounds = shape.Bounds();
        bodies.push_back({collider, owner, shape, bounds, CellRange(bounds), layer.number, swept});
    }
}

void Contacts::State::FindPairs() {
    touching.clear();
    std::array<uint32_t, 32> queryMasks = QueryMasks(bodies);
    uint32_t insertedLayers = std::accumulate(queryMasks.begin(), queryMasks.end(), 0u, std::bit_or<>());
    grid.Clear();
    for (size_t index = 0; index < bodies.size(); ++index) {
        if (insertedLayers >> bodies[index].layer & 1) grid.Add(static_cast<uint32_t>(index), bodies[index]);
    }
    for (const Body& body : bodies) {
        if (queryMasks[body.layer] == 0) continue;
        grid.ForEach(body, queryMasks[body.layer], bodies, [&](const Body& other) {
            // Bodies on the same layer find each other twice; test them once.
            if (other.layer != body.layer || &other < &body) TestPair(body, other);
        });
    }
    // If several parts of a group touch the same collider, keep the earliest hit.
    std::sort(touching.begin(), touching.end(), [](const Pair& first, const Pair& second) {
        return std::tuple(first.Key(), first.distance) < std::tuple(second.Key(), second.distance);
    });
    auto isSame = [](const Pair& first, const Pair& second) { return first.Key() == second.Key(); };
    touching.erase(std::unique(touching.begin(), touching.end(), isSame), touching.end());
}

void Contacts::State::TestPair(const Body& body, const Body& other) {
    if (body.owner->node == other.owner->node || !body.bounds.Overlaps(other.bounds)) return;
    // Of two bullets, sweep only the faster: their paths can cross without them colliding.
    bool isFaster = body.swept && (!other.swept || body.shape.halfSize.x >= other.shape.halfSize.x);
    const Body& bullet = isFaster ? body : other;
    const Body& target = isFaster ? other : body;
    Shape targetShape = bullet.swept && target.swept ? target.collider->WorldShape() : target.shape;
    if (!bullet.shape.Overlaps(targetShape)) return;
    float distance = 0;
    if (bullet.swept) {
        float length = bullet.shape.halfSize.x * 2;
        distance =
            targetShape
                .Raycast(bullet.shape.center - bullet.shape.axis * bullet.shape.halfSize.x, bullet.shape.axis, length)
                .value_or(length);
    }
    Side one(body), two(other);
    if (one.id > two.id) std::swap(one, two);
    touching.push_back({one, two, distance});
}

template <class Test>
Hits Contacts::Query(LayerMask layers, std::string_view tag, Test test) {
    Hits hits;
    for (Collider* collider : state.colliders) {
        Collider* owner = collider->Owner();
        Node* node = owner->node;
        if (!layers.Has(node->layer) || !State::HasShape(*collider) || !owner->activeAndEnabled) continue;
        if (!tag.empty() && node->tag != tag) continue;
        Hit hit{node, owner};
        if (test(collider->WorldShape(), hit)) hits.all.push_back(hit);
    }
    std::stable_sort(hits.all.begin(), hits.all.end(),
                     [](const Hit& first, const Hit& second) { return first.distance < second.distance; });
    // Report each group once.
    auto end = hits.all.begin();
    for (const Hit& hit : hits.all) {
        if (std::none_of(hits.all.begin(), end, [&](auto& other) { return other.collider == hit.collider; }))
            *end++ = hit;
    }
    hits.all.erase(end, hits.all.end());
    return hits;
}

Hits Contacts::RaycastAll(Vec2 start, Vec2 direction, float length, LayerMask layers, std::string_view tag) {
    direction = direction.Normalized();
    return Query(layers, tag, [&](const Shape& shape, Hit& hit) {
        std::optional<float> distance = shape.Raycast(start, direction, length);
        if (!distance) return false;
        hit.distance = *distance;
        hit.point = start + direction * *distance;
        return true;
    });
}

Hit Contacts::Raycast(Vec2 start, Vec2 direction, float length, LayerMask layers, std::string_view tag) {
    Hits hits = RaycastAll(start, direction, length, layers, tag);
    return hits.all.empty() ? Hit{} : hits.all.front();
}

Hits Contacts::Overlap(const Shape& area, LayerMask layers, std::string_view tag) {
    return Query(layers, tag, [&](const Shape& shape, Hit& hit) {
        hit.point = shape.center;
        hit.distance = Distance(shape.center, area.center);
        return area.Overlaps(shape);
    });
}

Hits Contacts::OverlapCircle(Vec2 center, float radius, LayerMask layers, std::string_view tag) {
    return Overlap(Shape::Circle(center, radius), layers, tag);
}

Hits Contacts::OverlapBox(Vec2 center, Vec2 size, float rotation, LayerMask layers, std::string_view tag) {
    return Overlap({center, FromAngle(rotation), size * 0.5f, 0}, layers, tag);
}

}   // namespace engine
