/*
 * Paints enabled visuals back to front and tracks which are in view. Register puts a visual in
 * enabledVisuals and then in either a bucket, chosen by its sort key, or the care of its nearest
 * enabled group, which is marked dirty instead. Draw first moves visuals whose layer or order has
 * changed, then walks the buckets. Changes of visibility travel up the node tree as counts. The
 * stored listIndex and bucketIndex are positions plus one, and a listIndex of 0 means not
 * registered.
 */
#include "platform/graphics/renderer.h"

#include "platform/graphics/batch.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/glyphs.h"
#include "platform/graphics/group.h"
#include "platform/graphics/page_cache.h"
#include "platform/graphics/window.h"

namespace engine {

namespace {

// Visuals with the same layer and order, in the order they were enabled. Removed ones leave a null until compaction.
struct Bucket {
    int sortKey;
    std::vector<Visual*> visuals;
    size_t nullCount = 0;
};

std::vector<Bucket> buckets;   // back to front
// In no particular order, because Unregister fills a gap with the last entry.
std::vector<Visual*> enabledVisuals;

// Orders are clamped to half this range on either side of 0, so layers cannot overlap: layer 1
// covers keys 524288 to 1572863, and layer 2 starts at 1572864.
constexpr int ordersPerLayer = 1 << 20;
int SortKeyOf(const Visual& visual) {
    return static_cast<int>(visual.layer) * ordersPerLayer +
           std::clamp(visual.order, -ordersPerLayer / 2, ordersPerLayer / 2 - 1);
}

// Gives the first bucket whose key is not smaller, which may be the end or another key. Buckets
// stay when they become empty, so a listed visual's bucket can be found again.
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

void Renderer::Register(Visual& visual) {
    enabledVisuals.push_back(&visual);
    visual.listIndex = static_cast<uint32_t>(enabledVisuals.size());
    AddToDrawList(visual);
}

void Renderer::Unregister(Visual& visual) {
    RemoveFromDrawList(visual);
    enabledVisuals.back()->listIndex = visual.listIndex;
    enabledVisuals[visual.listIndex - 1] = enabledVisuals.back();
    enabledVisuals.pop_back();
    // Has to follow the swap: if the visual is the last entry, the lines above write its old index
    // back to it.
    visual.listIndex = 0;
    // Takes the visual's share out of the visible counts of its node and all ancestors.
    if (visual.visible) SetVisible(visual, false);
}

void Renderer::AddToDrawList(Visual& visual) {
    visual.group = GroupOf(visual);
    if (visual.group) {
        visual.group->isDirty = true;
        return;
    }
    visual.sortKey = SortKeyOf(visual);
    auto bucket = BucketAt(visual.sortKey);
    if (bucket == buckets.end() || bucket->sortKey != visual.sortKey)
        bucket = buckets.insert(bucket, {visual.sortKey, {}});
    bucket->visuals.push_back(&visual);
    visual.bucketIndex = static_cast<uint32_t>(bucket->visuals.size());
}

void Renderer::RemoveFromDrawList(Visual& visual) {
    if (visual.group) {
        visual.group->isDirty = true;
        visual.group = nullptr;
        return;
    }
    // Uses the stored key, since layer or order may have changed since the visual was added.
    Bucket& bucket = *BucketAt(visual.sortKey);
    bucket.visuals[visual.bucketIndex - 1] = nullptr;
    // Leaving a null keeps the other indices valid. Compaction waits until more than a quarter are
    // null: with 8 entries, the third removal triggers it.
    if (++bucket.nullCount <= bucket.visuals.size() / 4) return;
    std::erase(bucket.visuals, nullptr);
    bucket.nullCount = 0;
    for (size_t index = 0; index < bucket.visuals.size(); ++index)
        bucket.visuals[index]->bucketIndex = static_cast<uint32_t>(index + 1);
}

// Hierarchy changes

void Renderer::OnDetach(Node& node) { AdjustVisibleCount(node.Parent(), -node.visibleCount); }

void Renderer::OnAttach(Node& node) {
    AdjustVisibleCount(node.Parent(), node.visibleCount);
    // The new ancestors may contain a different group, or none.
    Regroup(node);
}

void Renderer::Regroup(Node& node) {
    if (!node.IsActiveInHierarchy()) return;
    for (Visual* visual : node.GetAllInChildren<Visual>(Node::Filter::Active)) {
        if (!visual->listIndex) continue;
        RemoveFromDrawList(*visual);
        AddToDrawList(*visual);
    }
}

void Renderer::OnReorder(Node& node) {
    for (Node* ancestor = node.Parent(); ancestor; ancestor = ancestor->Parent()) {
        if (auto* group = ancestor->Get<Group>()) group->isDirty = true;
    }
}

// Visibility

bool Renderer::IsInView(const Visual& visual) {
    const Matrix& world = visual.GetNode()->WorldMatrix();
    Rect bounds = visual.Bounds();
    Vec2 half = bounds.Size() * 0.5f, center = world * bounds.Center();
    Vec2 extent{std::abs(world.right.x) * half.x + std::abs(world.up.x) * half.y,
                std::abs(world.right.y) * half.x + std::abs(world.up.y) * half.y};
    // The view is centred on the world origin: with a width of 16 and an extent of 1, a centre at
    // x = 8.5 is in view and one at 9 is not.
    Vec2 edge = Camera::Size() * 0.5f + extent;
    return std::abs(center.x) < edge.x && std::abs(center.y) < edge.y;
}

// Call this only when the state really changes, because each call shifts the counts by one.
void Renderer::SetVisible(Visual& visual, bool visible) {
    visual.visible = visible;
    AdjustVisibleCount(visual.GetNode(), visible ? 1 : -1);
}

// Update all counts before notifying, because the callbacks may change anything.
void Renderer::AdjustVisibleCount(Node* from, int change) {
    if (change == 0) return;
    std::vector<Ref<Node>> changed;
    for (Node* node = from; node; node = node->Parent()) {
        bool wasVisible = node->visibleCount > 0;
        node->visibleCount += change;
        // Only crossing zero matters: going from 1 to 2 notifies nobody, going from 1 to 0 does.
        if (wasVisible != (node->visibleCount > 0) && !node->IsPendingDestroy()) changed.push_back(node);
    }
    for (Node* node : changed) {
        // The size is read again each time, as a callback may add or remove components.
        for (size_t index = 0; node && index < node->Components().size(); ++index) {
            if (change > 0) node->Components()[index]->OnBecameVisible();
            else node->Components()[index]->OnBecameInvisible();
        }
    }
}

void Renderer::UpdateVisibility() {
    static std::vector<Ref<Visual>> changed;
    changed.clear();
    for (Visual* visual : enabledVisuals) {
        // Collected first and applied below, because the callbacks may alter enabledVisuals during
        // the loop.
        if (!visual->isGroup && IsInView(*visual) != visual->visible) changed.push_back(visual);
    }
    for (Visual* visual : changed) {
        // An earlier callback may have disabled this visual in the meantime.
        if (visual && visual->IsActiveAndEnabled()) SetVisible(*visual, !visual->visible);
    }
}

// Drawing

void Renderer::Paint(Visual& visual, Painter& painter) {
    // The flag dates from the last UpdateVisibility, so a visual not marked visible is tested
    // again in case it has moved into view.
    if (visual.alpha <= 0 || (!visual.isGroup && !visual.visible && !IsInView(visual))) return;
    Tint tint{visual.color, visual.flash, visual.flashColor, visual.glow};
    tint.color.alpha *= visual.alpha;
    // On entry the painter holds the tint of the enclosing group, or the neutral one set by Draw.
    painter.tint = tint.CombinedWith(painter.tint);
    painter.transform = visual.GetNode()->WorldMatrix();
    painter.transform.origin += painter.shakeOffset;
    visual.Paint(painter);
}

void Renderer::Draw() {
    if (!Window::BeginFrame()) return;
    for (size_t index = 0; index < enabledVisuals.size(); ++index) {
        Visual& visual = *enabledVisuals[index];
        if (visual.group || visual.sortKey == SortKeyOf(visual)) continue;
        RemoveFromDrawList(visual);
        AddToDrawList(visual);
    }
    Batch::Begin(Camera::Size());
    // Everything behind the frontmost opaque canvas is skipped. The keys are current because of
    // the loop above.
    int firstSortKey = std::numeric_limits<int>::min();
    for (const Canvas* canvas : Canvas::All()) {
        if (canvas && canvas->isOpaque && canvas->IsActiveAndEnabled())
            firstSortKey = std::max(firstSortKey, canvas->sortKey);
    }
    Painter painter;
    for (const Bucket& bucket : buckets) {
        if (bucket.sortKey < firstSortKey) continue;
        // This is the lowest key in the Canvas layer, one above the highest of the layer before
        // it.
        bool onCanvas =
            bucket.sortKey >= (static_cast<int>(DrawLayer::Canvas) - 1) * ordersPerLayer + ordersPerLayer / 2;
        painter.shakeOffset = onCanvas ? Vec2{} : Camera::Shake();
        for (Visual* visual : bucket.visuals) {
            if (!visual) continue;
            painter.tint = {};
            Paint(*visual, painter);
        }
    }
    Batch::End();
    PageCache::Update();
    Glyphs::LimitMemory();
}

std::vector<Visual*> Renderer::CanvasVisuals() {
    std::vector<Visual*> found;
    for (const Bucket& bucket : buckets) {
        for (Visual* visual : bucket.visuals) {
            // The cast also turns the nulls of removed visuals into null, so they are skipped.
            if (auto* canvas = dynamic_cast<Canvas*>(visual)) canvas->Flatten(found);
        }
    }
    return found;
}

}   // namespace engine
