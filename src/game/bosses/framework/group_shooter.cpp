/*
 * Spreads shots over a group of guns by counting how often each was chosen. OnCreate gives each
 * gun a warning line, and Shoot either fires the chosen gun at once or has ShootWithWarning wait
 * for the line first. Stop cancels both stages.
 */
#include "game/bosses/framework/group_shooter.h"

#include "game/battle/effects/warning_line.h"
#include "game/data/static.h"

namespace {

constexpr float warningTime = 1.5f;   // s

}   // namespace

void GroupShooter::OnCreate() {
    Gun::OnCreate();
    for (Gun* gun : childsShooter) {
        Node* line = Instantiate("Prefabs/Effects/WarningLine", gun->GetNode());
        line->SetActive(false);
        hellShooters.push_back({gun, 0, line->Get<WarningLine>()});
    }
}

void GroupShooter::OnSpawn() {
    Gun::OnSpawn();
    for (HellShooter& shooter : hellShooters) shooter.shotCount = 0;
}

void GroupShooter::Stop() {
    // Also ends waiting ShootWithWarning coroutines, so no gun fires once its warning is cut
    // short.
    Gun::Stop();
    for (HellShooter& shooter : hellShooters) {
        shooter.shot->Stop();
        shooter.line->GetNode()->SetActive(false);
    }
}

void GroupShooter::Shoot(bool hasWarning) {
    HellShooter* next = nullptr;
    for (HellShooter& shooter : hellShooters) {
        // On equal counts the earlier gun wins: with idle guns at 2, 1 and 1 shots, the second is
        // chosen.
        if (!shooter.shot->isBusy && (!next || shooter.shotCount < next->shotCount)) next = &shooter;
    }
    if (!next) return;
    ++next->shotCount;
    if (!hasWarning) return next->shot->Fire();
    // Reserves the gun during the warning, while its isShooting is still false; FinishShot clears
    // the flag.
    next->shot->isBusy = true;
    StartCoroutine(ShootWithWarning(next->shot, next->line));
}

Coroutine GroupShooter::ShootWithWarning(Gun* shot, WarningLine* line) {
    Vec2 from = shot->GetNode()->WorldPosition();
    co_await line->Warn(from, {from.x, Static::MinY() - 1}, warningWidth, warningTime);
    shot->Fire();
}

bool GroupShooter::isDoneShooting() const {
    return std::ranges::none_of(childsShooter, [](const Gun* gun) { return gun->isBusy; });
}

COMPONENT(GroupShooter)
