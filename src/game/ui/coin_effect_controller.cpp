#include "game/ui/coin_effect_controller.h"

#include "platform/base/random.h"
#include "platform/scene/stage.h"
#include "platform/scene/tween.h"

namespace {

const struct {
    const char* target;
    float flight;   // s
} ways[] = {{"icon_gold", 0.3f}, {"icon_ruby", 0.3f}, {"pos_fx_quest_to_upgrade", 0.5f}};

}   // namespace

Routine CoinEffectController::MoveToTarget() {
    constexpr float shownFor = 0.6f, stays = 1;   // s
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
        Node* sign = GetNode()->Child(index);
        Vec2 place = sign->Place();
        sign->SetPlace({});
        MovePlaceTo(sign, place, 0.25f, {.ease = Ease::OutBack});
    }
    co_await Seconds(shownFor);
    const auto& way = ways[static_cast<size_t>(rwQuest)];
    Node* target = Stage::Find(way.target);
    for (size_t index = 0; target && index < GetNode()->ChildCount(); ++index) {
        float delay = static_cast<float>(Random::looks.Whole(10, 20)) / 100;
        MoveTo(GetNode()->Child(index), target->Position(), way.flight, {.ease = Ease::InQuad, .delay = delay});
    }
    if (target) co_await Seconds(stays);
    GetNode()->Destroy();
}

COMPONENT(CoinEffectController)
