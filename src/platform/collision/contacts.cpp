#include "platform/collision/contacts.h"

#include <numeric>

namespace engine {

namespace {

// The grid lies over the screen and a little more; what is farther out counts to the cells at its edge.
constexpr float cellSize = 0.5f;
constexpr int columns = 16, rows = 32;

// A shot that is farther away than this after one step hasn't flown there, it has been put there.
constexpr float farthestWay = 3;

struct Cells {
    int left, bottom, right, top;

    explicit Cells(const Box& bounds)
        : left(Index(bounds.min.x, columns)),
          bottom(Index(bounds.min.y, rows)),
          right(Index(bounds.max.x, columns)),
          top(Index(bounds.max.y, rows)) {}

    static int Index(float place, int count) {
        float index = place / cellSize + static_cast<float>(count) * 0.5f, last = static_cast<float>(count - 1);
        return index > 0 ? static_cast<int>(std::min(index, last)) : 0;
    }
    // Two that share several cells are compared in the first of them only.
    bool MeetFirstIn(int column, int row, const Cells& other) const {
        return column == std::max(left, other.left) && row == std::max(bottom, other.bottom);
    }
};

// A collider as it stands in this step.
struct Body {
    Collider* collider;
    Collider* whole;
    Shape shape;
    Box bounds;
    Cells cells;
    uint8_t layer;
    bool swept;
};

struct Grid {
    struct Entry {
        uint32_t body, next;
    };
    struct Cell {
        uint32_t first = 0;    // entry, from 1
        uint32_t layers = 0;   // of all its entries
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
    // All of some layers that lie in the cells of a body.
    template <class Call>
    void ForEach(const Body& body, uint32_t layers, const std::vector<Body>& bodies, Call call) {
        for (int row = body.cells.bottom; row <= body.cells.top; ++row) {
            for (int column = body.cells.left; column <= body.cells.right; ++column) {
                const Cell& cell = At(column, row);
                if (!(cell.layers & layers)) continue;
                for (uint32_t entry = cell.first; entry != 0; entry = entries[entry - 1].next) {
                    const Body& other = bodies[entries[entry - 1].body];
                    if ((layers >> other.layer & 1) && body.cells.MeetFirstIn(column, row, other.cells)) call(other);
                }
            }
        }
    }
};

// Of two layers that meet, the colliders of the smaller one lie in the grid and those of the other look for them there.
std::array<uint32_t, 32> WhoLooksFor(const std::vector<Body>& bodies) {
    std::array<uint32_t, 32> counts{}, wanted{};
    for (const Body& body : bodies) ++counts[body.layer];
    for (size_t layer = 0; layer < counts.size(); ++layer) {
        if (counts[layer] == 0) continue;
        Layer own;
        own.number = static_cast<uint8_t>(layer);
        uint32_t met = LayerTable::MetBy(own).bits;
        for (size_t other = 0; other < counts.size(); ++other) {
            bool smaller = counts[other] < counts[layer] || (counts[other] == counts[layer] && other <= layer);
            if ((met >> other & 1) && counts[other] > 0 && smaller) wanted[layer] |= 1u << other;
        }
    }
    return wanted;
}

}   // namespace

struct Contacts::State {
    struct Side {
        Collider* whole;
        uint32_t number, partNumber;
        Ref<Collider> use, part;   // read as none when they are destroyed or back in the pool
        bool told = false;         // that the contact has begun

        explicit Side(const Body& body)
            : whole(body.whole),
              number(whole->number),
              partNumber(body.collider->number),
              use(whole),
              part(body.collider) {}
        bool IsOn() const { return use && part && use->number == number && part->number == partNumber; }
    };

    struct Pair {
        Side first, second;   // the one that was switched on first stands first
        float way;            // that a shot has flown in this step before it touched
        bool isNew = true;

        std::pair<uint32_t, uint32_t> Key() const { return {first.number, second.number}; }
        bool operator<(const Pair& other) const { return Key() < other.Key(); }

        // The same contact, one step later.
        void GoOn(const Pair& before) {
            isNew = false;
            first.told = before.first.told;
            second.told = before.second.told;
        }
        void Tell() {
            Tell(first, second);
            Tell(second, first);
        }
        void TellEnded() const {
            TellEnded(first, second);
            TellEnded(second, first);
        }

    private:
        // Whoever is told may switch off either of them, and then nobody else hears of it.
        void Tell(Side& side, const Side& other) {
            const Contact contact{other.whole->node, other.whole, side.whole};
            const auto& components = side.whole->node->Components();
            for (size_t index = 0; index < components.size() && first.IsOn() && second.IsOn(); ++index) {
                side.told = true;
                Component& component = *components[index];
                if (!component.live || !component.started) continue;
                if (isNew) component.ContactBegan(contact);
                else component.ContactStays(contact);
            }
        }
        // Whoever was told of the beginning hears of the end too, unless it has gone itself.
        static void TellEnded(const Side& side, const Side& other) {
            const Contact contact{other.whole->node, other.whole, side.whole};
            for (size_t index = 0; side.told && side.use && index < side.use->node->Components().size(); ++index) {
                Component& component = *side.use->node->Components()[index];
                if (component.started && !component.doomed) component.ContactEnded(contact);
            }
        }
    };

    std::vector<Collider*> on;
    std::vector<Ref<Collider>> newcomers;
    uint32_t lastNumber = 0;
    std::vector<Pair> touching, before;   // now and in the step before, in the order of their keys

    // Of the step that runs.
    std::vector<Body> bodies;
    Grid grid;

    // Not a group, which has none, nor one that ends with this frame.
    static bool IsShape(const Collider& collider) {
        return !collider.IsGroup() && !collider.doomed && !collider.node->IsDoomed();
    }
    void Gather();
    void FindPairs();
    void Compare(const Body& body, const Body& other);
};

Contacts::State Contacts::state;

void Contacts::Join(Collider& collider) {
    state.on.push_back(&collider);
    collider.seat = static_cast<uint32_t>(state.on.size());
    state.newcomers.push_back(&collider);
}

void Contacts::Leave(Collider& collider) {
    Collider* last = state.on.back();
    state.on[collider.seat - 1] = last;
    last->seat = collider.seat;
    state.on.pop_back();
    collider.seat = collider.number = 0;
}

void Contacts::Forget(Collider& collider) {
    auto names = [&](const State::Pair& pair) {
        return pair.first.whole == &collider || pair.second.whole == &collider;
    };
    auto kept = std::stable_partition(state.touching.begin(), state.touching.end(), std::not_fn(names));
    std::vector<State::Pair> ended(kept, state.touching.end());
    state.touching.erase(kept, state.touching.end());
    for (const State::Pair& pair : ended) pair.TellEnded();
}

void Contacts::TakeIn() {
    for (Collider* collider : std::exchange(state.newcomers, {})) {
        if (!collider || collider->seat == 0 || collider->number != 0) continue;
        collider->number = ++state.lastNumber;
        collider->earlier = collider->InWorld().middle;
    }
}

void Contacts::Meet() {
    state.Gather();
    std::vector<State::Pair>& before = state.before;
    before.swap(state.touching);
    state.FindPairs();
    std::vector<State::Pair> ended;
    std::set_difference(before.begin(), before.end(), state.touching.begin(), state.touching.end(),
                        std::back_inserter(ended));
    std::vector<State::Pair*> order;
    for (State::Pair& pair : state.touching) {
        auto known = std::lower_bound(before.begin(), before.end(), pair);
        if (known != before.end() && known->Key() == pair.Key()) pair.GoOn(*known);
        order.push_back(&pair);
    }
    // A shot hits what lies first on its way.
    std::stable_sort(order.begin(), order.end(), [](auto* first, auto* second) { return first->way < second->way; });

    for (const State::Pair& pair : ended) pair.TellEnded();
    for (State::Pair* pair : order) pair->Tell();
}

void Contacts::State::Gather() {
    bodies.clear();
    for (Collider* collider : on) {
        Collider* whole = collider->Whole();
        if (!IsShape(*collider) || whole->number == 0 || collider->number == 0) continue;
        Layer layer = whole->node->layer;
        if (LayerTable::MetBy(layer).bits == 0) continue;
        Shape shape = collider->InWorld();
        Vec2 middle = shape.middle, start = std::exchange(collider->earlier, middle);
        float way = (middle - start).SquaredLength(), size = std::max(shape.radius, shape.half.y);
        // Slower ones can't have jumped over anything.
        bool swept = LayerTable::IsShot(layer) && way > size * size && way < farthestWay * farthestWay;
        if (swept) shape = shape.SweptFrom(start);
        Box bounds = shape.Bounds();
        bodies.push_back({collider, whole, shape, bounds, Cells(bounds), layer.number, swept});
    }
}

void Contacts::State::FindPairs() {
    touching.clear();
    std::array<uint32_t, 32> wanted = WhoLooksFor(bodies);
    uint32_t lying = std::accumulate(wanted.begin(), wanted.end(), 0u, std::bit_or<>());
    grid.Clear();
    for (size_t index = 0; index < bodies.size(); ++index) {
        if (lying >> bodies[index].layer & 1) grid.Add(static_cast<uint32_t>(index), bodies[index]);
    }
    for (const Body& body : bodies) {
        if (wanted[body.layer] == 0) continue;
        grid.ForEach(body, wanted[body.layer], bodies, [&](const Body& other) {
            // Those of one layer find each other twice.
            if (other.layer != body.layer || &other < &body) Compare(body, other);
        });
    }
    // Of several parts that touch the same, the first on the way counts.
    std::sort(touching.begin(), touching.end(), [](const Pair& first, const Pair& second) {
        return std::tuple(first.Key(), first.way) < std::tuple(second.Key(), second.way);
    });
    auto isSame = [](const Pair& first, const Pair& second) { return first.Key() == second.Key(); };
    touching.erase(std::unique(touching.begin(), touching.end(), isSame), touching.end());
}

void Contacts::State::Compare(const Body& body, const Body& other) {
    if (body.whole->node == other.whole->node || !body.bounds.Touches(other.bounds)) return;
    // Of two shots only the faster one is followed: their ways cross more often than they do.
    bool isFaster = body.swept && (!other.swept || body.shape.half.x >= other.shape.half.x);
    const Body& shot = isFaster ? body : other;
    const Body& target = isFaster ? other : body;
    Shape place = shot.swept && target.swept ? target.collider->InWorld() : target.shape;
    if (!shot.shape.Touches(place)) return;
    float way = 0;
    if (shot.swept) {
        float length = shot.shape.half.x * 2;
        way = place.HitBy(shot.shape.middle - shot.shape.along * shot.shape.half.x, shot.shape.along, length)
                  .value_or(length);
    }
    Side one(body), two(other);
    if (one.number > two.number) std::swap(one, two);
    touching.push_back({one, two, way});
}

template <class Touched>
Hits Contacts::Find(Layers layers, std::string_view tag, Touched touched) {
    Hits hits;
    for (Collider* collider : state.on) {
        Collider* whole = collider->Whole();
        Node* node = whole->node;
        if (!layers.Has(node->layer) || !State::IsShape(*collider) || !whole->live) continue;
        if (!tag.empty() && node->tag != tag) continue;
        Hit hit{node, whole};
        if (touched(collider->InWorld(), hit)) hits.all.push_back(hit);
    }
    std::stable_sort(hits.all.begin(), hits.all.end(),
                     [](const Hit& first, const Hit& second) { return first.distance < second.distance; });
    // The parts of a group count once.
    auto end = hits.all.begin();
    for (const Hit& hit : hits.all) {
        if (std::none_of(hits.all.begin(), end, [&](auto& other) { return other.collider == hit.collider; }))
            *end++ = hit;
    }
    hits.all.erase(end, hits.all.end());
    return hits;
}

Hits Contacts::AlongRay(Vec2 start, Vec2 direction, float length, Layers layers, std::string_view tag) {
    direction = direction.Normalized();
    return Find(layers, tag, [&](const Shape& shape, Hit& hit) {
        std::optional<float> distance = shape.HitBy(start, direction, length);
        if (!distance) return false;
        hit.distance = *distance;
        hit.point = start + direction * *distance;
        return true;
    });
}

Hit Contacts::FirstAlongRay(Vec2 start, Vec2 direction, float length, Layers layers, std::string_view tag) {
    Hits hits = AlongRay(start, direction, length, layers, tag);
    return hits.all.empty() ? Hit{} : hits.all.front();
}

Hits Contacts::Within(const Shape& place, Layers layers, std::string_view tag) {
    return Find(layers, tag, [&](const Shape& shape, Hit& hit) {
        hit.point = shape.middle;
        hit.distance = Distance(shape.middle, place.middle);
        return place.Touches(shape);
    });
}

Hits Contacts::InCircle(Vec2 middle, float radius, Layers layers, std::string_view tag) {
    return Within(Shape::Circle(middle, radius), layers, tag);
}

Hits Contacts::InBox(Vec2 middle, Vec2 size, float turn, Layers layers, std::string_view tag) {
    return Within({middle, FromAngle(turn), size * 0.5f, 0}, layers, tag);
}

}   // namespace engine
