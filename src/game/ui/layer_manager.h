#pragma once

#include <typeinfo>

#include "game/ui/base_layer.h"

// The screens and popups of a scene, one of each class, from the bottom to the top. It stands on the node whose children
// they are, between the background that dims what lies behind the top one and the navigator.
class LayerManager : public Component {
public:
    static LayerManager& Instance() { return *instance; }
    static bool HasInstance() { return instance != nullptr; }

    // The layer of that class, made from its template if there is none; none, with a line in the log, without one.
    template <class Type>
    static Type* CreateLayer() {
        return instance ? static_cast<Type*>(instance->CreateInstanceLayer(typeid(Type))) : nullptr;
    }
    template <class Type>
    Type* GetInsLayer() const {
        return static_cast<Type*>(Find(typeid(Type)));
    }
    template <class Type>
    bool CheckIsExis() const {
        return Find(typeid(Type)) != nullptr;
    }
    // Closes it. Below a full screen the next one comes up again.
    template <class Type>
    void RemoveLayer() {
        RemoveLayer(Find(typeid(Type)));
    }
    void RemoveLayer(BaseLayer* layer);

    void SetSiblingBackGround(size_t index);
    void SetSiblingNavigator(size_t index);
    BaseLayer* Top() const { return refStackLayer.empty() ? nullptr : refStackLayer.back().Get(); }
    const std::vector<Ref<BaseLayer>>& Stack() const { return refStackLayer; }

    void Created() override;
    int StartOrder() const override { return -10; }
    void Frame() override;

private:
    friend class BaseLayer;
    BaseLayer* CreateInstanceLayer(const std::type_info& type);
    BaseLayer* Find(const std::type_info& type) const;
    void Push(BaseLayer& layer);
    void SortElementToTopStack(BaseLayer& layer);
    void SortElementSiblingIndex(LAYER_TYPE layer_type);
    void Renumber();
    void AnswerBack();
    void ShowTouch();

    static inline Ref<LayerManager> instance;
    std::vector<Ref<BaseLayer>> refStackLayer;
    std::vector<std::string> listPrefabLayer;   // templates, one for each class of layer
    Node* bg_transparent = nullptr;
    Node* layerNavi = nullptr;
    Ref<Node> touchScreen;   // the ripple where a finger goes down
    AUTHORED(Component, listPrefabLayer, bg_transparent, layerNavi)
};
