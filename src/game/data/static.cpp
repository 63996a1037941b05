#include "game/data/static.h"

#include <cctype>
#include <charconv>

#include "game/data/game_data.h"
#include "game/data/levels/design_keys.h"
#include "platform/base/clock.h"
#include "platform/graphics/camera.h"
#include "platform/io/files.h"
#include "platform/io/json.h"
#include "platform/io/preferences.h"
#include "platform/os/device.h"
#include "platform/scene/node.h"

namespace {

constexpr std::pair<ITEM_NAME, const char*> tooltips[] = {
    {ITEM_NAME::VALIANT_PIECES, "txt_tooltip_valiant_pieces"},
    {ITEM_NAME::SPITFIRE_PIECES, "txt_tooltip_spitfire_pieces"},
    {ITEM_NAME::REDTAIL_PIECES, "txt_tooltip_redtail_pieces"},
    {ITEM_NAME::PROXIMO_PIECES, "txt_tooltip_proximo_pieces"},
    {ITEM_NAME::FIZARD_PIECES, "txt_tooltip_fizard_pieces"},
    {ITEM_NAME::CRYO_PIECES, "txt_tooltip_cryo_pieces"},
    {ITEM_NAME::CORSAIR_PIECES, "txt_tooltip_corsair_pieces"},
    {ITEM_NAME::PLACEHOLDER_PIECE, "txt_tooltip_placeholder_pieces"},
    {ITEM_NAME::CORVUS_PIECES, "txt_tooltip_corvus_pieces"},
    {ITEM_NAME::TEMPEST_PIECES, "txt_tooltip_tempest_pieces"},
    {ITEM_NAME::CRYSTAL_SMALL_AMOUNT, "txt_tooltip_crystal_small"},
    {ITEM_NAME::CRYSTAL_MEDIUM_AMOUNT, "txt_tooltip_crystal_medium"},
    {ITEM_NAME::GOLD_BOOST, "txt_tooltip_gold_boost"},
    {ITEM_NAME::DAMAGE_BOOST, "txt_tooltip_damage_boost"},
    {ITEM_NAME::SHIELD_BOOST, "txt_tooltip_shield_boost"},
    {ITEM_NAME::GOLD_SMALL_AMOUNT, "txt_tooltip_gold"},
    {ITEM_NAME::PIECE, "txt_tooltip_random_piece"},
    {ITEM_NAME::TRAINING_CARD, "txt_tooltip_training_card"},
    {ITEM_NAME::OVERLOAD_BOOST, "txt_tooltip_overload_boost"},
    {ITEM_NAME::FREE_REVIVE, "txt_tooltip_item_free_revive"},
    {ITEM_NAME::SUPPLY_BOX, "txt_tooltip_item_supply_box"},
    {ITEM_NAME::RANDOM_BOOSTER, "txt_tooltip_random_booster"},
    {ITEM_NAME::RANDOM_RARE_SHIP, "txt_tooltip_random_rare_piece"},
    {ITEM_NAME::RANDOM_EPIC_SHIP, "txt_tooltip_random_epic_piece"},
    {ITEM_NAME::FALCON_PART, "txt_tooltip_drone_falcon_pieces"},
    {ITEM_NAME::GROSBEAK_PART, "txt_tooltip_drone_grosbeak_pieces"},
    {ITEM_NAME::KESTREL_PART, "txt_tooltip_drone_kestrel_pieces"},
    {ITEM_NAME::NIGHTHAWK_PART, "txt_tooltip_drone_nighthawk_pieces"},
    {ITEM_NAME::HORNET_PART, "txt_tooltip_drone_hornet_pieces"},
};

bool EqualsIgnoreCase(std::string_view text, std::string_view lowercase) {
    return std::equal(text.begin(), text.end(), lowercase.begin(), lowercase.end(),
                      [](unsigned char a, char b) { return std::tolower(a) == b; });
}

bool IsPresent(const Json& value) {
    if (value.GetType() == Json::Type::Bool) return value.AsBool();
    if (value.IsString()) return !value.AsString().empty() && !EqualsIgnoreCase(value.AsString(), "false");
    return !value.IsNull();
}

struct TimeSpan {
    int days, hours, minutes, seconds;

    explicit TimeSpan(int time)
        : days(time / 86400), hours(time % 86400 / 3600), minutes(time % 3600 / 60), seconds(time % 60) {}
};

std::string Unit(int amount, const char* name) { return std::to_string(amount) + name; }

}   // namespace

std::string Static::strPathSavedDataNew() { return DataFolder() + "/da/aa/"; }
std::string Static::strPathSavedData() { return DataFolder() + "/../da/aa/"; }
std::string Static::strPathSavedRDataNew() { return DataFolder() + "/da/00/"; }
std::string Static::strPathSavedRData() { return DataFolder() + "/../da/00/"; }

float Static::MaxX() { return Camera::PlayArea().max.x; }
float Static::MaxY() { return Camera::PlayArea().max.y; }

float Static::RandomAttackCoolDown() { return static_cast<float>(Random::gameplay.Int(40, 60)) / 10; }
float Static::RandomDiveCoolDown() { return static_cast<float>(Random::gameplay.Int(20, 40)) / 10; }

int Static::CurrentTimeInSecond() { return Clock::Seconds(); }
int64_t Static::CurrentTimeInMilisec() { return Clock::Milliseconds(); }
std::tm Static::CurrentDate() { return Seconds2Date(CurrentTimeInSecond()); }

std::tm Static::Seconds2Date(double seconds) {
    time_t timestamp = static_cast<time_t>(seconds);
    std::tm date{};
    gmtime_r(&timestamp, &date);
    return date;
}

std::string Static::GetDeviceId() { return DeviceId(); }

std::string Static::GetMyIdLeaderboard() {
    std::string id = Preferences::Get("fbid_leaderboard", "");
    return id.empty() ? GetDeviceId() : id;
}

std::string Static::GetNickName() {
    const GameData* data = GameData::Instance();
    std::string name = data && data->dataKeeper() ? data->dataKeeper()->GetPlayerFbName() : "";
    if (name.empty()) name = Preferences::Get("fbname", "");
    return name.empty() ? "Unnamed Pilot" : name;
}

void Static::LookAtDirection2D(Node& node, Vec2 target) {
    node.SetWorldRotation((target - node.WorldPosition()).Angle());
}
void Static::LookAtDirection2DPlus90(Node& node, Vec2 target) {
    node.SetWorldRotation((target - node.WorldPosition()).Angle() + 90);
}
void Static::LookAtDirection2DMinus90(Node& node, Vec2 target) {
    node.SetWorldRotation((target - node.WorldPosition()).Angle() - 90);
}

std::string Static::GetNodeStringValue(const Json& node, std::string_view key, std::string_view fallback) {
    const Json& value = node[key];
    if (!IsPresent(value)) return std::string(fallback);
    return value.IsString() ? value.AsString() : value.Write();
}

int Static::GetNodeIntValue(const Json& node, std::string_view key, int fallback) {
    const Json& value = node[key];
    // Converting through Json makes an out-of-range number 0 instead of undefined behaviour.
    return IsPresent(value) ? static_cast<int>(Json(NumberOf(value)).AsInt()) : fallback;
}

float Static::GetNodeFloatValue(const Json& node, std::string_view key, float fallback) {
    const Json& value = node[key];
    return IsPresent(value) ? static_cast<float>(NumberOf(value)) : fallback;
}

bool Static::GetNodeBoolValue(const Json& node, std::string_view key, bool fallback) {
    return IsPresent(node[key]) || fallback;
}

bool Static::NodeHasKey(const Json& node, std::string_view key) { return !node[key].IsNull(); }

Color Static::Parse(std::string_view text) {
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.starts_with("0x")) text.remove_prefix(2);
    bool hex = text.find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos;
    if (!hex || (text.size() != 6 && text.size() != 8)) {
        throw DataError(std::string(text) + " is not a valid color string.");
    }
    Color color;
    float* channels[] = {&color.red, &color.green, &color.blue, &color.alpha};
    for (size_t index = 0; index < text.size() / 2; ++index) {
        int byte = 0;
        std::from_chars(text.data() + 2 * index, text.data() + 2 * index + 2, byte, 16);
        *channels[index] = static_cast<float>(byte) / 255;
    }
    return color;
}

std::string Static::FormatNumberShorter(int number) {
    std::string digits = std::to_string(number);
    if (digits.size() < 4) return digits;
    size_t cut = digits.size() >= 10 ? 9 : digits.size() >= 7 ? 6 : 3;
    size_t kept = digits.size() - cut;
    std::string text = digits.substr(0, kept);
    if (digits[kept] != '0') text += std::string(".") + digits[kept];
    return text + (cut == 9 ? "B" : cut == 6 ? "M" : "K");
}

std::string Static::FormatNumberAddChar(int number, std::string_view separator, int max) {
    if (number > max) return FormatNumberShorter(number);
    std::string digits = std::to_string(number);
    size_t signLength = number < 0 ? 1 : 0;
    for (size_t from = digits.size(); from > 3 + signLength;) digits.insert(from -= 3, separator);
    return digits;
}

std::string Static::FormatTime(int seconds) {
    TimeSpan span(seconds);
    if (span.days > 0) return Unit(span.days, "d ") + (span.hours > 0 ? Unit(span.hours, "h") : "");
    if (span.hours > 0) return Unit(span.hours, "h") + (span.minutes > 0 ? " " + Unit(span.minutes, "m") : "");
    if (span.minutes > 0) {
        return Unit(span.minutes, "m") + (span.seconds > 0 ? " " + Unit(span.seconds, "s") : "");
    }
    return Unit(span.seconds, "s");
}

std::string Static::FormatTimeLong(int seconds) {
    TimeSpan span(seconds);
    std::string text;
    if (span.days > 0) text += Unit(span.days, "d ");
    if (span.hours > 0) text += Unit(span.hours, "h ");
    if (span.minutes > 0) text += Unit(span.minutes, "m ");
    if (span.seconds > 0) text += Unit(span.seconds, "s");
    return text;
}

std::string Static::GetNumberItemNameFormatString(ITEM_NAME item, int amount) {
    bool plain = item == ITEM_NAME::CRYSTAL_SMALL_AMOUNT || item == ITEM_NAME::CRYSTAL_MEDIUM_AMOUNT ||
                 item == ITEM_NAME::GOLD_SMALL_AMOUNT || ItemNameIsShipParts(item);
    return (plain ? "" : "x") + FormatNumberAddChar(amount, ",", 999'999'999);
}

std::string Static::GetTooltipTextby(ITEM_NAME item) {
    for (auto [candidate, key] : tooltips) {
        if (candidate == item) return key;
    }
    return "";
}
