#pragma once

#include "game/ui/answers_back.h"
#include "platform/scene/stage.h"

// A box over all screens that waits for an answer. Opening one hides the one before, closing it brings that back.
class BaseBox : public Component, public AnswersBack {
public:
    static BaseBox* CurrentBaseBox();   // the one that can be seen; none if none is open

    virtual void OnClickCloseButton() { CloseCurrentBox(); }
    virtual void OnStart() {}   // each time it opens
    virtual void DoAppear();
    virtual void Show() { GetNode()->SetActive(true); }
    virtual void Hide();
    virtual bool CloseCurrentBox();   // false when none is open
    void DestroyBox();

    void Enabled() override;
    bool Back() override;

    std::function<void()> OnCloseBox;   // once, when it is hidden or destroyed

protected:
    void TellClosed();
    Node* mainPanel = nullptr;   // grows when the box opens

private:
    static inline std::vector<Ref<BaseBox>> StackBox;   // the last one can be seen
    CALLED(OnClickCloseButton)
    AUTHORED(Component, mainPanel)
};
