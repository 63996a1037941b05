/*
 * Drives a sprite's frame, scale and alpha from a single value, `age`. Play sets it to 0, Update
 * advances it, and the burst is over once it reaches Length(), which is also how Stop ends it
 * early.
 */
#include "game/battle/effects/burst.h"

#include "platform/base/random.h"

void Burst::OnCreate() {
    sprite = GetNode()->Get<Sprite>();
    if (!sprite) return LogError(GetNode()->name + ": Burst needs a Sprite");
    baseName = sprite->PictureName();
    // Drops the single digit at the end: "EnemyExplode-1" becomes "EnemyExplode-".
    if (frameCount > 1 && !baseName.empty()) baseName.pop_back();
    age = Length();
}

void Burst::OnEnable() {
    if (manualPlay) Stop();
    else Play();
}

void Burst::Play() {
    if (!sprite) return;
    age = 0;
    if (randomQuarterTurns || maxTilt > 0) {
        float angle = Random::cosmetic.Float(-maxTilt, maxTilt);
        GetNode()->SetLocalRotation(angle +
                                    (randomQuarterTurns ? 90 * static_cast<float>(Random::cosmetic.Int(0, 4)) : 0));
    }
    sprite->SetEnabled(true);
    UpdateSprite();
}

void Burst::Stop() {
    if (!sprite) return;
    SetScaleFactor(1);
    age = Length();
    sprite->SetEnabled(false);
}

void Burst::Update() {
    if (!IsRunning()) return;
    age += GetNode()->IsRealTime() ? Time::RealDelta() : Time::Delta();
    if (IsRunning()) UpdateSprite();
    else sprite->SetEnabled(false);   // keeps its scale, as the node's children may still play
}

void Burst::UpdateSprite() {
    // At an age of 0.12 s with 0.05 s frames, 2.4 is cut to 2 and frame 3 shows.
    if (frameCount > 1)
        sprite->SetPicture(baseName + std::to_string(std::min(static_cast<int>(age / frameTime) + 1, frameCount)));
    SetScaleFactor(Lerp(scaleRange.x, scaleRange.y, age / Length()));
    sprite->alpha = std::min((Length() - age) / frameTime, 1.0f);   // the last frame fades out
}

void Burst::SetScaleFactor(float factor) {
    // Swaps the old factor for the new one and so keeps the node's own scale. A factor must not be
    // 0, because the next call divides by it.
    GetNode()->SetLocalScale(GetNode()->LocalScale() * (factor / scaleFactor));
    scaleFactor = factor;
}

COMPONENT(Burst)
