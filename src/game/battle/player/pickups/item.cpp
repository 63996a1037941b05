#include "game/battle/player/pickups/item.h"

#include "game/battle/effects/play_effect.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/magnet.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/pooling.h"
#include "game/core/in_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/save/data_keeper.h"
#include "game/data/static.h"
#include "platform/base/random.h"
#include "platform/collision/collider.h"

constexpr float maxSpeed = 1.5f;         // maximum fall speed and initial pull speed, units/s
constexpr float scatterSpeed = 3;        // units/s
constexpr float pullAcceleration = 20;   // units/s²
constexpr float edgeMargin = 0.2f;       // minimum distance from the sides and top, units

void Item::OnCreate() { boxCollider = GetNode()->Get<Collider>(); }

void Item::InititalScatter() {
    onScreen = true;
    beingPull = false;
    GetNode()->SetLocalScale(1);
    SetMovement(Falling());
}

void Item::ItemFall() {
    beingPull = false;
    SetMovement(Falling());
}

void Item::SetMovement(Coroutine coroutine) {
    movement.Stop();
    movement = StartCoroutine(std::move(coroutine));
}

// Scatters in a random direction and slows down while starting to fall. The despawn timer starts when the scatter ends.
Coroutine Item::Falling() {
    auto* battle = GameController::Instance();
    falling = true;
    Vec2 direction = FromAngle(static_cast<float>(Random::gameplay.Int(0, 360)));
    float deceleration = maxSpeed * static_cast<float>(Random::gameplay.Int(2, 5)) * battle->dropItemDisappearRate;
    float scatter = scatterSpeed, fall = 0;
    while (falling && onScreen) {
        float dt = Time::Delta(), maxX = Static::MaxX() - edgeMargin;
        Vec2 position = GetNode()->WorldPosition() + (direction * scatter - Vec2{0, fall}) * dt;
        GetNode()->SetWorldPosition(
            {std::clamp(position.x, -maxX, maxX), std::min(position.y, Static::MaxY() - edgeMargin)});
        if (position.y < Static::BottomEdge()) {
            ItemRemove();
            co_return;
        }
        fall = std::min(fall + maxSpeed * 0.5f * dt, maxSpeed);
        if (scatter > 0) {
            scatter = std::max(scatter - deceleration * dt, 0.0f);
            if (scatter == 0 && !vanishing.IsRunning()) vanishing = StartCoroutine(ItemDisappearing());
        }
        co_await NextFrame{};
    }
}

// Power-ups pulse gently and coins don't; in the last second both pulse quickly.
Coroutine Item::ItemDisappearing() {
    bool isCoin = itemName == "Coin";
    float amplitude = isCoin ? 0.25f : 0.1f, speed = isCoin ? 0 : 0.5f;   // scale change; scale change per second
    float sign = -1, timeLeft = 4;                                        // s
    while (timeLeft > 0) {
        float size = GetNode()->LocalScale().x + sign * speed * Time::Delta();
        GetNode()->SetLocalScale(size);
        if (size < 1 - amplitude) sign = 1;
        if (size > 1 + amplitude) sign = -1;
        timeLeft -= Time::Delta() * GameController::Instance()->powerupCountDownRate;
        if (timeLeft < 1) speed = 2;
        co_await NextFrame{};
        if (!onScreen) co_return;
    }
    co_await TweenLocalScale(GetNode(), 1, 0.1f);
    co_await TweenLocalScale(GetNode(), 1.5f, 0.3f);
    co_await TweenLocalScale(GetNode(), 0, 0.2f);
    ItemRemove();
}

void Item::ItemPull(Magnet* magnet, ShipController* shipController) {
    if (beingPull) return;
    beingPull = true;
    falling = false;
    this->shipController = shipController;
    SetMovement(Pull(magnet));
}

Coroutine Item::Pull(Ref<Magnet> magnet) {
    float speed = maxSpeed;
    Vec2 direction;
    while (onScreen && beingPull && magnet) {
        Vec2 toMagnet = magnet->GetNode()->WorldPosition() - GetNode()->WorldPosition();
        direction = toMagnet.Normalized();
        float step = speed * Time::Delta();
        GetNode()->SetWorldPosition(MoveTowards(GetNode()->WorldPosition(), magnet->GetNode()->WorldPosition(), step));
        speed += pullAcceleration * Time::Delta();
        toMagnet = magnet->GetNode()->WorldPosition() - GetNode()->WorldPosition();
        if (toMagnet.SquaredLength() < 0.1f) {
            ItemEffect();
            co_await NextFrame{};
            ItemRemove();
            co_return;
        }
        co_await NextFrame{};
    }

    // Released: coast to a stop, then fall again.
    float deceleration = speed * 1.8f;
    while (onScreen && speed > 0) {
        GetNode()->SetWorldPosition(GetNode()->WorldPosition() + direction * speed * Time::Delta());
        speed -= deceleration * Time::Delta();
        co_await NextFrame{};
    }
    if (onScreen) ItemFall();
}

void Item::ItemRemove() {
    onScreen = beingPull = false;
    GameController::Instance()->RemoveDropItem(this);
}

void Item::ItemEffect() {
    PlayEffect("CoinSparkle", GetNode()->WorldPosition(), 0.3f);
    if (GameController* battle = GameController::Instance()) battle->AddMatchScore(DataKeeper::scoreItem);
}

void Item::Announce(const std::string& textKey, const std::string& sound) {
    UIInGame::Instance()->ShowGetItemText(UILocalization::GetLocalizedValue(textKey), GetNode()->WorldPosition());
    UIInGame::Instance()->SetTextStyleItemText(textKey);
    if (auto* sounds = InGameSound::Instance()) sounds->GetItemSound(sound);
}

COMPONENT(Item)
