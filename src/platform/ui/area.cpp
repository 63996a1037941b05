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

Area* AreaOf(const Node& node) {
    for (const auto& component : node.Components()) {
        const Component& part = *component;
        if (typeid(part) == typeid(Area)) return static_cast<Area*>(component.get());
    }
    return nullptr;
}

Box CanvasRoom() { return {Camera::CanvasSize() * -0.5f, Camera::CanvasSize() * 0.5f}; }

// The room that a node lies in, seen from its parent.
Box RoomAround(const Node& node) {
    for (const Node* above = node.Parent(); above; above = above->Parent()) {
        if (const Area* area = AreaOf(*above)) return area->Room();
        if (above->Get<Canvas>()) return CanvasRoom();
    }
    return {};
}

// Where a length begins between two ends.
float Begin(float low, float high, float length, const std::optional<float>& fromLow,
            const std::optional<float>& fromHigh) {
    if (fromLow && !fromHigh) return low + *fromLow;
    if (fromHigh && !fromLow) return high - *fromHigh - length;
    return (low + fromLow.value_or(0) + high - fromHigh.value_or(0) - length) / 2;
}

}   // namespace

void Area::Created() {
    if (!isLaid) Lay();
}

void Area::Lay() { LayIn(RoomAround(*GetNode())); }

void Area::LayAll() {
    for (Canvas* canvas : Canvas::All()) {
        if (canvas && canvas->IsLive()) LayBelow(*canvas->GetNode(), CanvasRoom());
    }
}

void Area::LayBelow(Node& node, const Box& room) {
    for (size_t index = 0; index < node.ChildCount(); ++index) LayNode(*node.Child(index), room);
}

void Area::LayNode(Node& node, const Box& around) {
    Area* area = AreaOf(node);
    // What is hidden is laid out once, so that its size can be asked for.
    if (!node.IsActive() && (!area || area->isLaid)) return;
    if (area) area->LayIn(around);
    else LayBelow(node, around);
}

void Area::LayIn(const Box& around) {
    Vec2 size = SizeIn(around.Size());
    Vec2 corner{Begin(around.min.x, around.max.x, size.x, left, right),
                Begin(around.min.y, around.max.y, size.y, bottom, top)};
    Vec2 place = corner + size * pivot;
    Node& node = *GetNode();
    // What moved the node from where it belonged still counts.
    if (place != home) node.SetPlace(node.Place() + place - home);
    home = place;
    isLaid = true;
    room = {-size * pivot, size * (Vec2{1, 1} - pivot)};
    for (const auto& component : node.Components()) {
        auto* visual = dynamic_cast<Visual*>(component.get());
        if (visual && (visual->Room().min != room.min || visual->Room().max != room.max)) visual->SetRoom(room);
    }
    if (arrangement) arrangement->Place(room);
    else LayBelow(node, room);
}

Vec2 Area::SizeIn(Vec2 around) {
    Vec2 size = Wish(around);
    auto fill = [](float most, float length, bool between) {
        return std::max(between && length > 0 ? std::min(most, length) : most, 0.0f);
    };
    if (size.x <= 0) size.x = fill(around.x - left.value_or(0) - right.value_or(0), width, left && right);
    if (size.y <= 0) size.y = fill(around.y - top.value_or(0) - bottom.value_or(0), height, top && bottom);
    return size;
}

Vec2 Area::Wish(Vec2 around) {
    FindParts();
    bool fillsWidth = FillsWidth(), fillsHeight = top && bottom;
    Vec2 most{around.x - left.value_or(0) - right.value_or(0), around.y - top.value_or(0) - bottom.value_or(0)};
    Vec2 set{width, height};
    if (fillsWidth) set.x = width > 0 ? std::min(width, most.x) : most.x;
    if (fillsHeight) set.y = height > 0 ? std::min(height, most.y) : most.y;
    Vec2 size = set.x > 0 && set.y > 0 ? set : OwnSize(set, most);
    return {fillsWidth ? 0 : set.x > 0 ? set.x : size.x, fillsHeight ? 0 : set.y > 0 ? set.y : size.y};
}

bool Area::FillsWidth() const {
    if (left && right) return true;
    return isWide && width <= 0 && (arrangement || text || !sprite || PictureSize({}).x <= 0);
}

Vec2 Area::OwnSize(Vec2 set, Vec2 most) {
    Vec2 room{set.x > 0 ? set.x : std::max(most.x, 0.0f), set.y > 0 ? set.y : std::max(most.y, 0.0f)};
    if (arrangement) return arrangement->OwnSize(room);
    if (text) return TextSize(room);
    if (sprite) return PictureSize(set);
    return {};
}

Vec2 Area::TextSize(Vec2 most) {
    if (measured.most != most || measured.text != text->text || !(measured.style == *text)) {
        Vec2 size = TextLayout(text->text, *text, most).Size();
        // Whole units, so that it fits its own room.
        measured = {text->text, *text, most, {std::ceil(size.x), std::ceil(size.y)}};
    }
    return measured.size;
}

// What can be stretched needs nothing; the rest keeps its shape.
Vec2 Area::PictureSize(Vec2 set) const {
    const Picture* picture = sprite->tiled ? nullptr : FindPicture(sprite->PictureName(), this);
    if (!picture) return {};
    const Picture::Borders& borders = picture->borders;
    Vec2 size = picture->bounds.Size();
    if (borders.left + borders.right > 0) size.x = 0;
    if (borders.top + borders.bottom > 0) size.y = 0;
    if (size.x <= 0 || size.y <= 0) return size;
    return size * (set.x > 0 ? set.x / size.x : set.y > 0 ? set.y / size.y : 1);
}

void Area::FindParts() {
    const auto& parts = GetNode()->Components();
    if (parts.size() == partCount) return;
    partCount = parts.size();
    arrangement = GetNode()->Get<Arrangement>();
    text = GetNode()->Get<Text>();
    sprite = GetNode()->Get<Sprite>();
}

COMPONENT(Area)

}   // namespace engine
