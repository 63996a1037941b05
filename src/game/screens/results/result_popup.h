#pragma once

#include "game/services/analytics/analytic_data_collector.h"
#include "game/ui/fader_scene.h"
#include "platform/graphics/text.h"

class InGameSound;

// Base of the popups that end a battle: a reveal animation that a tap speeds up, and a guard against leaving twice.
class ResultPopup : public Component {
public:
    void ShowQuestProgress();

    void Update() override;
    void OnDisable() override;

protected:
    // The outcome reported to analytics on leaving.
    struct Result {
        std::string name;   // "win" or "lose"
        int stars = 0;
    };
    virtual Result GetResult() const { return {"lose", 0}; }

    void Open();              // also resets the skip and leave flags
    void PlayDefeatMusic();   // and silences the battle until the popup is disabled
    static void PlayButtonSound(void (InGameSound::*sound)());

    // A pause in the reveal, in game time; shorter after a tap.
    Coroutine Pause(float seconds);
    void ShowFloatAds() const;
    void ShowTutorialPointer();

    // Each of these may show an ad first, and does nothing if the player is already leaving.
    void Leave(void (InGameSound::*sound)(), std::function<void()> navigate);   // the sound may be null
    void LeaveTo(SCREEN_NAME screen, void (InGameSound::*sound)());
    void LeaveToMenu();
    void LeaveToLevel(int level, DirectPoint from);

private:
    Optional<Node*> goFocus;   // tutorial pointer to the home screen
    bool isSkipping = false, isLeaving = false, isSilencing = false;
    METHODS(ShowQuestProgress)
    PROPERTIES(Component, goFocus)
};
