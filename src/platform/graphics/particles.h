#pragma once

#include <string>
#include <vector>

#include "platform/graphics/atlas.h"
#include "platform/graphics/visual.h"

namespace engine {

// Many small things that fly off and fade: sparks, smoke, debris, engine flames. A template sets how; values with two
// numbers lie anywhere between them.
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

    std::vector<std::string> pictures;   // one of them for each particle; none: soft light
    bool playsAtOnce = true;             // whenever it is switched on
    float duration = 0;                  // s, of sending out; 0: for ever, or until the last burst if it only bursts
    bool loops = false;                  // begins anew after its duration
    float rate = 0;                      // particles a second
    std::vector<Burst> bursts;

    Vec2 area;                          // a box around the node in which they begin
    float radius = 0;                   // or a circle; they fly away from its middle
    float direction = 90;               // degrees, seen from the node
    float spread = 360;                 // degrees, around the direction
    Vec2 life{0.4f, 0.4f};              // s
    Vec2 speed{1, 1};                   // units a second
    float drag = 0;                     // share of the speed that is lost, each second
    Vec2 pull;                          // units a second, each second
    Vec2 size{0.2f, 0.2f};              // the longer side of the picture
    float endSize = 1;                  // times the size, at the end of its life
    Vec2 turn;                          // degrees at first
    Vec2 spin;                          // degrees a second
    bool alongFlight = false;           // the picture's top points where it flies
    float stretch = 0;                  // s of flight that lengthen the picture
    std::vector<Color> colors;          // times its colour, from birth to death
    float fadeIn = 0, fadeOut = 0.5f;   // shares of the life
    bool local = false;                 // they move with the node
    bool realTime = false;              // also while the game stands still

    void Play();    // from the start
    void Stop();    // sends no more; those that fly fade in peace
    void Clear();   // those too
    void Emit(int count);
    // Sending, or some still fly.
    bool IsRunning() const { return isSending || !flying.empty(); }

    void Created() override;
    void Animate() override;
    Box Bounds() const override;
    void Paint(Painter& painter) override;

protected:
    void Shown() override;
    void Hidden() override { Clear(); }

private:
    struct Particle {
        Vec2 place, speed;
        float age, life, size, turn, spin;
        const Picture* picture;
    };
    void Send(float seconds);
    int BurstsBetween(float from, float to) const;
    void Move(float seconds);
    void PaintOne(Painter& painter, const Particle& particle, const Matrix& space) const;
    Color ColorAt(float share) const;

    std::vector<Particle> flying;
    std::vector<const Picture*> drawn;
    bool isSending = false;
    float time = 0, owed = 0;   // s since the start; part of a particle

    CALLED(Play, Stop, Clear, Emit)
    AUTHORED(Visual, pictures, playsAtOnce, duration, loops, rate, bursts, area, radius, direction, spread, life, speed,
             drag, pull, size, endSize, turn, spin, alongFlight, stretch, colors, fadeIn, fadeOut, local, realTime)
};

}   // namespace engine
