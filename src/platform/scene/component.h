#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "platform/io/record.h"
#include "platform/scene/coroutine.h"
#include "platform/scene/references.h"

namespace engine {

class Node;
class Component;
struct Contact;

// Per-frame and per-step callbacks. The engine calls them only on classes that override them.
enum class Hook : uint8_t { FixedUpdate, Update, AnimationUpdate, LateUpdate, Count };
constexpr size_t hookCount = static_cast<size_t>(Hook::Count);

// A behaviour attached to a node. Prefabs set its properties:
//
//     class Worker : public Creep {
//         ...
//         float charge = 0.35f;   // s, from the glow to the shot
//         Node* muzzle = nullptr;
//         METHODS(Shoot)
//         PROPERTIES(Creep, charge, muzzle)
//     };
//     COMPONENT(Worker)           // in the source file
class Component : public Object {
public:
    // Called during Instantiate, once the whole hierarchy exists and its properties are set. On an inactive node,
    // called on first activation.
    virtual void OnCreate() {}
    // Called synchronously whenever the component, its node or an ancestor is enabled or disabled. OnDisable also runs
    // before destruction.
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    // Called once, before the first update or contact. In a new scene, every OnCreate runs before any Start.
    virtual void Start() {}
    virtual int StartOrder() const { return 0; }   // lower starts first
    virtual void FixedUpdate() {}                  // every 0.02 s of game time
    virtual void Update() {}                       // every frame, even at time scale 0
    virtual void AnimationUpdate() {}              // after tweens and coroutines: animators, particles
    virtual void LateUpdate() {}
    // Called each time the node is taken from the pool, including the first, before it is positioned and activated.
    // Keep state that must be reset in one struct:
    //     struct SpawnState { int hits = 0; bool isCharged = false; } state;
    //     void OnSpawn() override { state = {}; }
    virtual void OnSpawn() {}
    virtual void OnContactBegin(const Contact&) {}
    virtual void OnContactStay(const Contact&) {}
    virtual void OnContactEnd(const Contact&) {}
    // Called when the first sprite on the node or its descendants enters the camera's view, and when the last one
    // leaves.
    virtual void OnBecameVisible() {}
    virtual void OnBecameInvisible() {}
    // Application events.
    virtual void OnPause(bool) {}
    virtual void OnFocusChange(bool) {}
    virtual void OnQuit() {}
    virtual void AfterQuit() {}   // once all is saved; may wait a moment, for the network
    // Called at the end of the frame in which Destroy was called.
    virtual void OnDestroy() {}

    Node* GetNode() const { return node; }
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    // Whether the component is enabled and its node is active in the hierarchy.
    bool IsActiveAndEnabled() const { return activeAndEnabled; }
    void Destroy();   // only this component, not its node
    // Whether Destroy was called on the component or its node.
    bool IsPendingDestroy() const;

    // Runs a coroutine until its first suspension. Does nothing on an inactive node.
    CoroutineHandle StartCoroutine(Coroutine coroutine) { return Coroutines::Start(*this, std::move(coroutine)); }
    void StopCoroutines() { Coroutines::StopAll(*this); }

    // Calls a method listed in METHODS, or any function, after a delay in game time. Pending calls still fire while the
    // node is inactive, and are cancelled when it returns to the pool.
    void CallLater(std::string method, float delay);
    void CallRepeatedly(std::string method, float delay, float interval);
    void CallLater(std::function<void()> function, float delay);
    void CancelCall(std::string_view method);
    void CancelCalls();

    // Calls a method by name, for clips, buttons and delayed calls. Returns false if there is no such method.
    virtual bool Call(std::string_view method, const Json& argument);
    bool Call(std::string_view method) { return Call(method, Json()); }

    // Reports mistakes that the property types can't catch, through reader.Error. Called on the first instance of a
    // prefab, before OnCreate, if all its references are valid.
    virtual void Validate(Reader&) const {}

    // Reflection, implemented by the macros below.
    virtual void VisitProperties(FieldVisitor&) {}
    virtual void ListMethods(std::vector<std::string_view>&) const {}
    virtual void ListRequiredEvents(std::vector<std::string_view>&) const {}
    virtual std::array<bool, hookCount> ListHooks() const { return {}; }
    std::string_view ClassName() const;

private:
    friend class Node;
    friend class Coroutines;
    friend class Scene;
    friend class DelayedCalls;
    friend class Prefab;
    friend class Contacts;

    void Create();
    void NotifyDestroy();       // calls OnDestroy, at most once
    void UpdateActiveState();   // updates `activeAndEnabled` and calls OnEnable or OnDisable

    Node* node = nullptr;
    bool enabled = true, activeAndEnabled = false, created = false, started = false;
    bool pendingDestroy = false, destroyed = false;
    int coroutineCount = 0, callCount = 0;
    std::array<uint32_t, hookCount> hookIndices{};   // 1-based, into the scene's hook lists; 0: not listed
};

// Must come last in the class. Takes the base class, then the members that a prefab may set: numbers, strings, enums,
// lists, records, and nodes or components (given by path; required unless Optional, see references.h).
#define PROPERTIES(Base, ...)                                                     \
public:                                                                           \
    using BaseComponent = Base;                                                   \
    void VisitProperties(FieldVisitor& visit) override {                          \
        Base::VisitProperties(visit);                                             \
        EACH(VISIT_FIELD, visit, __VA_ARGS__)                                     \
    }                                                                             \
    std::array<bool, hookCount> ListHooks() const override {                      \
        using Self = std::remove_cvref_t<decltype(*this)>;                        \
        using NotOverridden = void (Component::*)();                              \
        return {!std::is_same_v<decltype(&Self::FixedUpdate), NotOverridden>,     \
                !std::is_same_v<decltype(&Self::Update), NotOverridden>,          \
                !std::is_same_v<decltype(&Self::AnimationUpdate), NotOverridden>, \
                !std::is_same_v<decltype(&Self::LateUpdate), NotOverridden>};     \
    }

// Lists the methods that clips, buttons and delayed calls can call by name. They take at most one argument and may be
// coroutines.
#define METHODS(...)                                                                                    \
public:                                                                                                 \
    bool Call(std::string_view method, const Json& argument) override {                                 \
        using Self = std::remove_cvref_t<decltype(*this)>;                                              \
        static_assert(declaresProperties<Self>, "a class with METHODS must end with PROPERTIES(Base)"); \
        EACH(CALL_METHOD, method, __VA_ARGS__)                                                          \
        return BaseComponent::Call(method, argument);                                                   \
    }                                                                                                   \
    using Component::Call;                                                                              \
    void ListMethods(std::vector<std::string_view>& methods) const override {                           \
        BaseComponent::ListMethods(methods);                                                            \
        EACH(LIST_METHOD, methods, __VA_ARGS__)                                                         \
    }
#define CALL_METHOD(method, name) \
    if (method == #name) return InvokeMethod(*this, &Self::name, argument), true;
#define LIST_METHOD(methods, name) methods.push_back(#name);

// Lists the methods that an animation clip must call, or the component would wait forever. The content test checks that
// each prefab has such a clip.
#define REQUIRED_EVENTS(...)                                                         \
public:                                                                              \
    void ListRequiredEvents(std::vector<std::string_view>& methods) const override { \
        BaseComponent::ListRequiredEvents(methods);                                  \
        EACH(LIST_METHOD, methods, __VA_ARGS__)                                      \
    }

template <class Type>
constexpr bool declaresProperties = std::is_same_v<decltype(&Type::VisitProperties), void (Type::*)(FieldVisitor&)>;

template <class Self, class Owner, class Result, class... Arguments>
void InvokeMethod(Self& self, Result (Owner::*method)(Arguments...), const Json& argument) {
    static_assert(sizeof...(Arguments) <= 1, "methods called by name take at most one argument");
    auto run = [&](auto&&... arguments) {
        if constexpr (std::is_same_v<Result, Coroutine>) self.StartCoroutine((self.*method)(std::move(arguments)...));
        else (self.*method)(std::move(arguments)...);
    };
    if constexpr (sizeof...(Arguments) == 0) run();
    else {
        std::tuple<std::remove_cvref_t<Arguments>...> value{};
        Reader reader("method argument");
        if (!argument.IsNull()) ReadValue(argument, std::get<0>(value), reader);
        run(std::get<0>(value));
    }
}

// Registry of component classes, by the name used in prefabs.
struct ComponentClass {
    ComponentClass(std::string name, std::unique_ptr<Component> (*create)(), const std::type_info& type);
    static const ComponentClass* Find(std::string_view name);
    static std::vector<const ComponentClass*> All();   // sorted by name

    std::string name;
    std::unique_ptr<Component> (*create)();
    const std::type_info& type;
};

#define COMPONENT(Type) COMPONENT_NAMED(Type, #Type)
// Registers a class under a name other than its C++ name.
#define COMPONENT_NAMED(Type, name)                                                        \
    static_assert(declaresProperties<Type>, #Type " must end with PROPERTIES(Base, ...)"); \
    static const ComponentClass registered##Type{                                          \
        name, []() -> std::unique_ptr<Component> { return std::make_unique<Type>(); }, typeid(Type)};

void ReadValue(const Json& from, Node*& value, Reader& reader);
inline Json WriteValue(Node*) { return {}; }
template <>
struct Description<Node*> {
    static std::string Text() { return "node path"; }
};

}   // namespace engine
