#include "game/core/ui_localization.h"
#include "game/services/online/online_service.h"
#include "platform/graphics/text.h"

// Says on an online screen that there is no server, or that it can't be reached. Otherwise its text is empty.
class ServiceNotice : public Component {
public:
    void OnEnable() override { Update(); }
    void Update() override {
        const bool isOffline = OnlineService::Main().GetState() == Connection::State::Offline;
        const char* key = isOffline ? "btn_ads_noconnection" : OnlineService::IsLocal() ? "txt_on_this_device" : "";
        label->text = UILocalization::GetLocalizedValue(key);
        label->color = isOffline ? offlineColor : localColor;
    }

private:
    Text* label = nullptr;
    Color localColor, offlineColor;
    PROPERTIES(Component, label, localColor, offlineColor)
};
COMPONENT(ServiceNotice)
