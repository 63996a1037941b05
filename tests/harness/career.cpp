/*
 * Plays a profile day by day and books where its gold comes from. PlayDay alternates battles with
 * menu visits, and what a visit claims and upgrades shapes the ship's strength in the next battle.
 * Progress lives in the save behind the global services, while this class keeps the day count and
 * the statistics. Earn books the change in gold around an action, so gold gained outside of it
 * isn't counted.
 */
#include "harness/career.h"

#include <gtest/gtest.h>

#include <sstream>

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/data/formula.h"
#include "game/data/static.h"
#include "game/screens/hangar/craft.h"
#include "game/screens/results/popup_defeat.h"
#include "game/screens/results/popup_die_count_down.h"
#include "game/session/check_live_time.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/shop/daily_gift.h"
#include "game/session/shop/loot_boxes.h"
#include "game/session/ui_player_infor.h"
#include "platform/base/clock.h"

namespace {

using enum UNLOCK_PROGRESS;

constexpr int flagship = 0;
constexpr float timeLimit = 600;          // s; a longer battle is stuck
constexpr int battleDuration = 15 * 60;   // s on the wall clock, with the menus; buffs run out by it

UIPlayerInfor& Player() { return *UIPlayerInfor::Instance(); }
bool Has(UNLOCK_PROGRESS feature) { return CheckLiveTime::IsUnlockProgression(feature); }

void ClaimAll(const std::vector<IQuest>& quests) {
    for (;;) {
        // Searches anew after each claim until nothing is left. A failed claim leaves the function
        // through the assertion, or the same quest could be found forever.
        auto finished = std::ranges::find_if(quests, &IQuest::CanClaim);
        if (finished == quests.end()) return;
        ASSERT_TRUE(Quests().Claim(std::string(finished->strCondition)));
    }
}

// Of the levels that lack a star, the one that was played least.
int LevelToReplay() {
    std::vector<int> levels;
    for (int level = 1; level <= Save().GetLevelMaxCurrent(false); ++level) {
        if (Save().GetStarRatingByLevel(level, false) < 3) levels.push_back(level);
    }
    // Of equally played levels the lowest wins. At least one level must lack a star, since `min`
    // has no result for an empty list.
    return std::ranges::min(levels, {}, [](int level) { return Save().GetLevelPlayedTimes(level); });
}

std::string DescribeWave(const GameController& game) {
    std::ostringstream text;
    text << "wave " << game.WaveNumber() << " after " << game.waveTimer << " s";
    for (const BaseEnemy* enemy : game.Enemies()) {
        const Vec2 position = enemy->GetNode()->WorldPosition();
        text << "\n  " << enemy->GetNode()->name << " at " << position.x << ", " << position.y << " with health "
             << enemy->health.health;
    }
    return text.str();
}

}   // namespace

bool Career::IsComplete() { return Save().GetLevelMaxCurrent(true) >= Static::maxHardModeLevel; }

void Career::PlayDay(int battleCount) {
    // A day and a half past midnight is noon of the next day. The first day keeps the clock that
    // it finds.
    if (day++ > 0) Clock::Set(Clock::Midnight() + Clock::secondsPerDay * 3 / 2);
    Quests().CheckRefeshDailyQuest();
    Earn("daily gift", [] { DailyGift::Claim([] { Quests().ClaimDailyGiftQuest(); }); });
    if (Has(UNLOCK_GACHA) && LootBoxes::IsVideoOffered()) LootBoxes::ClaimForVideo();
    VisitMenus();
    for (; battleCount > 0 && !IsComplete(); --battleCount) {
        // The reference holds for this round only, because the next `emplace_back` may move the
        // vector's elements.
        Battle& battle = battles.emplace_back(ChooseBattle());
        Earn("battles", [&] { Fight(battle); });
        if (auto* defeat = Scene::Find<PopupDefeat>()) Earn("defeats", [&] { defeat->Bonus_OnClick(); });
        Clock::Advance(battleDuration);
        VisitMenus();
    }
}

void Career::Earn(const std::string& source, const std::function<void()>& action) {
    const int before = Save().Gold();
    action();
    goldEarned[source] += Save().Gold() - before;
}

// Battles

Career::Battle Career::ChooseBattle() {
    const bool isHard = Save().GetLevelMaxCurrent(false) >= Static::maxLevel;
    int level = Save().GetLevelMaxCurrent(isHard) + 1;
    // Too few stars block the next campaign level, so an old one is replayed to earn more. Hard
    // levels skip this check.
    if (!isHard && !Player().CheckStarRequire(level)) level = LevelToReplay();
    const int required = Formula::GetLevelDifficulty(isHard ? Formula::GetCampaignLevelOfHardLevel(level) : level);
    // Taken before the fight, so that `isFirstTry` and the ratio describe the player who enters
    // it. A power of 900 against a required 1000 gives 0.9.
    return {.level = level,
            .isHard = isHard,
            .isFirstTry = (isHard ? Save().GetHardLevelPlayedTimes(level) : Save().GetLevelPlayedTimes(level)) == 0,
            .powerRatio = static_cast<float>(Craft::Ship(flagship).power) / static_cast<float>(required)};
}

void Career::Fight(Battle& battle) {
    Player().SetCurrentLevel(battle.level);
    Player().SetCurrentModePlay(battle.isHard ? MODE_PLAY::HARD_CAMPAIGN : MODE_PLAY::CAMPAIGN);
    QuestDataCollection::Instance().ResetDataPlay();
    world.LoadScene(battle.isHard ? "SceneHardMode" : "SceneInGame");
    const GameController& game = *GameController::Instance();
    auto* offer = Scene::Find("UICanvas")->Child("Revive")->Get<PopupDieCountDown>();
    world.RunUntil([&] { return !game.Waves().empty(); }, 5);

    Bot bot(world, skill);
    // Each `Play` advances the game by one scan interval, so `played` is game time, and an open
    // revive offer is answered within one interval.
    for (float played = 0; played < timeLimit && !game.IsOver(); played += skill.scanInterval) {
        bot.Play();
        if (!offer->IsOpen()) continue;
        if (offer->priceRevive == 0 && !battle.isHard) offer->Revive_OnClick();
        else offer->Surrender_OnClick();
    }
    world.Release();
    EXPECT_TRUE(game.IsOver()) << "level " << battle.level << " is stuck in " << DescribeWave(game);
    battle.isWon = game.isWinLevel();
    battle.revives = offer->numRevive;
    battle.hasTimeStar = game.CoolRatingCount() == game.WaveCount();
    battle.hasHoarderStar = game.killedHoarder == game.totalHoarder;
    // With the boost, 600 gold collected in a level worth 200 counts as 1. The boost is read
    // before PlayDay moves the clock on, which can end it.
    const int boost = Save().GetBuffRemainTime("GOLD_BOOST") > 0 ? 3 : 1;
    battle.coinShare = static_cast<float>(game.collectedGold) / static_cast<float>(boost * game.currentLevel.levelGold);
}

// Menus

void Career::VisitMenus() {
    world.LoadScene("HomeScene");
    world.Run(0.3f);
    if (Has(UNLOCK_QUEST)) {
        Earn("daily quests", [] { ClaimAll(Quests().listDailyQuest); });
        Earn("achievements", [] { ClaimAll(Quests().listAchievementsQuest); });
    }
    if (Has(UNLOCK_GACHA)) Earn("boxes", [this] { OpenBoxes(); });
    if (Has(UNLOCK_UPGRADESHIP)) ImproveShips();
}

// Crystals go into five boxes at a time: the flagship's until it has its last form, then an epic ship's.
void Career::OpenBoxes() {
    constexpr int bundle = 5;
    // A box that is free but gives nothing ends the function through the assertion instead of
    // looping on.
    for (; LootBoxes::IsFree(BOX_TYPE::CLASSIC_BOX, 1); ++boxesOpened) {
        ASSERT_FALSE(LootBoxes::Open(BOX_TYPE::CLASSIC_BOX, 1).empty());
    }
    const BOX_TYPE box = Craft::Ship(flagship).IsLastForm() ? BOX_TYPE::TEMPEST_BOX : BOX_TYPE::VALIANT_BOX;
    // An empty result means that the bundle wasn't opened, so nothing is counted.
    if (!LootBoxes::Open(box, bundle).empty()) boxesOpened += bundle;
}

// Reports to the quests what the hangar reports. The other ships get gold only while the flagship is at its level cap.
void Career::ImproveShips() {
    QuestDataCollection& quests = QuestDataCollection::Instance();
    for (int id = 0; id < Craft::ShipCount() && Has(UNLOCK_EVOLVESHIP); ++id) {
        if (Player().UnlockShip(id)) quests.CollectionShipAchievements(Save().GetShipCount());
        else if (Craft::Ship(id).CanAdvance()) Player().EvolveShip(id);
    }
    // Taken after the evolving above, so `goldSpent` covers upgrades alone.
    const int before = Save().Gold();
    for (int id = 0; id < Craft::ShipCount(); ++id) {
        while (Player().CanUpgradeShip(id) && Player().UpgradeShip(id)) {
            quests.TotalLevelShipAchivements(Save().GetTotalShipUpgradeLevels());
        }
        // The flagship has id 0 and so gets gold first. Below its cap the loop ends here, and the
        // rest is saved for it.
        if (!Craft::Ship(flagship).IsTopLevel()) break;
    }
    goldSpent += before - Save().Gold();
}
