/*
 * Connects sliders, toggles and buttons to calls that change the running battle. Start attaches
 * the slider handlers, and Init sets the controls and parts of the ship to a known state. Init
 * runs on SHIP_READY and again from ShowTestPanel, so it has to stand being repeated.
 * TestController decides by the developer flag whether the panel's node is active at all.
 */
#include "game/battle/effects/bg_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/drones/base_drone.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/event_dispatcher.h"
#include "game/data/static.h"
#include "platform/ui/slider.h"
#include "platform/ui/toggle.h"

// Holds as long as Hornet is the last name and the values run from 0 without gaps.
constexpr int droneTypes = static_cast<int>(DRONE_NAME::Hornet) + 1;

// A slider with a caption that shows its value.
struct TestSlider {
    Slider* slider = nullptr;
    Text* text = nullptr;
    std::string label;

    // Drops the fraction: 2.9 counts as 2.
    int Value() const { return static_cast<int>(slider->Value()); }
    void Set(int value) const {
        slider->Set(static_cast<float>(value));
        // Reads the value back from the slider, so that the caption matches what it really holds.
        text->text = label + " " + std::to_string(Value());
    }
    RECORD(slider, text, label)
};

// Developer tool: changes the ship, the drones and the background in mid-battle, and drops pickups.
class TestPanel : public Component {
public:
    void Init();

private:
    void Start() override;
    void Bind(const TestSlider& control, std::function<void(int)> apply);
    static ShipController& Ship() { return *GameController::Instance()->playerShip; }

    void OnShowToggleChangeValue() { testPanel->SetActive(showToggle->IsOn()); }
    void OnImmortalToggleChangeValue() { Ship().invulnerable = immortalToggle->IsOn(); }
    void NextShip() { Ship().ChangeShip(true); }
    void PrevShip() { Ship().ChangeShip(false); }
    void NextDrone() { StepDrone(1); }
    // A step back, written as a step forward so that the remainder in StepDrone can't be negative.
    // With 5 types, going back from 0 would give (0 + 4) % 5 = 4.
    void PrevDrone() { StepDrone(droneTypes - 1); }
    void StepDrone(int step);
    void ToggleDropItem() { dropPanel->SetActive(!dropPanel->IsActive()); }
    void DropItem(const std::string& itemName) { GameController::Instance()->DropCertainItem(itemName); }
    void ChangeBG() { BGInGame::Instance()->NextMap(); }

    Node *testPanel = nullptr, *dropPanel = nullptr;
    Toggle *showToggle = nullptr, *immortalToggle = nullptr;
    TestSlider power, evolve, shipLevel, droneEvolve, droneLevel;
    METHODS(OnShowToggleChangeValue, OnImmortalToggleChangeValue, NextShip, PrevShip, NextDrone, PrevDrone,
            ToggleDropItem, DropItem, ChangeBG)
    PROPERTIES(Component, testPanel, dropPanel, showToggle, immortalToggle, power, evolve, shipLevel, droneEvolve,
               droneLevel)
};

void TestPanel::Start() {
    RegisterListener(*this, EventID::SHIP_READY, &TestPanel::Init);
    Bind(power, [](int value) { Ship().ChangeShipPower(value); });
    Bind(evolve, [](int value) { Ship().ChangeShipEvolve(value); });
    Bind(shipLevel, [](int value) { Ship().ChangeShipLevel(value); });
    // SetupDrone takes both values, so moving either slider applies the pair.
    auto setupDrones = [this](int) { Ship().SetupDrone(droneEvolve.Value(), droneLevel.Value()); };
    Bind(droneEvolve, setupDrones);
    Bind(droneLevel, setupDrones);
}

void TestPanel::Bind(const TestSlider& control, std::function<void(int)> apply) {
    // Keeps a reference to the control, which therefore has to outlive the slider's handler; the
    // members of the panel are passed here.
    control.slider->onChange = [&control, apply = std::move(apply)](float) {
        // Snaps the slider to a whole number before it is applied: a drag to 3.7 ends at 3.
        control.Set(control.Value());
        apply(control.Value());
    };
}

void TestPanel::Init() {
    showToggle->Set(false);
    // Calls the handler directly, so the panel follows the toggle whether or not Set reports a
    // change.
    OnShowToggleChangeValue();
    immortalToggle->Set(true);
    OnImmortalToggleChangeValue();
    // The ship sets the upper end of the range, which is updated before the value.
    power.slider->to = static_cast<float>(Ship().maxPowerUp);
    power.Set(0);
    Ship().ChangeShipPower(0);
    evolve.Set(Ship().currentEvolveLevel);
    shipLevel.Set(Ship().currentShipLevel);
    droneEvolve.Set(1);
    droneLevel.Set(1);
}

// Changes the left drone, skipping the type that flies on the right.
void TestPanel::StepDrone(int step) {
    auto after = [step](DRONE_NAME name) { return DRONE_NAME{(static_cast<int>(name) + step) % droneTypes}; };
    auto [left, right] = Ship().CurrentDrones();
    // Without a left drone there is nothing to step from, so the cycle begins at Falcon.
    DRONE_NAME next = left ? after(left->droneName) : DRONE_NAME::Falcon;
    // One more step is enough, as only one type is barred: from 2 with 3 on the right, a step of 1
    // gives 4.
    if (right && right->droneName == next) next = after(next);
    Ship().ChangeDrone(0, next);
}

// Shows the panel if the developer switch is on. The ship calls it by name after the fly-in.
class TestController : public SceneSingleton<TestController> {
    void ShowTestPanel() {
        testPanel->GetNode()->SetActive(Static::flags.inTesting);
        if (Static::flags.inTesting) testPanel->Init();
    }

    TestPanel* testPanel = nullptr;
    METHODS(ShowTestPanel)
    PROPERTIES(SceneSingleton, testPanel)
};

COMPONENT(TestPanel)
COMPONENT(TestController)
