#pragma once

#include "game/ui/layer_manager.h"

// A layer with a global instance: SettingLayer::GetInstance()->Show(LAYER_TYPE::POPUP).
template <class Type>
class SingletonLayer : public BaseLayer {
public:
    // Creates the layer if needed. Returns null if the scene has no such layer.
    static Type* GetInstance() {
        if (!instance) instance = LayerManager::CreateLayer<Type>();
        return instance;
    }
    static bool IsOpen() { return instance && instance->GetNode()->IsActiveInHierarchy(); }
    // Closes the layer if it exists.
    static void Close() {
        if (instance && LayerManager::HasInstance()) LayerManager::Instance().RemoveLayer(instance);
    }

    void OnCreate() override {
        instance = static_cast<Type*>(this);
        BaseLayer::OnCreate();
    }

private:
    static inline Ref<Type> instance;
    PROPERTIES(BaseLayer)
};
