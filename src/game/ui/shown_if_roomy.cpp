#include "platform/ui/layout.h"

// Shows its content only where there is room for it, as on long screens.
class ShownIfRoomy : public Component {
public:
    void OnEnable() override { LateUpdate(); }
    void LateUpdate() override { content->SetActive(GetNode()->Get<Layout>()->Size().y >= minHeight); }

private:
    Node* content = nullptr;
    float minHeight = 0;   // canvas units
    PROPERTIES(Component, content, minHeight)
};
COMPONENT(ShownIfRoomy)
