#pragma once

#include <functional>
#include <string>

#include "game/core/localization_manager.h"
#include "game/ui/confirm_box.h"

// Appends up to three dots, one more each second. No-break spaces stand in for the others, so that a centred line
// hardly moves.
inline std::string WithRunningDots(std::string text) {
    constexpr int maxDots = 3;
    const int dots = static_cast<int>(Time::RealNow()) % (maxDots + 1);
    for (int dot = 0; dot < maxDots; ++dot) text += dot < dots ? "." : "\u00A0";
    return text;
}

// A message with one button. `closed` runs once, however the box is closed.
inline ConfirmBox* ShowDuelMessage(const char* titleKey, const char* textKey, std::function<void()> closed = {}) {
    return ConfirmBox::Setup()->AddMessageOK(Translate(titleKey), Translate(textKey), std::move(closed),
                                             Translate("btn_ok"));
}

// The same with a close button too, for a match that has been interrupted.
inline void ShowMatchInterrupted(const char* titleKey, const char* textKey, const std::function<void()>& closed = {}) {
    ConfirmBox::Setup()->AddMessageYesClose(Translate(titleKey), Translate(textKey), {}, Translate("btn_ok"), closed);
}
