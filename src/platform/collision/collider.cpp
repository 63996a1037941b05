/*
 * Enters colliders in the contact system while they are enabled, and computes their world-space
 * shapes afresh on each call.
 */
#include "platform/collision/collider.h"

#include "platform/collision/contacts.h"

namespace engine {

COMPONENT_NAMED(CircleCollider, "Circle")
COMPONENT_NAMED(BoxCollider, "Box")
COMPONENT(ColliderGroup)

void Collider::OnEnable() {
    group = GetNode()->GetInParents<ColliderGroup>();
    Contacts::Register(*this);
}

void Collider::OnDisable() { Contacts::Unregister(*this); }
// Disabling only unregisters, so the next step finds the contact gone and reports its end;
// destruction reports it at once.
void Collider::OnDestroy() { Contacts::EndContactsOf(*this); }

Shape CircleCollider::WorldShape() const {
    const Matrix& world = GetNode()->WorldMatrix();
    // A circle stays a circle under uneven scaling and takes the larger factor: scale (2, 1)
    // doubles the radius.
    float scale = std::sqrt(std::max(world.right.SquaredLength(), world.up.SquaredLength()));
    return Shape::Circle(world * at, radius * scale);
}

Shape BoxCollider::WorldShape() const {
    const Matrix& world = GetNode()->WorldMatrix();
    float width = world.right.Length(), height = world.up.Length();
    // A node scaled to zero width has no direction to normalize.
    Vec2 axis = width > 0 ? world.right / width : Vec2{1, 0};
    return {world * at, axis, {std::abs(size.x) * width * 0.5f, std::abs(size.y) * height * 0.5f}, 0};
}

}   // namespace engine
