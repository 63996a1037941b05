/*
 * Adds a shuriken ring and launched clones to the base ship's guns. A ring slot counts as filled
 * while its node is active: TurretGun fills one slot per shot, and a spent shuriken hides itself
 * and reports back through onSpent. Both paths end in RearrangeShuriken, which closes or opens the
 * gaps. SetupShip has to run first, as it builds the slot list. Clones fly on their own and are
 * tracked only so that they can be dismissed with the ship.
 */
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/player/ships/corvus_clone.h"
#include "game/battle/player/ships/corvus_shuriken.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"

constexpr std::array<size_t, 4> ringSizes{3, 4, 4, 4};   // by evolve step
constexpr float ringRadius = 2.16f;                      // units
constexpr float ringSpeed = 360;                         // degrees/s
constexpr float rearrangeTime = 0.5f;                    // s

// Its guns fire in turn, and its turret refills a ring of orbiting shurikens. Its last form also launches a clone.
class ShipCorvus : public BaseShip {
    void SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) override;
    void FixedUpdate() override;
    void TurretGun() override;
    void SubTurretGun() override;
    void ShipStop() override;
    void ShipDie() override;
    void DisableShip() override;
    void RearrangeShuriken();
    void DismissClones();

    Node* shurikenContainer = nullptr;        // turns; has a child for each slot of the largest ring
    std::vector<CorvusShuriken*> shurikens;   // the slots of this form
    FlareName clone;
    std::vector<Ref<CorvusClone>> corvusClones;
    PROPERTIES(BaseShip, shurikenContainer, clone)
};

static bool IsInRing(const CorvusShuriken* shuriken) { return shuriken->GetNode()->IsActive(); }

void ShipCorvus::SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) {
    BaseShip::SetupShip(shipId, shipEvolve, shipLevel);
    // Needs at least one main gun flash, so the gun must have a muzzle and a flash name.
    std::ranges::fill(mainGun.flashes, mainGun.flashes.front());   // every shot flashes at the beak

    // Hides the old slots before the list is replaced, or a smaller ring would leave extra
    // shurikens showing.
    for (CorvusShuriken* shuriken : shurikens) shuriken->GetNode()->SetActive(false);
    shurikens = shurikenContainer->GetAllInChildren<CorvusShuriken>();
    // Trims the container's children to this form's ring, such as 3 at step 0, which then sit 360
    // / 3 = 120 degrees apart.
    shurikens.resize(ringSizes[static_cast<size_t>(shipEvolve)]);
    Vec2 position{0, ringRadius};
    for (CorvusShuriken* shuriken : shurikens) {
        shuriken->GetNode()->SetLocalPosition(position);
        shuriken->onSpent = [this] { RearrangeShuriken(); };
        position = position.Rotated(360 / static_cast<float>(shurikens.size()));
    }
}

void ShipCorvus::FixedUpdate() {
    BaseShip::FixedUpdate();
    // Turns once per second, even while the ship isn't allowed to shoot.
    shurikenContainer->SetLocalRotation(WrapAngle(shurikenContainer->LocalRotation() + ringSpeed * Time::step));
}

// Refills the first empty slot, and does nothing if the ring is full. The speed of 0 given to
// Setup makes the shuriken orbit instead of fly.
void ShipCorvus::TurretGun() {
    auto spent = std::ranges::find_if_not(shurikens, IsInRing);
    if (spent == shurikens.end()) return;
    animator->Play("Turret");
    (*spent)->Setup({}, 0, turretGun.damage);
    Node* node = (*spent)->GetNode();
    // A leftover tween would drag the node away from the radius set next.
    Tweens::StopAll(*node);
    node->SetLocalPosition(node->LocalPosition().Normalized() * ringRadius);
    // Must be active before rearranging, which counts only active slots.
    node->SetActive(true);
    RearrangeShuriken();
}

// Spreads the shurikens evenly. The first stays where it is.
void ShipCorvus::RearrangeShuriken() {
    std::vector<CorvusShuriken*> ring;
    std::ranges::copy_if(shurikens, std::back_inserter(ring), IsInRing);
    if (ring.size() < 2) return;
    // If one of three is spent, the remaining two end up 360 / 2 = 180 degrees apart.
    Vec2 position = ring.front()->GetNode()->LocalPosition().Normalized() * ringRadius;
    for (CorvusShuriken* shuriken : ring) {
        Tweens::StopAll(*shuriken->GetNode());
        TweenLocalPosition(shuriken->GetNode(), position, rearrangeTime);
        position = position.Rotated(360 / static_cast<float>(ring.size()));
    }
}

void ShipCorvus::SubTurretGun() {
    // Drops clones that are already gone, so the list doesn't grow with each launch.
    std::erase(corvusClones, nullptr);
    for (Node* muzzle : subTurretGun.muzzles) {
        if (auto* sound = InGameSound::Instance()) sound->CorvusSpawnClone();
        auto* launched = Flare::Spawn<CorvusClone>(clone, muzzle->WorldPosition());
        launched->Launch(subTurretGun.damage, subTurretGun.bulletSpeed, GetNode());
        corvusClones.emplace_back(launched);
    }
}

void ShipCorvus::ShipStop() {
    BaseShip::ShipStop();
    for (CorvusShuriken* shuriken : shurikens) {
        // A null enemy makes an orbiting shuriken burst without a target. On a hidden ship the
        // slots are just switched off.
        if (IsActiveAndEnabled()) shuriken->HitEnemy(nullptr);
        else shuriken->GetNode()->SetActive(false);
    }
}

// The base call reaches ShipStop, which clears the ring. ShipStop alone leaves clones flying.
void ShipCorvus::ShipDie() {
    BaseShip::ShipDie();
    DismissClones();
}

void ShipCorvus::DisableShip() {
    BaseShip::DisableShip();
    DismissClones();
}

void ShipCorvus::DismissClones() {
    // Empties the member before the loop, so the clones are dismissed from a separate list.
    for (CorvusClone* launched : std::exchange(corvusClones, {})) {
        if (launched) launched->Disappear();
    }
}

COMPONENT(ShipCorvus)
