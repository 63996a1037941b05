// Wave flow: start, timer, rating and the transition to the next wave.

#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/waves/wave_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/shop/purchase_bonus_damage.h"

namespace {

constexpr float lastPause = 1.5f;   // s, from the last wave to the fly-out, unless a boss has just died
constexpr float inWaveDelay = 2;    // s until analytics counts the wave as under way

// Allows half a frame for the rounding error in summed frame times.
bool IsWithin(float seconds, float limit) { return seconds <= limit + Time::frame / 2; }

}   // namespace

// The size is cast to int before 1 is subtracted, so an empty list gives -1 and counts as being on
// the last wave instead of wrapping around.
bool GameController::IsLastWave() const { return currentWaveIndex >= static_cast<int>(waveLists.size()) - 1; }

// The index is clamped because FinishLastWave moves it one past the end; a read after that still
// gets the last wave. The static object gives the returned reference something to refer to when
// the list is empty.
const GameWave& GameController::CurrentGameWave() const {
    static const GameWave emptyWave;
    if (waveLists.empty()) return emptyWave;
    return waveLists[std::min(static_cast<size_t>(currentWaveIndex), waveLists.size() - 1)];
}

WaveTiming GameController::TimingOf(const GameWave& wave) const {
    bool isTimed = wave.timeLimiting && !IsFight(wave.waveType) && wave.waveType != WaveType::Meteor;
    return {.showsSeconds = isTimed, .isRated = isTimed, .raisesDifficulty = isTimed, .canLoseStar = isTimed};
}

int GameController::WaveCount() const { return static_cast<int>(waveLists.size()); }

// Wave start

void GameController::StartLevel() {
    LogDebug("StartLevel");
    totalPlayTime = 0;
    greatRatingCount = coolRatingCount = 0;
    // Takes the requested first wave and resets the request to 0, so it applies to one start. With
    // 5 waves, a request of 7 becomes index 4; with none, the index is 0.
    currentWaveIndex = std::min(std::exchange(Static::flags.firstWave, 0), std::max(WaveCount() - 1, 0));
    currentPowerUpDropRate = defaultPowerUpDropRate;
    failConditionTwo = false;
    BeginWave();
    UIInGame::Instance()->ShowUI();
    PurchaseBonusDamage::Instance().ChangeBuffDamage();
}

void GameController::BeginWave() {
    if (IsOver()) return;
    const GameWave& wave = CurrentGameWave();
    if (wave.dropPowerUp) DropCertainItem(wave.powerUpName);
    const Formation* formation = GameData::Instance()->formations.Find(wave.formationName);
    // The formation's own type takes precedence; the wave's type counts when no formation has that
    // name.
    bool isBoss = (formation ? formation->waveType : wave.waveType) == WaveType::Boss;
    if (isBoss) UINaviInGame::Instance()->ShowPopupWarning();
    else UIInGame::Instance()->StartWaveText(WaveNumber(), WaveCount());
    InGameSound* sound = InGameSound::Instance();
    // The music restarts when the battle changes between boss and other waves, so it plays on
    // through successive normal waves.
    if (sound && isBoss != playsBossMusic) {
        sound->StopSoundTrack();
        if (isBoss) sound->PlayBossSoundTrack();
        else sound->PlaySoundTrack();
    }
    playsBossMusic = isBoss;
    WaveController::Instance()->StartWave(wave);
}

void GameController::StartWave() {
    difficultIncreaseTriggered = false;
    // Must be true before the timer coroutine runs, since its loop ends as soon as this is false.
    waveTiming = true;
    waveTimer = 0;
    currentPowerUpDropRate = defaultPowerUpDropRate;
    if (!showTutorial) StartWaveTimer();
    killedEnemyCount = 0;
    powerupCountDownRate = 1;
    Static::flags.seedRandomWaveMeteorNew = MeteorSeed();
    int wave = currentWaveIndex + 1;
    // Wave 1 sends 3 here and 4 from InWave, wave 2 sends 5 and 6, so the numbers of different
    // waves don't overlap.
    Lvl1(wave, 2 * wave + 1);
    CallLater("InWave", inWaveDelay);
}

void GameController::InWave() {
    int wave = currentWaveIndex + 1;
    Lvl1(wave, 2 * wave + 2);
}

// Wave timer

void GameController::StartWaveTimer() { StartCoroutine(WaveTimer()); }

Coroutine GameController::WaveTimer() {
    WaveTiming timing = TimingOf(CurrentGameWave());
    if (!timing.showsSeconds) ShowWaveTime("∞");
    for (; waveTiming; co_await NextFrame()) {
        waveTimer += Time::Delta();
        if (timing.showsSeconds) {
            // Rounds to the nearest second: 9.4 shows as 09, 9.6 as 10.
            int seconds = static_cast<int>(std::lround(waveTimer));
            ShowWaveTime((seconds < 10 ? "0" : "") + std::to_string(seconds));
        }
        // Stays set through later waves until StartLevel clears it. The tolerance is the one
        // StopWaveTiming uses for the worst rating.
        if (timing.canLoseStar && !IsWithin(waveTimer, coolTime)) failConditionTwo = true;
        // Before the time limit, the exchange isn't evaluated. The first frame at the limit gets
        // the old value false and goes on to raise the difficulty; later frames get true and skip
        // it. StartWave rearms the flag.
        if (waveTimer < maxTimePerWave || std::exchange(difficultIncreaseTriggered, true)) continue;
        if (timing.raisesDifficulty) WaveController::Instance()->DifficultIncrease();
    }
}

void GameController::ShowWaveTime(const std::string& text) {
    if (waveTimerText) waveTimerText->text = text;
}

// Call once per wave, before the next one is loaded: it adds the wave's time to the total and
// rates the current wave. Unrated waves get 1, the best rating. Great waves count as cool too, so
// ratings of 1, 2 and 3 leave one great and two cool.
int GameController::StopWaveTiming() {
    waveTiming = false;
    totalPlayTime += waveTimer;
    bool isRated = TimingOf(CurrentGameWave()).isRated;
    int rating = !isRated || IsWithin(waveTimer, greatTime) ? 1 : IsWithin(waveTimer, coolTime) ? 2 : 3;
    greatRatingCount += rating == 1;
    coolRatingCount += rating <= 2;
    return rating;
}

// Wave end

Coroutine GameController::WaveEnd() {
    if (IsOver()) co_return;
    // These values are taken before the pauses below, so the report describes the wave that has
    // ended.
    float seconds = waveTimer;
    WaveType type = CurrentGameWave().waveType;
    bool wasLast = IsLastWave();
    WaveController::Instance()->OnWaveEnd();
    int rating = StopWaveTiming();
    if (wasLast) playerShip->DisableAllHitBox();
    else if (dropItemPauseCountDownWhileWaveEnd) powerupCountDownRate = 0;
    co_await Seconds(praiseDelay);

    std::optional<float> blastY;
    if (type == WaveType::MiniBoss) blastY = lastRemoval.y;
    if (IsPraised(type)) UIInGame::Instance()->WaveEndText(rating, blastY);
    ReportWaveEnd(type, seconds);
    if (wasLast) {
        co_await FinishLastWave(type);
        co_return;
    }
    co_await Seconds(nextWaveDelay);
    // The next wave must not begin while the player is being offered a revival. If the battle ends
    // during the pauses, BeginWave returns without starting anything.
    co_await Until([this] { return state != BattleState::ReviveOffer; });
    co_await GoToNextWave();
    BeginWave();
}

Coroutine GameController::FinishLastWave(WaveType type) {
    if (type != WaveType::Boss) co_await Seconds(lastPause);
    // Now equals the number of waves: after the last of 5, the index goes from 4 to 5.
    ++currentWaveIndex;
    playerShip->SetUseMaxMagnetRange(true);
    QuestDataCollection::Instance().NotiUserPassLevel(UINaviInGame::Instance()->curLevel);
    GameWin();
}

void GameController::ReportWaveEnd(WaveType type, float seconds) {
    AnalyticInGame::SetBossMiniBossDuration(type, seconds);
    AnalyticInGame::PassWave();
    // Reads the current index, so this must run before the index advances. The last wave is
    // reported by FinishLastWave as a passed level instead.
    if (!IsLastWave()) QuestDataCollection::Instance().PassWaveCampaignMode(seconds);
}

Coroutine GameController::GoToNextWave() {
    ++currentWaveIndex;
    co_return;
}
