#include "platform/base/random.h"
#include "platform/engine.h"

// Scrolls its children down. They lie on a loop, so one that has left the screen comes back after `length` units.
class ParallaxLayer : public Component {
public:
    // Battles on the same map begin at different places.
    void OnCreate() override { Scroll(Random::cosmetic.Float(0, length)); }
    void Update() override { Scroll(speed * Time::Delta()); }

private:
    void Scroll(float distance) {
        for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
            Node* child = GetNode()->Child(index);
            const Vec2 position = child->LocalPosition();
            child->SetLocalPosition({position.x, std::remainder(position.y - distance, length)});
        }
    }

    float speed = 1;     // units per second
    float length = 30;   // units; more than the screen's height plus the largest child's
    PROPERTIES(Component, speed, length)
};
COMPONENT(ParallaxLayer)
