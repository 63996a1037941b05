#pragma once

#include "game/ui/dismissible_popup.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"

// Tells the player which resource is lacking and where to get more.
class PopupNotEnought : public DismissiblePopup<PopupNotEnought> {
public:
    using Action = std::function<void()>;

    // Opens the popup with a single button, the usual case. While the tab that it leads to is locked, the popup says
    // how to earn more instead.
    static void Offer(const std::string& contentKey, const std::string& buttonKey, Action action);

    void SetTextHeader(const std::string& text);
    // These take localization keys.
    void SetTextContent(const std::string& key);
    void SetTextLeftButton(const std::string& key) { SetLabel(btnLeft, key); }
    void SetTextCenterButton(const std::string& key) { SetLabel(btnCenter, key); }
    void SetTextRightButton(const std::string& key) { SetLabel(btnRight, key); }
    // Actions run after the popup has closed. A button without an action is hidden.
    void SetActionLeftButton(Action action) { SetAction(btnLeft, actLeftBtn, std::move(action)); }
    void SetActionCenterButton(Action action) { SetAction(btnCenter, actCenterBtn, std::move(action)); }
    void SetActionRightButton(Action action) { SetAction(btnRight, actRightBtn, std::move(action)); }

    void Switch_Left_OnClick() { CloseAndRun(actLeftBtn); }
    void Switch_Center_OnClick() { CloseAndRun(actCenterBtn); }
    void Switch_Right_OnClick() { CloseAndRun(actRightBtn); }

private:
    void SetLabel(Button* button, const std::string& key);
    void SetAction(Button* button, Action& slot, Action action);
    void CloseAndRun(Action& action);

    Text *txt_title = nullptr, *txt_content = nullptr;
    Sprite* img_missing = nullptr;
    Button *btnLeft = nullptr, *btnRight = nullptr, *btnCenter = nullptr;
    Action actLeftBtn, actRightBtn, actCenterBtn;
    METHODS(Switch_Left_OnClick, Switch_Center_OnClick, Switch_Right_OnClick)
    PROPERTIES(DismissiblePopup, txt_title, txt_content, img_missing, btnLeft, btnRight, btnCenter)
};
