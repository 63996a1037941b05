#pragma once

#include "platform/scene/scene.h"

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

// Singleton component. Instance() uses the one in the scene, or else creates one that is kept across scenes. A
// duplicate destroys its own node.
template <class Type>
class TSingleton : public Component {
public:
    static Type& Instance() {
        if (!_instance) _instance = Scene::Find<Type>();
        if (!_instance) {
            Node* node = Node::Create("Singleton");
            _instance = node->Add<Type>();
            node->name = "[" + std::string(_instance->ClassName()) + "]";
            node->KeepAcrossScenes();
        }
        return *_instance;
    }
    static bool HasInstance() { return _instance != nullptr; }

    void OnCreate() override {
        auto* self = static_cast<Type*>(this);
        if (_instance && _instance != self) GetNode()->Destroy();
        else _instance = self;
    }

private:
    static inline Ref<Type> _instance;
    PROPERTIES(Component)
};
