#include "game/battle/effects/burst.h"

#include "platform/base/random.h"

void Burst::Created() {
    sprite = GetNode()->Get<Sprite>();
    if (!sprite) return LogFault(GetNode()->name + ": Burst needs a Sprite");
    drawing = sprite->PictureName();
    if (keys > 1 && !drawing.empty()) drawing.pop_back();
    age = Length();
}

void Burst::Enabled() {
    if (waits) Stop();
    else Play();
}

void Burst::Play() {
    if (!sprite) return;
    age = 0;
    if (quarters || tilt > 0) {
        float angle = Random::looks.Fraction(-tilt, tilt);
        GetNode()->SetTurn(angle + (quarters ? 90 * static_cast<float>(Random::looks.Whole(0, 4)) : 0));
    }
    sprite->SetEnabled(true);
    Show();
}

void Burst::Stop() {
    if (!sprite) return;
    Grow(1);
    age = Length();
    sprite->SetEnabled(false);
}

void Burst::Frame() {
    if (!IsRunning()) return;
    age += GetNode()->IsRealTime() ? Time::RealDelta() : Time::Delta();
    if (IsRunning()) Show();
    else Stop();
}

void Burst::Show() {
    if (keys > 1) sprite->SetPicture(drawing + std::to_string(std::min(static_cast<int>(age / each) + 1, keys)));
    Grow(Mix(grows.x, grows.y, age / Length()));
    sprite->alpha = std::min((Length() - age) / each, 1.0f);   // the last frame fades out
}

void Burst::Grow(float factor) {
    GetNode()->SetScale(GetNode()->Scale() * (factor / size));
    size = factor;
}

COMPONENT(Burst)
