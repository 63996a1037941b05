#include "platform/collision/collider.h"

#include "platform/collision/contacts.h"

namespace engine {

COMPONENT_NAMED(CircleCollider, "Circle")
COMPONENT_NAMED(BoxCollider, "Box")
COMPONENT(ColliderGroup)

void Collider::Enabled() {
    group = GetNode()->GetAbove<ColliderGroup>();
    Contacts::Join(*this);
}

void Collider::Disabled() { Contacts::Leave(*this); }
void Collider::Destroyed() { Contacts::Forget(*this); }

Shape CircleCollider::InWorld() const {
    const Matrix& world = GetNode()->World();
    float scale = std::sqrt(std::max(world.right.SquaredLength(), world.up.SquaredLength()));
    return Shape::Circle(world * at, radius * scale);
}

Shape BoxCollider::InWorld() const {
    const Matrix& world = GetNode()->World();
    float width = world.right.Length(), height = world.up.Length();
    Vec2 axis = width > 0 ? world.right / width : Vec2{1, 0};
    return {world * at, axis, {std::abs(size.x) * width * 0.5f, std::abs(size.y) * height * 0.5f}, 0};
}

}   // namespace engine
