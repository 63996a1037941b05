#include "game/battle/player/flare.h"

#include "game/battle/pooling.h"
#include "platform/collision/collider.h"
#include "platform/graphics/sprite.h"

void Flare::OnCreate() {
    boxCollider = GetNode()->Get<Collider>();
    spr = GetNode()->Get<Sprite>();
}

void Flare::FlareExplode() {
    Node* explosion = Pooling::Instance().SpawnFlareExplode(flareExplodeName, GetNode()->WorldPosition());
    Pooling::Instance().ReturnFlareExplode(explosion, 1);
    Pooling::Instance().ReturnFlare(this);
}

COMPONENT(Flare)
