#pragma once

#include <string>
#include <vector>

#include "platform/graphics/atlas.h"
#include "platform/graphics/visual.h"

namespace engine {

// A particle emitter for sparks, smoke, debris and engine flames, configured in a prefab. A [min, max] pair gives each
// particle a random value in that range.
//
//     "Particles": { "pictures": ["Effects/Particles/spark"], "glow": 1, "bursts": [{ "count": 14 }],
//                    "life": [0.2, 0.5], "speed": [2, 5], "drag": 4, "size": [0.1, 0.25], "endSize": 0 }
class Particles : public Visual {
public:
    struct Burst {
        float at = 0;   // s, from the start
        int count = 10;
        RECORD(at, count)
    };

    std::vector<SpriteName> pictures;   // each particle picks one; empty: a soft light
    bool playOnEnable = true;
    float duration = 0;   // s of emission; 0: forever, or until the last burst if rate is 0
    bool loops = false;   // restarts after the duration
    float rate = 0;       // particles per second
    std::vector<Burst> bursts;

    Vec2 area;                          // size of the spawn box around the node
    float radius = 0;                   // or a spawn circle; particles move outwards
    float direction = 90;               // degrees, local space
    float spread = 360;                 // degrees, around the direction
    Vec2 life{0.4f, 0.4f};              // s
    Vec2 speed{1, 1};                   // units per second
    float drag = 0;                     // exponential decay of velocity, per second
    Vec2 acceleration;                  // units per second squared
    Vec2 size{0.2f, 0.2f};              // length of the image's longer side
    float endSize = 1;                  // size multiplier at the end of its life
    Vec2 rotation;                      // initial, degrees
    Vec2 spin;                          // degrees per second
    bool alignToVelocity = false;       // the image's top points along the velocity
    float stretch = 0;                  // lengthens the image by this many seconds of travel
    std::vector<Color> colors;          // gradient over the lifetime; multiplies the colour
    float fadeIn = 0, fadeOut = 0.5f;   // fractions of the lifetime
    bool local = false;                 // particles move with the node
    bool realTime = false;              // keeps running while the game is paused

    void Play();    // from the start
    void Stop();    // stops emitting; live particles play out
    void Clear();   // stops and removes all particles
    void Emit(int count);
    // True while emitting or while any particle is alive.
    bool IsRunning() const { return isEmitting || !particles.empty(); }

    void OnCreate() override;
    void AnimationUpdate() override;
    Rect Bounds() const override;
    void Paint(Painter& painter) override;

protected:
    void OnShow() override;
    void OnHide() override { Clear(); }

private:
    struct Particle {
        Vec2 position, velocity;
        float age, life, size, rotation, spin;
        const AtlasRegion* region;
    };
    void UpdateEmission(float seconds);
    int BurstsBetween(float from, float to) const;
    void Simulate(float seconds);
    void PaintOne(Painter& painter, const Particle& particle, const Matrix& space) const;
    Color ColorAt(float t) const;

    std::vector<Particle> particles;
    std::vector<const AtlasRegion*> regions;
    bool isEmitting = false;
    float time = 0, emitRemainder = 0;   // s since Play; fraction of a particle carried over

    METHODS(Play, Stop, Clear, Emit)
    PROPERTIES(Visual, pictures, playOnEnable, duration, loops, rate, bursts, area, radius, direction, spread, life,
               speed, drag, acceleration, size, endSize, rotation, spin, alignToVelocity, stretch, colors, fadeIn,
               fadeOut, local, realTime)
};

}   // namespace engine
