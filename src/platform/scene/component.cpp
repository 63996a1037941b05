/*
 * Registers component classes by name and drives each component's life cycle. Activation runs
 * through UpdateActiveState, which creates the component on first need and then keeps its hooks
 * and enabled state in step with the node. Destroy only marks the component, stops its pending
 * work and queues it with the scene.
 */
#include "platform/scene/component.h"

#include <algorithm>

#include "platform/base/log.h"
#include "platform/scene/scene.h"
#include "platform/scene/tween.h"

namespace engine {

namespace {

// Built on first use, because the static ComponentClass objects of other source files register in
// no fixed order.
std::vector<const ComponentClass*>& Classes() {
    static std::vector<const ComponentClass*> classes;
    return classes;
}

}   // namespace

ComponentClass::ComponentClass(std::string name, std::unique_ptr<Component> (*create)(), const std::type_info& type)
    : name(std::move(name)), create(create), type(type) {
    Classes().push_back(this);
}

const ComponentClass* ComponentClass::Find(std::string_view name) {
    // Sorted once, on the first call, so classes registered after that are not found.
    static const std::vector<const ComponentClass*> sorted = [] {
        std::vector<const ComponentClass*> all = All();
        auto isSame = [](const ComponentClass* a, const ComponentClass* b) { return a->name == b->name; };
        auto duplicate = std::adjacent_find(all.begin(), all.end(), isSame);
        if (duplicate != all.end()) LogError("duplicate component class name: " + (*duplicate)->name);
        return all;
    }();
    auto found = std::lower_bound(
        sorted.begin(), sorted.end(), name,
        [](const ComponentClass* componentClass, std::string_view name) { return componentClass->name < name; });
    // lower_bound gives the first name not less than the one sought, which may be a different
    // name.
    return found != sorted.end() && (*found)->name == name ? *found : nullptr;
}

std::vector<const ComponentClass*> ComponentClass::All() {
    std::vector<const ComponentClass*> sorted = Classes();
    std::sort(sorted.begin(), sorted.end(), [](auto* first, auto* second) { return first->name < second->name; });
    return sorted;
}

std::string_view Component::ClassName() const {
    for (const ComponentClass* componentClass : Classes()) {
        if (componentClass->type == typeid(*this)) return componentClass->name;
    }
    return typeid(*this).name();
}

void Component::SetEnabled(bool value) {
    if (value && pendingDestroy) return;
    enabled = value;
    if (node) UpdateActiveState();
}

void Component::Create() {
    // The flag is set before OnCreate runs, so a nested call can't run it twice.
    if (!std::exchange(created, true)) OnCreate();
}

void Component::NotifyDestroy() {
    // A component that never got OnCreate gets no OnDestroy either.
    if (created && !std::exchange(destroyed, true)) OnDestroy();
}

void Component::UpdateActiveState() {
    // Comes before the enabled check, so a disabled component on an active node still gets
    // OnCreate.
    if (node->activeInHierarchy) Create();
    bool shouldBeActive = enabled && node->activeInHierarchy;
    if (shouldBeActive == activeAndEnabled) return;
    // Stored before the callbacks, so that a SetEnabled call inside them compares with the new
    // state.
    activeAndEnabled = shouldBeActive;
    if (activeAndEnabled) {
        Scene::RegisterHooks(*this);
        OnEnable();
    } else {
        Scene::UnregisterHooks(*this);
        OnDisable();
    }
}

void Component::Destroy() {
    if (pendingDestroy) return;
    pendingDestroy = true;
    StopCoroutines();
    CancelCalls();
    Tweens::StopAll(*this);
    InvalidateRefs();
    Scene::QueueDestroy(*this);
}

bool Component::IsPendingDestroy() const { return pendingDestroy || (node && node->pendingDestroy); }

bool Component::Call(std::string_view, const Json&) { return false; }

}   // namespace engine
