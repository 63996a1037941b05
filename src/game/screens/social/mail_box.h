#pragma once

#include "game/services/online/auto_load_mail_to_local.h"
#include "game/ui/back_handler.h"
#include "platform/graphics/text.h"
#include "platform/ui/list.h"

// Shows one letter, over the list.
class UIOpenMailGoogle : public Component, public BackHandler {
public:
    void Show(const MailGoogleInfo& mail);   // marks it as read
    void OnClickDelete();
    void OnClickClose();
    bool OnBack() override;

    std::function<void()> onClosed;

private:
    Text* txtMail = nullptr;
    std::string id;
    METHODS(OnClickDelete, OnClickClose)
    PROPERTIES(Component, txtMail)
};

// The list of letters, over the support form.
class UIGetMailGoogle : public Component, public BackHandler {
public:
    void ShowUI();
    void OnClickClose();
    bool OnBack() override;

private:
    void Reload();

    List* list = nullptr;
    Node* empty = nullptr;
    UIOpenMailGoogle* reader = nullptr;
    METHODS(OnClickClose)
    PROPERTIES(Component, list, empty, reader)
};
