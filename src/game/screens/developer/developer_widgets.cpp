// Components that a developer places in a scene by hand.

#include "game/core/singleton.h"
#include "platform/graphics/text.h"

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
