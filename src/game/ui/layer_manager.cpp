/*
 * Keeps the stack of layers and turns it into what is visible. A layer is looked up by its exact
 * class and instantiated from a prefab if the stack has none; the last entry of the stack is the
 * top one. Changes to the stack end in Renumber, which drops dead references and rewrites the sort
 * orders, while SortElementSiblingIndex hides the lower layers and places the background and the
 * navigator. Update handles the back key and the touch effect.
 */
#include "game/ui/layer_manager.h"

#include "platform/base/log.h"
#include "platform/input/keys.h"
#include "platform/io/resources.h"
#include "platform/ui/popup_transition.h"

namespace {

const std::vector<PrefabPath>& LayerPrefabPaths() {
    // The folder is listed once, on first use, and the result is kept for the rest of the run.
    static const std::vector<PrefabPath> paths = [] {
        std::vector<PrefabPath> found;
        for (const std::string& file : ListResources("UI/Layers")) {
            if (file.ends_with(".json")) found.push_back(file.substr(0, file.rfind('.')));
        }
        return found;
    }();
    return paths;
}

const Prefab* FindPrefab(const std::vector<PrefabPath>& paths, const std::type_info& type) {
    for (const std::string& path : paths) {
        // Prefabs are loaded one after another until one has the type, so the order of the paths
        // decides if several do.
        const Prefab* prefab = Prefab::Load(path);
        if (prefab && prefab->Has(type)) return prefab;
    }
    return nullptr;
}

}   // namespace

BaseLayer* LayerManager::CreateInstanceLayer(const std::type_info& type) {
    if (BaseLayer* found = Find(type)) return found;
    const Prefab* prefab = FindPrefab(listPrefabLayer, type);
    if (!prefab) prefab = FindPrefab(LayerPrefabPaths(), type);
    if (prefab) return prefab->Instantiate(GetNode())->Get<BaseLayer>();
    LogError(GetNode()->name + " has no prefab for the layer type " + type.name());
    return nullptr;
}

BaseLayer* LayerManager::Find(const std::type_info& type) const {
    for (BaseLayer* layer : refStackLayer) {
        // The comparison is exact: a layer of a derived class isn't found under its base class.
        // Entries may be null if their layer was destroyed elsewhere.
        if (layer && typeid(*layer) == type) return layer;
    }
    return nullptr;
}

void LayerManager::Push(BaseLayer& layer) {
    refStackLayer.push_back(&layer);
    Renumber();
}

// Also removes layers that were destroyed elsewhere.
void LayerManager::Renumber() {
    std::erase_if(refStackLayer, [](const Ref<BaseLayer>& layer) { return !layer; });
    for (size_t index = 0; index < refStackLayer.size(); ++index)
        refStackLayer[index]->m_SortOder = static_cast<int>(index);
}

void LayerManager::RemoveLayer(BaseLayer* layer) {
    if (!layer) return;
    // Read now, because the layer may be gone by the time it is needed below.
    bool wasPopup = layer->layer_type == LAYER_TYPE::POPUP;
    // The layer is removed at once; its node stays until the closing transition ends.
    if (auto* opening = layer->GetNode()->Get<PopupTransition>(); opening && opening->IsActiveAndEnabled()) {
        opening->Remove();
        layer->Destroy();
    } else {
        layer->GetNode()->Destroy();
    }
    // Drops the reference to the layer just destroyed, so that Top() below returns the one
    // underneath.
    Renumber();
    // The layers below a popup were never hidden.
    if (BaseLayer* top = Top(); top && !wasPopup) SortElementSiblingIndex(top->layer_type);
}

void LayerManager::SortElementToTopStack(BaseLayer& layer) {
    // Taken out first, so that a layer already in the stack moves to the top instead of appearing
    // twice.
    std::erase_if(refStackLayer, [&](const Ref<BaseLayer>& other) { return other.Get() == &layer; });
    refStackLayer.push_back(&layer);
    Renumber();
}

void LayerManager::SortElementSiblingIndex(LAYER_TYPE layer_type) {
    std::vector<Ref<BaseLayer>> stack = refStackLayer;   // a copy: showing and hiding may open other layers
    // The stack must hold at least one layer here, since the top index is its size minus one.
    size_t top = stack.size() - 1;
    for (size_t index = 0; index < top; ++index) {
        if (!stack[index]) continue;
        stack[index]->GetNode()->SetSiblingIndex(index);
        stack[index]->GetNode()->SetActive(false);
    }
    if (stack[top]) stack[top]->FadeIn();
    SetSiblingBackGround(top);
    // With three layers, top is 2: the lower ones get 0 and 1 and the background 2. A layer below
    // the navigator then gets 3 and the navigator 4; otherwise the navigator gets 3, and the top
    // layer is given no index.
    if (layer_type == LAYER_TYPE::BELOW_NAVIGATOR) {
        if (stack[top]) stack[top]->GetNode()->SetSiblingIndex(top + 1);
        SetSiblingNavigator(top + 2);
    } else {
        SetSiblingNavigator(top + 1);
    }
}

void LayerManager::SetSiblingBackGround(size_t index) {
    if (bg_transparent) bg_transparent->SetSiblingIndex(index);
}

void LayerManager::SetSiblingNavigator(size_t index) {
    if (layerNavi) layerNavi->SetSiblingIndex(index);
}

void LayerManager::Update() {
    if (Keys::WasPressed(Key::Back)) DispatchBack();
    ShowTouchEffect();
}

// Later nodes in the tree are drawn in front, so they are asked first.
void LayerManager::DispatchBack() {
    std::vector<BackHandler*> handlers = Scene::FindAll<BackHandler>();
    // Stops at the first handler that returns true, so one press closes one thing. The key is
    // consumed only if somebody took it.
    if (std::any_of(handlers.rbegin(), handlers.rend(), [](BackHandler* handler) { return handler->OnBack(); }))
        Keys::Consume();
}

void LayerManager::ShowTouchEffect() {
    const std::vector<Finger>& fingers = Touch::Fingers();
    // Reacts to the first finger only, in the frame it goes down, and only while there is a layer.
    if (fingers.empty() || !fingers[0].isNew || !Top()) return;
    Node* canvas = Scene::Find("UICanvas");
    // Created once and then reused; the reference becomes empty if the node is destroyed, and the
    // next touch makes a new one.
    if (!touchScreen) touchScreen = Instantiate("UI/TouchScreen", canvas);
    if (!touchScreen) return;
    touchScreen->SetActive(false);   // restarts the effect
    touchScreen->SetWorldPosition(fingers[0].position);
    touchScreen->SetSiblingIndex(SIZE_MAX);
    touchScreen->SetActive(true);
}
COMPONENT(LayerManager)
