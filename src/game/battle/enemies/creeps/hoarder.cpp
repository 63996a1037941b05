#include "game/battle/effects/play_effect.h"
#include "game/battle/enemies/creeps/creep.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/session/quests/quest_data_collection.h"
#include "platform/animation/animator.h"

namespace {

constexpr float stayTime = 10;   // s in its slot before it starts to leave
constexpr float castTime = 3;    // s during which it can still be killed
constexpr Vec2 blinkOffset{0, -0.34f};

}   // namespace

// Carries the wave's treasure and escapes with it unless killed in time.
class Hoarder : public Creep {
public:
    Hoarder() { explodeEffectName = "Hoarder_Explode"; }

    void StartSelfBehavior() override { StartCoroutine(Vanish()); }
    void Die(bool killed) override;

private:
    Coroutine Vanish();
    void ShowMessage(const std::string& key);

    Node* blinkCast = nullptr;   // sparkles while it prepares to vanish
    PROPERTIES(Creep, blinkCast)
};

Coroutine Hoarder::Vanish() {
    co_await Seconds{stayTime};
    Bob(false, true);
    blinkCast->SetActive(true);
    animator->Trigger("Vanish");
    InGameSound::Instance()->RetreatCharge();
    co_await Seconds{castTime};
    InGameSound::Instance()->RetreatCast();
    blinkCast->SetActive(false);

    PlayEffect("Hoarder_FX_Blink", GetNode()->WorldPosition() + blinkOffset, 1);
    ShowMessage("txt_hoarder_retreated");
    GameController::Instance()->hoarderVanished = true;
    GameController::Instance()->RemoveEnemy(this, false, true);
}

void Hoarder::Die(bool killed) {
    Creep::Die(killed);
    blinkCast->SetActive(false);
    if (!killed) return;
    ShowMessage("txt_hoarder_die");
    QuestDataCollection::Instance().KilledHoader();
}

void Hoarder::ShowMessage(const std::string& key) {
    UIInGame::Instance()->ShowGetItemText(UILocalization::GetLocalizedValue(key), GetNode()->WorldPosition());
}

COMPONENT(Hoarder)
