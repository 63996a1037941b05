#include "game/screens/ads/house/base_popup.h"

#include "game/core/brisk_debug.h"
#include "platform/ui/fading_group.h"

PopupManagerKelp* PopupManagerKelp::CreateSingleton() {
    return Instantiate("UI/Ads/House/PopupManager")->Get<PopupManagerKelp>();
}

void PopupManagerKelp::OnCreate() {
    TSingleton::OnCreate();
    defaultSortingOrder = canvas->order;
    GetNode()->KeepAcrossScenes();
}

BasePopup* PopupManagerKelp::CreatePopup(const std::type_info& type) {
    for (const PrefabPath& path : templates) {
        const Prefab* prefab = Prefab::Load(path);
        if (prefab && prefab->Has(type)) return prefab->Instantiate(parent)->Get<BasePopup>();
    }
    LogError(std::string("no template for the popup type ") + type.name());
    return nullptr;
}

bool PopupManagerKelp::SequenceHidePopup() {
    BasePopup* top = Top();
    if (top) top->Hide();
    return top != nullptr;
}

BasePopup* PopupManagerKelp::Top() const {
    auto top = std::find_if(popupStacks.rbegin(), popupStacks.rend(),
                            [](const Ref<BasePopup>& popup) { return popup && popup->IsShowed(); });
    return top == popupStacks.rend() ? nullptr : top->Get();
}

void PopupManagerKelp::MoveToTop(BasePopup& popup) {
    Remove(popup);
    popupStacks.push_back(&popup);
    popup.ChangeSortOrder(static_cast<int>(parent->ChildCount()) - 1);
    ChangeTransparentOrder();
}

void PopupManagerKelp::Remove(const BasePopup& popup) {
    std::erase_if(popupStacks, [&](const Ref<BasePopup>& entry) { return !entry || entry.Get() == &popup; });
}

void PopupManagerKelp::ChangeTransparentOrder() {
    const BasePopup* top = Top();
    if (!top || !usingDefaultTransparent) return transparent->Hide();
    Node* dimmer = transparent->GetNode();
    dimmer->SetSiblingIndex(SIZE_MAX);   // out of the way, so that the popup's index doesn't count it
    dimmer->SetSiblingIndex(top->GetNode()->SiblingIndex());
    if (transparent->IsClosing()) dimmer->SetActive(false);
    dimmer->SetActive(true);
}

COMPONENT(PopupManagerKelp)

void BasePopup::OnCreate() {
    animator = GetNode()->Get<Animator>();
    if (ClipLength(showAnimationClip) > 0 && ClipLength(hideAnimationClip) > 0) return;
    BriskDebug::Instance().LogMessage(
        "Chưa gán Animator hoặc showAnimationClip, hideAnimationClip  cho popup " + std::string(ClassName()), true);
}

void BasePopup::Show(ShowOptions options) {
    if (state != State::Created) return Reshow();
    showCompletedCallback = std::move(options.onShown);
    hideCompletedCallback = std::move(options.onHidden);
    PopupManagerKelp& manager = PopupManagerKelp::Instance();
    float delay = 0;   // lets the replaced popups finish hiding
    if (!options.overlay) {
        for (const Ref<BasePopup>& other : std::exchange(manager.popupStacks, {})) {
            if (!other) continue;
            delay += other->ClipLength(hideAnimationClip);
            other->Hide();
        }
    }
    state = State::Shown;
    manager.MoveToTop(*this);
    animation = StartCoroutine(AnimateShow(delay));
}

void BasePopup::Reshow() {
    if (!IsShowed()) return;
    PopupManagerKelp::Instance().MoveToTop(*this);
    animation.Stop();
    animation = StartCoroutine(AnimateShow(0));
}

Coroutine BasePopup::AnimateShow(float delay) {
    if (delay > 0) co_await RealSeconds(delay);
    co_await PlayClip(showAnimationClip);
    SetOpaque(true);
    if (showCompletedCallback) showCompletedCallback();
}

void BasePopup::SetOpaque(bool isOpaque) const {
    if (isFullScreen) PopupManagerKelp::Instance().canvas->isOpaque = isOpaque;
}

Coroutine BasePopup::PlayClip(std::string clip) {
    SetOpaque(false);
    const float length = ClipLength(clip);
    if (length <= 0) co_return;
    animator->Play(clip);
    co_await RealSeconds(length);
}

void BasePopup::ChangeSortOrder(int newSortOrder) {
    if (newSortOrder >= 0) GetNode()->SetSiblingIndex(static_cast<size_t>(newSortOrder));
}

bool BasePopup::OnBack() { return PopupManagerKelp::Instance().SequenceHidePopup(); }

void BasePopup::Hide(std::function<void()> onHidden) {
    hideCompletedCallback = std::move(onHidden);
    Hide();
}

void BasePopup::Hide() {
    if (!IsShowed()) return;
    state = State::Hiding;
    GetNode()->GetOrAdd<FadingGroup>()->interactable = false;
    PopupManagerKelp::Instance().ChangeTransparentOrder();
    animation.Stop();
    animation = StartCoroutine(AnimateHide());
}

Coroutine BasePopup::AnimateHide() {
    co_await PlayClip(hideAnimationClip);
    PopupManagerKelp& manager = PopupManagerKelp::Instance();
    manager.Remove(*this);
    GetNode()->Destroy();
    if (hideCompletedCallback) hideCompletedCallback();
    manager.ResetOrder();
}
