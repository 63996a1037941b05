#pragma once

#include "game/battle/projectiles/bullet.h"
#include "game/bosses/setpiece/sword_path.h"
#include "platform/scene/tween.h"

// One link of the Angel's blade. It hurts the ship like a bullet, but is not used up.
class AngelSwordPiece : public Bullet {
public:
    // Each replaces the move in progress.
    void LocalMove(Vec2 destination, float seconds, bool hideOnArrival = false);
    void MoveTo(const SwordPath::Point& point);
    // Hides it in the hand.
    void Broke();
    bool isMoving() const { return move.IsRunning(); }

    void HitEnemy(BaseEnemy*) override {}
    void FixedUpdate() override {}

private:
    Tween move;
    size_t currentSegmentIndex = 0;
    PROPERTIES(Bullet)
};

// A blade of any length, laid out from pieces along the node's down vector. The last piece is always the tip. Each
// movement replaces the one in progress.
class AngelSword : public Component {
public:
    struct Blade {
        size_t pieceCount;       // beyond the one in the hand; limited to those it has
        float spacing = 0.55f;   // units
    };
    // Hidden pieces leave the hand one by one, tip first, so that all reach their slots together.
    void DrawSword(float duration, Blade blade);
    // The outer pieces slide in to become the blade, and the others vanish into the hand.
    void UndrawSword(float duration, Blade blade);
    // The path of a thrust of the whole chain, from the sword's present pose.
    SwordPath PlanImpale(Vec2 target, float spacing) const;
    // Shoots the chain along the path, holds it, and pulls it back to the resting blade.
    void Impale(SwordPath path, float speed, float spacing);
    bool IsAttacking() const { return movement.IsRunning(); }   // drawing or impaling

    void OnCreate() override;

private:
    Coroutine Draw(float duration, float spacing);
    Coroutine Thrust(SwordPath path, float speed, float spacing);
    Coroutine Slide(SwordPath path, float from, float to, float speed, float spacing);
    void SetLength(const Blade& blade);
    Vec2 SlotOf(size_t index, float spacing) const;   // in the hand if it is not part of the blade

    std::vector<AngelSwordPiece*> pieces;
    size_t firstPiece = 0;   // of the blade
    CoroutineHandle movement;

    PrefabPath swordPiecePrefab, swordTipPrefab;
    PROPERTIES(Component, swordPiecePrefab, swordTipPrefab)
};
