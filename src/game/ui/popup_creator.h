#pragma once

#include "game/core/singleton.h"
#include "platform/scene/prefab.h"
#include "platform/scene/scene.h"
#include "platform/ui/popup_transition.h"

// Base of the Create... classes, which each open one prefab on top of the scene's canvas, outside the layer stack.
template <class Type>
class PopupCreator : public CreateInstance<Type> {
public:
    bool IsOpen() const { return this->m_Transf != nullptr; }
    // Plays the popup's closing transition, if it has one.
    void CloseBoard() {
        Node* popup = std::exchange(this->m_Transf, nullptr);
        if (!popup) return;
        if (auto* transition = popup->Get<PopupTransition>()) transition->Remove();
        else popup->Destroy();
    }

protected:
    // Replaces the popup that this class opened before, and returns the new one's root component. The parent defaults
    // to the canvas.
    template <class Root = Component>
    Root* Open(std::string_view prefabPath, Node* parent = nullptr) {
        if (this->m_Transf) this->m_Transf->Destroy();
        Node* popup = Instantiate(prefabPath, parent ? parent : Scene::Find("UICanvas"));
        this->m_Transf = popup;
        return popup ? popup->Get<Root>() : nullptr;
    }
};
