// Components that a developer places in a scene by hand.

#include "game/core/singleton.h"
#include "platform/graphics/text.h"
#include "platform/ui/input_field.h"

// Shows logged errors on the screen, the latest first.
class LogUI : public SceneSingleton<LogUI> {
public:
    void Clear() { logText->text.clear(); }

    void OnCreate() override { KeepFirstInstance(); }
    void OnEnable() override { errorsShown = ErrorCount(); }
    void Update() override {
        for (const std::string& error : ErrorsAfter(errorsShown)) logText->text.insert(0, error + "\n");
        errorsShown = ErrorCount();
    }

private:
    Text* logText = nullptr;
    int errorsShown = 0;
    METHODS(Clear)
    PROPERTIES(SceneSingleton, logText)
};
COMPONENT(LogUI)

// An item and its amount in the list from which a gift code is made.
class TestItSelect : public Component {
public:
    bool GetIsSelect() const { return mark->IsActive(); }
    int GetSumItem() const { return sumItem; }

    void ChangeSelect(bool isSelected) {
        inputSumItem->Set("");
        Show(isSelected, 0);
    }

    void SelectOnclick() {
        if (GetIsSelect()) return ChangeSelect(false);
        std::string digits = inputSumItem->Value();
        std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
        constexpr size_t maxDigits = 9;   // fits an int
        int amount = digits.empty() || digits.size() > maxDigits ? 0 : std::stoi(digits);
        if (amount > 0) Show(true, amount);
    }

private:
    void Show(bool isSelected, int amount) {
        mark->SetActive(isSelected);
        sumItem = amount;
        lbSumItem->text = std::to_string(amount);
    }

    Node* mark = nullptr;
    Text* lbSumItem = nullptr;
    InputField* inputSumItem = nullptr;
    int sumItem = 0;
    METHODS(SelectOnclick)
    PROPERTIES(Component, mark, lbSumItem, inputSumItem)
};
COMPONENT(TestItSelect)
