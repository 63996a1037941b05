#pragma once

#include "game/core/singleton.h"
#include "game/services/online/save_compare.h"
#include "game/ui/back_handler.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"

enum class PopupType { Inform, Confirm };   // one button, or two

// Shows a message over any scene, or the choice between the local and the online save. Created on first use and kept
// across scenes.
//
//     PopupManager::Instance().Show("lb_inform", "lb_require_update", PopupType::Confirm, "btn_update", "btn_later",
//                                   [](bool yes) { ... });
class PopupManager : public TSingleton<PopupManager>, public BackHandler {
public:
    static PopupManager* CreateSingleton();

    // If `content` is a localization key, it and `title` are localized; otherwise both are shown as given. Each label
    // may be a key or plain text and defaults to "OK". `action` gets true for OK, and is never called if another popup
    // replaces this one first.
    void Show(const std::string& title, const std::string& content, PopupType popupType = PopupType::Inform,
              const std::string& okText = {}, const std::string& cancelText = {},
              std::function<void(bool)> action = {});
    void ClosePopup();
    static bool IsShowing() { return HasInstance() && Instance().panel->IsActive(); }
    // `action` gets true if the player picks `oldSave`, the online one.
    void ShowSaveFileCompare(const SaveCompare& currentSave, const SaveCompare& oldSave,
                             std::function<void(bool)> action);
    void ShowIndicator(bool show);

    bool OnBack() override;   // acts as Cancel, or as OK if that is the only button

private:
    void Open(Node* popupToShow);
    void FitHeight();
    void Answer(bool yes);
    void OkOnClick() { Answer(true); }
    void CancelOnClick() { Answer(false); }
    static void SetButtonSaveText(Node& buttonTrans, const SaveCompare& compare);
    void LocalSaveOnClick() { StartCoroutine(ChooseSave(false)); }
    void ServerSaveOnClick() { StartCoroutine(ChooseSave(true)); }
    Coroutine AllowChoice();
    Coroutine ChooseSave(bool server);

    std::function<void(bool)> action;
    Node *panel = nullptr, *normalPopup = nullptr, *saveComparePopup = nullptr, *indicator = nullptr;
    Node *popup = nullptr, *body = nullptr;   // the message's frame, and the viewport of its text
    Text *titleT = nullptr, *contentT = nullptr, *okT = nullptr, *cancelT = nullptr;
    Button *okButton = nullptr, *cancelButton = nullptr;
    Node *localSave = nullptr, *serverSave = nullptr;
    float minHeight = 360, maxHeight = 700;
    METHODS(OkOnClick, CancelOnClick, LocalSaveOnClick, ServerSaveOnClick)
    PROPERTIES(TSingleton, panel, normalPopup, saveComparePopup, indicator, popup, body, titleT, contentT, okT, cancelT,
               okButton, cancelButton, localSave, serverSave, minHeight, maxHeight)
};
