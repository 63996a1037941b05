#pragma once

#include <optional>

#include "platform/graphics/text_layout.h"
#include "platform/scene/node.h"

namespace engine {

class LayoutGroup;
class Sprite;
class Text;

// The values that a layout pass reads, as bytes that can be compared with those of the last frame.
class LayoutInputs {
public:
    template <class... Values>
    void Add(const Values&... values) {
        (bytes.append(reinterpret_cast<const char*>(&values), sizeof(Values)), ...);
    }
    void AddText(std::string_view text) {
        Add(text.size());
        bytes += text;
    }
    void Clear() { bytes.clear(); }
    bool operator==(const LayoutInputs&) const = default;

private:
    std::string bytes;
};

// Positions and sizes a canvas node. It is anchored to the parent edges it names: it stretches between two opposite
// edges and is centred on an axis that names none.
//
//     "Layout": { "left": 24, "right": 24, "bottom": 160, "height": 136 }
//
// An axis without a length fits the node's text, sprite or layout group, or fills the parent if there is none. Any
// offset of the node (`at` in a prefab, a tween, a pressed button) is added on top. A node without a Layout passes its
// parent's rect on to its children.
class Layout : public Component {
public:
    std::optional<float> left, right, top, bottom;
    float width = 0, height = 0;   // the maximum when stretched between two edges
    Vec2 pivot{0.5f, 0.5f};        // the node's origin within its rect, 0..1
    bool floating = false;         // ignored by the parent's layout group

    // Result of the last layout pass, which runs on creation and before each draw.
    const Rect& LocalRect() const { return rect; }
    Vec2 Size() const { return rect.Size(); }
    // The node's displacement from its laid-out position.
    Vec2 Offset() const { return GetNode()->LocalPosition() - basePosition; }
    void SetOffset(Vec2 value) { GetNode()->SetLocalPosition(basePosition + value); }

    // Lays out this subtree now instead of at the end of the frame.
    void UpdateLayout();
    // Lays out the canvases if anything that layout depends on has changed. Called once per frame.
    static void UpdateAll();

    void OnCreate() override;

private:
    friend class LayoutGroup;

    Vec2 PreferredSize(Vec2 parentSize);   // 0 on an axis that fills the parent
    Vec2 ResolveSize(Vec2 parentSize);
    Vec2 ContentSize(Vec2 fixed, Vec2 available);
    Vec2 TextSize(Vec2 available);
    Vec2 SpriteSize(Vec2 fixed) const;
    bool FillsWidth() const;
    void Arrange(const Rect& parentRect);
    void CacheComponents();
    static void RecordInputs(Node& node, LayoutInputs& inputs);
    static void ArrangeNode(Node& node, const Rect& parentRect);
    static void ArrangeChildren(Node& node, const Rect& parentRect);

    Rect rect;
    Vec2 basePosition;   // laid-out position in parent space
    bool isLaidOut = false;
    bool stretchedByGroup = false;   // the parent group's fillWidth

    uint32_t componentVersion = 0;   // of the node, when the three below were looked up
    LayoutGroup* group = nullptr;
    Text* text = nullptr;
    Sprite* sprite = nullptr;

    // The last text measurement and its inputs.
    struct TextCache {
        std::string text;
        TextStyle style;
        Vec2 maxSize;
        Vec2 size;
    } textCache;

    PROPERTIES(Component, left, right, top, bottom, width, height, pivot, floating)
};

}   // namespace engine
