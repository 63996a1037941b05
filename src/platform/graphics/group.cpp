/*
 * Gathers the visuals assigned to a group and paints them back to front under a shared tint.
 * Showing or hiding a group makes the renderer regroup its node; the part list is rebuilt lazily,
 * by the next Paint or Flatten that finds isDirty set. Mask wraps the same painting in a clip.
 */
#include "platform/graphics/group.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/painter.h"
#include "platform/graphics/renderer.h"

namespace engine {

Group::Group() { isGroup = true; }

void Group::OnShow() {
    isDirty = true;
    Renderer::Regroup(*GetNode());
}

void Group::OnHide() {
    parts.clear();
    Renderer::Regroup(*GetNode());
}

void Group::RefreshParts() {
    auto isBehind = [](const Visual* first, const Visual* second) {
        return std::pair(first->layer, first->order) < std::pair(second->layer, second->order);
    };
    if (isDirty) {
        parts.clear();
        Collect(*GetNode());
        isDirty = false;
    }
    // Layers and orders may change without setting isDirty, so the order is checked on each
    // refresh. The stable sort leaves visuals with equal keys in their existing order.
    if (!std::is_sorted(parts.begin(), parts.end(), isBehind)) std::stable_sort(parts.begin(), parts.end(), isBehind);
}

void Group::Collect(const Node& node) {
    if (!node.IsActiveInHierarchy()) return;
    for (const auto& component : node.Components()) {
        auto* visual = dynamic_cast<Visual*>(component.get());
        // A nested group is itself a part; the visuals that belong to it are skipped here, and
        // Flatten reaches them through it.
        if (visual && visual->group == this) parts.push_back(visual);
    }
    for (size_t index = 0; index < node.ChildCount(); ++index) Collect(*node.Child(index));
}

void Group::Paint(Painter& painter) {
    RefreshParts();
    Tint groupTint = painter.tint;
    for (Visual* part : parts) {
        // Parts such as Glow multiply the painter's tint, so it is reset before each one.
        painter.tint = groupTint;
        Renderer::Paint(*part, painter);
    }
}

void Group::Flatten(std::vector<Visual*>& found) {
    RefreshParts();
    for (Visual* part : parts) {
        if (auto* group = dynamic_cast<Group*>(part)) group->Flatten(found);
        else found.push_back(part);
    }
}

namespace {
std::vector<Ref<Canvas>> canvases;
}   // namespace

const std::vector<Ref<Canvas>>& Canvas::All() { return canvases; }

void Canvas::OnCreate() {
    std::erase_if(canvases, [](const Ref<Canvas>& canvas) { return !canvas; });
    canvases.emplace_back(this);
    GetNode()->SetLocalPosition({});
    GetNode()->SetLocalScale(1 / canvasUnits);
}

void Mask::Paint(Painter& painter) {
    const Rect* outer = painter.Clip();
    // A negative scale swaps the corners, so minimum and maximum are worked out again below.
    Vec2 first = painter.transform * LocalRect().min, second = painter.transform * LocalRect().max;
    Rect inner{{std::min(first.x, second.x), std::min(first.y, second.y)},
               {std::max(first.x, second.x), std::max(first.y, second.y)}};
    if (outer) {
        inner.min = {std::max(inner.min.x, outer->min.x), std::max(inner.min.y, outer->min.y)};
        inner.max = {std::min(inner.max.x, outer->max.x), std::min(inner.max.y, outer->max.y)};
    }
    if (inner.min.x >= inner.max.x || inner.min.y >= inner.max.y) return;
    painter.SetClip(&inner);
    // The clip rect is in transformed coordinates, so the fade height is scaled to match. Both are
    // put back afterwards for whatever is painted next.
    float outerFade = std::exchange(painter.clipFade, fadeTop * painter.transform.up.Length());
    Group::Paint(painter);
    painter.clipFade = outerFade;
    painter.SetClip(outer);
}

COMPONENT(Group)
COMPONENT(Canvas)
COMPONENT(Mask)

}   // namespace engine
