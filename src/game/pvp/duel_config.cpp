#include "game/pvp/duel_config.h"

#include "platform/io/content.h"

const DuelConfig& DuelConfig::Instance() {
    static const DuelConfig config = [] {
        DuelConfig loaded;
        LoadContent("Data/pvp", loaded);
        return loaded;
    }();
    return config;
}
