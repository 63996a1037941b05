#include "game/pvp/online_player_data_ui.h"

#include "game/core/localization_manager.h"
#include "game/data/config/ui_config.h"
#include "game/data/static.h"
#include "game/services/online/avatar.h"
#include "game/services/online/flag_manager.h"

COMPONENT(OnlinePlayerDataUI)

namespace {

constexpr float countDelay = 1, countTime = 2;   // s
constexpr const char *ownColor = "#38D6FFFF", *rivalColor = "#FF6B7AFF";
constexpr const char *gainColor = "#5CF2B0FF", *lossColor = "#FF9AA5FF";

void SetText(Text* label, std::string text) {
    if (label) label->text = std::move(text);
}

void SetActive(Node* node, bool isActive) {
    if (node) node->SetActive(isActive);
}

void CountChange(Text* label, int change) {
    if (!label) return;
    label->GetNode()->Parent()->SetActive(change != 0);
    label->color = Static::Parse(change > 0 ? gainColor : lossColor);
    auto show = [label, sign = change > 0 ? "+" : "−"](float amount) {
        label->text = sign + FormatAmount(static_cast<int>(std::lround(amount)));
    };
    show(0);
    TweenValue(label, 0, static_cast<float>(std::abs(change)), countTime, show,
               {.ease = Ease::OutExpo, .delay = countDelay, .realTime = true});
}

}   // namespace

void OnlinePlayerDataUI::Show(const OnlinePlayerInfor& data, bool isMine) {
    bool hasName = !data.playerName.empty() && data.playerName != "No Name";
    SetText(ui_text_playerName, hasName ? data.playerName : Translate("No Name"));
    SetText(ui_text_playerPower, data.maxPower ? FormatAmount(data.maxPower) : "");
    SetText(ui_text_onlinePoint, FormatAmount(data.onlineAreaPoint));
    SetText(ui_text_onlineRank, data.onlineLeague ? FormatAmount(data.onlineLeague) : "–");
    ShowScore(data.score);
    if (ui_image_avatar) ShowAvatar(*ui_image_avatar, data.avatarID, isMine);
    if (ui_image_flag)
        ui_image_flag->GetNode()->SetActive(FlagManager::Instance().ShowCountryFlag(*ui_image_flag, data.countryCode));
    for (Visual* accent : accents) accent->color = Static::Parse(isMine ? ownColor : rivalColor);
    ShowShips(data.shipID);
    SetActive(ui_go_score_outOfLife, data.life < 1);
}

void OnlinePlayerDataUI::ShowShips(const std::array<int, 3>& shipID) {
    Sprite* places[] = {ui_image_ship_main, ui_image_ship_mini1, ui_image_ship_mini2};
    for (size_t index = 0; index < shipID.size(); ++index) {
        const int id = shipID[index];
        if (!places[index]) continue;
        places[index]->GetNode()->SetActive(id >= 0);
        if (id < 0) continue;
        constexpr int ships = OnlinePlayerInfor::shipCount;
        places[index]->SetPicture(
            index == 0 ? UIConfig::Instance().GetUpgradeConfig().GetSpriteEvoleShip(id % ships, id / ships)
                       : "Drones/portraits/" + std::string(EnumName(static_cast<DRONE_NAME>(id))));
    }
}

void OnlinePlayerDataUI::ShowScore(int score) { SetText(ui_text_score, FormatAmount(score)); }

void OnlinePlayerDataUI::ShowAddEffect(int addAreaPoint, int addCoin, int addGem) {
    CountChange(ui_text_endgame_onlinePoint, addAreaPoint);
    CountChange(ui_text_onlineCoin, addCoin);
    CountChange(gemText, addGem);
}

void OnlinePlayerDataUI::SetDisconnect(bool isDis) { SetActive(ui_disCnt_object, isDis); }
void OnlinePlayerDataUI::SetReconnecting(bool isReconnecting) { SetActive(reconnectImage, isReconnecting); }
