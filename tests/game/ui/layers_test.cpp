/*
 * Exercises the layer stack and the dialog boxes on a small canvas made of three test layers. The
 * fixture registers their prefabs and builds a manager around a dimmer and a navigator. The tests
 * then show, close and send Back to layers, and read the outcome from sibling order, stack order
 * and callbacks.
 */
#include "game/ui/confirm_box.h"
#include "game/ui/singleton_layer.h"
#include "game/ui/waiting_box.h"
#include "harness/world.h"
#include "platform/input/keys.h"
#include "platform/ui/fading_group.h"

namespace {

class FirstLayer : public SingletonLayer<FirstLayer> {
    PROPERTIES(SingletonLayer)
};
COMPONENT(FirstLayer)

class SecondLayer : public SingletonLayer<SecondLayer> {
public:
    // The comma operator closes the layer first and then returns true.
    bool OnBack() override { return Close(), true; }
    PROPERTIES(SingletonLayer)
};
COMPONENT(SecondLayer)

class ThirdLayer : public SingletonLayer<ThirdLayer> {
    PROPERTIES(SingletonLayer)
};
COMPONENT(ThirdLayer)

struct LayerTest : testing::Test {
    // The world member is constructed before SetUp runs, so the canvas has a scene to go into.
    void SetUp() override {
        Prefab::Add("Layers/First", Json::Parse(R"({"FirstLayer": {}})"));
        Prefab::Add("Layers/Second", Json::Parse(R"({"SecondLayer": {}})"));
        Prefab::Add("Layers/Third", Json::Parse(R"({"ThirdLayer": {}})"));
        // The instance is renamed because lookups use the plain name "UICanvas", while instances
        // otherwise carry a "(Clone)" suffix.
        Prefab::Read(Json::Parse(R"({"name": "UICanvas", "Canvas": {}, "children": [
            {"name": "Layers", "children": [{"name": "Dimmer"}, {"name": "Navigator"}],
             "LayerManager": {"listPrefabLayer": ["Layers/First", "Layers/Second", "Layers/Third"],
                              "bg_transparent": "Dimmer", "layerNavi": "Navigator"}}]})"),
                     "layers")
            ->Instantiate()
            ->name = "UICanvas";
    }
    // Names of the manager's active children, back to front.
    static std::string VisibleLayers() {
        std::string names;
        Node* layers = Scene::Find("UICanvas")->Child("Layers");
        for (size_t index = 0; index < layers->ChildCount(); ++index) {
            Node* node = layers->Child(index);
            // A closed layer can remain a child until it is destroyed, so pending nodes are
            // skipped. Cutting at the parenthesis turns "First(Clone)" into "First "; a name
            // without one is kept whole.
            if (node->IsActive() && !node->IsPendingDestroy())
                names += node->name.substr(0, node->name.find('(')) + " ";
        }
        return names;
    }

    World world;
};

TEST_F(LayerTest, ScreensHideEachOtherPopupsDoNot) {
    FirstLayer* first = FirstLayer::GetInstance();
    first->Show(LAYER_TYPE::BELOW_NAVIGATOR);
    EXPECT_EQ(VisibleLayers(), "Dimmer First Navigator ");
    // A popup goes in front of the navigator and leaves the screen behind it active.
    SecondLayer::GetInstance()->Show(LAYER_TYPE::POPUP);
    EXPECT_EQ(VisibleLayers(), "Dimmer First Navigator Second ");
    // A second screen deactivates the first and closes the popup. Its order is 2, so the popup
    // takes no place in the count.
    ThirdLayer::GetInstance()->Show(LAYER_TYPE::OVERLAY_NAVIGATOR);
    EXPECT_FALSE(first->GetNode()->IsActive());
    EXPECT_FALSE(SecondLayer::IsOpen());
    EXPECT_EQ(ThirdLayer::GetInstance()->SortStackOrder(), 2);

    // Showing it again reuses the instance and moves it to the top.
    EXPECT_EQ(FirstLayer::GetInstance(), first);
    first->Show(LAYER_TYPE::BELOW_NAVIGATOR);
    EXPECT_EQ(first->SortStackOrder(), 2);
    FirstLayer::Close();
    EXPECT_TRUE(ThirdLayer::IsOpen());   // the layer below is shown again
    EXPECT_EQ(ThirdLayer::GetInstance()->SortStackOrder(), 1);
    // No frame has run since Close, yet GetInstance must already hand out a new object instead of
    // the closed one.
    EXPECT_NE(FirstLayer::GetInstance(), first);
}

TEST_F(LayerTest, BackKeyClosesTopmostOnly) {
    FirstLayer::GetInstance()->Show(LAYER_TYPE::BELOW_NAVIGATOR);
    SecondLayer::GetInstance()->Show(LAYER_TYPE::POPUP);
    int closed = 0;
    ConfirmBox::Setup()->AddMessageOK("Notice", "Once.", [&] { ++closed; });
    auto back = [&] {
        Keys::Press(Key::Back);
        world.Run(0.1f);
        world.Run(0.1f);
    };
    // Back on a box with only an OK button counts as OK. The layers underneath must not see the
    // same key press.
    back();
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(SecondLayer::IsOpen());
    back();
    EXPECT_FALSE(SecondLayer::IsOpen());
    EXPECT_TRUE(FirstLayer::IsOpen());
}

TEST_F(LayerTest, DialogsStackAndCallBackOnce) {
    InfoBox* info = InfoBox::Setup()->Show("Read me.", "Info");
    std::string order;
    // The last callback reports the closing and runs before the answer, hence "closed yes ". The
    // info box is hidden meanwhile and returns afterwards.
    ConfirmBox* box = ConfirmBox::Setup()->AddMessageYesNo(
        "Leave?", "", [&] { order += "yes "; }, {}, "", "", [&] { order += "closed "; });
    EXPECT_FALSE(info->IsActiveAndEnabled());
    world.Run(0.6f);
    world.SaveScreenshot("confirm-box");
    box->OnClickYesButton();
    EXPECT_EQ(order, "closed yes ");
    EXPECT_TRUE(info->IsActiveAndEnabled());
    // The box is reused, and its old closing callback must be gone: only "ok" is added.
    box->Setup()->AddMessageOK("Again", "", [&] { order += "ok"; });
    box->OnClickYesButton();
    EXPECT_EQ(order, "closed yes ok");
    EXPECT_TRUE(info->CloseCurrentBox());
    EXPECT_FALSE(info->CloseCurrentBox());
}

TEST_F(LayerTest, WaitingBoxTimesOut) {
    Time::SetScale(0);
    bool timedOut = false;
    WaitingBox::Setup()->ShowWaiting(1, [&] { timedOut = true; });
    world.Run(0.9f);
    EXPECT_FALSE(timedOut);
    world.Run(0.2f);
    EXPECT_TRUE(timedOut);
    // This wait is hidden at once. The long run shows that the callback of the first wait doesn't
    // fire again.
    WaitingBox::Setup()->ShowWaiting("Loading");
    timedOut = false;
    WaitingBox::Setup()->HideWaiting();
    world.Run(21);
    EXPECT_FALSE(timedOut);
}

}   // namespace
