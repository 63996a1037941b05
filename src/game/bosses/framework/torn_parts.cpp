#include "game/bosses/framework/torn_parts.h"

#include "game/battle/pooling.h"
#include "platform/base/random.h"

namespace {

constexpr float gravity = 5;              // units/s²
constexpr float lifetime = 1.3f;          // s
constexpr float fadeTime = 0.5f;          // s, at the end of the lifetime
constexpr Vec2 launchSpeed{1.2f, 3.2f};   // minimum and maximum, units/s
constexpr float maxSpin = 260;            // degrees/s

}   // namespace

void TornParts::OnEnable() {
    intactSpriteNames.clear();
    for (Sprite* part : parts) {
        intactSpriteNames.push_back(part->PictureName());
        Wreck::BreakOff(*part, GetNode()->WorldPosition());
        part->SetPicture(drawing + "/" + part->GetNode()->name);
    }
    for (Sprite* part : hiddenParts) part->SetEnabled(false);
}

void TornParts::OnDisable() {
    for (size_t index = 0; index < intactSpriteNames.size(); ++index)
        parts[index]->SetPicture(intactSpriteNames[index]);
    for (Sprite* part : hiddenParts) part->SetEnabled(true);
    intactSpriteNames.clear();
}

void Wreck::BreakOff(const Sprite& part, Vec2 center, float force) {
    Node* node = Pooling::Instance().SpawnObject("Wreck", part.GetNode()->WorldPosition(), true, "Effects/");
    if (node) node->Get<Wreck>()->Launch(part, center, force);
}

void Wreck::Launch(const Sprite& part, Vec2 center, float force) {
    Node* node = GetNode();
    sprite->SetPicture(part.PictureName());
    sprite->flipX = part.flipX;
    node->SetWorldRotation(part.GetNode()->WorldRotation());
    node->SetLocalScale(part.GetNode()->WorldScale());
    Vec2 away = (part.GetNode()->ToWorld(part.Bounds().Center()) - center).Normalized();   // its pivot may be there
    Random& random = Random::cosmetic;
    velocity = away * random.Float(launchSpeed.x, launchSpeed.y) * force;
    velocity += Vec2{0, 1};
    spin = random.Float(-maxSpin, maxSpin);
    age = 0;
    Update();
}

void Wreck::Update() {
    Node* node = GetNode();
    age += Time::Delta();
    velocity.y -= gravity * Time::Delta();
    node->SetWorldPosition(node->WorldPosition() + velocity * Time::Delta());
    node->SetLocalRotation(node->LocalRotation() + spin * Time::Delta());
    sprite->alpha = std::min((lifetime - age) / fadeTime, 1.0f);
    float heat = 1 - age / lifetime;
    sprite->flash = 0.6f * heat * heat;
    if (age >= lifetime) Pooling::Instance().ReturnObject(node);
}

COMPONENT(TornParts)
COMPONENT(Wreck)
