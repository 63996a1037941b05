#pragma once

#include "game/services/analytics/analytic_data_collector.h"
#include "game/ui/fader_scene.h"
#include "platform/graphics/text.h"

class InGameSound;

// What all popups share that end a battle: a reveal that a tap hurries on, and leaving, which happens once.
class ResultPopup : public Component {
public:
    void Frame() override;
    void Disabled() override;

protected:
    // How the battle is told of when it is left.
    struct Result {
        std::string name;   // "win" or "lose"
        int stars = 0;
    };
    virtual Result GetResult() const = 0;

    void Open();            // with all buttons fresh
    void SilenceBattle();   // until the popup goes
    void PlayButton(void (InGameSound::*sound)()) const;

    // Of the reveal, in game time.
    Routine Pause(float seconds);
    void ShowFloatAds() const;
    void ShowTutorialPointer();

    // Each of these may show an advertisement first, and does nothing when the player is leaving already.
    void LeaveTo(SCREEN_NAME screen, void (InGameSound::*sound)());
    void LeaveToMenu();
    void LeaveToLevel(int level, DirectPoint from, void (InGameSound::*sound)());

private:
    void Leave(void (InGameSound::*sound)(), std::function<void()> go);

    Node* goFocus = nullptr;   // the home screen has something to show
    bool isHurried = false, isLeaving = false, isSilencing = false;
    AUTHORED(Component, goFocus)
};
