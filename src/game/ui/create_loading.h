#pragma once

#include "game/ui/popup_creator.h"

// Overlay shown while the game waits for a server response.
class CreateLoading : public PopupCreator<CreateLoading> {
public:
    void Init() { Open(); }
    // Opens the overlay; on timeout it closes and shows a connection error.
    void InitTimeOut(float seconds);
    void Close() { CloseBoard(); }

private:
    class LoadingInGameController* Open();
};

// Runs the overlay's timeout.
class LoadingInGameController : public Component {
public:
    void SetTimeOut(float seconds) { countTime = seconds; }
    void Update() override;

private:
    float countTime = -1;   // s; 0 or less: no timeout
    PROPERTIES(Component)
};
