/*
 * Plays a hard level with the player's chosen ship. The level number comes from the navigation UI,
 * both for the start reports and for loading, so the two agree. LoadLevel looks up the data, sets
 * up the level at a converted strength, and then brings in the ship, title and sounds before
 * recording the play.
 */
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/services/analytics/analytics_manager.h"

// Hard mode: its own levels, as strong as late campaign levels, without the tutorial or dynamic difficulty.
class HardModeController : public GameController {
public:
    bool isHardMode() const override { return true; }

    void Start() override {
        ReportStart();
        InitBattle();
    }

    void LoadLevel(int levelNumber) override {
        GameData& data = *GameData::Instance();
        const Level* level = data.hardLevels.Find(levelNumber);
        // A number without a hard level of its own uses the campaign level of the same number, but
        // still gets the converted strength below.
        if (!level) level = data.levels.Find(levelNumber);
        if (!level) return LogError("unknown hard level " + std::to_string(levelNumber));
        ShipInfo ship = ChosenShip();
        SetUpLevel(*level, Formula::GetCampaignLevelOfHardLevel(levelNumber));
        FlyShipIn(ship);
        ShowLevelTitle();
        PlayBattleSounds();
        Save().PlayHardLevel(levelNumber);
        AnalyticInGame::UseShip(1, ship.shipId);
    }

private:
    void ReportStart() override {
        int level = UINaviInGame::Instance()->curLevel;
        AnalyticDataCollector::PlayNewGame(PlayMode::hardmode);
        AnalyticDataCollector::LevelStart(level);
        AnalyticsManager::HardLevelStart(level);
    }

    void StartChosenLevel() override {
        // In test mode nothing is loaded here; the UI gets the level button instead.
        if (Static::flags.testMode) UIInGame::Instance()->LoadLevelButton();
        else LoadLevel(UINaviInGame::Instance()->curLevel);
    }

    PROPERTIES(GameController)
};

COMPONENT(HardModeController)
