// The old skill list, which sold levels for gold before training cards replaced it. Only developers open it.

#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/ui/screen_preview.h"
#include "game/ui/singleton_layer.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/layout.h"
#include "platform/ui/slider.h"

// One skill.
class ItemTraining : public Component {
public:
    void InitContentWithId(int skillId) {
        idItem = skillId;
        const UpgradeTraining& skill = *UIConfig::Instance().GetUpgradeConfig().GetSkillConfig(skillId);
        icon->SetPicture(skill.spriteDefault);
        description->text = UILocalization::GetLocalizedValue(skill.description);
        price->text = FormatAmount(skill.base_gold_to_up_level);
        slider_progress_collect->to = static_cast<float>(skill.num_card_to_upgrade);
    }
    void Training_OnClick() { UIPlayerInfor::Instance()->DoUpLevelSkill(idItem); }

private:
    int idItem = 0;
    Sprite* icon = nullptr;
    Text *description = nullptr, *price = nullptr;
    Slider* slider_progress_collect = nullptr;
    METHODS(Training_OnClick)
    PROPERTIES(Component, icon, description, price, slider_progress_collect)
};
COMPONENT(ItemTraining)

// The frame for a skill's details and upgrade, which never got its contents.
class PopupDetailTraining : public Component {
public:
    static std::string GetStringInforUpGrade(size_t upgrades) {
        constexpr const char* grades[] = {"UnLock", "Bronze", "Silver", "Gold"};
        return upgrades < std::size(grades) ? grades[upgrades] : "";
    }
    void SetViewDetailPopup(bool showsDetails) {
        GetNode()->SetActive(true);
        g_not_upgrade->SetActive(showsDetails);
        g_can_upgrade->SetActive(!showsDetails);
        img_backGround->height = showsDetails ? 864 : 566;
    }
    void Close_Onclick() { GetNode()->SetActive(false); }

private:
    Node *g_not_upgrade = nullptr, *g_can_upgrade = nullptr;
    Layout* img_backGround = nullptr;
    METHODS(Close_Onclick)
    PROPERTIES(Component, g_not_upgrade, g_can_upgrade, img_backGround)
};
COMPONENT(PopupDetailTraining)

class PilotTrainingController : public SingletonLayer<PilotTrainingController> {
public:
    void ShowDetailTraining() { popupDetail->SetViewDetailPopup(true); }

    void Start() override {
        for (int id = 0; id < UIConfig::Instance().GetUpgradeConfig().GetSumSkill(); ++id)
            Instantiate("UI/Hangar/OldSkill", listTraining)->Get<ItemTraining>()->InitContentWithId(id);
    }

private:
    Node* listTraining = nullptr;
    PopupDetailTraining* popupDetail = nullptr;
    METHODS(ShowDetailTraining)
    PROPERTIES(SingletonLayer, listTraining, popupDetail)
};
COMPONENT(PilotTrainingController)

SCREEN_PREVIEW(.name = "old_skills", .open = PreviewPopup<PilotTrainingController>)
