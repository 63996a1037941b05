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
    float Length() const { return static_cast<float>(frameCount) * frameTime; }   // s

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void Update() override;

private:
    void UpdateSprite();
    void SetScaleFactor(float factor);

    int frameCount = 1;                // frame names end in 1, 2, ...
    float frameTime = 0.05f;           // s
    Vec2 scaleRange{0.94f, 1.06f};     // scale at the start and at the end
    float maxTilt = 0;                 // degrees either way, random on each Play
    bool randomQuarterTurns = false;   // also rotate by a random multiple of 90 degrees
    bool manualPlay = false;           // don't start on enable

    Sprite* sprite = nullptr;
    std::string baseName;    // frame name without the number
    float age = 0;           // s
    float scaleFactor = 1;   // factor currently applied to the node's scale
    PROPERTIES(Component, frameCount, frameTime, scaleRange, maxTilt, randomQuarterTurns, manualPlay)
};
