#include "game/ui/layer_manager.h"

#include "platform/base/log.h"
#include "platform/input/keys.h"
#include "platform/ui/opening.h"

void LayerManager::Created() { instance = this; }

BaseLayer* LayerManager::CreateInstanceLayer(const std::type_info& type) {
    if (BaseLayer* found = Find(type)) return found;
    for (const std::string& path : listPrefabLayer) {
        const Template* made = Template::Load(path);
        if (made && made->Has(type)) return made->Copy(GetNode())->Get<BaseLayer>();
    }
    LogFault("No template of " + GetNode()->name + " makes a layer of that kind: " + type.name());
    return nullptr;
}

BaseLayer* LayerManager::Find(const std::type_info& type) const {
    for (BaseLayer* layer : refStackLayer) {
        if (layer && typeid(*layer) == type) return layer;
    }
    return nullptr;
}

void LayerManager::Push(BaseLayer& layer) {
    refStackLayer.push_back(&layer);
    Renumber();
}

// Layers that were destroyed by others leave the stack by the way.
void LayerManager::Renumber() {
    std::erase_if(refStackLayer, [](const Ref<BaseLayer>& layer) { return !layer; });
    for (size_t index = 0; index < refStackLayer.size(); ++index)
        refStackLayer[index]->m_SortOder = static_cast<int>(index);
}

void LayerManager::RemoveLayer(BaseLayer* layer) {
    if (!layer) return;
    bool wasPopup = layer->layer_type == LAYER_TYPE::POPUP;
    // The layer has gone at once, its picture takes a moment.
    if (auto* opening = layer->GetNode()->Get<Opening>(); opening && opening->IsLive()) {
        opening->Remove();
        layer->Destroy();
    } else {
        layer->GetNode()->Destroy();
    }
    Renumber();
    // What lay below a popup was never hidden.
    if (BaseLayer* top = Top(); top && !wasPopup) SortElementSiblingIndex(top->layer_type);
}

void LayerManager::SortElementToTopStack(BaseLayer& layer) {
    std::erase_if(refStackLayer, [&](const Ref<BaseLayer>& other) { return other.Get() == &layer; });
    refStackLayer.push_back(&layer);
    Renumber();
}

void LayerManager::SortElementSiblingIndex(LAYER_TYPE layer_type) {
    std::vector<Ref<BaseLayer>> stack = refStackLayer;   // showing and hiding may open others
    size_t top = stack.size() - 1;
    for (size_t index = 0; index < top; ++index) {
        if (!stack[index]) continue;
        stack[index]->GetNode()->SetSiblingIndex(index);
        stack[index]->GetNode()->SetActive(false);
    }
    if (stack[top]) stack[top]->FadeIn();
    SetSiblingBackGround(top);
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

void LayerManager::Frame() {
    if (Keys::WasPressed(Key::Back)) AnswerBack();
    ShowTouch();
}

// What stands later in the tree is drawn in front.
void LayerManager::AnswerBack() {
    std::vector<AnswersBack*> all = Stage::FindAll<AnswersBack>();
    if (std::any_of(all.rbegin(), all.rend(), [](AnswersBack* one) { return one->Back(); })) Keys::UseUp();
}

void LayerManager::ShowTouch() {
    const std::vector<Finger>& fingers = Touch::Fingers();
    if (fingers.empty() || !fingers[0].isNew || !Top()) return;
    Node* canvas = Stage::Find("UICanvas");
    if (!touchScreen) touchScreen = Copy("UI/TouchScreen", canvas);
    if (!touchScreen) return;
    touchScreen->SetActive(false);   // begins anew
    touchScreen->SetPosition(fingers[0].place);
    touchScreen->SetSiblingIndex(SIZE_MAX);
    touchScreen->SetActive(true);
}
COMPONENT(LayerManager)
