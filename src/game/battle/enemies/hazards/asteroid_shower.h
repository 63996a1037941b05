#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "platform/base/random.h"

enum class MeteorSide { LEFT, RIGHT, TOP, BOTTOM };

// An invisible enemy that sends volleys of asteroids, and holds its wave open until it has sent the last.
class AsteroidShower : public BaseEnemy {
public:
    void OnEnable() override;

protected:
    // Volleys are numbered from 1.
    virtual Coroutine Volley(int number) = 0;
    // A term of the series fiA1, fiA2, fiA1 + fiA2, ...; the first also stands for lower indices.
    int GetNumberMeteor(int index) const;

    // Half the size of the frame around the screen on which asteroids start.
    static Vec2 LaunchFrame();
    // A random point near place `index` of `count` along one side of that frame.
    static Vec2 LaunchPoint(MeteorSide side, int index, int count, Random& random);

private:
    Coroutine CreateMeteor();

    int fiA1 = 1, fiA2 = 2;
    int numberTurnEndWave = 2;   // volleys after the first
    PROPERTIES(BaseEnemy, fiA1, fiA2, numberTurnEndWave)
};

// Flies an asteroid in a straight line, and removes it from the battle once it has left the screen.
class AsteroidMovement : public Component {
public:
    struct Flight {
        Vec2 direction;           // unit vector
        float speed = 0;          // units/s
        float acceleration = 0;   // units/s²
        float margin = 0;         // units beyond the screen at which it is removed
    };
    static void Launch(BaseEnemy& asteroid, Flight flight);

    void OnSpawn() override { flight.reset(); }
    void FixedUpdate() override;

private:
    std::optional<Flight> flight;
    PROPERTIES(Component)
};
