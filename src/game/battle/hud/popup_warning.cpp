#include "platform/scene/node.h"

// A notice that hides itself a while after it is activated.
class PopupWarning : public Component {
    void OnEnable() override { StartCoroutine(HidePopup()); }

    Coroutine HidePopup() {
        co_await Seconds(timeShow);
        GetNode()->SetActive(false);
    }

    float timeShow = 5.5f;   // s
    PROPERTIES(Component, timeShow)
};

COMPONENT(PopupWarning)
