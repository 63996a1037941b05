/*
 * Keeps the clocks, the hook lists and the two node trees of a running game, and moves them on by
 * one frame per AdvanceFrame call. Components enter through Join, get their Started call from
 * StartNew and are then called by Run until Leave removes them. Destruction and scene changes are
 * only requested during a frame and carried out at its end, after the hooks. Draw shows a blend of
 * the last two physics states and puts the real one back.
 */
#include "platform/scene/stage.h"

#include "platform/audio/mixer.h"
#include "platform/base/log.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/view.h"
#include "platform/input/touch.h"
#include "platform/scene/delayed_calls.h"
#include "platform/scene/tween.h"
#include "platform/ui/area.h"

namespace engine {

namespace {

// The components that override a hook, in the order in which they were enabled. Removed entries are null until the list
// is compacted.
struct HookList {
    // A component's seats hold its position here plus one, so entries may shift only where Run
    // renumbers them.
    std::vector<Component*> components;
    size_t holes = 0;
};

struct State {
    std::string sceneName, nextScene;
    HookList hookLists[hookCount];
    std::vector<Ref<Component>> toStart;
    std::vector<Node*> nodesToDestroy;
    std::vector<Component*> componentsToDestroy;

    // stepTicks is the game time up to which physics has run. It trails ticks by less than one
    // step once the loop in AdvanceFrame is done.
    double ticks = 0, realTicks = 0, stepTicks = 0;
    float scale = 1;
    int64_t frames = 0;
    bool inStep = false;
    uint32_t step = 0;
    std::vector<Ref<Node>> moved;   // in the latest physics step
};

State state;

}   // namespace

// Time

float Time::Now() { return static_cast<float>(state.ticks / ticksPerSecond); }
// Divided as double and narrowed last; RealTicks() gives the value without that rounding.
float Time::RealNow() { return static_cast<float>(state.realTicks / ticksPerSecond); }
float Time::Delta() { return state.inStep ? step : frame * state.scale; }
float Time::RealDelta() { return frame; }
int64_t Time::FrameCount() { return state.frames; }
float Time::Scale() { return state.scale; }
// Negative values become 0, so scaling can halt the game clock but not turn it back.
void Time::SetScale(float scale) { state.scale = std::max(scale, 0.0f); }
double Time::Ticks() { return state.ticks; }
double Time::RealTicks() { return state.realTicks; }

// Frame loop

void Stage::AdvanceFrame() {
    ++state.frames;
    // At scale 0 ticks stands still and the loop below runs no step; at scale 2 it gains two
    // frames' worth, and about twice as many steps run.
    state.ticks += Time::ticksPerFrame * state.scale;
    state.realTicks += Time::ticksPerFrame;

    Touch::Route();
    while (state.stepTicks + Time::ticksPerStep <= state.ticks) Step();
    StartNew();
    Run(Hook::Frame, &Component::Frame);
    Tweens::Advance();
    DelayedCalls::CallDue();
    Routines::AfterFrame();
    Run(Hook::Animate, &Component::Animate);
    Run(Hook::LateFrame, &Component::LateFrame);
    Area::LayAll();
    View::TellVisible();
    Mixer::Instance().Advance(Time::frame);
    // Placed after hooks, layout and audio, so nodes and components doomed during the frame still
    // exist while those run.
    DestroyDoomed();
    if (!state.nextScene.empty()) ChangeScene();
}

void Stage::Step() {
    state.stepTicks += Time::ticksPerStep;
    ++state.step;
    state.inStep = true;
    state.moved.clear();
    StartNew();
    Run(Hook::PhysicsStep, &Component::PhysicsStep);
    Contacts::Meet();
    Routines::AfterStep();
    state.inStep = false;
}

// Physics steps and frames run at different rates, so nodes moved by the latest step are drawn interpolated between
// their previous and current transforms.
void Stage::Draw() {
    float t = static_cast<float>((state.ticks - state.stepTicks) / Time::ticksPerStep);
    std::vector<std::pair<Node*, Vec2>> positions;
    std::vector<float> rotations;
    for (Node* node : state.moved) {
        // Passes over nodes that are gone and those whose mark is not from the latest step; they
        // are drawn where they stand.
        if (!node || node->movedInStep != state.step) continue;
        positions.emplace_back(node, node->place);
        rotations.push_back(node->turn);
        node->place = Mix(node->earlierPlace, node->place, t);
        node->turn = node->earlierTurn + ShortWay(node->turn - node->earlierTurn) * t;
        node->Moved();
    }
    View::Draw();
    // Restores the real transforms, so the next step starts from them and not from the blend. Both
    // vectors were filled together, so one index fits both.
    for (size_t index = 0; index < positions.size(); ++index) {
        Node* node = positions[index].first;
        node->place = positions[index].second;
        node->turn = rotations[index];
        node->Moved();
    }
}

void Stage::EndFrame() { Routines::AfterDrawing(); }

void Stage::StartNew() {
    // OnStart may enable more components, which then start too.
    while (!state.toStart.empty()) {
        // Taking the queue out lets state.toStart grow while Started runs; what arrives there
        // forms the next batch.
        std::vector<Ref<Component>> batch = std::exchange(state.toStart, {});
        auto order = [](const Ref<Component>& component) { return component ? component->StartOrder() : 0; };
        std::stable_sort(batch.begin(), batch.end(),
                         [&](auto& first, auto& second) { return order(first) < order(second); });
        for (Component* component : batch) {
            // A component switched off before its turn is dropped with started still false, so
            // Join queues it again later. One that was queued twice starts once.
            if (!component || !component->live || component->started) continue;
            component->started = true;
            component->Started();
        }
    }
    Contacts::TakeIn();
}

void Stage::Run(Hook hook, void (Component::*call)()) {
    HookList& list = state.hookLists[static_cast<size_t>(hook)];
    // The quarter is rounded down: with 3 entries it is 0, so a single hole is enough, while 20
    // entries put up with 5.
    if (list.holes > list.components.size() / 4) {
        std::erase(list.components, nullptr);
        list.holes = 0;
        for (size_t index = 0; index < list.components.size(); ++index) {
            list.components[index]->seats[static_cast<size_t>(hook)] = static_cast<uint32_t>(index + 1);
        }
    }
    for (size_t index = 0, count = list.components.size(); index < count; ++index) {
        Component* component = list.components[index];
        // The entry is read afresh on each pass, so a component that left during this run is found
        // as null and skipped.
        if (component && component->started && !component->doomed && !component->node->doomed) (component->*call)();
    }
}

// The component must not be in the lists already: its seat would be overwritten, and Leave could
// no longer clear the older entry.
void Stage::Join(Component& component) {
    if (!component.started) state.toStart.push_back(&component);
    std::array<bool, hookCount> hooks = component.ListHooks();
    for (size_t hook = 0; hook < hookCount; ++hook) {
        if (!hooks[hook]) continue;
        state.hookLists[hook].components.push_back(&component);
        component.seats[hook] = static_cast<uint32_t>(state.hookLists[hook].components.size());
    }
}

void Stage::Leave(Component& component) {
    for (size_t hook = 0; hook < hookCount; ++hook) {
        uint32_t index = std::exchange(component.seats[hook], 0);
        if (index == 0) continue;
        state.hookLists[hook].components[index - 1] = nullptr;
        ++state.hookLists[hook].holes;
    }
}

void Stage::MovedInStep(Node& node) { state.moved.push_back(&node); }

bool Stage::IsInStep() { return state.inStep; }
uint32_t Stage::StepNumber() { return state.step; }

// Destruction

void Stage::Bury(Node& node) { state.nodesToDestroy.push_back(&node); }
void Stage::Bury(Component& component) { state.componentsToDestroy.push_back(&component); }

void Stage::DestroyDoomed() {
    // Switched off before Destroyed is called, so the component gets that call when no longer
    // enabled. Destroyed is left out if created was not set.
    auto shutDown = [](Component& component) {
        component.enabled = false;
        if (component.live) component.Refresh();
        if (component.created) component.Destroyed();
    };
    // OnDisable and OnDestroy may destroy more objects.
    while (!state.nodesToDestroy.empty() || !state.componentsToDestroy.empty()) {
        for (Component* component : std::exchange(state.componentsToDestroy, {})) {
            Node* node = component->node;
            shutDown(*component);
            std::erase_if(node->components, [&](const auto& other) { return other.get() == component; });
        }
        std::vector<Node*> nodes = std::exchange(state.nodesToDestroy, {});
        // Descendants of a destroyed node are destroyed with it.
        std::erase_if(nodes, [](Node* node) { return node->parent && node->parent->doomed; });
        for (Node* node : nodes) {
            node->active = false;
            node->Refresh();
            for (Component* component : node->AllBelow<Component>()) {
                if (component->created) component->Destroyed();
            }
            node->Leave().reset();
        }
    }
}

void Stage::Clear() {
    // Drops a requested scene change, which the next AdvanceFrame would otherwise carry out.
    state.nextScene.clear();
    for (Node* root : {SceneRoot(), KeptRoot()}) {
        while (root->ChildCount() > 0) {
            for (const auto& child : root->children) child->Destroy();
            DestroyDoomed();
        }
    }
    Routines::AfterFrame();
    Tweens::Advance();
    Time::SetScale(1);
    state.sceneName.clear();
}

// Scenes

Node* Stage::SceneRoot() {
    // Made on first use and kept, so the pointer stays valid across scene changes. It has no
    // parent to take its state from, so live is set here.
    static Node* root = [] {
        auto* node = new Node("Scene");
        node->root = node->live = true;
        return node;
    }();
    return root;
}

Node* Stage::KeptRoot() {
    static Node* root = [] {
        auto* node = new Node("Kept");
        node->root = node->live = true;
        return node;
    }();
    return root;
}

bool Stage::LoadScene(std::string_view name) {
    if (!Template::Load("Scenes/" + std::string(name))) return false;
    // Only noted here: the old scene runs on until AdvanceFrame reaches ChangeScene.
    state.nextScene = name;
    return true;
}

const std::string& Stage::SceneName() { return state.sceneName; }

void Stage::ChangeScene() {
    std::string next = std::exchange(state.nextScene, {});
    while (SceneRoot()->ChildCount() > 0) {
        for (const auto& child : SceneRoot()->children) child->Destroy();
        DestroyDoomed();
    }
    state.sceneName = next;
    // Reset after the old nodes are gone and before the new ones exist, so a scene left while
    // paused doesn't halt the next.
    state.scale = 1;
    if (const Template* scene = Template::Load("Scenes/" + next)) scene->CopyChildren();
}

Node* Stage::Find(std::string_view path) {
    for (Node* root : {SceneRoot(), KeptRoot()}) {
        Node* found = path.find('/') == std::string_view::npos ? root->FindLive(path) : root->Child(path);
        if (found && found->IsLive()) return found;
    }
    return nullptr;
}

std::vector<Node*> Stage::FindTagged(std::string_view tag) {
    std::vector<Node*> found;
    SceneRoot()->CollectTagged(tag, found);
    KeptRoot()->CollectTagged(tag, found);
    return found;
}

namespace {

// Leaves out the node itself: two children, one with a child of its own, give (1 + 0) + (1 + 1) =
// 3.
size_t CountDescendants(const Node& node) {
    size_t count = 0;
    for (size_t index = 0; index < node.ChildCount(); ++index) count += 1 + CountDescendants(*node.Child(index));
    return count;
}

// Values are deduced apart from Arguments, so an argument may convert to the parameter's type.
// They are passed on as copies and not moved, because every receiver needs them.
template <class... Arguments, class... Values>
void Broadcast(void (Component::*call)(Arguments...), Values... values) {
    for (Node* root : {Stage::SceneRoot(), Stage::KeptRoot()}) {
        std::vector<Ref<Component>> receivers;
        for (Component* component : root->AllBelow<Component>(Node::Which::Active)) receivers.push_back(component);
        for (Component* component : receivers) {
            if (component && component->IsLive()) (component->*call)(values...);
        }
    }
}

}   // namespace

size_t Stage::NodeCount() { return CountDescendants(*SceneRoot()) + CountDescendants(*KeptRoot()); }

void Stage::TellPaused(bool paused) { Broadcast(&Component::Paused, paused); }
void Stage::TellFocus(bool focused) { Broadcast(&Component::FocusChanged, focused); }
void Stage::TellQuitting() { Broadcast(&Component::Quitting); }

}   // namespace engine
