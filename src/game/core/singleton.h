#pragma once

#include "platform/scene/scene.h"

// The return type of Instance() says whether a singleton can be absent. A reference is always valid: the object is
// created on first use. A pointer is null unless a scene or start-up has created the object.

// Singleton base for popup creators, which aren't components. Each keeps a reference to the node that it opened.
template <class Type>
class CreateInstance {
public:
    static Type& Instance() {
        static Type instance;
        return instance;
    }

protected:
    Ref<Node> m_Transf;
};

// A singleton component that a scene or start-up creates. A class that overrides OnCreate must call the base version or
// KeepFirstInstance.
template <class Type, class Base = Component>
class SceneSingleton : public Base {
public:
    // Null before OnCreate and after destruction.
    static Type* Instance() { return instance; }

    void OnCreate() override {
        instance = static_cast<Type*>(this);
        Base::OnCreate();
    }

protected:
    // OnCreate for a singleton that outlives its scene. A duplicate destroys its own node.
    void KeepFirstInstance() {
        if (instance && instance != this) return this->GetNode()->Destroy();
        SceneSingleton::OnCreate();
        this->GetNode()->KeepAcrossScenes();
    }

    static inline Ref<Type> instance;
    PROPERTIES(Base)
};

// A singleton component that is created on first use. A duplicate destroys its own node.
template <class Type, class Base = Component>
class TSingleton : public Base {
public:
    static Type& Instance() {
        if (!instance) instance = Type::CreateSingleton();
        return *instance;
    }
    // For clean-up code, which must not create the instance.
    static bool HasInstance() { return instance != nullptr; }

    // Uses the one in the scene, or else creates one that is kept across scenes. A class that is created differently
    // declares its own CreateSingleton. Only Instance() calls it.
    static Type* CreateSingleton() {
        if (Type* placed = Scene::Find<Type>()) return placed;
        Node* node = Node::Create("Singleton");
        Type* created = node->Add<Type>();
        node->name = "[" + std::string(created->ClassName()) + "]";
        node->KeepAcrossScenes();
        return created;
    }

    void OnCreate() override {
        auto* self = static_cast<Type*>(this);
        if (instance && instance != self) this->GetNode()->Destroy();
        else instance = self;
    }

protected:
    // OnCreate for a singleton that outlives its scene even if a scene has placed it.
    void KeepFirstInstance() {
        TSingleton::OnCreate();
        if (instance == this) this->GetNode()->KeepAcrossScenes();
    }

private:
    static inline Ref<Type> instance;
    PROPERTIES(Base)
};
