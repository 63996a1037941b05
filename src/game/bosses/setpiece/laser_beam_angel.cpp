#include "game/battle/projectiles/laser_beam.h"

// A beam that is always drawn as far as its end marker, even through what it hits. The marker lies along its up vector.
class LaserBeamAngel : public LaserBeam {
public:
    void LaserHitObject(const Hit& hit, Vec2 startPoint, Vec2& endPoint) override {
        LaserBeam::LaserHitObject(hit, startPoint, endPoint);
        endPoint = EndPoint();
    }

private:
    Vec2 EndPoint() const override { return endEffect->WorldPosition(); }

    Node* endEffect = nullptr;
    PROPERTIES(LaserBeam, endEffect)
};
COMPONENT(LaserBeamAngel)
