#include "game/pvp/duel_config.h"

#include "platform/io/resources.h"

const DuelConfig& DuelConfig::Instance() {
    static const DuelConfig config = [] {
        constexpr const char* path = "Data/pvp.json";
        DuelConfig loaded;
        ReadRecord(Json::Load(FindResource(path)), loaded, path);
        return loaded;
    }();
    return config;
}
