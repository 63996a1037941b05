#pragma once

#include "platform/graphics/sprite.h"

// Shows the sprite of its node as a flash, a spark or an explosion: one picture, or the keys of a drawing one after the
// other, once, while the whole grows a little and fades at the end. It begins when it is switched on and with each Play.
//
//     "Sprite": { "picture": "Effects/ValiantGunShoot" }, "Burst": { "each": 0.05, "grows": [0.6, 1] }
//     "Sprite": { "picture": "Effects/EnemyExplode-1" }, "Burst": { "keys": 5, "each": 0.05, "quarters": true }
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
    void Grow(float to);

    int keys = 1;               // the first one's name ends with 1
    float each = 0.05f;         // s, for which a key is shown
    Vec2 grows{0.94f, 1.06f};   // its size at the beginning and at the end
    float tilt = 0;             // degrees to both sides at most, drawn anew each time
    bool quarters = false;      // it is also turned by any number of right angles
    bool waits = false;         // for Play, also when it is switched on

    Sprite* sprite = nullptr;
    std::string drawing;   // the pictures' names without the number
    float age = 0;         // s
    float size = 1;        // times the scale that the node has from others
    AUTHORED(Component, keys, each, grows, tilt, quarters, waits)
};
