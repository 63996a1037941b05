#pragma once

#include <optional>

#include "platform/graphics/text_layout.h"
#include "platform/scene/node.h"

namespace engine {

class Arrangement;
class Sprite;
class Text;

// Positions and sizes a canvas node. It is anchored to the parent edges it names: it stretches between two opposite
// edges and is centred on an axis that names none.
//
//     "Layout": { "left": 24, "right": 24, "bottom": 160, "height": 136 }
//
// An axis without a length fits the node's text, sprite or layout group, or fills the parent if there is none. Any
// offset of the node (`at` in a prefab, a tween, a pressed button) is added on top. A node without a Layout passes its
// parent's rect on to its children.
class Area : public Component {
public:
    std::optional<float> left, right, top, bottom;
    float width = 0, height = 0;   // the maximum when stretched between two edges
    Vec2 pivot{0.5f, 0.5f};        // the node's origin within its rect, 0..1
    bool free = false;             // ignored by the parent's layout group

    // Result of the last layout pass, which runs on creation and before each draw.
    const Box& Room() const { return room; }
    Vec2 Size() const { return room.Size(); }
    // The node's displacement from its laid-out position.
    Vec2 Shift() const { return GetNode()->Place() - home; }
    void SetShift(Vec2 value) { GetNode()->SetPlace(home + value); }

    // Lays out this subtree now instead of at the end of the frame.
    void Lay();
    // Lays out all canvases. Called once per frame.
    static void LayAll();

    void Created() override;

private:
    friend class Arrangement;

    Vec2 Wish(Vec2 parentSize);   // 0 on an axis that fills the parent
    Vec2 SizeIn(Vec2 parentSize);
    Vec2 OwnSize(Vec2 fixed, Vec2 available);
    Vec2 TextSize(Vec2 available);
    Vec2 PictureSize(Vec2 fixed) const;
    bool FillsWidth() const;
    void LayIn(const Box& parentRect);
    void FindParts();
    static void LayNode(Node& node, const Box& parentRect);
    static void LayBelow(Node& node, const Box& parentRect);

    Box room;
    Vec2 home;   // laid-out position in parent space
    bool isLaid = false;
    bool isWide = false;   // the parent group's fillWidth

    size_t partCount = 0;
    Arrangement* arrangement = nullptr;
    Text* text = nullptr;
    Sprite* sprite = nullptr;

    // The last text measurement and its inputs.
    struct Measured {
        std::string text;
        TextStyle style;
        Vec2 most;
        Vec2 size;
    } measured;

    AUTHORED(Component, left, right, top, bottom, width, height, pivot, free)
};

}   // namespace engine
