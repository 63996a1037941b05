#include "game/services/online/leaderboard_static.h"

#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/online/flag_manager.h"
#include "game/services/online/my_play_fab_manager.h"

const UserProfile& LeaderboardStatic::SetMyDataLeaderboard() {
    DataKeeper& save = Save();
    UserProfile& profile = Instance().myUserProfile;
    profile = {.id = Static::GetMyIdLeaderboard(),
               .name = Static::GetNickName(),
               .level = save.GetLevelMaxCurrent(false),
               .stars = save.TotalStar(),
               .endless = save.GetHighestEndlessPassedWave(),
               .country = FlagManager::Instance().GetMyContryCode(),
               .avatar = MyPlayFabManager::AvatarURL(),
               .lv_gun_upgrade = save.GetGunUpgradeLevel(),
               .lv_overload = save.GetOverloadLevel(),
               .lv_shield = save.GetShieldLevel(),
               .lv_missile = save.GetMissileLevel(),
               .lv_wealth = save.GetWealthLevel(),
               .lv_drone = save.GetDroneTrainingLevel(),
               .level_hard = save.GetLevelMaxCurrent(true)};
    for (const ShipInfo& ship : save.GetListShips()) {
        profile.ships.push_back(ship.shipId);
        profile.list_ship_evolve.push_back(ship.evolve);
        profile.list_ship_level.push_back(ship.level);
    }
    return profile;
}

COMPONENT(LeaderboardStatic)
