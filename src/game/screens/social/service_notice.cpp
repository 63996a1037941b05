/*
 * Keeps a label in step with the state of the online service by reading it anew in each Update.
 * Being offline comes first, then the choice between the local and the server text.
 */
#include "game/screens/social/service_notice.h"

#include "game/core/ui_localization.h"
#include "game/services/online/online_service.h"
#include "platform/graphics/text.h"

// The default stands for every obstacle without a case, so those all ask for an account.
const char* ObstacleText(MyPlayFabManager::Obstacle obstacle) {
    switch (obstacle) {
        using enum MyPlayFabManager::Obstacle;
        case NoConnection: return "btn_ads_noconnection";
        case TooManyPlayers: return "txt_duel_too_many_players";
        case OldGame: return "txt_duel_update_needed";
        default: return "txt_duel_account_needed";
    }
}

// Says on an online screen that there is no server, or why it can't be used. Otherwise it shows `serverKey`, if any.
class ServiceNotice : public Component {
public:
    // Sets the text at once, so the label doesn't appear with an old one.
    void OnEnable() override { Update(); }
    void Update() override {
        const bool isOffline = OnlineService::Main().GetState() == Connection::State::Offline;
        std::string key = OnlineService::IsLocal() ? localKey : serverKey;
        // Replaces the key chosen above. With showsObstacle off, the label gets an empty key while
        // offline.
        if (isOffline) key = showsObstacle ? ObstacleText(MyPlayFabManager::LoginObstacle()) : "";
        label->text = UILocalization::GetLocalizedValue(key);
        label->color = isOffline ? offlineColor : localColor;
    }

private:
    Text* label = nullptr;
    std::string localKey, serverKey;
    bool showsObstacle = true;
    Color localColor, offlineColor;
    PROPERTIES(Component, label, localKey, serverKey, showsObstacle, localColor, offlineColor)
};
COMPONENT(ServiceNotice)
