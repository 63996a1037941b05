#pragma once

#include "game/ui/layer_manager.h"

// A layer that is remembered, so that anybody can reach it: SettingLayer::GetInstance()->Show(LAYER_TYPE::POPUP).
template <class Type>
class SingletonLayer : public BaseLayer {
public:
    // None when the scene has no such layer.
    static Type* GetInstance() {
        if (!instance) instance = LayerManager::CreateLayer<Type>();
        return instance;
    }
    static bool IsOpen() { return instance && instance->GetNode()->IsLive(); }
    // Closes it, if it is there.
    static void Close() {
        if (instance && LayerManager::HasInstance()) LayerManager::Instance().RemoveLayer(instance);
    }

    void Created() override {
        instance = static_cast<Type*>(this);
        BaseLayer::Created();
    }

private:
    static inline Ref<Type> instance;
    AUTHORED(BaseLayer)
};
