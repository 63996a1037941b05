#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "platform/io/record.h"
#include "platform/scene/routine.h"

namespace engine {

class Node;
class Component;
struct Contact;

// What the engine calls each frame or step, and only for classes that have it.
enum class Hook : uint8_t { PhysicsStep, Frame, Animate, LateFrame, Count };
constexpr size_t hookCount = static_cast<size_t>(Hook::Count);

// A piece of behaviour on a node. Templates set its authored values:
//
//     class Worker : public Creep {
//         ...
//         float charge = 0.35f;   // s, from the glow to the shot
//         Node* muzzle = nullptr;
//         CALLED(Shoot)
//         AUTHORED(Creep, charge, muzzle)
//     };
//     COMPONENT(Worker)           // in the source file
class Component : public Mortal {
public:
    // Inside the call that makes the copy, after all of it stands and its authored values are read;
    // on an inactive node, when it is first activated.
    virtual void Created() {}
    // Inside every call that switches the component, its node or a parent on or off, and before destruction.
    virtual void Enabled() {}
    virtual void Disabled() {}
    // Once, before the first frame, step or contact. All Created of a scene come before any Started.
    virtual void Started() {}
    virtual int StartOrder() const { return 0; }   // lower ones first
    virtual void PhysicsStep() {}                  // every 0.02 s of game time
    virtual void Frame() {}                        // every frame, also while the time scale is 0
    virtual void Animate() {}                      // after tweens and routines: animators, particles
    virtual void LateFrame() {}
    // Out of the pool, the first time too, before the node is placed and switched on. What must be fresh in each life
    // stands in one struct:
    //     struct Fresh { int hits = 0; bool isCharged = false; } fresh;
    //     void Taken() override { fresh = {}; }
    virtual void Taken() {}
    virtual void ContactBegan(const Contact&) {}
    virtual void ContactStays(const Contact&) {}
    virtual void ContactEnded(const Contact&) {}
    // A sprite of the node or below it has entered the camera's view, or the last one has left.
    virtual void BecameVisible() {}
    virtual void BecameInvisible() {}
    // From the application.
    virtual void Paused(bool) {}
    virtual void FocusChanged(bool) {}
    virtual void Quitting() {}
    // At the end of the frame in which it was asked for.
    virtual void Destroyed() {}

    Node* GetNode() const { return node; }
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    // Enabled, and so are its node and all above it.
    bool IsLive() const { return live; }
    void Destroy();   // this component alone

    // Runs a routine up to its first wait; does nothing on an inactive node.
    Running Start(Routine routine) { return Routines::Start(*this, std::move(routine)); }
    void StopRoutines() { Routines::StopAll(*this); }

    // Calls one of the operations in CALLED, or any function, after a delay of game time; these go on while the node
    // is inactive and end when it goes back to the pool.
    void CallLater(std::string operation, float delay);
    void CallRepeatedly(std::string operation, float delay, float every);
    void CallLater(std::function<void()> function, float delay);
    void CancelCall(std::string_view operation);
    void CancelCalls();

    // By name, as clips, buttons and delayed calls do. False when there is no such operation.
    virtual bool Call(std::string_view operation, const Json& argument);
    bool Call(std::string_view operation) { return Call(operation, Json()); }

    // What its class says about itself in the lists below.
    virtual void VisitAuthored(FieldVisitor&) {}
    virtual void ListCalled(std::vector<std::string_view>&) const {}
    virtual void ListAwaited(std::vector<std::string_view>&) const {}
    virtual std::array<bool, hookCount> ListHooks() const { return {}; }
    std::string_view ClassName() const;

private:
    friend class Node;
    friend class Routines;
    friend class Stage;
    friend class DelayedCalls;
    friend class Template;
    friend class Contacts;

    void Create();
    void Refresh();   // brings `live` up to date and tells of it

    Node* node = nullptr;
    bool enabled = true, live = false, created = false, started = false, doomed = false;
    int routineCount = 0, callCount = 0;
    std::array<uint32_t, hookCount> seats{};   // in the stage's lists, from 1
};

// Stands last in its class. The first name is the base class; what follows is what a template may set: numbers, texts,
// enums, lists, records, and nodes or components named by their path.
#define AUTHORED(Base, ...)                                                                                          \
public:                                                                                                              \
    using Authority = Base;                                                                                          \
    void VisitAuthored(FieldVisitor& visit) override {                                                               \
        Base::VisitAuthored(visit);                                                                                  \
        EACH(VISIT_FIELD, visit, __VA_ARGS__)                                                                        \
    }                                                                                                                \
    std::array<bool, hookCount> ListHooks() const override {                                                         \
        using Self = std::remove_cvref_t<decltype(*this)>;                                                           \
        using None = void (Component::*)();                                                                          \
        return {!std::is_same_v<decltype(&Self::PhysicsStep), None>, !std::is_same_v<decltype(&Self::Frame), None>,  \
                !std::is_same_v<decltype(&Self::Animate), None>, !std::is_same_v<decltype(&Self::LateFrame), None>}; \
    }

// The operations that clips, buttons and delayed calls reach by name. They take nothing or one value,
// and may be routines.
#define CALLED(...)                                                                            \
public:                                                                                        \
    bool Call(std::string_view operation, const Json& argument) override {                     \
        using Self = std::remove_cvref_t<decltype(*this)>;                                     \
        static_assert(endsWithAuthored<Self>, "a class with CALLED ends with AUTHORED(Base)"); \
        EACH(CALL_OPERATION, operation, __VA_ARGS__)                                           \
        return Authority::Call(operation, argument);                                           \
    }                                                                                          \
    using Component::Call;                                                                     \
    void ListCalled(std::vector<std::string_view>& operations) const override {                \
        Authority::ListCalled(operations);                                                     \
        EACH(LIST_OPERATION, operations, __VA_ARGS__)                                          \
    }
#define CALL_OPERATION(operation, name) \
    if (operation == #name) return Perform(*this, &Self::name, argument), true;
#define LIST_OPERATION(operations, name) operations.push_back(#name);

// Those of them without which the class would wait for ever, because only a clip calls them. The test of all content
// proves that each template has such a clip.
#define AWAITED(...)                                                             \
public:                                                                          \
    void ListAwaited(std::vector<std::string_view>& operations) const override { \
        Authority::ListAwaited(operations);                                      \
        EACH(LIST_OPERATION, operations, __VA_ARGS__)                            \
    }

template <class Type>
constexpr bool endsWithAuthored = std::is_same_v<decltype(&Type::VisitAuthored), void (Type::*)(FieldVisitor&)>;

template <class Self, class Owner, class Result, class... Arguments>
void Perform(Self& self, Result (Owner::*operation)(Arguments...), const Json& argument) {
    static_assert(sizeof...(Arguments) <= 1, "operations called by name take one value at most");
    auto run = [&](auto&&... arguments) {
        if constexpr (std::is_same_v<Result, Routine>) self.Start((self.*operation)(std::move(arguments)...));
        else (self.*operation)(std::move(arguments)...);
    };
    if constexpr (sizeof...(Arguments) == 0) run();
    else {
        std::tuple<std::remove_cvref_t<Arguments>...> value{};
        Reader reader("an argument");
        if (!argument.IsNone()) ReadValue(argument, std::get<0>(value), reader);
        run(std::get<0>(value));
    }
}

// Every kind of component, by its name in templates.
struct ComponentClass {
    ComponentClass(std::string name, std::unique_ptr<Component> (*make)(), const std::type_info& type);
    static const ComponentClass* Find(std::string_view name);
    static std::vector<const ComponentClass*> All();   // sorted by name

    std::string name;
    std::unique_ptr<Component> (*make)();
    const std::type_info& type;
};

#define COMPONENT(Type) COMPONENT_NAMED(Type, #Type)
// Under another name in templates than in the code.
#define COMPONENT_NAMED(Type, name)                                                                \
    static_assert(endsWithAuthored<Type>, #Type " has to end with AUTHORED(its base class, ...)"); \
    static const ComponentClass registered##Type{                                                  \
        name, []() -> std::unique_ptr<Component> { return std::make_unique<Type>(); }, typeid(Type)};

void ReadValue(const Json& from, Node*& value, Reader& reader);
inline Json WriteValue(Node*) { return {}; }
template <>
struct Description<Node*> {
    static std::string Text() { return "path of a node"; }
};

}   // namespace engine
