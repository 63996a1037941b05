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

void TornParts::Enabled() {
    whole.clear();
    for (Sprite* part : parts) {
        whole.push_back(part->PictureName());
        if (Node* node = Pooling::Instance().SpawnObject("Wreck", part->GetNode()->Position(), true, "Effects/")) {
            node->Get<Wreck>()->BreakOff(*part, GetNode()->Position());
        }
        part->SetPicture(drawing + "/" + part->GetNode()->name);
    }
    for (Sprite* part : gone) part->SetEnabled(false);
}

void TornParts::Disabled() {
    for (size_t index = 0; index < whole.size(); ++index) parts[index]->SetPicture(whole[index]);
    for (Sprite* part : gone) part->SetEnabled(true);
    whole.clear();
}

void Wreck::BreakOff(const Sprite& part, Vec2 center) {
    Node* node = GetNode();
    sprite->SetPicture(part.PictureName());
    sprite->flipX = part.flipX;
    node->SetRotation(part.GetNode()->Rotation());
    node->SetScale(part.GetNode()->WorldScale());
    Vec2 away = (node->Position() - center).Normalized();
    Random& random = Random::looks;
    speed = away * random.Fraction(launchSpeed.x, launchSpeed.y);
    speed += Vec2{0, 1};
    spin = random.Fraction(-maxSpin, maxSpin);
    age = 0;
    Frame();
}

void Wreck::Frame() {
    Node* node = GetNode();
    age += Time::Delta();
    speed.y -= gravity * Time::Delta();
    node->SetPosition(node->Position() + speed * Time::Delta());
    node->SetTurn(node->Turn() + spin * Time::Delta());
    sprite->alpha = std::min((lifetime - age) / fadeTime, 1.0f);
    float heat = 1 - age / lifetime;
    sprite->flash = 0.6f * heat * heat;
    if (age >= lifetime) Pooling::Instance().ReturnObject(node);
}

COMPONENT(TornParts)
COMPONENT(Wreck)
