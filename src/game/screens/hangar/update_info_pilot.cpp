#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/hangar/craft.h"
#include "game/screens/social/player_name.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/text.h"

// Fills a pilot card with the player's name, ship, account id and records.
class UpdateInfoPilot : public Component {
public:
    void Start() override { RegisterListener(*this, EventID::SET_INFO_PILOT, &UpdateInfoPilot::SetInfo); }
    void OnEnable() override { SetInfo(); }

private:
    void SetInfo() {
        const DataKeeper& keeper = Save();
        pilotName->text = ShownName(Static::GetNickName());
        shipName->text = Craft::Ship(keeper.CurrentSelectedShipId()).name;
        accountId->text = MyPlayFabManager::AccountId();   // never the device id, which logs the player in
        stars->text = std::to_string(keeper.TotalStar());
        levelCampaign->text = std::to_string(keeper.GetLevelMaxCurrent(false));
        levelCampaignHard->text = std::to_string(keeper.GetLevelMaxCurrent(true));
        endless->text = std::to_string(keeper.GetHighestEndlessPassedWave());
    }

    Text *pilotName = nullptr, *shipName = nullptr, *accountId = nullptr;
    Text *stars = nullptr, *levelCampaign = nullptr, *levelCampaignHard = nullptr, *endless = nullptr;
    PROPERTIES(Component, pilotName, shipName, accountId, stars, levelCampaign, levelCampaignHard, endless)
};
COMPONENT(UpdateInfoPilot)

SCREEN_PREVIEW(
        .name = "pilot_card", .open = [] { return PreviewPrefab("UI/Hangar/PilotCard"); })
