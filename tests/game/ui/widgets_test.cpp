/*
 * Tries out small interface components by adding them to the home scene's canvas from inline
 * prefabs. Make registers and instantiates such a prefab, then the test runs the world just short
 * of and just past the moment of a change. Most of the timings are therefore brackets around an
 * expected event.
 */
#include "game/screens/rewards/reward_cell.h"
#include "game/ui/coin_effect_controller.h"
#include "game/ui/sorting_ui.h"
#include "game/ui/tooltips.h"
#include "harness/world.h"
#include "platform/animation/animator.h"
#include "platform/ui/layout_group.h"

namespace {

// Reuses the name "Widget" for every prefab. A scene with a UICanvas must be loaded, and the
// returned node lives no longer than its World.
Node& Make(const std::string& prefab) {
    Prefab::Add("Widget", Json::Parse(prefab));
    return *Instantiate("Widget", Scene::Find("UICanvas"));
}

TEST(Widgets, GridsAndTabsFollowTheScreenWidth) {
    struct {
        int screenHeight;
        float cellWidth, spacing;
    } const cases[] = {{1920, 646, 30}, {2340, 580, -2}};
    for (auto [screenHeight, cellWidth, spacing] : cases) {
        World world("HomeScene", {.width = 1080, .height = screenHeight});
        Node& root = Make(R"({"Layout": {"width": 400}, "children": [
            {"name": "List", "Layout": {}, "Grid": {}, "UIGridLayoutGroupFixCellSizeByScreenWidth": {"grid": "."}},
            {"name": "Cells", "Layout": {}, "Grid": {"columns": 3, "cellSize": [200, 200]},
             "UIGridLayoutGroupFixSpacingByScreenWidth": {"grid": "."}},
            {"name": "Tab", "Layout": {}, "ScaleTabFollowScreenWidth": {"rectFollow": "..", "percent": 25}}]})");
        world.Run(0.1f);
        EXPECT_EQ(root.Child("List")->Get<Grid>()->cellSize.x, cellWidth);
        EXPECT_EQ(root.Child("Cells")->Get<Grid>()->spacing.x, spacing);
        EXPECT_EQ(root.Child("Tab")->Get<Layout>()->Size().x, 100);
    }
}

TEST(Widgets, AWarningHidesItselfEachTime) {
    World world("HomeScene");
    Node& warning = Make(R"({"PopupWarning": {}})");
    // The second pass shows that activation restarts the countdown, which ends between 5.4 and 5.6
    // seconds.
    for (int showing = 0; showing < 2; ++showing) {
        warning.SetActive(true);
        world.Run(5.4f);
        EXPECT_TRUE(warning.IsActive());
        world.Run(0.2f);
        EXPECT_FALSE(warning.IsActive());
    }
}

TEST(Widgets, AFocusReplaysAnAnimationThatHasEnded) {
    // Declared ahead of the World, so the machine outlives the animator that is given it.
    const auto states = StateMachine::Read(
        Json::Parse(R"({"clips": {"Wave": {"then": "Rest", "Hand": {"turn": [[1, 30]]}}, "Rest": {}}})"), "Focus");
    World world("HomeScene");
    Node& focus =
        Make(R"({"Animator": {}, "FocusBackMenuController": {"animator": "."}, "children": [{"name": "Hand"}]})");
    Animator& animator = *focus.Get<Animator>();
    animator.SetMachine(*states);
    world.Run(5.9f);
    EXPECT_EQ(animator.State(), "Rest");
    // The replay has to start between 5.9 and 6.1 seconds, long after Wave has passed on to Rest.
    world.Run(0.2f);
    EXPECT_EQ(animator.State(), "Wave");
}

TEST(Widgets, ALiftedButtonTakesTheTapsOfItsCover) {
    World world("HomeScene");
    // Cover is the later sibling and lies over Slot, so it takes the taps unless the slot is
    // lifted.
    Node& root = Make(R"({"Layout": {}, "children": [
        {"name": "Slot", "Layout": {"width": 200, "height": 200}, "Sprite": {"picture": "Menu/Parts/cell_empty"},
         "Button": {}, "SortingUI": {}, "ChangeSlotColor": {"item_name": "PROXIMO_PIECES"}},
        {"name": "Cover", "Layout": {}, "ColorRect": {"color": "#000000", "alpha": 0.7}}]})");
    Node& slot = *root.Child("Slot");
    int taps = 0;
    slot.Get<Button>()->onTap = [&] { ++taps; };
    // Press and release are separated by a run, so the button sees both states.
    auto tap = [&] {
        world.Press(slot.WorldPosition());
        world.Run(0.05f);
        world.Release();
        world.Run(0.05f);
    };
    slot.Get<SortingUI>()->SetHighestSorting();
    world.Run(0.3f);
    world.SaveScreenshot("lifted-slot");
    tap();
    EXPECT_EQ(taps, 1);
    slot.Get<SortingUI>()->SetNormal();
    world.Run(0.1f);
    tap();
    EXPECT_EQ(taps, 1);
}

TEST(Widgets, AnItemFliesToTheHangarTab) {
    World world("HomeScene");
    world.Run(0.3f);
    CoinEffectController::Play(ITEM_NAME::SPITFIRE_PIECES, {});
    // Held as a Ref because the burst removes itself: the icon is at its target after 1.45 seconds
    // and gone by 1.95.
    Ref<Node> icon = Scene::Find("UICanvas/ItemBurst(Clone)/Sign");
    world.Run(0.45f);
    world.SaveScreenshot("item-burst-1");
    world.Run(0.7f);
    world.SaveScreenshot("item-burst-2");
    world.Run(0.3f);
    world.SaveScreenshot("item-burst-3");
    EXPECT_LT(Distance(icon->WorldPosition(), Scene::Find("pos_fx_quest_to_upgrade")->WorldPosition()), 0.01f);
    world.Run(0.5f);
    EXPECT_FALSE(icon);
}

}   // namespace
