#include "game/screens/rewards/gift_item.h"

#include "game/ui/ui_tweens.h"
#include "platform/ui/fading_group.h"

namespace {

constexpr float firstDelay = 0.5f, delayStep = 0.25f, turnTime = 0.33f, riseTime = 1;   // s
constexpr float riseHeight = 100;                                                       // canvas units

}   // namespace

std::vector<GiftItem*> GiftItem::Deal(Node& container, std::span<const UIReward> gifts) {
    std::vector<GiftItem*> items;
    for (const UIReward& gift : gifts) {
        auto* item = Instantiate("UI/Menu/GiftItem", &container)->Get<GiftItem>();
        item->SetInfo(gift.itemReward, static_cast<int>(gift.sumReward));
        item->SetDelay(firstDelay + delayStep * static_cast<float>(items.size()));
        items.push_back(item);
    }
    return items;
}

void GiftItem::SetDelay(float seconds) {
    ActiveBox(false);
    changeSpineAnim->onTracks = [this] { StartCoroutine(Reveal()); };
    changeSpineAnim->ChangeTrackDelay(0, seconds);
    changeSpineAnim->BuildAnim();
}

Coroutine GiftItem::Reveal() {
    co_await TweenLocalScale(questionMark, Vec2{0, 1}, turnTime, {.ease = Ease::InBack});
    ActiveBox(true);
    Pop(cell->GetNode(), Vec2{0, 1}, turnTime);
}

void GiftItem::ActiveBox(bool isRevealed) {
    questionMark->SetActive(!isRevealed);
    cell->GetNode()->SetActive(isRevealed);
}

void GiftItem::DoGetAnim() {
    changeSpineAnim->StopCoroutines();
    StopCoroutines();
    ActiveBox(true);
    Node* gift = cell->GetNode()->Parent();
    TweenLocalY(gift, gift->LocalPosition().y + riseHeight, riseTime);
    FadeTo(gift->Get<FadingGroup>(), 0, riseTime);
}

COMPONENT(GiftItem)
