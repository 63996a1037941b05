/*
 * Shows a reward as icons that burst out from one point and then fly to a target on the screen.
 * Play() picks the prefab by item and places it under the canvas, while the movement runs as a
 * coroutine started when the component is enabled. The node destroys itself at the end, so callers
 * keep no handle to it.
 */
#include "game/ui/coin_effect_controller.h"

#include "game/data/config/ui_config.h"
#include "game/session/shop/grant.h"
#include "platform/base/random.h"
#include "platform/graphics/sprite.h"
#include "platform/scene/scene.h"
#include "platform/scene/tween.h"

namespace {

// Indexed by REWARD_QUEST, so the rows must keep the order of that enum.
const struct {
    const char* target;
    float flightTime;   // s
} destinations[] = {{"icon_gold", 0.3f}, {"icon_ruby", 0.3f}, {"pos_fx_quest_to_upgrade", 0.5f}};

}   // namespace

void CoinEffectController::Play(ITEM_NAME item, Vec2 worldPosition) {
    bool isGold = IsGold(item), isCrystal = IsCrystal(item);
    const char* prefab = isGold      ? "UI/Effects/GoldBurst"
                         : isCrystal ? "UI/Effects/CrystalBurst"
                                     : "UI/Effects/ItemBurst";
    Node* effect = Instantiate(prefab, Scene::Find("UICanvas"));
    effect->SetWorldPosition(worldPosition);
    if (isGold || isCrystal) return;
    effect->GetInChildren<Sprite>()->SetPicture(UIConfig::Instance().GetItemConfig().GetSpriteItemWithName(item));
}

Coroutine CoinEffectController::MoveToTarget() {
    constexpr float showTime = 0.6f, lingerTime = 1;   // s
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
        Node* icon = GetNode()->Child(index);
        Vec2 position = icon->LocalPosition();
        // The positions set in the prefab are the spread: each icon starts at the centre and moves
        // out to its own place.
        icon->SetLocalPosition({});
        TweenLocalPosition(icon, position, 0.25f, {.ease = Ease::OutBack});
    }
    co_await Seconds(showTime);
    const auto& destination = destinations[static_cast<size_t>(rwQuest)];
    Node* target = Scene::Find(destination.target);
    for (size_t index = 0; target && index < GetNode()->ChildCount(); ++index) {
        float delay = static_cast<float>(Random::cosmetic.Int(10, 20)) / 100;
        TweenWorldPosition(GetNode()->Child(index), target->WorldPosition(), destination.flightTime,
                           {.ease = Ease::InQuad, .delay = delay});
    }
    // The longest case is a delay of 0.2 s plus a flight of 0.5 s, 0.7 s in all, so the icons land
    // before the node goes.
    if (target) co_await Seconds(lingerTime);
    GetNode()->Destroy();
}

COMPONENT(CoinEffectController)
