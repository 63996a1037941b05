/*
 * Runs the game in fixed frames over two node trees, one emptied at each scene change and one that
 * persists. AdvanceFrame moves the clocks, runs the physics steps that now fit, calls the
 * per-frame hooks, and ends with destruction and a requested scene change. RegisterHooks puts a
 * component in the hook lists and, if new, in the queue that StartPending empties; UnregisterHooks
 * takes it out of the lists. Draw belongs after AdvanceFrame, because it blends by the time the
 * steps left over, and EndFrame belongs after Draw.
 */
#include "platform/scene/scene.h"

#include "platform/audio/mixer.h"
#include "platform/base/log.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/page_cache.h"
#include "platform/graphics/renderer.h"
#include "platform/input/touch.h"
#include "platform/io/preferences.h"
#include "platform/scene/delayed_calls.h"
#include "platform/scene/scene_listener.h"
#include "platform/scene/tween.h"
#include "platform/ui/layout.h"

namespace engine {

namespace {

// The components that override a hook, in the order in which they were enabled. Removed entries are null until the list
// is compacted.
struct HookList {
    std::vector<Component*> components;
    size_t holes = 0;
};

struct State {
    std::string sceneName, nextScene;
    HookList hookLists[hookCount];
    std::vector<Ref<Component>> toStart;
    std::vector<Node*> nodesToDestroy;
    std::vector<Component*> componentsToDestroy;

    // Game clock, unscaled clock, end of the latest physics step on the game clock, and the game
    // clock's reading when the scene began.
    double ticks = 0, realTicks = 0, stepTicks = 0, sceneStartTicks = 0;
    float scale = 1;
    int64_t frames = 0;
    bool inStep = false;
    uint32_t step = 0;
    std::vector<Ref<Node>> moved;   // in the latest physics step
};

State state;

void NotifySceneListeners(void (SceneListener::*event)()) {
    for (SceneListener* listener : Scene::PersistentRoot()->GetAllInChildren<SceneListener>(Node::Filter::Active))
        (listener->*event)();
}

}   // namespace

// Time

double Time::Now() { return (state.ticks - state.sceneStartTicks) / ticksPerSecond; }
double Time::RealNow() { return state.realTicks / ticksPerSecond; }
// Inside a physics step the length is fixed, whatever the scale: slow motion runs fewer steps, not
// shorter ones. This step is Time's own, not state.step.
float Time::Delta() { return state.inStep ? step : frame * state.scale; }
float Time::RealDelta() { return frame; }
int64_t Time::FrameCount() { return state.frames; }
float Time::Scale() { return state.scale; }
void Time::SetScale(float scale) { state.scale = std::max(scale, 0.0f); }
// stepTicks moves along with ticks, so the gap between them stays and the skipped time brings no
// burst of physics steps. sceneStartTicks stays put, so Now() does count it.
void Time::Skip(double seconds) {
    for (double* ticks : {&state.ticks, &state.realTicks, &state.stepTicks}) *ticks += seconds * ticksPerSecond;
}
double Time::Ticks() { return state.ticks; }
double Time::RealTicks() { return state.realTicks; }

// Frame loop

void Scene::AdvanceFrame() {
    ++state.frames;
    state.ticks += Time::ticksPerFrame * state.scale;
    state.realTicks += Time::ticksPerFrame;

    Touch::Dispatch();
    while (state.stepTicks + Time::ticksPerStep <= state.ticks) Step();
    // Needed besides the call in Step: a frame may run no step, and RunHook passes over components
    // that have not started.
    StartPending();
    RunHook(Hook::Update, &Component::Update);
    Tweens::Advance();
    DelayedCalls::CallDue();
    Coroutines::AfterFrame();
    RunHook(Hook::AnimationUpdate, &Component::AnimationUpdate);
    RunHook(Hook::LateUpdate, &Component::LateUpdate);
    Layout::UpdateAll();
    Renderer::UpdateVisibility();
    Mixer::Instance().Advance(Time::frame);
    DestroyPending();
    if (!state.nextScene.empty()) ChangeScene();
}

void Scene::Step() {
    state.stepTicks += Time::ticksPerStep;
    ++state.step;
    state.inStep = true;
    state.moved.clear();
    StartPending();
    // What Start has placed is drawn there at once, not on the way.
    for (Node* node : state.moved) {
        if (node) node->movedInStep = 0;
    }
    state.moved.clear();
    RunHook(Hook::FixedUpdate, &Component::FixedUpdate);
    Contacts::Step();
    Coroutines::AfterStep();
    state.inStep = false;
}

// Physics steps and frames run at different rates, so nodes moved by the latest step are drawn interpolated between
// their previous and current transforms.
void Scene::Draw() {
    // The loop in AdvanceFrame leaves less than one step over, so t lies between 0 and 1. With a
    // quarter of a step left, a node that went from x = 0 to x = 8 is drawn at x = 2. The picture
    // thus trails the game clock by one step.
    float t = static_cast<float>((state.ticks - state.stepTicks) / Time::ticksPerStep);
    std::vector<std::pair<Node*, Vec2>> positions;
    std::vector<float> rotations;
    // A node must be listed at most once: a second entry would save the blended transform as the
    // real one.
    for (Node* node : state.moved) {
        if (!node || node->movedInStep != state.step) continue;
        positions.emplace_back(node, node->localPosition);
        rotations.push_back(node->localRotation);
        node->localPosition = Lerp(node->previousPosition, node->localPosition, t);
        node->localRotation = node->previousRotation + WrapAngle(node->localRotation - node->previousRotation) * t;
        node->MarkDirty();
    }
    Renderer::Draw();
    for (size_t index = 0; index < positions.size(); ++index) {
        Node* node = positions[index].first;
        node->localPosition = positions[index].second;
        node->localRotation = rotations[index];
        node->MarkDirty();
    }
}

void Scene::EndFrame() {
    Coroutines::AfterDrawing();
    Preferences::OnFrameEnd();
}

void Scene::StartPending() {
    // Start may enable more components, which then start too.
    while (!state.toStart.empty()) {
        std::vector<Ref<Component>> batch = std::exchange(state.toStart, {});
        auto order = [](const Ref<Component>& component) { return component ? component->StartOrder() : 0; };
        // Lower values start first, and equal ones keep the order of enabling: 0, -1, 0 starts the
        // second, the first, then the third.
        std::stable_sort(batch.begin(), batch.end(),
                         [&](auto& first, auto& second) { return order(first) < order(second); });
        for (Component* component : batch) {
            if (!component || !component->activeAndEnabled || component->started) continue;
            // Set before the call, so a component that is disabled and enabled again inside Start
            // isn't queued a second time.
            component->started = true;
            component->Start();
        }
    }
    Contacts::AddPending();
}

void Scene::RunHook(Hook hook, void (Component::*call)()) {
    HookList& list = state.hookLists[static_cast<size_t>(hook)];
    // Compacts once more than a quarter of the entries are null: with 8 entries, at the third
    // hole. This has to come before the loop, where shifting entries would make it skip
    // components.
    if (list.holes > list.components.size() / 4) {
        std::erase(list.components, nullptr);
        list.holes = 0;
        for (size_t index = 0; index < list.components.size(); ++index) {
            list.components[index]->hookIndices[static_cast<size_t>(hook)] = static_cast<uint32_t>(index + 1);
        }
    }
    // count is fixed up front, so components enabled during the run wait for the next one. Access
    // is by index because push_back may move the storage.
    for (size_t index = 0, count = list.components.size(); index < count; ++index) {
        Component* component = list.components[index];
        if (component && component->started && !component->pendingDestroy && !component->node->pendingDestroy)
            (component->*call)();
    }
}

void Scene::RegisterHooks(Component& component) {
    if (!component.started) state.toStart.push_back(&component);
    std::array<bool, hookCount> hooks = component.ListHooks();
    for (size_t hook = 0; hook < hookCount; ++hook) {
        if (!hooks[hook]) continue;
        state.hookLists[hook].components.push_back(&component);
        // The size after push_back is the position plus one, which leaves 0 to mean "not in the
        // list".
        component.hookIndices[hook] = static_cast<uint32_t>(state.hookLists[hook].components.size());
    }
}

// Writes null instead of erasing, so the other components' indices stay right and a RunHook in
// progress isn't shifted. A second call finds index 0 and does nothing.
void Scene::UnregisterHooks(Component& component) {
    for (size_t hook = 0; hook < hookCount; ++hook) {
        uint32_t index = std::exchange(component.hookIndices[hook], 0);
        if (index == 0) continue;
        state.hookLists[hook].components[index - 1] = nullptr;
        ++state.hookLists[hook].holes;
    }
}

void Scene::MovedInStep(Node& node) { state.moved.push_back(&node); }

bool Scene::IsInStep() { return state.inStep; }
uint32_t Scene::StepNumber() { return state.step; }

// Destruction

void Scene::QueueDestroy(Node& node) { state.nodesToDestroy.push_back(&node); }
void Scene::QueueDestroy(Component& component) { state.componentsToDestroy.push_back(&component); }

void Scene::DestroyPending() {
    // OnDisable and OnDestroy may destroy more objects, including parts of one that has already been removed, so nothing
    // is freed until both queues are empty.
    std::vector<std::unique_ptr<Object>> removed;
    while (!state.nodesToDestroy.empty() || !state.componentsToDestroy.empty()) {
        for (Component* component : std::exchange(state.componentsToDestroy, {})) {
            component->enabled = false;
            if (component->activeAndEnabled) component->UpdateActiveState();
            component->NotifyDestroy();
            removed.push_back(component->node->Remove(*component));
        }
        // If a parent and its child are both queued, only the parent is kept here, and the child
        // is reached through it.
        std::vector<Node*> nodes = std::exchange(state.nodesToDestroy, {});
        // Descendants of a destroyed node are destroyed with it.
        std::erase_if(nodes, [](Node* node) { return node->parent && node->parent->pendingDestroy; });
        for (Node* node : nodes) {
            node->active = false;
            node->UpdateActiveState();
            node->MarkPendingDestroy();   // again, for children added since Destroy was called
            for (Component* component : node->GetAllInChildren<Component>()) component->NotifyDestroy();
            removed.push_back(node->Detach());
        }
    }
}

void Scene::Clear() {
    Touch::CancelAll();
    state.nextScene.clear();
    for (Node* root : {SceneRoot(), PersistentRoot()}) {
        // OnDestroy may add nodes under the root, so this repeats until none are left.
        while (root->ChildCount() > 0) {
            for (const auto& child : root->children) child->Destroy();
            DestroyPending();
        }
    }
    Coroutines::AfterFrame();
    Tweens::Advance();
    Time::SetScale(1);
    state.ticks = state.realTicks = state.stepTicks = state.sceneStartTicks = 0;
    state.sceneName.clear();
}

// Scenes

Node* Scene::SceneRoot() {
    static Node* root = [] {
        auto* node = new Node("Scene");
        node->isRoot = node->activeInHierarchy = true;
        return node;
    }();
    return root;
}

Node* Scene::PersistentRoot() {
    static Node* root = [] {
        auto* node = new Node("Kept");
        node->isRoot = node->activeInHierarchy = true;
        return node;
    }();
    return root;
}

bool Scene::LoadScene(std::string_view name) {
    // Loading here rejects an unknown name while the old scene still runs. If called twice in a
    // frame, the later name wins.
    if (!Prefab::Load("Scenes/" + std::string(name))) return false;
    state.nextScene = name;
    NotifySceneListeners(&SceneListener::OnSceneLoading);
    return true;
}

const std::string& Scene::SceneName() { return state.sceneName; }

void Scene::ChangeScene() {
    // Emptied first, so that a LoadScene call made during the change counts as a new request for
    // the end of the next frame.
    std::string next = std::exchange(state.nextScene, {});
    while (SceneRoot()->ChildCount() > 0) {
        for (const auto& child : SceneRoot()->children) child->Destroy();
        DestroyPending();
    }
    state.sceneName = next;
    // Set before the new nodes are created, so Time::Now() already reads 0 for them.
    state.sceneStartTicks = state.ticks;
    state.scale = 1;
    PageCache::BeginScene();
    if (const Prefab* scene = Prefab::Load("Scenes/" + next)) scene->InstantiateChildren();
    NotifySceneListeners(&SceneListener::OnSceneLoaded);
}

Node* Scene::Find(std::string_view path) {
    for (Node* root : {SceneRoot(), PersistentRoot()}) {
        // A name without a slash is searched for, a path is followed from the root. An inactive
        // result is passed over and the persistent root tried next.
        Node* found = path.find('/') == std::string_view::npos ? root->FindActive(path) : root->Child(path);
        if (found && found->IsActiveInHierarchy()) return found;
    }
    return nullptr;
}

std::vector<Node*> Scene::FindTagged(std::string_view tag) {
    std::vector<Node*> found;
    SceneRoot()->CollectTagged(tag, found);
    PersistentRoot()->CollectTagged(tag, found);
    return found;
}

namespace {

size_t CountDescendants(const Node& node) {
    size_t count = 0;
    for (size_t index = 0; index < node.ChildCount(); ++index) count += 1 + CountDescendants(*node.Child(index));
    return count;
}

// Receivers are gathered before the first call and held as Ref, since a handler may disable or
// destroy others; each is checked again right before its call. The persistent root is searched
// after the scene's handlers have run.
template <class... Arguments, class... Values>
void Broadcast(void (Component::*call)(Arguments...), Values... values) {
    for (Node* root : {Scene::SceneRoot(), Scene::PersistentRoot()}) {
        std::vector<Ref<Component>> receivers;
        for (Component* component : root->GetAllInChildren<Component>(Node::Filter::Active))
            receivers.push_back(component);
        for (Component* component : receivers) {
            if (component && component->IsActiveAndEnabled()) (component->*call)(values...);
        }
    }
}

}   // namespace

size_t Scene::NodeCount() { return CountDescendants(*SceneRoot()) + CountDescendants(*PersistentRoot()); }

// The process may end without another frame after any of these, so what the receivers stored is written at once.
void Scene::NotifyPause(bool paused) {
    Broadcast(&Component::OnPause, paused);
    Preferences::Save();
}

void Scene::NotifyFocus(bool focused) {
    Broadcast(&Component::OnFocusChange, focused);
    Preferences::Save();
}

// AfterQuit goes out when all OnQuit handlers have returned. The save in between keeps their data
// even if the process ends during the second round.
void Scene::NotifyQuit() {
    Broadcast(&Component::OnQuit);
    Preferences::Save();
    Broadcast(&Component::AfterQuit);
    Preferences::Save();
}

}   // namespace engine
