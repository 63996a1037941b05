#pragma once

#include <typeinfo>

#include "game/core/singleton.h"
#include "game/ui/base_layer.h"

// The stack of a scene's screens and popups, at most one of each class. The layers are children of this node, ordered
// between the background that dims everything behind the top layer and the navigator.
class LayerManager : public SceneSingleton<LayerManager> {
public:
    // Returns the layer of that class, instantiating the prefab in UI/Layers that has it on its root if needed. Logs an
    // error and returns null if there is no such prefab.
    template <class Type>
    static Type* CreateLayer() {
        return Instance() ? static_cast<Type*>(Instance()->CreateInstanceLayer(typeid(Type))) : nullptr;
    }
    template <class Type>
    Type* GetInsLayer() const {
        return static_cast<Type*>(Find(typeid(Type)));
    }
    template <class Type>
    bool CheckIsExis() const {
        return Find(typeid(Type)) != nullptr;
    }
    // Closes the layer. Closing a full screen shows the one below it again.
    template <class Type>
    void RemoveLayer() {
        RemoveLayer(Find(typeid(Type)));
    }
    void RemoveLayer(BaseLayer* layer);

    void SetSiblingBackGround(size_t index);
    void SetSiblingNavigator(size_t index);
    BaseLayer* Top() const { return refStackLayer.empty() ? nullptr : refStackLayer.back().Get(); }
    const std::vector<Ref<BaseLayer>>& Stack() const { return refStackLayer; }

    bool isPopupDue = false;   // one opens by itself in a moment, so no lesson begins

    int StartOrder() const override { return -10; }
    void Update() override;

private:
    friend class BaseLayer;
    BaseLayer* CreateInstanceLayer(const std::type_info& type);
    BaseLayer* Find(const std::type_info& type) const;
    void Push(BaseLayer& layer);
    void SortElementToTopStack(BaseLayer& layer);
    void SortElementSiblingIndex(LAYER_TYPE layer_type);
    void Renumber();
    void DispatchBack();
    void ShowTouchEffect();

    std::vector<Ref<BaseLayer>> refStackLayer;
    std::vector<PrefabPath> listPrefabLayer;   // layer prefabs outside UI/Layers; searched first
    Optional<Node*> bg_transparent;
    Optional<Node*> layerNavi;
    Ref<Node> touchScreen;   // the ripple effect at a touch
    PROPERTIES(SceneSingleton, listPrefabLayer, bg_transparent, layerNavi)
};
