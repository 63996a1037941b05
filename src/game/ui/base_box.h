#pragma once

#include "game/ui/back_handler.h"
#include "platform/scene/scene.h"

// A modal dialog above all screens. Opening one hides the previous one; closing it shows that one again.
class BaseBox : public Component, public BackHandler {
public:
    static BaseBox* CurrentBaseBox();   // the visible box, or null if none is open

    virtual void OnClickCloseButton() { CloseCurrentBox(); }
    virtual void OnStart() {}   // called each time the box opens
    virtual void DoAppear();
    virtual void Show() { GetNode()->SetActive(true); }
    virtual void Hide();
    virtual bool CloseCurrentBox();   // false when none is open
    void DestroyBox();

    void OnEnable() override;
    bool OnBack() override;

    std::function<void()> OnCloseBox;   // called once, when the box is hidden or destroyed

protected:
    void NotifyClosed();
    Optional<Node*> mainPanel;   // scales up when the box opens

private:
    static inline std::vector<Ref<BaseBox>> StackBox;   // the last one is visible
    METHODS(OnClickCloseButton)
    PROPERTIES(Component, mainPanel)
};
