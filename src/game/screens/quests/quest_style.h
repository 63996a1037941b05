#pragma once

#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// A quest's progress bar and its label are mint once the target is reached.
inline void StyleQuestProgress(Sprite& fill, Text& label, bool isFinished) {
    fill.SetPicture(isFinished ? "Menu/Parts/progress_mint" : "Menu/Parts/progress_cyan");
    label.color = isFinished ? Color{0.30f, 0.95f, 0.65f} : Color{0.96f, 0.97f, 1};
}
