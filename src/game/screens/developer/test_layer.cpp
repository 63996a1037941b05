#include "game/core/format_text.h"
#include "game/data/static.h"
#include "game/screens/hangar/ui_upgrade_controller.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/quests/legacy/ui_quest_controller.h"
#include "game/screens/shop/legacy/gacha_controller.h"
#include "game/screens/shop/legacy/ui_shop_controller.h"
#include "game/session/shop/loot_boxes.h"
#include "game/ui/fader_scene.h"

// Buttons on the home screen that lead to the old screens. They appear only with the developer switch.
class TestLayer : public Component {
public:
    void Start() override { GetNode()->SetActive(Static::flags.inTesting); }

    // Stacks five screens, ending with the old loot tab.
    void testLayer() {
        Stack<UIShopController, UIUpgradeController, UIHomeController, UIQuestController, GachaController>();
    }
    void ShowOldShop() { Stack<UIShopController>(); }
    void ShowWheel() { FaderScene::Instance().GotoScreen(SCREEN_NAME::GACHA); }

    // Logs the share of each reward in a thousand boxes of each type.
    void RunRollTest() {
        constexpr int draws = 1000 * LootBoxes::rewardsPerBox;
        for (int index = 0; index < LootBoxes::typeCount; ++index) {
            std::map<std::string, int> counts;
            for (const UIReward& reward : LootBoxes::TableOf(BOX_TYPE{index}).Draw(draws))
                ++counts[FormatText("{0}_{1}", {EnumName(reward.itemReward), reward.sumReward})];
            std::string line = std::string(EnumName(BOX_TYPE{index})) + " ";
            for (const auto& [key, count] : counts)
                line += FormatText("({0}: {1:0.00}%) ", {key, 100.0 * count / draws});
            Log(line);
        }
    }

private:
    template <class... Layers>
    static void Stack() {
        (Layers::GetInstance()->Show(LAYER_TYPE::OVERLAY_NAVIGATOR), ...);
    }

    METHODS(testLayer, ShowOldShop, ShowWheel, RunRollTest)
    PROPERTIES(Component)
};
COMPONENT(TestLayer)
