/*
 * Runs a strike as one coroutine over three lines. Strike cancels the previous run and starts Run,
 * which places the lines, then hits once per physics step while keeping them joined to the two
 * moving nodes, fades them and ends in Hide. Hide also resets alpha, so the next run starts with
 * opaque lines.
 */
#include "game/bosses/scaled/light_beam.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/projectiles/area_damage.h"

namespace {

constexpr float thinWidth = 0.1f;       // units, of both lines as the warning begins
constexpr float hitWidthShare = 0.8f;   // of the beam's width

}   // namespace

void LightBeam::Strike(Node* source, Node* destination, bool hasWarning) {
    Cancel();
    strike = StartCoroutine(Run(source, destination, hasWarning));
}

Coroutine LightBeam::Run(Ref<Node> source, Ref<Node> destination, bool hasWarning) {
    Join(*source, *destination);
    lightning->width = thinWidth;
    lightning->SetEnabled(true);
    warning->SetEnabled(hasWarning);
    // Without a warning the loop is skipped and no frame passes before the strike. With the
    // default values, the width at 0.5 s is Lerp(0.1, 0.5, 0.5) = 0.3 units.
    for (float time = 0; hasWarning && time < warningTime; time += Time::Delta()) {
        warning->width = Lerp(thinWidth, warningWidth, time / warningTime);
        co_await NextFrame{};
    }
    warning->SetEnabled(false);

    lightning->width = lightningWidth;
    beam->width = beamWidth;
    beam->SetEnabled(true);
    for (float left = strikeTime; left > 0 && source && destination; left -= Time::step) {
        Join(*source, *destination);
        HitBetween(source->WorldPosition(), destination->WorldPosition());
        co_await NextStep{};
    }

    // Ends when the quicker fade is done: with 0.3 s and 0.2 s the beam is still at about a third
    // when Hide switches it off.
    while (beam->alpha > 0 && lightning->alpha > 0 && source && destination) {
        Join(*source, *destination);
        beam->alpha = MoveTowards(beam->alpha, 0, Time::Delta() / beamFadeTime);
        lightning->alpha = MoveTowards(lightning->alpha, 0, Time::Delta() / lightFadeTime);
        co_await NextFrame{};
    }
    Hide();
}

void LightBeam::Join(const Node& source, const Node& destination) {
    for (Beam* line : {warning, beam, lightning}) line->SetEnds(source.WorldPosition(), destination.WorldPosition());
}

void LightBeam::HitBetween(Vec2 from, Vec2 to) const {
    const auto* owner = GetNode()->GetInParents<BaseEnemy>();
    // By default 7 by 0.24 units, centred between the points. If these are 4 units apart, the box
    // reaches 1.5 units beyond each.
    const Vec2 size{beamLength, beamWidth * hitWidthShare};
    for (const Hit& hit : Contacts::OverlapBox((from + to) / 2, size, (to - from).Angle(), {"Ship", "Enemy"})) {
        if (auto* ship = hit.node->GetInParents<ShipController>()) ship->ShipGetHit();
        else if (!owner || !hit.node->IsDescendantOf(owner->GetNode())) DamageEnemy(*hit.node, damage);
    }
}

void LightBeam::Cancel() {
    strike.Stop();
    Hide();
}

void LightBeam::Hide() {
    for (Beam* line : {warning, beam, lightning}) {
        line->SetEnabled(false);
        line->alpha = 1;
    }
}

COMPONENT(LightBeam)
