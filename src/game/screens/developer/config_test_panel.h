#pragma once

#include "platform/graphics/text.h"
#include "platform/ui/input_field.h"

// Edits the save before the first screen loads. Shown only with --test-panel.
class ConfigTestPanel : public Component {
public:
    void SetLoadCallBack(std::function<void()> action) { loadAction = std::move(action); }
    void ApplyButton();   // applies and empties every field that has a value
    void ClearButton();
    void LoadButton();
    void OnLevelUnlockIFValueChange();   // keeps the field within the campaign

    void Start() override;

private:
    InputField *goldIF = nullptr, *crystalIF = nullptr, *levelUnlockIF = nullptr, *shipUnlockIF = nullptr;
    InputField *pilotCardIF = nullptr, *allPieceIF = nullptr, *allDronePieceIF = nullptr;
    std::function<void()> loadAction;
    METHODS(ApplyButton, ClearButton, LoadButton)
    PROPERTIES(Component, goldIF, crystalIF, levelUnlockIF, shipUnlockIF, pilotCardIF, allPieceIF, allDronePieceIF)
};
