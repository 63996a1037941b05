// Canvas layout. Every frame each canvas is walked top-down: a node measures its preferred size (recursively, if it has
// a layout group), anchors that size in its parent's rect and passes its own rect to its visuals and children. There are
// no dirty flags; only text measurement is cached. It is our own because it works directly on scene nodes and has to
// preserve the offsets that tweens and animations give them.

#include "platform/ui/area.h"

#include <typeinfo>

#include "platform/graphics/camera.h"
#include "platform/graphics/group.h"
#include "platform/graphics/pictures.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/arrangement.h"

namespace engine {

namespace {

Area* LayoutOf(const Node& node) {
    for (const auto& component : node.Components()) {
        const Component& candidate = *component;
        if (typeid(candidate) == typeid(Area)) return static_cast<Area*>(component.get());
    }
    return nullptr;
}

Box CanvasRect() { return {Camera::CanvasSize() * -0.5f, Camera::CanvasSize() * 0.5f}; }

// The rect a node is laid out in, in its parent's space.
Box ParentRect(const Node& node) {
    for (const Node* ancestor = node.Parent(); ancestor; ancestor = ancestor->Parent()) {
        if (const Area* layout = LayoutOf(*ancestor)) return layout->Room();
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

void Area::Created() {
    if (!isLaid) Lay();
}

void Area::Lay() { LayIn(ParentRect(*GetNode())); }

void Area::LayAll() {
    for (Canvas* canvas : Canvas::All()) {
        if (canvas && canvas->IsLive()) LayBelow(*canvas->GetNode(), CanvasRect());
    }
}

void Area::LayBelow(Node& node, const Box& parentRect) {
    for (size_t index = 0; index < node.ChildCount(); ++index) LayNode(*node.Child(index), parentRect);
}

void Area::LayNode(Node& node, const Box& parentRect) {
    Area* layout = LayoutOf(node);
    // Inactive nodes are laid out once, so that their size can be queried.
    if (!node.IsActive() && (!layout || layout->isLaid)) return;
    if (layout) layout->LayIn(parentRect);
    else LayBelow(node, parentRect);
}

void Area::LayIn(const Box& parentRect) {
    Vec2 size = SizeIn(parentRect.Size());
    Vec2 corner{AnchoredStart(parentRect.min.x, parentRect.max.x, size.x, left, right),
                AnchoredStart(parentRect.min.y, parentRect.max.y, size.y, bottom, top)};
    Vec2 position = corner + size * pivot;
    Node& node = *GetNode();
    // Preserve the node's offset.
    if (position != home) node.SetPlace(node.Place() + position - home);
    home = position;
    isLaid = true;
    room = {-size * pivot, size * (Vec2{1, 1} - pivot)};
    for (const auto& component : node.Components()) {
        auto* visual = dynamic_cast<Visual*>(component.get());
        if (visual && (visual->Room().min != room.min || visual->Room().max != room.max)) visual->SetRoom(room);
    }
    if (arrangement) arrangement->Place(room);
    else LayBelow(node, room);
}

Vec2 Area::SizeIn(Vec2 parentSize) {
    Vec2 size = Wish(parentSize);
    auto fill = [](float available, float length, bool stretched) {
        return std::max(stretched && length > 0 ? std::min(available, length) : available, 0.0f);
    };
    if (size.x <= 0) size.x = fill(parentSize.x - left.value_or(0) - right.value_or(0), width, left && right);
    if (size.y <= 0) size.y = fill(parentSize.y - top.value_or(0) - bottom.value_or(0), height, top && bottom);
    return size;
}

Vec2 Area::Wish(Vec2 parentSize) {
    FindParts();
    bool fillsWidth = FillsWidth(), fillsHeight = top && bottom;
    Vec2 available{parentSize.x - left.value_or(0) - right.value_or(0),
                   parentSize.y - top.value_or(0) - bottom.value_or(0)};
    Vec2 fixed{width, height};
    if (fillsWidth) fixed.x = width > 0 ? std::min(width, available.x) : available.x;
    if (fillsHeight) fixed.y = height > 0 ? std::min(height, available.y) : available.y;
    Vec2 size = fixed.x > 0 && fixed.y > 0 ? fixed : OwnSize(fixed, available);
    return {fillsWidth ? 0 : fixed.x > 0 ? fixed.x : size.x, fillsHeight ? 0 : fixed.y > 0 ? fixed.y : size.y};
}

bool Area::FillsWidth() const {
    if (left && right) return true;
    return isWide && width <= 0 && (arrangement || text || !sprite || PictureSize({}).x <= 0);
}

Vec2 Area::OwnSize(Vec2 fixed, Vec2 available) {
    Vec2 limit{fixed.x > 0 ? fixed.x : std::max(available.x, 0.0f),
               fixed.y > 0 ? fixed.y : std::max(available.y, 0.0f)};
    if (arrangement) return arrangement->OwnSize(limit);
    if (text) return TextSize(limit);
    if (sprite) return PictureSize(fixed);
    return {};
}

Vec2 Area::TextSize(Vec2 available) {
    if (measured.most != available || measured.text != text->text || !(measured.style == *text)) {
        Vec2 size = TextLayout(text->text, *text, available).Size();
        // Round up so that the text fits the rect it is given.
        measured = {text->text, *text, available, {std::ceil(size.x), std::ceil(size.y)}};
    }
    return measured.size;
}

// Tiled sprites and nine-slice axes have no preferred size; other sprites keep their aspect ratio.
Vec2 Area::PictureSize(Vec2 fixed) const {
    const Picture* region = sprite->tiled ? nullptr : FindPicture(sprite->PictureName(), this);
    if (!region) return {};
    const Picture::Borders& borders = region->borders;
    Vec2 size = region->bounds.Size();
    if (borders.left + borders.right > 0) size.x = 0;
    if (borders.top + borders.bottom > 0) size.y = 0;
    if (size.x <= 0 || size.y <= 0) return size;
    return size * (fixed.x > 0 ? fixed.x / size.x : fixed.y > 0 ? fixed.y / size.y : 1);
}

void Area::FindParts() {
    const auto& components = GetNode()->Components();
    if (components.size() == partCount) return;
    partCount = components.size();
    arrangement = GetNode()->Get<Arrangement>();
    text = GetNode()->Get<Text>();
    sprite = GetNode()->Get<Sprite>();
}

COMPONENT(Area)

}   // namespace engine
