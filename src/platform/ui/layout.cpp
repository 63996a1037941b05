// Canvas layout. Each canvas is walked top-down: a node measures its preferred size (recursively, if it has a layout
// group), anchors that size in its parent's rect and passes its own rect to its visuals and children. The inputs are
// plain fields, so instead of dirty flags they are compared with those of the last frame. Layout works directly on
// scene nodes, and preserves the offsets that tweens and animations give them.

#include "platform/ui/layout.h"

#include <typeinfo>

#include "platform/graphics/camera.h"
#include "platform/graphics/group.h"
#include "platform/graphics/page_cache.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/layout_group.h"

namespace engine {

namespace {

bool isPassNeeded = false;   // UpdateLayout ignores the parent's group, so a full pass must follow it

Layout* LayoutOf(const Node& node) {
    for (const auto& component : node.Components()) {
        const Component& candidate = *component;
        if (typeid(candidate) == typeid(Layout)) return static_cast<Layout*>(component.get());
    }
    return nullptr;
}

Rect CanvasRect() { return {Camera::CanvasSize() * -0.5f, Camera::CanvasSize() * 0.5f}; }

// The rect a node is laid out in, in its parent's space.
Rect ParentRect(const Node& node) {
    for (const Node* ancestor = node.Parent(); ancestor; ancestor = ancestor->Parent()) {
        if (const Layout* layout = LayoutOf(*ancestor)) return layout->LocalRect();
        if (ancestor->Get<Canvas>()) return CanvasRect();
    }
    return {};
}

// Start coordinate of a span anchored between `low` and `high`.
float AnchoredStart(float low, float high, float length, const std::optional<float>& fromLow,
                    const std::optional<float>& fromHigh) {
    if (fromLow && !fromHigh) return low + *fromLow;
    if (fromHigh && !fromLow) return high - *fromHigh - length;
    return (low + fromLow.value_or(0) + high - fromHigh.value_or(0) - length) / 2;
}

}   // namespace

void Layout::OnCreate() {
    if (!isLaidOut) UpdateLayout();
}

void Layout::UpdateLayout() {
    Arrange(ParentRect(*GetNode()));
    isPassNeeded = true;
}

void Layout::RecordInputs(Node& node, LayoutInputs& inputs) {
    Layout* layout = LayoutOf(node);
    inputs.Add(&node, node.IsActive(), node.IsPendingDestroy(), node.ComponentVersion(), node.ChildCount());
    if (layout) inputs.Add(layout->isLaidOut);
    if (!node.IsActive()) return;
    if (layout) {
        layout->CacheComponents();
        for (const auto& edge : {layout->left, layout->right, layout->top, layout->bottom})
            inputs.Add(edge.has_value(), edge.value_or(0));
        // The last result is an input too, so that passes repeat until it settles.
        inputs.Add(layout->width, layout->height, layout->pivot, layout->floating, layout->rect, layout->basePosition);
        if (layout->group) layout->group->RecordInputs(inputs);
        if (const Text* text = layout->text) {
            inputs.AddText(text->text);
            inputs.Add(text->typeface, text->fontSize, text->minFontSize, text->lineSpacing, text->wraps,
                       text->capitals, text->plain, text->LocalRect());
        }
        if (const Sprite* sprite = layout->sprite) inputs.Add(sprite->Region(), sprite->tiled, sprite->LocalRect());
    }
    for (size_t index = 0; index < node.ChildCount(); ++index) RecordInputs(*node.Child(index), inputs);
}

void Layout::UpdateAll() {
    static LayoutInputs current, previous;
    std::swap(current, previous);
    current.Clear();
    current.Add(Camera::CanvasSize());
    for (Canvas* canvas : Canvas::All()) {
        if (canvas && canvas->IsActiveAndEnabled()) RecordInputs(*canvas->GetNode(), current);
    }
    if (!std::exchange(isPassNeeded, false) && current == previous) return;
    for (Canvas* canvas : Canvas::All()) {
        if (canvas && canvas->IsActiveAndEnabled()) ArrangeChildren(*canvas->GetNode(), CanvasRect());
    }
}

void Layout::ArrangeChildren(Node& node, const Rect& parentRect) {
    for (size_t index = 0; index < node.ChildCount(); ++index) ArrangeNode(*node.Child(index), parentRect);
}

void Layout::ArrangeNode(Node& node, const Rect& parentRect) {
    Layout* layout = LayoutOf(node);
    // Inactive nodes are laid out once, so that their size can be queried.
    if (!node.IsActive() && (!layout || layout->isLaidOut)) return;
    if (layout) layout->Arrange(parentRect);
    else ArrangeChildren(node, parentRect);
}

void Layout::Arrange(const Rect& parentRect) {
    Vec2 size = ResolveSize(parentRect.Size());
    Vec2 corner{AnchoredStart(parentRect.min.x, parentRect.max.x, size.x, left, right),
                AnchoredStart(parentRect.min.y, parentRect.max.y, size.y, bottom, top)};
    Vec2 position = corner + size * pivot;
    Node& node = *GetNode();
    // Preserve the node's offset.
    if (position != basePosition) node.SetLocalPosition(node.LocalPosition() + position - basePosition);
    basePosition = position;
    isLaidOut = true;
    rect = {-size * pivot, size * (Vec2{1, 1} - pivot)};
    for (const auto& component : node.Components()) {
        auto* visual = dynamic_cast<Visual*>(component.get());
        if (visual && (visual->LocalRect().min != rect.min || visual->LocalRect().max != rect.max))
            visual->SetLocalRect(rect);
    }
    if (group) group->Arrange(rect);
    else ArrangeChildren(node, rect);
}

Vec2 Layout::ResolveSize(Vec2 parentSize) {
    Vec2 size = PreferredSize(parentSize);
    auto fill = [](float available, float length, bool stretched) {
        return std::max(stretched && length > 0 ? std::min(available, length) : available, 0.0f);
    };
    if (size.x <= 0) size.x = fill(parentSize.x - left.value_or(0) - right.value_or(0), width, left && right);
    if (size.y <= 0) size.y = fill(parentSize.y - top.value_or(0) - bottom.value_or(0), height, top && bottom);
    return size;
}

Vec2 Layout::PreferredSize(Vec2 parentSize) {
    CacheComponents();
    bool fillsWidth = FillsWidth(), fillsHeight = top && bottom;
    Vec2 available{parentSize.x - left.value_or(0) - right.value_or(0),
                   parentSize.y - top.value_or(0) - bottom.value_or(0)};
    Vec2 fixed{width, height};
    if (fillsWidth) fixed.x = width > 0 ? std::min(width, available.x) : available.x;
    if (fillsHeight) fixed.y = height > 0 ? std::min(height, available.y) : available.y;
    Vec2 size = fixed.x > 0 && fixed.y > 0 ? fixed : ContentSize(fixed, available);
    return {fillsWidth ? 0 : fixed.x > 0 ? fixed.x : size.x, fillsHeight ? 0 : fixed.y > 0 ? fixed.y : size.y};
}

bool Layout::FillsWidth() const {
    if (left && right) return true;
    return stretchedByGroup && width <= 0 && (group || text || !sprite || SpriteSize({}).x <= 0);
}

Vec2 Layout::ContentSize(Vec2 fixed, Vec2 available) {
    Vec2 limit{fixed.x > 0 ? fixed.x : std::max(available.x, 0.0f),
               fixed.y > 0 ? fixed.y : std::max(available.y, 0.0f)};
    if (group) return group->ContentSize(limit);
    if (text) return TextSize(limit);
    if (sprite) return SpriteSize(fixed);
    return {};
}

Vec2 Layout::TextSize(Vec2 available) {
    if (textCache.maxSize != available || textCache.text != text->text || !(textCache.style == *text)) {
        Vec2 size = TextLayout(text->text, *text, available).Size();
        // Round up so that the text fits the rect it is given.
        textCache = {text->text, *text, available, {std::ceil(size.x), std::ceil(size.y)}};
    }
    return textCache.size;
}

// Tiled sprites and nine-slice axes have no preferred size; other sprites keep their aspect ratio.
Vec2 Layout::SpriteSize(Vec2 fixed) const {
    const AtlasRegion* region = sprite->tiled ? nullptr : PageCache::GetAtlas().Find(sprite->PictureName());
    if (!region) return {};
    const AtlasRegion::Borders& borders = region->borders;
    Vec2 size = region->bounds.Size();
    if (borders.left + borders.right > 0) size.x = 0;
    if (borders.top + borders.bottom > 0) size.y = 0;
    if (size.x <= 0 || size.y <= 0) return size;
    return size * (fixed.x > 0 ? fixed.x / size.x : fixed.y > 0 ? fixed.y / size.y : 1);
}

void Layout::CacheComponents() {
    if (componentVersion == GetNode()->ComponentVersion()) return;
    componentVersion = GetNode()->ComponentVersion();
    group = GetNode()->Get<LayoutGroup>();
    text = GetNode()->Get<Text>();
    sprite = GetNode()->Get<Sprite>();
}

COMPONENT(Layout)

}   // namespace engine
