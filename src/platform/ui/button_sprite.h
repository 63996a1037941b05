#pragma once

#include "platform/base/settings.h"
#include "platform/graphics/sprite.h"

namespace engine {

// A button's background: a raised face that sinks onto the lip below it when pressed.
class ButtonSprite : public Sprite {
public:
    float lip = 8;                                               // height of the lip at the bottom of the sprite
    Optional<SpriteName> disabledPicture;                        // flat sprite for the disabled state
    Color pressColor = GetEngineSettings().skin.pressedButton;   // tints the pressed face

    // How far the node has moved down; the sprite's bottom edge stays in place.
    void SetPressDepth(float value) { pressDepth = value; }
    void SetDisabled(bool value) { isDisabled = value; }

    void Paint(Painter& painter) override;

private:
    void PaintPressed(Painter& painter) const;

    float pressDepth = 0;
    bool isDisabled = false;
    PROPERTIES(Sprite, lip, disabledPicture, pressColor)
};

}   // namespace engine
