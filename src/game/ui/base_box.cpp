/*
 * Keeps the open dialogs on one shared stack with the visible one last. Enabling a box hides the
 * current one but leaves it on the stack. CloseCurrentBox() then brings it back.
 */
#include "game/ui/base_box.h"

#include "game/ui/ui_tweens.h"

BaseBox* BaseBox::CurrentBaseBox() {
    std::erase_if(StackBox, [](const Ref<BaseBox>& box) { return !box; });   // drop boxes destroyed with their scene
    return StackBox.empty() ? nullptr : StackBox.back().Get();
}

void BaseBox::OnEnable() {
    BaseBox* below = CurrentBaseBox();
    if (below && below != this) below->Hide();
    std::erase_if(StackBox, [this](const Ref<BaseBox>& box) { return box.Get() == this; });
    StackBox.push_back(this);
    OnStart();
    DoAppear();
}

void BaseBox::DoAppear() {
    if (!mainPanel) return;
    Pop(mainPanel, 0.0f, 0.5f, {.realTime = true});
}

void BaseBox::NotifyClosed() {
    // Emptied before the call, so a callback that closes the box again does not run twice.
    if (auto close = std::exchange(OnCloseBox, nullptr)) close();
}

void BaseBox::Hide() {
    NotifyClosed();
    GetNode()->SetActive(false);
}

bool BaseBox::CloseCurrentBox() {
    BaseBox* current = CurrentBaseBox();
    if (!current) return false;
    // Popped before Hide(), because the close callback may open another box; that one then tops
    // the stack and is the one shown below.
    StackBox.pop_back();
    current->Hide();
    if (BaseBox* below = CurrentBaseBox()) below->Show();
    return true;
}

void BaseBox::DestroyBox() {
    NotifyClosed();
    std::erase_if(StackBox, [this](const Ref<BaseBox>& box) { return box.Get() == this; });
    GetNode()->Destroy();
}

bool BaseBox::OnBack() {
    OnClickCloseButton();
    return true;
}
