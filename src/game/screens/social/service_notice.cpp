#include "game/core/ui_localization.h"
#include "game/services/online/online_service.h"
#include "platform/graphics/text.h"

// Says on an online screen that there is no server, or that it can't be reached. Otherwise its text is empty. The
// text keys are empty where there is nothing to say.
class ServiceNotice : public Component {
public:
    void OnEnable() override { Update(); }
    void Update() override {
        const bool isOffline = OnlineService::Main().GetState() == Connection::State::Offline;
        const std::string key = isOffline ? offlineKey : OnlineService::IsLocal() ? localKey : "";
        label->text = UILocalization::GetLocalizedValue(key);
        label->color = isOffline ? offlineColor : localColor;
    }

private:
    Text* label = nullptr;
    std::string localKey, offlineKey;
    Color localColor, offlineColor;
    PROPERTIES(Component, label, localKey, offlineKey, localColor, offlineColor)
};
COMPONENT(ServiceNotice)
