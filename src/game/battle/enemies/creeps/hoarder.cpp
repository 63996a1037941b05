#include "game/battle/enemies/creeps/creep.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/session/quests/quest_data_collection.h"
#include "platform/animation/animator.h"

namespace {

constexpr float stay = 10;      // s in its place before it wants to leave
constexpr float castTime = 3;   // s in which it can still be killed
constexpr Vec2 blinkPlace{0, -0.34f};

}   // namespace

// Carries the wave's treasure, and leaves with it when it isn't killed in time.
class Hoarder : public Creep {
public:
    Hoarder() { explodeEffectName = "Hoarder_Explode"; }

    void StartSelfBehavior() override { Start(Vanish()); }
    void Die(bool killed) override;

private:
    Routine Vanish();
    void Tell(const std::string& key);

    Node* blinkCast = nullptr;   // sparkles while it prepares to vanish
    AUTHORED(Creep, blinkCast)
};

Routine Hoarder::Vanish() {
    co_await Seconds{stay};
    Bob(false, true);
    blinkCast->SetActive(true);
    animator->Trigger("Vanish");
    InGameSound::Instance()->RetreatCharge();
    co_await Seconds{castTime};
    InGameSound::Instance()->RetreatCast();
    blinkCast->SetActive(false);

    ShowEffect("Hoarder_FX_Blink", GetNode()->Position() + blinkPlace, 1);
    Tell("txt_hoarder_retreated");
    GameController::Instance()->hoarderVanished = true;
    GameController::Instance()->RemoveEnemy(this, false, true);
}

void Hoarder::Die(bool killed) {
    Creep::Die(killed);
    if (blinkCast) blinkCast->SetActive(false);
    if (!killed) return;
    Tell("txt_hoarder_die");
    QuestDataCollection::Instance().KilledHoader();
}

void Hoarder::Tell(const std::string& key) {
    UIInGame::Instance()->ShowGetItemText(UILocalization::GetLocalizedValue(key), GetNode()->Position());
}

COMPONENT(Hoarder)
