#pragma once

#include "game/core/singleton.h"
#include "game/ui/layer_manager.h"

// A layer with a global instance: QuitPopup::OpenPopup().
template <class Type>
class SingletonLayer : public SceneSingleton<Type, BaseLayer> {
public:
    // Creates the layer if needed. Returns null if the scene has no such layer.
    static Type* GetInstance() {
        if (!instance) instance = LayerManager::CreateLayer<Type>();
        return instance;
    }
    // Shows the layer above everything. Returns null like GetInstance.
    static Type* OpenPopup() {
        Type* layer = GetInstance();
        if (layer) layer->Show(LAYER_TYPE::POPUP);
        return layer;
    }
    static bool IsOpen() { return instance && instance->GetNode()->IsActiveInHierarchy(); }
    // Closes the layer if it exists.
    static void Close() {
        if (instance && LayerManager::Instance()) LayerManager::Instance()->RemoveLayer(instance);
    }

private:
    using SceneSingleton<Type, BaseLayer>::instance;
    PROPERTIES(BaseLayer)
};
