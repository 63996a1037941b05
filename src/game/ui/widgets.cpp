// General-purpose widgets for prefabs. Only PopupWarning is in use at present.

#include "platform/animation/animator.h"
#include "platform/graphics/camera.h"
#include "platform/ui/layout_group.h"

namespace {

// In the units of a screen that is `height` high.
int ScreenWidth(int height) {
    Vec2 screen = Camera::CanvasSize();
    return static_cast<int>(screen.x * static_cast<float>(height) / screen.y);
}

// The even gap beside and between a row of cells.
int Gap(int rowWidth, int cellCount, int cellWidth) { return (rowWidth - cellCount * cellWidth) / (cellCount + 1); }

}   // namespace

// A notice that hides itself.
class PopupWarning : public Component {
public:
    void Show() { GetNode()->SetActive(true); }
    void OnEnable() override { StartCoroutine(HidePopup()); }

private:
    Coroutine HidePopup() {
        co_await Seconds(timeShow);
        GetNode()->SetActive(false);
    }

    float timeShow = 5.5f;   // s
    METHODS(Show)
    PROPERTIES(Component, timeShow)
};
COMPONENT(PopupWarning)

// Draws attention to its node by restarting the node's animation at intervals.
class FocusBackMenuController : public Component {
public:
    void OnEnable() override { StartCoroutine(Replay()); }

private:
    Coroutine Replay() {
        constexpr float interval = 6;   // s
        for (;;) {
            co_await Seconds(interval);
            animator->Reset();
        }
    }

    Animator* animator = nullptr;
    PROPERTIES(Component, animator)
};
COMPONENT(FocusBackMenuController)   // dormant

// Makes a list's cells as wide as a row of `numberGrid` evenly spaced cells would be.
class UIGridLayoutGroupFixCellSizeByScreenWidth : public Component {
public:
    void Start() override {
        int width = ScreenWidth(height);
        grid->cellSize.x = static_cast<float>(width - 2 * Gap(width, numberGrid, widthGrid));
    }

private:
    Grid* grid = nullptr;
    int height = 1280, numberGrid = 3, widthGrid = 190;
    PROPERTIES(Component, grid, height, numberGrid, widthGrid)
};
COMPONENT(UIGridLayoutGroupFixCellSizeByScreenWidth)   // dormant

// Spreads a grid's columns evenly over the screen's width.
class UIGridLayoutGroupFixSpacingByScreenWidth : public Component {
public:
    void Start() override {
        grid->spacing.x =
            static_cast<float>(Gap(ScreenWidth(height), grid->columns, static_cast<int>(grid->cellSize.x)));
    }

private:
    Grid* grid = nullptr;
    int height = 1280;
    PROPERTIES(Component, grid, height)
};
COMPONENT(UIGridLayoutGroupFixSpacingByScreenWidth)   // dormant

// Gives its node a share of another node's width.
class ScaleTabFollowScreenWidth : public Component {
public:
    void Start() override {
        rectFollow->UpdateLayout();
        GetNode()->GetOrAdd<Layout>()->width = rectFollow->Size().x * percent / 100;
    }

private:
    Layout* rectFollow = nullptr;
    float percent = 100;
    PROPERTIES(Component, rectFollow, percent)
};
COMPONENT(ScaleTabFollowScreenWidth)   // dormant
