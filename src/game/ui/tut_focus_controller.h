#pragma once

#include "game/data/names.h"
#include "platform/ui/toggle.h"

// One step of a menu tutorial: while it is the current step, a hand points at this node's parent.
//
// A point on a Button advances when that is tapped. A point on a Toggle advances as soon as that is on, and takes the
// tutorial back to its own step when it is off, so a player who wanders away is led back. A point whose `stepNext` is
// not set only shows the way.
class TutFocusController : public Component {
public:
    // Marks a tutorial as taught, whether or not it was being shown.
    static void Complete(TutorialData tutorial);

    void ChangeTutorialStep();   // the player has used the control
    TutorialData Tutorial() const { return condition; }

    void Start() override;
    void LateUpdate() override;
    void OnDisable() override { HideMarker(); }

private:
    bool IsBeingTaught() const;
    bool IsCurrent() const;
    bool IsCovered() const;
    bool CanExplain() const;
    void ShowMarker();
    void Explain();
    void HideMarker();

    TutorialData condition = TutorialData::MAX;
    int stepCurrent = 0;
    std::optional<int> stepNext;
    bool isFinalFocus = false;
    float captionDistance = 210;   // canvas units from the control towards the middle of the screen

    Ref<Toggle> toggle;
    Ref<Node> focusObject;
    bool isExplained = false;
    PROPERTIES(Component, condition, stepCurrent, stepNext, isFinalFocus, captionDistance)
};
