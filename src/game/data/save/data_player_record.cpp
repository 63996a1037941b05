#include "game/data/save/data_player_record.h"

#include "game/data/game_data.h"
#include "platform/base/clock.h"

namespace {

constexpr const char* giftDayKey = "qvd_cur_day_daily_gift";
constexpr const char* giftTimeKey = "qvd_time_received_daily_gift";

std::string QuestKey(const std::string& questMode, const std::string& quest) {
    return "qvd_time_done_quest_" + quest + "_in_" + questMode;
}

}   // namespace

void DataPlayerRecord::SaveCountFinishQuest(const std::string& questMode, const std::string& quest) {
    GameData& data = *GameData::Instance();
    data.AddValue(QuestKey(questMode, quest), GetCountFinishQuest(questMode, quest) + 1);
    data.dataKeeper()->CountFinishQuest(questMode, quest);
}

int DataPlayerRecord::GetCountFinishQuest(const std::string& questMode, const std::string& quest) {
    return GameData::Instance()->GetNodeIntValue(QuestKey(questMode, quest), -1);
}

void DataPlayerRecord::SetDayDailyGift(int day) { GameData::Instance()->AddValue(giftDayKey, day); }

int DataPlayerRecord::GetCurDayDailyGift() { return GameData::Instance()->GetNodeIntValue(giftDayKey, -1); }

void DataPlayerRecord::SetTimeReceivedDailyGift() { GameData::Instance()->AddValue(giftTimeKey, Clock::Seconds()); }

bool DataPlayerRecord::CheckExpireDailyGift() {
    return Clock::Seconds() - GameData::Instance()->GetNodeIntValue(giftTimeKey, 0) >= Clock::secondsPerDay;
}
