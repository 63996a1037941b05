#include "game/battle/player/pickups/item.h"

#include "game/battle/hud/ui_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/magnet.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/pooling.h"
#include "game/core/in_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/save/data_keeper.h"
#include "game/data/static.h"
#include "game/pvp/game_scene.h"
#include "platform/base/random.h"
#include "platform/collision/collider.h"

constexpr float maxSpeed = 1.5f;         // units/s, of a fall; a pull begins with it
constexpr float scatterSpeed = 3;        // units/s
constexpr float pullAcceleration = 20;   // units/s²
constexpr float edge = 0.2f;             // units that it keeps from the sides and the top

void Item::Created() { boxCollider = GetNode()->Get<Collider>(); }

void Item::InititalScatter() {
    onScreen = true;
    beingPull = false;
    GetNode()->SetScale(1);
    Go(Falling());
}

void Item::ItemFall() {
    beingPull = false;
    Go(Falling());
}

void Item::Go(Routine way) {
    this->way.Stop();
    this->way = Start(std::move(way));
}

// It flies off in any direction, more and more slowly, while it begins to fall. Then its last seconds begin.
Routine Item::Falling() {
    auto* battle = GameController::Instance();
    falling = true;
    Vec2 direction = FromAngle(static_cast<float>(Random::looks.Whole(0, 360)));
    float braking = maxSpeed * static_cast<float>(Random::looks.Whole(2, 5)) * battle->dropItemDisappearRate;
    float scatter = scatterSpeed, fall = 0;
    while (falling && onScreen) {
        float time = Time::Delta(), side = Static::MaxX() - edge;
        Vec2 place = GetNode()->Position() + (direction * scatter - Vec2{0, fall}) * time;
        GetNode()->SetPosition({std::clamp(place.x, -side, side), std::min(place.y, Static::MaxY() - edge)});
        if (place.y < Static::BottomEdge()) {
            ItemRemove();
            co_return;
        }
        fall = std::min(fall + maxSpeed * 0.5f * time, maxSpeed);
        if (scatter > 0) {
            scatter = std::max(scatter - braking * time, 0.0f);
            if (scatter == 0 && !vanishing.IsRunning()) vanishing = Start(ItemDisappearing());
        }
        co_await NextFrame{};
    }
}

// Power-ups beat softly for some seconds, coins lie still; all blink quickly in the last one.
Routine Item::ItemDisappearing() {
    bool isCoin = itemName == "Coin";
    float amplitude = isCoin ? 0.25f : 0.1f, speed = isCoin ? 0 : 0.5f;   // of its size, 1/s
    float way = -1, left = 4;                                             // s
    while (left > 0) {
        float size = GetNode()->Scale().x + way * speed * Time::Delta();
        GetNode()->SetScale(size);
        if (size < 1 - amplitude) way = 1;
        if (size > 1 + amplitude) way = -1;
        left -= Time::Delta() * GameController::Instance()->powerupCountDownRate;
        if (left < 1) speed = 2;
        co_await NextFrame{};
        if (!onScreen) co_return;
    }
    co_await ScaleTo(GetNode(), 1, 0.1f);
    co_await ScaleTo(GetNode(), 1.5f, 0.3f);
    co_await ScaleTo(GetNode(), 0, 0.2f);
    ItemRemove();
}

void Item::ItemPull(Magnet* magnet, ShipController* shipController) {
    if (beingPull) return;
    beingPull = true;
    falling = false;
    this->shipController = shipController;
    Go(Pull(magnet));
}

Routine Item::Pull(Ref<Magnet> magnet) {
    float speed = maxSpeed;
    Vec2 direction;
    while (onScreen && beingPull && magnet) {
        Vec2 way = magnet->GetNode()->Position() - GetNode()->Position();
        direction = way.Normalized();
        float step = speed * Time::Delta();
        GetNode()->SetPosition(Towards(GetNode()->Position(), magnet->GetNode()->Position(), step));
        speed += pullAcceleration * Time::Delta();
        way = magnet->GetNode()->Position() - GetNode()->Position();
        if (way.SquaredLength() < 0.1f) {
            ItemEffect();
            co_await NextFrame{};
            ItemRemove();
            co_return;
        }
        co_await NextFrame{};
    }

    // Let go: it coasts to a stop and falls again.
    float braking = speed * 1.8f;
    while (onScreen && speed > 0) {
        GetNode()->SetPosition(GetNode()->Position() + direction * speed * Time::Delta());
        speed -= braking * Time::Delta();
        co_await NextFrame{};
    }
    if (onScreen) ItemFall();
}

void Item::ItemRemove() {
    onScreen = beingPull = false;
    GameController::Instance()->RemoveDropItem(this);
}

void Item::ItemEffect() {
    Node* sparkle = Pooling::Instance().SpawnBulletExplode("CoinSparkle", GetNode()->Position());
    Pooling::Instance().ReturnBulletExplode(sparkle, 0.3f);
    if (auto* match = GameScene::Instance()) match->AddScore(DataKeeper::scoreItem);
}

void Item::Announce(const std::string& textKey, const std::string& sound) {
    UIInGame::Instance()->ShowGetItemText(UILocalization::GetLocalizedValue(textKey), GetNode()->Position());
    UIInGame::Instance()->SetTextStyleItemText(textKey);
    if (auto* sounds = InGameSound::Instance()) sounds->GetItemSound(sound);
}

COMPONENT(Item)
