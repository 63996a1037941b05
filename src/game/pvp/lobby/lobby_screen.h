#pragma once

#include "game/pvp/online_player_data_ui.h"
#include "platform/audio/audio_clip.h"
#include "platform/ui/button.h"

// What the lobby shows: the entries, or the search with its radar, or both players face to face.
class LobbyScreen : public Component {
public:
    void ShowEntries();
    // `canShare` adds the button that sends a private room to the chat.
    void ShowSearch(const OnlinePlayerInfor& player, bool canShare);
    void ShowStatus(const char* key);   // followed by running dots
    void ShowEstimatedTime(std::optional<float> seconds);
    void SetShareEnabled(bool value) { ButtonShareChat->SetInteractable(value); }
    void HideBackButton() { UI_Button_Back->SetActive(false); }
    void ShowOpponent(const OnlinePlayerInfor& opponent);
    bool IsShowingOpponent() const { return Panel_InRoom->IsActive() && Panel_OtherPlayer->IsActive(); }

    void Update() override;

private:
    Coroutine RevealOpponent();

    std::string status;
    CoroutineHandle reveal;

    Node *Panel_JoinRoom = nullptr, *Panel_InRoom = nullptr;
    Node *Panel_WaitOther = nullptr, *Panel_OtherPlayer = nullptr, *vs = nullptr, *UI_Button_Back = nullptr;
    Text *Text_Room_Status = nullptr, *Text_Room_estimateTime = nullptr;
    OnlinePlayerDataUI *UI_MyPlayerInfor = nullptr, *UI_OtherPlayerInfor = nullptr;
    Button* ButtonShareChat = nullptr;
    Visual* flash = nullptr;
    AudioClip foundSound, versusSound;
    PROPERTIES(Component, Panel_JoinRoom, Panel_InRoom, Panel_WaitOther, Panel_OtherPlayer, vs, UI_Button_Back,
               Text_Room_Status, Text_Room_estimateTime, UI_MyPlayerInfor, UI_OtherPlayerInfor, ButtonShareChat, flash,
               foundSound, versusSound)
};
