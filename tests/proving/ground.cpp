// A small sample battle that uses the whole engine, and a good place to start reading. The ship follows the finger and
// fires; drifters sway, shoot and dive; hits flash; coins fly to the counter; a popup pauses the game. The scene is
// tests/Resources/Scenes/ProvingGround.json.

#include "game/battle/pooling.h"
#include "platform/audio/audio_source.h"
#include "platform/base/random.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/text.h"
#include "platform/input/touch.h"
#include "platform/ui/list.h"
#include "platform/ui/popup_transition.h"

namespace {

Vec2 RandomPoint(float left, float right, float bottom, float top) {
    // x is drawn before y, so swapping the two draws would give other points for the same sequence
    // of random numbers.
    float x = Random::gameplay.Float(left, right);
    return {x, Random::gameplay.Float(bottom, top)};
}

}   // namespace

// Flies straight. Whatever it hits returns it to the pool.
class ProvingShot : public Component {
public:
    void FixedUpdate() override {
        // Moves along the node's own up direction, so its rotation decides where it flies.
        GetNode()->SetWorldPosition(GetNode()->WorldPosition() + GetNode()->Up() * speed * Time::step);
    }

private:
    float speed = 12;   // units/s
    PROPERTIES(Component, speed)
};
COMPONENT(ProvingShot)

// The player's ship. It keeps the offset it had from the finger at touch-down.
class Pilot : public Component {
public:
    void OnEnable() override { CallRepeatedly("Fire", fireInterval, fireInterval); }

    void Update() override {
        const Finger* finger = Touch::SteeringFinger();
        // PausePopup sets the time scale to 0. Without this check a finger on its widgets would
        // drag the ship along.
        if (!finger || Time::Scale() == 0) return;
        // Measured from where the finger touched down, not from where it is now, so movement
        // before this frame still counts. A ship at (0, -3) and a touch at (0, -3.5) give the
        // offset (0, 0.5).
        if (finger->isNew) fingerOffset = GetNode()->WorldPosition() - finger->start;
        // Keeps the ship half a unit inside the play area. The clamp doesn't change the offset, so
        // the ship waits at the edge until the finger comes back within reach.
        GetNode()->SetWorldPosition(Camera::PlayArea().Expanded(-0.5f).ClosestPoint(finger->position + fingerOffset));
    }

    // The ship has no health, so a hit makes it blink and no more.
    void OnContactBegin(const Contact& contact) override {
        if (contact.OtherHasTag("EnemyShot")) Pooling::Instance().ReturnObject(contact.other);
        Blink(look);
    }

private:
    void Fire() {
        for (Node* gun : guns) {
            Pooling::Instance().SpawnObject("Shot", gun->WorldPosition(), true, "Proving/");
        }
        sound->Play();
    }

    float fireInterval = 0.12f;   // seconds between volleys
    std::vector<Node*> guns;
    Visual* look = nullptr;
    AudioSource* sound = nullptr;
    Vec2 fingerOffset;
    METHODS(Fire)
    PROPERTIES(Component, fireInterval, guns, look, sound)
};
COMPONENT(Pilot)

// Sways in its row, shoots at random, and sometimes dives past the player and returns.
class Drifter : public Component {
public:
    struct State {   // reset on every spawn
        int health = 8;
        Vec2 home;
        bool isDiving = false;
    };

    // Must follow each spawn, because a drifter from the pool still has the state it died with.
    // The assignment gives every member but home its default, so health is 8 again, and it has to
    // come before the coroutine, which heads for home.
    void Enter(Vec2 home) {
        state = {.home = home};
        StartCoroutine(Behave());
    }

    void OnContactBegin(const Contact& contact) override {
        if (!contact.OtherHasTag("Shot")) return;
        Pooling::Instance().ReturnObject(contact.other);
        Blink(look);
        // Starting from 8, the eighth shot brings health to 0.
        if (--state.health <= 0) Die();
    }

private:
    Coroutine Behave() {
        co_await TweenWorldPosition(GetNode(), state.home, TweenDuration::FromSpeed(6), {.ease = Ease::OutCubic});
        float side = 0.25f;
        // Dive, shot and sway are awaited one after the other, so a drifter stays in place while
        // it charges a shot.
        for (;;) {
            if (Random::gameplay.Chance(0.12f)) co_await Dive();
            if (Random::gameplay.Chance(0.3f)) co_await Shoot();
            side = -side;
            // The target is counted from home and not from the current position, so the row
            // doesn't wander. With home x at 1, the first sway goes to 0.75, as side has just been
            // flipped, and the next to 1.25.
            co_await TweenWorldPosition(GetNode(), state.home + Vec2{side, 0}, 0.9f, {.ease = Ease::InOutSine});
        }
    }

    Coroutine Shoot() {
        charge->SetActive(true);
        co_await Seconds(0.35f);
        charge->SetActive(false);
        Pooling::Instance().SpawnObject("EnemyShot", charge->WorldPosition(), 180, true, "Proving/");
    }

    Coroutine Dive() {
        // Starts the dive towards the middle. From home (-2, 3.4) side is 1, and the path runs
        // through (-1, 4), (2, -1), (-1.5, -3.2) and (-2.2, 0) back to home.
        float side = GetNode()->WorldPosition().x < 0 ? 1 : -1;
        std::vector<Vec2> path{
            state.home + Vec2{side, 0.6f}, {side * 2, -1}, {-side * 1.5f, -3.2f}, {-side * 2.2f, 0}, state.home};
        co_await TweenPath(GetNode(), path, TweenDuration::FromSpeed(5), {.facing = 90}, {.ease = Ease::InOutSine});
        // The path tween turns the node along its course, so it has to be set upright again before
        // the swaying goes on.
        co_await TweenLocalRotation(GetNode(), 0, 0.2f);
    }

    void Die() {
        // Taken first, since the explosion and the coins start here and the node itself goes back
        // to the pool at the end.
        Vec2 position = GetNode()->WorldPosition();
        Pooling& pool = Pooling::Instance();
        pool.ReturnObject(pool.SpawnObject("EnemyExplode", position, true, "Effects/"), 1.5f);
        for (int coin = 0; coin < 3; ++coin) pool.SpawnObject("Coin", position, true, "Proving/");
        pool.ReturnObject(GetNode());
    }

    State state;
    Visual* look = nullptr;
    Node* charge = nullptr;
    PROPERTIES(Component, look, charge)
};
COMPONENT(Drifter)

// The coin counter.
class Purse : public Component {
public:
    void Add(int amount) {
        coins += amount;
        text->text = std::to_string(coins);
        TweenLocalScale(text->GetNode(), 1.25f, 0.08f, {.loops = 2, .loop = Loop::PingPong});
    }

    int coins = 0;

private:
    Text* text = nullptr;
    PROPERTIES(Component, text)
};
COMPONENT(Purse)

// Scatters, then flies to the counter. The canvas is in world space, so positions need no conversion.
class ProvingCoin : public Component {
public:
    // Tied to enabling, so a coin that is used again from the pool flies again.
    void OnEnable() override { StartCoroutine(Fly()); }

private:
    Coroutine Fly() {
        Vec2 position = GetNode()->WorldPosition();
        co_await TweenWorldPosition(GetNode(), position + RandomPoint(-0.8f, 0.8f, -0.6f, 0.6f), 0.4f,
                                    {.ease = Ease::OutCubic});
        auto* purse = Scene::Find<Purse>();
        // The counter's position is read once, as this flight begins. The speed is fixed and the
        // time is not: 6 units take half a second.
        co_await TweenWorldPosition(GetNode(), purse->GetNode()->WorldPosition(), TweenDuration::FromSpeed(12),
                                    {.ease = Ease::InQuad});
        purse->Add(1);
        Pooling::Instance().ReturnObject(GetNode());
    }
    PROPERTIES(Component)
};
COMPONENT(ProvingCoin)

// Keeps three rows of drifters filled.
class Flock : public Component {
public:
    void Start() override { CallRepeatedly("Fill", 0.1f, 0.4f); }

private:
    void Fill() {
        for (size_t index = 0; index < slots.size(); ++index) {
            if (slots[index]) continue;
            // Five columns from x -2 to 2, and rows at y 3.4, 2.3 and 1.2. The division is between
            // integers, so index 7 is column 2 of row 1, at (0, 2.3).
            Vec2 home{-2 + static_cast<float>(index % 5), 3.4f - static_cast<float>(index / 5) * 1.1f};
            Node* drifter = Pooling::Instance().SpawnObject("Drifter", {home.x * 2, 6.5f}, true, "Proving/");
            // Drifters start at twice their home x, so they close ranks on the way down.
            drifter->Get<Drifter>()->Enter(home);
            slots[index] = drifter;
        }
    }

    // Three rows of five, to match the 5 in Fill. A slot is refilled once its Ref tests false,
    // which a plain pointer wouldn't do by itself when its drifter is gone.
    std::vector<Ref<Node>> slots = std::vector<Ref<Node>>(15);
    METHODS(Fill)
    PROPERTIES(Component)
};
COMPONENT(Flock)

// Pauses the battle and shows sample widgets: a music slider, an effects toggle and a list of 500 rows.
class PausePopup : public Component {
public:
    void OnEnable() override {
        Time::SetScale(0);
        // Set before SetCount, so the rows have their filler by the time the list learns how many
        // there are.
        list->fillRow = [](Node& row, int index) {
            constexpr const char* greetings[] = {
                "Good luck, pilot",       "Chúc may mắn, phi công", "Удачи, пилот",     "행운을 빈다, 파일럿",
                "幸運を祈る、パイロット", "Buena suerte, piloto",   "Boa sorte, piloto"};
            row.GetInChildren<Text>()->text =
                std::to_string(index + 1) + "  " + greetings[index % std::size(greetings)];
        };
        list->SetCount(500);
    }
    void OnDisable() override { Time::SetScale(1); }

    void SetMusic(float volume) {
        // Turns a linear slider value into decibels: 1 gives 0, 0.5 about -6 and 0.1 gives -20.
        // Zero has no logarithm, so it gets -80 directly.
        Mixer::Instance().SetVolume(SoundGroup::Music, volume > 0 ? 20 * std::log10(volume) : -80);
    }
    void SetEffects(bool on) { Mixer::Instance().SetVolume(SoundGroup::Effects, on ? 0 : -80); }

private:
    List* list = nullptr;
    METHODS(SetMusic, SetEffects)
    PROPERTIES(Component, list)
};
COMPONENT(PausePopup)

class PauseButton : public Component {
public:
    // The pause itself comes from PausePopup, which stops time when it is enabled and starts it
    // again when disabled.
    void Open() { popup->SetActive(true); }

private:
    Node* popup = nullptr;
    METHODS(Open)
    PROPERTIES(Component, popup)
};
COMPONENT(PauseButton)
