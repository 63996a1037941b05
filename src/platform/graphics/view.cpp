/*
 * Holds the enabled visuals in a flat list and, for drawing, in buckets sorted from back to front.
 * A visual below an enabled Group is left to that group, which is merely marked stale when its
 * content changes; the others take a slot in a bucket. TellVisible compares each visual with the
 * camera's view and passes changes up the hierarchy as counts, so a node knows whether anything in
 * its subtree is seen. Draw first moves visuals whose layer or order has changed, then paints
 * bucket by bucket.
 */
#include "platform/graphics/view.h"

#include "platform/graphics/batch.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/group.h"
#include "platform/graphics/pages.h"
#include "platform/graphics/window.h"

namespace engine {

namespace {

// Visuals with the same layer and order, in the order they were enabled. Removed ones leave a null until compaction.
struct Bucket {
    int sortKey;
    std::vector<Visual*> visuals;
    size_t nullCount = 0;
};

// BucketAt searches by bisection, so the keys must stay in ascending order. Buckets that become
// empty are kept.
std::vector<Bucket> buckets;   // back to front
std::vector<Visual*> enabledVisuals;
int drawCalls = 0;

constexpr int ordersPerLayer = 1 << 20;
// Each layer owns a band of 1048576 keys centred on its multiple, and clamping keeps an extreme
// order from reaching the next layer. Default (2) with order 5 gives 2097157, within its band of
// 1572864 to 2621439.
int SortKeyOf(const Visual& visual) {
    return static_cast<int>(visual.layer) * ordersPerLayer +
           std::clamp(visual.order, -ordersPerLayer / 2, ordersPerLayer / 2 - 1);
}

// Returns the first bucket whose key isn't lower. It can be the end or belong to another key, and
// is then the place to insert a new one.
std::vector<Bucket>::iterator BucketAt(int sortKey) {
    return std::lower_bound(buckets.begin(), buckets.end(), sortKey,
                            [](const Bucket& bucket, int sortKey) { return bucket.sortKey < sortKey; });
}

Group* GroupOf(const Visual& visual) {
    Node* node = visual.GetNode();
    // A group starts at its parent, or it would find itself.
    if (dynamic_cast<const Group*>(&visual)) node = node->Parent();
    for (; node; node = node->Parent()) {
        auto* group = node->Get<Group>();
        if (group && group->IsEnabled()) return group;
    }
    return nullptr;
}

}   // namespace

void View::Join(Visual& visual) {
    enabledVisuals.push_back(&visual);
    // 1-based, so that 0 can mean "not joined", which Regroup checks.
    visual.place = static_cast<uint32_t>(enabledVisuals.size());
    Take(visual);
}

// Fills the gap with the last entry instead of shifting the rest. The place is zeroed after the
// swap because the visual may itself be the last entry. SetSeen comes at the end, when the lists
// are consistent again, because it runs callbacks.
void View::Leave(Visual& visual) {
    GiveUp(visual);
    enabledVisuals.back()->place = visual.place;
    enabledVisuals[visual.place - 1] = enabledVisuals.back();
    enabledVisuals.pop_back();
    visual.place = 0;
    if (visual.visible) SetSeen(visual, false);
}

void View::Take(Visual& visual) {
    visual.group = GroupOf(visual);
    if (visual.group) {
        visual.group->isStale = true;
        return;
    }
    visual.depth = SortKeyOf(visual);
    auto bucket = BucketAt(visual.depth);
    if (bucket == buckets.end() || bucket->sortKey != visual.depth) bucket = buckets.insert(bucket, {visual.depth, {}});
    bucket->visuals.push_back(&visual);
    visual.seat = static_cast<uint32_t>(bucket->visuals.size());
}

void View::GiveUp(Visual& visual) {
    if (visual.group) {
        visual.group->isStale = true;
        visual.group = nullptr;
        return;
    }
    // Looks up the stored depth, not a fresh key: layer or order may have changed since the visual
    // was seated.
    Bucket& bucket = *BucketAt(visual.depth);
    bucket.visuals[visual.seat - 1] = nullptr;
    // A null keeps the other seats valid. Compaction waits until more than a quarter are null:
    // with 8 slots, two nulls stay and the third triggers it.
    if (++bucket.nullCount <= bucket.visuals.size() / 4) return;
    std::erase(bucket.visuals, nullptr);
    bucket.nullCount = 0;
    for (size_t index = 0; index < bucket.visuals.size(); ++index)
        bucket.visuals[index]->seat = static_cast<uint32_t>(index + 1);
}

// Hierarchy changes

void View::Departs(Node& node) { CountSeen(node.Parent(), -node.seen); }

// Completes what Departs began: the new ancestors gain the subtree's count of seen visuals, and
// its visuals look for their enclosing group again.
void View::Arrives(Node& node) {
    CountSeen(node.Parent(), node.seen);
    Regroup(node);
}

void View::Regroup(Node& node) {
    if (!node.IsLive()) return;
    for (Visual* visual : node.AllBelow<Visual>(Node::Which::Active)) {
        if (!visual->place) continue;
        GiveUp(*visual);
        Take(*visual);
    }
}

void View::Reordered(Node& node) {
    for (Node* ancestor = node.Parent(); ancestor; ancestor = ancestor->Parent()) {
        if (auto* group = ancestor->Get<Group>()) group->isStale = true;
    }
}

// Visibility

bool View::IsInView(const Visual& visual) {
    const Matrix& world = visual.GetNode()->World();
    Box bounds = visual.Bounds();
    Vec2 half = bounds.Size() * 0.5f, center = world * bounds.Middle();
    // Half the size of the upright box around the transformed bounds. Turned by 90 degrees, a half
    // size of (2, 1) becomes (1, 2).
    Vec2 extent{std::abs(world.right.x) * half.x + std::abs(world.up.x) * half.y,
                std::abs(world.right.y) * half.x + std::abs(world.up.y) * half.y};
    Vec2 edge = Camera::Size() * 0.5f + extent;
    return std::abs(center.x) < edge.x && std::abs(center.y) < edge.y;
}

void View::SetSeen(Visual& visual, bool visible) {
    visual.visible = visible;
    CountSeen(visual.GetNode(), visible ? 1 : -1);
}

// Update all counts before notifying, because the callbacks may change anything.
void View::CountSeen(Node* from, int change) {
    if (change == 0) return;
    std::vector<Ref<Node>> changed;
    for (Node* node = from; node; node = node->Parent()) {
        bool wasVisible = node->seen > 0;
        node->seen += change;
        // Only a change between zero and nonzero matters to a node: going from 2 to 1 notifies
        // nobody, from 1 to 0 calls BecameInvisible.
        if (wasVisible != (node->seen > 0) && !node->IsDoomed()) changed.push_back(node);
    }
    for (Node* node : changed) {
        for (size_t index = 0; node && index < node->Components().size(); ++index) {
            if (change > 0) node->Components()[index]->BecameVisible();
            else node->Components()[index]->BecameInvisible();
        }
    }
}

void View::TellVisible() {
    // Changes are collected first because SetSeen runs callbacks, which may enable or disable
    // visuals and so alter the list being walked.
    static std::vector<Ref<Visual>> changed;
    changed.clear();
    for (Visual* visual : enabledVisuals) {
        if (!visual->isGroup && IsInView(*visual) != visual->visible) changed.push_back(visual);
    }
    for (Visual* visual : changed) {
        if (visual && visual->IsLive()) SetSeen(*visual, !visual->visible);
    }
}

// Drawing

void View::Paint(Visual& visual, Painter& painter) {
    // A visual that was out of view at the last check is tested again, as it may have moved in
    // since. Groups are not culled here; their members are tested one by one if painted through
    // this method.
    if (visual.alpha <= 0 || (!visual.isGroup && !visual.visible && !IsInView(visual))) return;
    Ink tint{visual.color, visual.flash, visual.flashColor, visual.glow};
    tint.color.alpha *= visual.alpha;
    painter.ink = tint.Within(painter.ink);
    painter.place = visual.GetNode()->World();
    painter.place.origin += painter.shift;
    visual.Paint(painter);
}

void View::Draw() {
    if (!Window::BeginPicture()) return;
    for (size_t index = 0; index < enabledVisuals.size(); ++index) {
        Visual& visual = *enabledVisuals[index];
        // Fields are set directly, so a changed layer or order shows only as a mismatch with the
        // stored depth.
        if (visual.group || visual.depth == SortKeyOf(visual)) continue;
        GiveUp(visual);
        Take(visual);
    }
    Pages::Advance();
    Batch::Begin(Camera::Size());
    Painter painter;
    for (const Bucket& bucket : buckets) {
        // The right side is the lowest key of the Canvas layer, 5767168. Everything from there on
        // ignores the camera shake.
        bool onCanvas =
            bucket.sortKey >= (static_cast<int>(DrawLayer::Canvas) - 1) * ordersPerLayer + ordersPerLayer / 2;
        painter.shift = onCanvas ? Vec2{} : Camera::Shake();
        for (Visual* visual : bucket.visuals) {
            if (!visual) continue;
            // Paint leaves its own tint in the painter, which must not leak into the next visual.
            painter.ink = {};
            Paint(*visual, painter);
        }
    }
    Batch::End();
    drawCalls = Batch::CallCount();
}

int View::DrawCalls() { return drawCalls; }

std::vector<Visual*> View::OnCanvas() {
    std::vector<Visual*> found;
    for (const Bucket& bucket : buckets) {
        for (Visual* visual : bucket.visuals) {
            if (auto* canvas = dynamic_cast<Canvas*>(visual)) canvas->List(found);
        }
    }
    return found;
}

}   // namespace engine
