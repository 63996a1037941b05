#pragma once

#include "game/ui/back_handler.h"
#include "platform/input/touch.h"

// How a layer is shown: over the navigator (tab bar and header), below it, or as a popup above everything.
enum class LAYER_TYPE { OVERLAY_NAVIGATOR, BELOW_NAVIGATOR, POPUP };

// Base of every screen and popup outside the battle. Each is on the stack of the scene's LayerManager.
class BaseLayer : public Touchable, public BackHandler {
public:
    // A full screen moves to the top of the stack and hides the others; a popup leaves them as they are.
    void Show(LAYER_TYPE layer_type);
    LAYER_TYPE LayerType() const { return layer_type; }
    int SortStackOrder() const { return m_SortOder; }   // 0 is the bottom

    void OnCreate() override;
    void OnTouchEnd(const Finger&) override;   // hides open tooltips
    bool OnBack() override { return false; }
    // Whether a caption of the tab bar's lessons hides nothing that matters here.
    virtual bool HasRoomForCaption() const { return false; }

protected:
    static void PlayClick();   // for keys and swipes; a button plays its own sound

private:
    friend class LayerManager;
    void FadeIn();

    int m_SortOder = 0;
    LAYER_TYPE layer_type = LAYER_TYPE::OVERLAY_NAVIGATOR;
    PROPERTIES(Touchable)
};
