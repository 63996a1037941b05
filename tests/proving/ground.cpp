// The engine's test bed, and the place to start reading: a small battle with all that a large one needs. The ship
// follows the finger and fires, drifters swing in their rows, shoot and dive, hits flash, deaths burst, coins fly to
// the counter, and a popup pauses it all. Its scene stands in tests/Resources/Scenes/ProvingGround.json.

#include "game/battle/pooling.h"
#include "platform/audio/audio_source.h"
#include "platform/base/random.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/text.h"
#include "platform/input/touch.h"
#include "platform/ui/list.h"
#include "platform/ui/opening.h"

namespace {

Vec2 Anywhere(float left, float right, float bottom, float top) {
    float x = Random::rules.Fraction(left, right);
    return {x, Random::rules.Fraction(bottom, top)};
}

}   // namespace

// Flies straight on; whom it meets takes it away.
class ProvingShot : public Component {
public:
    void PhysicsStep() override {
        GetNode()->SetPosition(GetNode()->Position() + GetNode()->Up() * speed * Time::step);
    }

private:
    float speed = 12;   // units a second
    AUTHORED(Component, speed)
};
COMPONENT(ProvingShot)

// The player's ship keeps the distance that it had from the finger when that was put down.
class Pilot : public Component {
public:
    void Enabled() override { CallRepeatedly("Fire", pause, pause); }

    void Frame() override {
        const Finger* finger = Touch::Steering();
        if (!finger || Time::Scale() == 0) return;
        if (finger->isNew) grip = GetNode()->Position() - finger->start;
        GetNode()->SetPosition(Camera::PlayArea().Grown(-0.5f).Nearest(finger->place + grip));
    }

    void ContactBegan(const Contact& contact) override {
        if (contact.With("EnemyShot")) Pooling::Instance().ReturnObject(contact.other);
        Blink(look);
    }

private:
    void Fire() {
        for (Node* gun : guns) {
            Pooling::Instance().SpawnObject("Shot", gun->Position(), true, "Proving/");
        }
        sound->Play();
    }

    float pause = 0.12f;   // s, between two volleys
    std::vector<Node*> guns;
    Visual* look = nullptr;
    AudioSource* sound = nullptr;
    Vec2 grip;
    CALLED(Fire)
    AUTHORED(Component, pause, guns, look, sound)
};
COMPONENT(Pilot)

// Swings in its row, shoots now and then, and at times dives past the player and comes back to its place.
class Drifter : public Component {
public:
    struct Fresh {   // in each life
        int health = 8;
        Vec2 home;
        bool isDiving = false;
    };

    void Settle(Vec2 home) {
        fresh = {.home = home};
        Start(Live());
    }

    void ContactBegan(const Contact& contact) override {
        if (!contact.With("Shot")) return;
        Pooling::Instance().ReturnObject(contact.other);
        Blink(look);
        if (--fresh.health <= 0) Die();
    }

private:
    Routine Live() {
        co_await MoveTo(GetNode(), fresh.home, Pace::Speed(6), {.ease = Ease::OutCubic});
        float side = 0.25f;
        for (;;) {
            if (Random::rules.Chance(0.12f)) co_await Dive();
            if (Random::rules.Chance(0.3f)) co_await Shoot();
            side = -side;
            co_await MoveTo(GetNode(), fresh.home + Vec2{side, 0}, 0.9f, {.ease = Ease::InOutSine});
        }
    }

    Routine Shoot() {
        charge->SetActive(true);
        co_await Seconds(0.35f);
        charge->SetActive(false);
        Pooling::Instance().SpawnObject("EnemyShot", charge->Position(), 180, true, "Proving/");
    }

    Routine Dive() {
        float side = GetNode()->Position().x < 0 ? 1 : -1;
        std::vector<Vec2> way{
            fresh.home + Vec2{side, 0.6f}, {side * 2, -1}, {-side * 1.5f, -3.2f}, {-side * 2.2f, 0}, fresh.home};
        co_await MoveAlong(GetNode(), way, Pace::Speed(5), {.facing = 90}, {.ease = Ease::InOutSine});
        co_await TurnTo(GetNode(), 0, 0.2f);
    }

    void Die() {
        Vec2 place = GetNode()->Position();
        Pooling& pool = Pooling::Instance();
        pool.ReturnObject(pool.SpawnObject("EnemyExplode", place, true, "Effects/"), 1.5f);
        for (int coin = 0; coin < 3; ++coin) pool.SpawnObject("Coin", place, true, "Proving/");
        pool.ReturnObject(GetNode());
    }

    Fresh fresh;
    Visual* look = nullptr;
    Node* charge = nullptr;
    AUTHORED(Component, look, charge)
};
COMPONENT(Drifter)

// Shows what has been collected.
class Purse : public Component {
public:
    void Add(int amount) {
        coins += amount;
        text->text = std::to_string(coins);
        ScaleTo(text->GetNode(), 1.25f, 0.08f, {.loops = 2, .loop = Loop::BackAndForth});
    }

    int coins = 0;

private:
    Text* text = nullptr;
    AUTHORED(Component, text)
};
COMPONENT(Purse)

// Scatters, then flies to the purse. The canvas stands in the same world, so there is nothing to convert.
class ProvingCoin : public Component {
public:
    void Enabled() override { Start(Fly()); }

private:
    Routine Fly() {
        Vec2 place = GetNode()->Position();
        co_await MoveTo(GetNode(), place + Anywhere(-0.8f, 0.8f, -0.6f, 0.6f), 0.4f, {.ease = Ease::OutCubic});
        auto* purse = Stage::Find<Purse>();
        co_await MoveTo(GetNode(), purse->GetNode()->Position(), Pace::Speed(12), {.ease = Ease::InQuad});
        purse->Add(1);
        Pooling::Instance().ReturnObject(GetNode());
    }
    AUTHORED(Component)
};
COMPONENT(ProvingCoin)

// Keeps three rows of drifters on the field.
class Flock : public Component {
public:
    void Started() override { CallRepeatedly("Fill", 0.1f, 0.4f); }

private:
    void Fill() {
        for (size_t index = 0; index < places.size(); ++index) {
            if (places[index]) continue;
            Vec2 home{-2 + static_cast<float>(index % 5), 3.4f - static_cast<float>(index / 5) * 1.1f};
            Node* drifter = Pooling::Instance().SpawnObject("Drifter", {home.x * 2, 6.5f}, true, "Proving/");
            drifter->Get<Drifter>()->Settle(home);
            places[index] = drifter;
        }
    }

    std::vector<Ref<Node>> places = std::vector<Ref<Node>>(15);
    CALLED(Fill)
    AUTHORED(Component)
};
COMPONENT(Flock)

// Stops the battle and shows widgets of every kind: a slider for the music, a switch for the effects, five hundred rows.
class PausePopup : public Component {
public:
    void Enabled() override {
        Time::SetScale(0);
        list->fill = [](Node& row, int index) {
            constexpr const char* greetings[] = {
                "Good luck, pilot",       "Chúc may mắn, phi công", "Удачи, пилот",     "행운을 빈다, 파일럿",
                "幸運を祈る、パイロット", "Buena suerte, piloto",   "Boa sorte, piloto"};
            row.GetBelow<Text>()->text = std::to_string(index + 1) + "  " + greetings[index % std::size(greetings)];
        };
        list->Show(500);
    }
    void Disabled() override { Time::SetScale(1); }

    void SetMusic(float volume) {
        Mixer::Instance().SetVolume(SoundGroup::Music, volume > 0 ? 20 * std::log10(volume) : -80);
    }
    void SetEffects(bool on) { Mixer::Instance().SetVolume(SoundGroup::Effects, on ? 0 : -80); }

private:
    List* list = nullptr;
    CALLED(SetMusic, SetEffects)
    AUTHORED(Component, list)
};
COMPONENT(PausePopup)

class PauseButton : public Component {
public:
    void Open() { popup->SetActive(true); }

private:
    Node* popup = nullptr;
    CALLED(Open)
    AUTHORED(Component, popup)
};
COMPONENT(PauseButton)
