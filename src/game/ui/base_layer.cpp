#include "game/core/event_dispatcher.h"
#include "game/core/out_game_sound.h"
#include "game/ui/layer_manager.h"
#include "game/ui/ui_tweens.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/layout.h"
#include "platform/ui/popup_transition.h"

void BaseLayer::OnCreate() {
    if (LayerManager::Instance()) LayerManager::Instance()->Push(*this);
    else LogError(GetNode()->name + " needs a LayerManager in its scene");
}

void BaseLayer::OnTouchEnd(const Finger&) { PostEvent(EventID::NOTI_HIDE_TOOL_TIP); }

void BaseLayer::PlayClick() {
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClickButton();
}

void BaseLayer::Show(LAYER_TYPE type) {
    if (!LayerManager::Instance()) return;
    layer_type = type;
    if (type == LAYER_TYPE::POPUP) {
        FadeIn();
        GetNode()->SetSiblingIndex(SIZE_MAX);
        return;
    }
    LayerManager::Instance()->SortElementToTopStack(*this);
    LayerManager::Instance()->SortElementSiblingIndex(type);
}

// Uses real time, because popups open over a paused battle.
void BaseLayer::FadeIn() {
    if (GetNode()->Get<PopupTransition>()) return GetNode()->SetActive(true);   // plays its own transition
    // The first screen of a scene replaces no other, so it is there at once.
    if (Time::Now() < 2 * Time::frame) return GetNode()->SetActive(true);
    constexpr float duration = 0.18f, slide = 40;   // s, canvas units
    GetNode()->SetActive(true);
    FadeInGroup(GetNode()->GetOrAdd<FadingGroup>(), duration);
    Layout* layout = GetNode()->Get<Layout>();
    if (!layout || layer_type == LAYER_TYPE::POPUP) return;
    TweenValue(layout, slide, 0, duration, [layout](float x) { layout->SetOffset({x, 0}); }, {.realTime = true});
}
