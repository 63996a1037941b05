#pragma once

#include "game/core/singleton.h"
#include "game/ui/back_handler.h"
#include "platform/animation/animator.h"
#include "platform/graphics/group.h"
#include "platform/ui/popup_transition.h"

// The house ads have a popup stack of their own, apart from the LayerManager's: it lies above every screen and
// outlives scenes.

class BasePopup;

// Creates these popups, keeps their stack and puts the dimmer under the top one.
class PopupManagerKelp : public TSingleton<PopupManagerKelp> {
public:
    static PopupManagerKelp* CreateSingleton();

    // Instantiates the first template of that class. Logs an error and returns null if there is none.
    template <class Type>
    Type* CheckInstancePopupPrebab() {
        return static_cast<Type*>(CreatePopup(typeid(Type)));
    }
    // Hides the top popup, and returns whether there was one.
    bool SequenceHidePopup();
    BasePopup* Top() const;   // the frontmost one that is shown, or null

    // The canvas's drawing order. It is reset whenever a popup has closed.
    void SetSortingOrder(int order) { canvas->order = order; }
    void ResetOrder() { SetSortingOrder(defaultSortingOrder); }

    void OnCreate() override;

private:
    friend class BasePopup;
    BasePopup* CreatePopup(const std::type_info& type);
    void MoveToTop(BasePopup& popup);
    void Remove(const BasePopup& popup);
    void ChangeTransparentOrder();

    std::vector<Ref<BasePopup>> popupStacks;   // the top one is last
    int defaultSortingOrder = 0;

    Canvas* canvas = nullptr;
    Node* parent = nullptr;                   // of the popups and the dimmer
    PopupTransition* transparent = nullptr;   // the dimmer
    bool usingDefaultTransparent = true;
    std::vector<PrefabPath> templates;
    PROPERTIES(TSingleton, canvas, parent, transparent, usingDefaultTransparent, templates)
};

// A popup that plays a clip when it is shown and another when it is hidden, and then destroys itself.
class BasePopup : public Component, public BackHandler {
public:
    bool IsShowed() const { return state == State::Shown; }
    bool IsHiding() const { return state == State::Hiding; }

    // Plays the show clip again and brings the popup to the top.
    void Reshow();
    // Does nothing unless the popup is shown.
    virtual void Hide();
    void Hide(std::function<void()> onHidden);
    void OnCloseClick() { Hide(); }

    // The popup's place in the drawing order. ChangeSortOrder ignores -1.
    int SortOrder() const { return static_cast<int>(GetNode()->SiblingIndex()); }
    void ChangeSortOrder(int newSortOrder);

    void OnCreate() override;
    bool OnBack() override;

protected:
    struct ShowOptions {
        bool overlay = true;   // false: replaces the popups on screen
        std::function<void()> onShown, onHidden;
    };
    // A popup that is already shown keeps its first callbacks.
    void Show(ShowOptions options);

private:
    enum class State : uint8_t { Created, Shown, Hiding };

    float ClipLength(const std::string& clip) const { return animator ? animator->Length(clip) : 0; }
    void SetOpaque(bool isOpaque) const;
    Coroutine PlayClip(std::string clip);
    Coroutine AnimateShow(float delay);
    Coroutine AnimateHide();

    State state = State::Created;
    Animator* animator = nullptr;
    CoroutineHandle animation;
    std::function<void()> showCompletedCallback, hideCompletedCallback;

    std::string showAnimationClip = "Show", hideAnimationClip = "Hide";   // of the node's animator
    bool isFullScreen = false;   // the game behind it isn't drawn, which frees its textures
    METHODS(OnCloseClick)
    PROPERTIES(Component, showAnimationClip, hideAnimationClip, isFullScreen)
};

// A popup class with one instance, made from the manager's template on first use and again after it was hidden.
template <class Type, class Base = BasePopup>
class SingletonPopup : public Base {
public:
    // Null if the manager has no template of this class. A popup that is playing its hide clip no longer counts.
    static Type* Instance() {
        if (instance && !instance->IsHiding()) return instance;
        return PopupManagerKelp::Instance().CheckInstancePopupPrebab<Type>();
    }

    void OnCreate() override {
        instance = static_cast<Type*>(this);
        Base::OnCreate();
    }

private:
    static inline Ref<Type> instance;
    PROPERTIES(Base)
};
