#include "game/battle/projectiles/laser_beam.h"

// A beam that is always drawn as far as its end marker, even through what it hits. The marker lies along its up vector.
// Its emitter stays charged until the attack cancels it.
class LaserBeamAngel : public LaserBeam {
public:
    void LaserHitObject(const Hit& hit, Vec2 startPoint, Vec2& endPoint) override {
        LaserBeam::LaserHitObject(hit, startPoint, endPoint);
        endPoint = EndPoint();
    }

    void LateUpdate() override {
        LaserBeam::LateUpdate();
        if (shooting) fx_charge->SetActive(true);
    }

    void CancelLaser() override {
        LaserBeam::CancelLaser();
        fx_charge->SetActive(false);
    }

private:
    Vec2 EndPoint() const override { return endEffect->WorldPosition(); }

    Node *endEffect = nullptr, *fx_charge = nullptr;
    PROPERTIES(LaserBeam, endEffect, fx_charge)
};
COMPONENT(LaserBeamAngel)
