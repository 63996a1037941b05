#include "platform/graphics/group.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/painter.h"
#include "platform/graphics/view.h"

namespace engine {

Group::Group() { isGroup = true; }

void Group::Shown() {
    isStale = true;
    View::Regroup(*GetNode());
}

void Group::Hidden() {
    parts.clear();
    View::Regroup(*GetNode());
}

void Group::Bring() {
    auto isBehind = [](const Visual* first, const Visual* second) {
        return std::pair(first->layer, first->order) < std::pair(second->layer, second->order);
    };
    if (isStale) {
        parts.clear();
        Collect(*GetNode());
        isStale = false;
    }
    if (!std::is_sorted(parts.begin(), parts.end(), isBehind)) std::stable_sort(parts.begin(), parts.end(), isBehind);
}

void Group::Collect(const Node& node) {
    if (!node.IsLive()) return;
    for (const auto& component : node.Components()) {
        auto* visual = dynamic_cast<Visual*>(component.get());
        if (visual && visual->group == this) parts.push_back(visual);
    }
    for (size_t index = 0; index < node.ChildCount(); ++index) Collect(*node.Child(index));
}

void Group::Paint(Painter& painter) {
    Bring();
    Ink groupTint = painter.ink;
    for (Visual* part : parts) {
        painter.ink = groupTint;
        View::Paint(*part, painter);
    }
}

void Group::List(std::vector<Visual*>& found) {
    Bring();
    for (Visual* part : parts) {
        if (auto* group = dynamic_cast<Group*>(part)) group->List(found);
        else found.push_back(part);
    }
}

namespace {
std::vector<Ref<Canvas>> canvases;
}   // namespace

const std::vector<Ref<Canvas>>& Canvas::All() { return canvases; }

void Canvas::Created() {
    std::erase_if(canvases, [](const Ref<Canvas>& canvas) { return !canvas; });
    canvases.emplace_back(this);
    GetNode()->SetPlace({});
    GetNode()->SetScale(1 / canvasUnits);
}

void Mask::Paint(Painter& painter) {
    const Box* outer = painter.Clip();
    Vec2 first = painter.place * Room().min, second = painter.place * Room().max;
    Box inner{{std::min(first.x, second.x), std::min(first.y, second.y)},
              {std::max(first.x, second.x), std::max(first.y, second.y)}};
    if (outer) {
        inner.min = {std::max(inner.min.x, outer->min.x), std::max(inner.min.y, outer->min.y)};
        inner.max = {std::min(inner.max.x, outer->max.x), std::min(inner.max.y, outer->max.y)};
    }
    if (inner.min.x >= inner.max.x || inner.min.y >= inner.max.y) return;
    painter.SetClip(&inner);
    Group::Paint(painter);
    painter.SetClip(outer);
}

COMPONENT(Group)
COMPONENT(Canvas)
COMPONENT(Mask)

}   // namespace engine
