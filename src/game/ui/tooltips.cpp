#include "game/ui/tooltips.h"

#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/session/check_live_time.h"
#include "platform/ui/tooltip.h"

// A tooltip that also hides when the screen under it changes.
class SceneTooltip : public Tooltip {
public:
    void OnCreate() override { RegisterListener(*this, EventID::NOTI_HIDE_TOOL_TIP, &SceneTooltip::HideNow); }

private:
    void HideNow() { GetNode()->SetActive(false); }
    PROPERTIES(Tooltip)
};
COMPONENT(SceneTooltip)

static Ref<Tooltip> tooltip;

void ShowToolTip(const Node& target, const std::string& text, float seconds) {
    if (!tooltip) tooltip = Instantiate("UI/Kit/Tooltip", Scene::Find("UICanvas"))->Get<Tooltip>();
    tooltip->GetNode()->SetSiblingIndex(SIZE_MAX);
    tooltip->GetNode()->SetActive(false);   // it may still fade out, from the press that leads here
    tooltip->GetNode()->SetActive(true);
    tooltip->SetText(text);
    tooltip->PointAt(target, seconds);
}

// The tooltip stays for as long as the button is pressed, and `hideDelay` seconds longer.
static void ShowToolTipOnPress(Button& button, std::function<std::string()> text, float hideDelay) {
    button.onPress = [&button, text = std::move(text), hideDelay](bool isPressed) {
        if (isPressed) ShowToolTip(*button.GetNode(), text(), 0);
        else if (tooltip) tooltip->HideAfter(hideDelay);
    };
}

void ShowMissingStarsOnPress(Button& cover) {
    ShowToolTipOnPress(
        cover, [] { return Translate("txt_tooltip_not_enought_star"); }, 0.5f);
}

std::string GetToolTipContentProgression(UNLOCK_PROGRESS feature) {
    using enum UNLOCK_PROGRESS;
    static const std::map<UNLOCK_PROGRESS, const char*> names{
        {UNLOCK_UPGRADESHIP, "txt_tab_upgrade"}, {UNLOCK_GACHA, "txt_tab_gacha"},
        {UNLOCK_SHOP, "txt_tab_shop"},           {UNLOCK_QUEST, "txt_tab_quest"},
        {UNLOCK_ENDLESS, "lb_title_endless"},    {UNLOCK_CAMPAIGN_HARD, "lb_title_hardmode"}};
    auto name = names.find(feature);
    if (name == names.end()) return {};
    return UILocalization::GetLocalizedValue("txt_tut_unlock_at", Translate(name->second),
                                             UIConfig::Instance().GetUnlockConfig().GetLevelUnlockProgress(feature));
}

void ShowLockedToolTip(const Node& target, UNLOCK_PROGRESS feature) {
    ShowToolTip(target, GetToolTipContentProgression(feature));
}

void FeatureLock::OnCreate() {
    ShowToolTipOnPress(
        *cover, [this] { return GetToolTipContentProgression(feature); }, hideDelay);
}

void FeatureLock::OnEnable() {
    bool isUnlocked = CheckLiveTime::IsUnlockProgression(feature);
    button->SetInteractable(isUnlocked);
    cover->GetNode()->SetActive(!isUnlocked);
}

COMPONENT(FeatureLock)
