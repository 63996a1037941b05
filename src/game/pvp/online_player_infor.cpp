#include "game/pvp/online_player_infor.h"

#include "game/core/ulvo.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/online/context.h"
#include "game/session/ui_player_infor.h"
#include "platform/base/utf8.h"
#include "platform/io/encoding.h"

namespace {

constexpr size_t maxTextLength = 32;   // characters, of a name or an avatar's address
constexpr int droneCount = static_cast<int>(DRONE_NAME::Hornet) + 1;

// Cuts a text before whatever doesn't belong on one short line.
std::string OneLine(const std::string& text) {
    size_t end = 0;
    for (size_t count = 0, next = 0; count < maxTextLength && next < text.size(); ++count, end = next) {
        if (DecodeUtf8(text, next).value_or(0) < ' ') break;
    }
    return text.substr(0, end);
}

bool IsPossible(const OnlinePlayerInfor& infor) {
    auto isWithin = [](int value, int from, int to) { return value >= from && value <= to; };
    auto isCount = [&](int value) { return isWithin(value, 0, OnlinePlayerInfor::maxScore); };
    auto isDrone = [&](int id) { return isWithin(id, -1, droneCount - 1); };
    return infor.playerName == OneLine(infor.playerName) && infor.avatarID == OneLine(infor.avatarID) &&
           !EnumName(infor.countryCode).empty() && !EnumName(infor.onlineRank).empty() && isCount(infor.score) &&
           isCount(infor.maxPower) && isCount(infor.onlineAreaPoint) && isCount(infor.onlineLeague) &&
           isWithin(infor.life, 0, DataKeeper::Online_Live) &&
           isWithin(infor.shipID[0], -1, OnlinePlayerInfor::shipCount * (Static::maxEvolve + 1) - 1) &&
           isDrone(infor.shipID[1]) && isDrone(infor.shipID[2]);
}

}   // namespace

OnlinePlayerInfor OnlinePlayerInfor::OfLocalPlayer() {
    const DataKeeper& keeper = Save();
    const PlayerProfile profile = Context::CurrentUserPlayfabProfile().value_or(PlayerProfile{});
    const int ship = keeper.CurrentSelectedShipId(), evolve = keeper.GetShipEvolve(ship);
    auto drone = [&](int slot) {
        return keeper.DroneSelected(slot) ? static_cast<int>(keeper.SelectedDrone(slot)) : -1;
    };
    const float power = UIPlayerInfor::Instance()->GetPowerAfterUpLevelShip(ship, keeper.GetShipLevel(ship), evolve);
    const std::string name = OneLine(keeper.GetPlayerFbName());
    return {.playerName = name.empty() ? "No Name" : name,
            .avatarID = OneLine(profile.avatarUrl),
            .countryCode = Context::CountryCode(),
            .maxPower = static_cast<int>(std::lrint(power)),
            .onlineAreaPoint = PlumDataManager::CachedPoints(),
            .onlineRank = PlumDataManager::CachedLeague(),
            .onlineLeague = PlumDataManager::CachedPlace(),
            .life = DataKeeper::Online_Live,
            .shipID = {ship + shipCount * evolve, drone(0), drone(1)}};
}

Json WriteValue(const OnlinePlayerInfor& infor) { return Base64Encode(Ulvo::ObjectToByteArray(infor)); }

void ReadValue(const Json& from, OnlinePlayerInfor& infor, Reader& reader) {
    auto received = Ulvo::ByteArrayToObject<OnlinePlayerInfor>(Base64Decode(from.AsString()).value_or(""));
    if (received && IsPossible(*received)) infor = *received;
    else reader.Error("is not a player record");
}
