#include "game/screens/hangar/evolve_eff_controller.h"

#include "game/core/out_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/static.h"
#include "game/ui/screen_preview.h"
#include "game/ui/ui_tweens.h"

namespace {

constexpr int pieceCount = 8;
constexpr float gatherTime = 1.2f, admireTime = 0.7f;   // s
constexpr float gatherRadius = 420;                     // canvas units
constexpr float gatherTurn = 220;                       // degrees
constexpr float raysPeriod = 40;                        // s per turn

}   // namespace

void EvolveEffController::ShowPopup(const Craft& craft) {
    Show(LAYER_TYPE::POPUP);
    StartCoroutine(Celebrate(craft));
}

Coroutine EvolveEffController::Celebrate(Craft craft) {
    bool isUnlock = craft.form == 0;
    if (OutGameSound* sound = OutGameSound::Instance()) {
        sound->StopSoundTrackHome();
        if (isUnlock) sound->PlayUnlockSound();
        else sound->PlayEvolveSound();
    }
    portrait->SetPicture(craft.portraits[std::max(craft.form - 1, 0)]);
    portrait->color = Static::Parse(isUnlock ? "#05070F" : "#FFFFFF");
    TweenFlash(portrait, 1, gatherTime, {.ease = Ease::InQuart});
    co_await GatherPieces(craft.piece);

    Reveal(craft);
    co_await Seconds(admireTime);

    const char* key = !isUnlock ? "tit_evolved" : craft.isDrone ? "tit_unlocked_drone" : "tit_unlocked";
    title->text = UILocalization::GetLocalizedValue(key);
    craftName->text = craft.name;
    for (Node* node : {title->GetNode()->Parent(), craftName->GetNode(), objBtnConti}) {
        node->SetActive(true);
        Pop(node, 0.5f, 0.25f);
    }
    canClose = true;
}

Tween EvolveEffController::GatherPieces(ITEM_NAME piece) {
    for (int index = 0; index < pieceCount; ++index) {
        Node* node = Instantiate("UI/Hangar/Piece", pieces);
        node->Get<Sprite>()->SetPicture(UIConfig::Instance().GetItemConfig().GetSpriteItemWithName(piece));
    }
    auto spiral = [this](float t) {
        for (int index = 0; index < pieceCount; ++index) {
            float angle = 360.0f * static_cast<float>(index) / pieceCount + gatherTurn * t;
            pieces->Child(index)->SetLocalPosition(Vec2{0, gatherRadius * (1 - t)}.Rotated(angle));
            pieces->Child(index)->SetLocalScale(1 - t / 2);
        }
    };
    spiral(0);
    return TweenValue(this, 0, 1, gatherTime, spiral, {.ease = Ease::InCubic});
}

void EvolveEffController::Reveal(const Craft& craft) {
    pieces->SetActive(false);
    revealed->SetActive(true);
    flash->alpha = 1;
    TweenAlpha(flash, 0, 0.3f, {.delay = 0.1f});
    if (craft.form == 0) rays->flash = 1;   // violet instead of gold
    TweenLocalRotationBy(rays->GetNode(), -360, raysPeriod, {.ease = Ease::Linear, .loops = 0});

    portrait->SetPicture(craft.Portrait());
    portrait->color = Static::Parse("#FFFFFF");
    Blink(portrait, 0.5f);
    portrait->GetNode()->SetLocalScale(1.7f);
    TweenLocalScale(portrait->GetNode(), 1.3f, 0.45f, {.ease = Ease::OutBack});
    Shake(portrait->GetNode()->Parent(), 14, 0.4f);
}

void EvolveEffController::Continue() {
    if (!canClose) return;
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundTrackHome();
    Close();
}

bool EvolveEffController::OnBack() {
    Continue();
    return true;
}

COMPONENT(EvolveEffController)

template <int form>
static const Node* PreviewCelebration() {
    Craft ship = Craft::Ship(2);
    ship.form = form;
    EvolveEffController::GetInstance()->ShowPopup(ship);
    return EvolveEffController::GetInstance()->GetNode();
}

SCREEN_PREVIEW(.name = "hangar_unlocked", .open = PreviewCelebration<0>, .settleTime = 2.3f)
SCREEN_PREVIEW(.name = "hangar_evolved", .open = PreviewCelebration<2>, .settleTime = 2.3f)
