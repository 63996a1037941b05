#pragma once

#include "game/core/singleton.h"

// Tells the player when progress is not being saved, or when a damaged save was repaired or reset.
class SaveWarning : public TSingleton<SaveWarning> {
public:
    void Start() override { StartCoroutine(Watch()); }

private:
    Coroutine Watch();

    PROPERTIES(TSingleton)
};
