#pragma once

#include "platform/graphics/sprite.h"

// Plays the node's sprite once as a flash, spark or explosion: a single image or a sequence of frames that grows
// slightly and fades out at the end. Starts on enable and on each Play.
//
//     "Sprite": { "picture": "Effects/ValiantGunShoot" }, "Burst": { "frameTime": 0.05, "scaleRange": [0.6, 1] }
//     "Sprite": { "picture": "Effects/EnemyExplode-1" }, "Burst": { "frameCount": 5, "randomQuarterTurns": true }
class Burst : public Component {
public:
    void Play();
    void Stop();
    bool IsRunning() const { return age < Length(); }
    float Length() const { return static_cast<float>(keys) * each; }   // s

    void Created() override;
    void Enabled() override;
    void Disabled() override { Stop(); }
    void Frame() override;

private:
    void Show();
    void Grow(float factor);

    int keys = 1;               // frame names end in 1, 2, ...
    float each = 0.05f;         // s
    Vec2 grows{0.94f, 1.06f};   // scale at the start and at the end
    float tilt = 0;             // degrees either way, random on each Play
    bool quarters = false;      // also rotate by a random multiple of 90 degrees
    bool waits = false;         // don't start on enable

    Sprite* sprite = nullptr;
    std::string drawing;   // frame name without the number
    float age = 0;         // s
    float size = 1;        // factor currently applied to the node's scale
    AUTHORED(Component, keys, each, grows, tilt, quarters, waits)
};
