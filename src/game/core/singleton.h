#pragma once

#include "platform/scene/stage.h"

// A plain object of which there is one: the creators of popups, each with the screen part that it has opened.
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

// A component of which there is one. Whoever asks first makes it, unless the scene holds one; made so, it is kept
// across scenes. A second one removes itself.
template <class Type>
class TSingleton : public Component {
public:
    static Type& Instance() {
        if (!_instance) _instance = Stage::Find<Type>();
        if (!_instance) {
            Node* node = Node::Make("Singleton");
            _instance = node->Add<Type>();
            node->name = "[" + std::string(_instance->ClassName()) + "]";
            node->KeepAcrossScenes();
        }
        return *_instance;
    }
    static bool HasInstance() { return _instance != nullptr; }

    void Created() override {
        auto* self = static_cast<Type*>(this);
        if (_instance && _instance != self) GetNode()->Destroy();
        else _instance = self;
    }

private:
    static inline Ref<Type> _instance;
    AUTHORED(Component)
};
