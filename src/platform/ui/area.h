#pragma once

#include <optional>

#include "platform/graphics/text_layout.h"
#include "platform/scene/node.h"

namespace engine {

class Arrangement;
class Sprite;
class Text;

// Where a node of a canvas stands and how large it is. It keeps its distance from those edges of its parent's room that
// it names, stretches between two of them, and stands in the middle where it names none:
//
//     "Area": { "left": 24, "right": 24, "bottom": 160, "height": 136 }
//
// A side without a length is as long as the node's text, picture or rows need, and fills the parent when nothing does.
// The node's own place comes on top: `at` in a template, a tween, a button that sinks. A node without an Area hands its
// parent's room on.
class Area : public Component {
public:
    std::optional<float> left, right, top, bottom;
    float width = 0, height = 0;   // between two edges: at most so much
    Vec2 pivot{0.5f, 0.5f};        // where in its room the node stands; it turns and grows about this point
    bool free = false;             // not laid in its parent's rows

    // As it was last laid out: when it was created, and before each drawing.
    const Box& Room() const { return room; }   // seen from its node
    Vec2 Size() const { return room.Size(); }
    // How far the node has been moved from where it belongs.
    Vec2 Shift() const { return GetNode()->Place() - home; }
    void SetShift(Vec2 value) { GetNode()->SetPlace(home + value); }

    // At once, with all below it, for code that can't wait for the frame's end.
    void Lay();
    // Called by the frame, for all canvases.
    static void LayAll();

    void Created() override;

private:
    friend class Arrangement;

    Vec2 Wish(Vec2 around);   // its size in a room of that size; 0 where it fills it
    Vec2 SizeIn(Vec2 around);
    Vec2 OwnSize(Vec2 set, Vec2 most);
    Vec2 TextSize(Vec2 most);
    Vec2 PictureSize(Vec2 set) const;
    bool FillsWidth() const;
    void LayIn(const Box& around);
    void FindParts();
    static void LayNode(Node& node, const Box& around);
    static void LayBelow(Node& node, const Box& room);

    Box room;
    Vec2 home;   // where its node belongs, within its parent
    bool isLaid = false;
    bool isWide = false;   // by its parent's rows

    size_t partCount = 0;
    Arrangement* arrangement = nullptr;
    Text* text = nullptr;
    Sprite* sprite = nullptr;

    // The text as it was last measured.
    struct Measured {
        std::string text;
        TextStyle style;
        Vec2 most;
        Vec2 size;
    } measured;

    AUTHORED(Component, left, right, top, bottom, width, height, pivot, free)
};

}   // namespace engine
