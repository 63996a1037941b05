#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/ui/tooltips.h"
#include "game/ui/tut_focus_controller.h"
#include "game/ui/ui_tweens.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/sprite.h"

namespace {

constexpr int levelCount = 3;
constexpr float lineFillTime = 0.3f;   // s
constexpr Color green{0.3f, 1, 0.34f}, red{0.9f, 0, 0};
const Color onGold = Static::Parse("#0A0E1A");

// In the order of TRANING_TYPE.
const struct {
    int (DataKeeper::*level)();
    bool (DataKeeper::*learn)(int);
} tracks[] = {{&DataKeeper::GetGunUpgradeLevel, &DataKeeper::GunUpgradeLevelUp},
              {&DataKeeper::GetOverloadLevel, &DataKeeper::OverloadLevelUp},
              {&DataKeeper::GetShieldLevel, &DataKeeper::ShieldLevelUp},
              {&DataKeeper::GetMissileLevel, &DataKeeper::MissileLevelUp},
              {&DataKeeper::GetWealthLevel, &DataKeeper::WealthLevelUp},
              {&DataKeeper::GetPilotDroneLevel, &DataKeeper::DronesLevelUp}};

// One level of one track.
struct Slot {
    const PilotTraningConfig* row;
    Node* node;

    const auto& Track() const { return tracks[static_cast<size_t>(row->type)]; }
    bool IsLearned() const { return (Save().*Track().level)() >= row->level; }
    bool IsNext() const { return (Save().*Track().level)() + 1 == row->level; }

    void Draw(Node& card) const {
        std::string state = IsLearned() ? "learned" : IsNext() ? "next" : "open";
        card.Get<Sprite>()->SetPicture("Screens/Hangar/Parts/training_" + state);
        Sprite& icon = *card.Child("Icon")->Get<Sprite>();
        icon.SetPicture(IsLearned() ? row->spItemActive : row->spItemDeActive);
        icon.alpha = IsLearned() || IsNext() ? 1 : 0.35f;
    }
};

}   // namespace

// The hangar's pilot training: six tracks of three levels, paid with training cards.
class TabPilotTraining : public Component {
public:
    void Start() override {
        for (int level = levelCount; level >= 1; --level) {   // tracks climb from below
            for (int track = 0; track < std::ssize(tracks); ++track) AddSlot(TRANING_TYPE{track}, level);
        }
        RegisterListener(*this, EventID::CHANGE_LANG, &TabPilotTraining::UpdateUI);
        UpdateUI();
    }

    void OnEnable() override {
        if (!slots.empty()) UpdateUI();
    }

    void Learn_OnClick() {
        const Slot& slot = slots[selected];
        if (!slot.IsNext() || !(Save().*slot.Track().learn)(slot.row->cardRequire)) return;
        TutFocusController::Complete(TutorialData::PilotTraining);
        AnalyticsManager::PilotLearn(EnumName(slot.row->type));
        UpdateUI();
        aniLearning->GetNode()->SetWorldPosition(slot.node->WorldPosition());
        aniLearning->Play();
        Node* line = slot.node->Child("Line/Lit");
        line->SetLocalScale(Vec2{1, 0});
        TweenLocalScale(line, 1, lineFillTime);
        for (Node* node : {slot.node, card}) {
            Blink(node->Get<Sprite>(), 0.5f);
            Pop(node, 1.25f, 0.3f);
        }
    }

    void ShowToolTip() {
        ::ShowToolTip(*txt_sum_card->GetNode()->Parent(), UILocalization::GetLocalizedValue("txt_pilot_tooltip"));
    }

private:
    void AddSlot(TRANING_TYPE track, int level) {
        bool isFirst = track == TRANING_TYPE::PILOT_GUN && level == 1;
        if (isFirst) selected = slots.size();
        Node* node = Instantiate("UI/Hangar/TrainingSlot", grid);
        node->name = std::string(EnumName(track)) + std::to_string(level);
        node->Child("Line")->SetActive(level < levelCount);
        node->Child("Tutorial")->SetActive(isFirst);
        node->Get<Toggle>()->onChange = [this, index = slots.size()](bool) {
            selected = index;
            UpdateUI();
        };
        slots.push_back({UIConfig::Instance().GetPilotTrainingConfig().GetTrainingConfig(track, level), node});
    }

    void UpdateUI() {
        for (const Slot& slot : slots) {
            slot.Draw(*slot.node);
            slot.node->Get<Toggle>()->Set(&slot == &slots[selected]);
            slot.node->Child("Next")->SetActive(slot.IsNext());
            slot.node->Child("Line/Lit")->SetActive(slot.IsLearned());
        }
        txt_sum_card->text = std::to_string(Save().TrainingCardAmount());
        ShowDetails(slots[selected]);
    }

    void ShowDetails(const Slot& slot) {
        slot.Draw(*card);
        txt_name_training->text = UILocalization::GetLocalizedValue(slot.row->nameTraining, slot.row->level);
        txt_desc_training->text = UILocalization::GetLocalizedValue(slot.row->descTraining);

        bool canPay = Save().TrainingCardAmount() >= slot.row->cardRequire;
        btnLearn->GetNode()->SetActive(slot.IsNext());
        btnLearn->SetInteractable(canPay);
        txt_card_require->text = std::to_string(slot.row->cardRequire);
        for (Text* text : {txt_title_btn_learn, txt_card_require}) {
            text->color = canPay ? onGold : red;
            text->outline = canPay ? 0 : 3;   // or red is hard to read on the disabled button
            text->flash = 0;                  // or it would be grey there
        }

        txt_status_learned->GetNode()->Parent()->SetActive(!slot.IsNext());
        txt_status_learned->color = slot.IsLearned() ? green : red;
        txt_status_learned->text = UILocalization::GetLocalizedValue(
            slot.IsLearned() ? "txt_pilot_note_learn" : "txt_pilot_note_learn_previous");
    }

    Node *grid = nullptr, *card = nullptr;
    Text *txt_sum_card = nullptr, *txt_name_training = nullptr, *txt_desc_training = nullptr;
    Text *txt_title_btn_learn = nullptr, *txt_card_require = nullptr, *txt_status_learned = nullptr;
    Button* btnLearn = nullptr;
    Particles* aniLearning = nullptr;

    std::vector<Slot> slots;
    size_t selected = 0;
    METHODS(Learn_OnClick, ShowToolTip)
    PROPERTIES(Component, grid, card, txt_sum_card, txt_name_training, txt_desc_training, txt_title_btn_learn,
               txt_card_require, txt_status_learned, btnLearn, aniLearning)
};
COMPONENT(TabPilotTraining)
