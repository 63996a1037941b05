/*
 * Checks how level design text is read, written back and edited. SaveLoad parses JSON into tables
 * keyed by name or number, and WriteDesign turns an entry back into JSON. The round trips compare
 * exact text, so key order, number format and omitted keys are all part of what is fixed here.
 * Further tests merge and delete entries in files under a fresh profile's folder, check the
 * shipped data for broken references, and interpolate difficulty rows.
 */
#include <gtest/gtest.h>

#include "game/data/levels/difficulty.h"
#include "game/data/levels/save_load.h"
#include "game/data/static.h"
#include "harness/fresh_profile.h"
#include "platform/io/content.h"
#include "platform/io/files.h"

namespace {

TEST(LevelDesign, CoercesMissingAndMistypedValues) {
    struct Case {
        const char* text;
        int integer;
        float number;
        std::string str;
        bool boolean, flag;
    };
    // Fractions are cut towards zero, so -2.75 reads as -2, and a number too large for an int
    // reads as 0. Numbers inside strings are converted, while a JSON true gives 0 and an empty
    // string to the targets that are not boolean.
    for (const Case& expected : std::vector<Case>{{"{}", 0, 0, "", false, false},
                                                  {R"({"v": null})", 0, 0, "", false, false},
                                                  {R"({"v": -2.75})", -2, -2.75f, "-2.75", true, false},
                                                  {R"({"v": "7"})", 7, 7, "7", true, false},
                                                  {R"({"v": "false"})", 0, 0, "false", false, false},
                                                  {R"({"v": 0})", 0, 0, "0", true, false},
                                                  {R"({"v": 1})", 1, 1, "1", true, true},
                                                  {R"({"v": true})", 0, 0, "", true, false},
                                                  {R"({"v": 5000000000})", 0, 5e9f, "5000000000", true, false}}) {
        Json node = Json::Parse(expected.text);
        DesignKeys key(node);
        // The targets start with values that no case expects from a missing key. This proves that
        // a missing or null value resets the target instead of leaving it as it was.
        int integer = 5;
        float number = 5;
        std::string str = "5";
        bool boolean = true, flag = true;
        key("v", integer);
        key("v", number);
        key("v", str);
        // A plain boolean is true even for the number 0, because a value is present; of these
        // cases only null, a missing key and "false" make it false.
        key("v", boolean);
        // Flag is stricter: only the number 1 sets it here, not 7, "7" or true.
        key.Flag("v", flag);
        EXPECT_EQ(integer, expected.integer) << expected.text;
        EXPECT_EQ(number, expected.number) << expected.text;
        EXPECT_EQ(str, expected.str) << expected.text;
        EXPECT_EQ(boolean, expected.boolean) << expected.text;
        EXPECT_EQ(flag, expected.flag) << expected.text;
    }
}

TEST(LevelDesign, DefinitionsRoundTrip) {
    std::string enemy = R"([{"hp":32.5,"n":"Worker1","bh":[0,2],"et":3,"dp":2,"e":"Worker2","dev":true}])";
    auto enemies = SaveLoad::LoadEnemy(enemy);
    // The table has one entry, so the input without its array brackets is exactly what that entry
    // must write.
    EXPECT_EQ(WriteDesign(*enemies.Find("Worker1")).Write(), enemy.substr(1, enemy.size() - 2));
    EXPECT_TRUE(enemies.Find("Worker1")->EvolveAble());

    // The first ship fills two of the five damage rows and leaves out rm; the second gives rm as
    // 0. The missing rows become zeros and the missing rm becomes 1, while the explicit 0 has to
    // survive.
    auto ships = SaveLoad::LoadShip(false, R"([{"id":"Ship01","sn":"A","sd":[{"cbd":1.5},{"stas":2}],"mup":true},
                                               {"id":"Ship02","sn":"A","rm":0}])");
    const ShipData& ship = *ships.Find("Ship01");
    EXPECT_EQ(ship.shipBaseDamages[0].cannonBaseDamage, 1.5f);
    EXPECT_EQ(ship.shipBaseDamages[1].subTurretAttackSpeed, 2);
    EXPECT_EQ(ship.shipBaseDamages[4].cannonBaseDamage, 0);
    EXPECT_EQ(ship.rarityMod, 1);
    EXPECT_EQ(ships.Find("Ship02")->rarityMod, 0);
    // Defaults are written out in full: a ship read without sd still writes five rows, and float
    // fields keep a decimal, as in 0.0.
    std::string row = R"({"cbd":0.0,"tbd":0.0,"stbd":0.0,"cas":0.0,"tas":0.0,"stas":0.0})";
    EXPECT_EQ(WriteDesign(*ships.Find("Ship02")).Write(), R"({"id":"Ship02","sn":"A","sd":[)" + row + "," + row + "," +
                                                              row + "," + row + "," + row +
                                                              R"(],"mup":false,"tup":false,"stup":false,"rm":0.0})");

    // Values such as 0.85 and 1.2 have no exact float form, so the writer must print them in short
    // form for the text to match.
    std::string drone = R"({"dn":4,"dd":[{"mbd":1.5,"sbd":2.0,"as":0.85},{"mbd":0.0,"sbd":0.0,"as":0.0},)"
                        R"({"mbd":0.0,"sbd":0.0,"as":0.0},{"mbd":0.0,"sbd":0.0,"as":0.0}],"rm":1.2})";
    EXPECT_EQ(WriteDesign(*SaveLoad::LoadDrone("[" + drone + "]").Find(DRONE_NAME::Hornet)).Write(), drone);
}

TEST(LevelDesign, LevelsRoundTrip) {
    // The level text is cut into pieces around the m and pa keys, so that the second half of the
    // test can join it again without them.
    std::string wave = R"({"fn":"line-heart","wn":"","wb":[2,8],"bs":4,"sw":false,"ee":true,"dp":true,)"
                       R"("pun":"ItemShield","esi":0,"tl":1,"add":"{\"asm\": 1.5}","b":[[0,"Worker1"],[2,"Empty"]],)";
    std::string rest = R"("wt":4}],"di":[{"id":"gun","n":"ItemGunUpgrade","dr":50.0,"m":3,"uc":0}],)"
                       R"("hc":2,"har":10,"lg":0,"lr":0,"drm":1.0})";
    std::string level = R"({"ln":7,"lw":[)" + wave + R"("m":[[0,["A","B"]]],"pa":["5,ItemMagnet"],)" + rest;
    Table<int, Level> levels = SaveLoad::LoadLevel(false, "[" + level + "]");
    EXPECT_EQ(WriteDesign(*levels.Find(7)).Write(), level);

    Level changed = *levels.Find(7);
    changed.levelWaves[0].powerupDropAts.clear();
    // Slot 0 has only blank names and slot 2 is bound to "Empty" in b, so no minion is left to
    // write and m disappears as a whole. The cleared drop list does the same to pa.
    changed.levelWaves[0].enemyMinions = {{0, {"", ""}}, {2, {"A"}}};   // blank names and an empty slot
    EXPECT_EQ(WriteDesign(changed).Write(), R"({"ln":7,"lw":[)" + wave + rest);

    // Missing rates read as 0 here, unlike the rarity of a ship, and the missing extra settings
    // become "{}", which is still a valid JSON object.
    Table<int, Level> minimal = SaveLoad::LoadLevel(false, R"([{"ln":5,"lw":[{}]}])");
    EXPECT_EQ(minimal.Find(5)->hoarderAppearRatePerWave, 0);
    EXPECT_EQ(minimal.Find(5)->dropRateMod, 0);
    EXPECT_EQ(minimal.Find(5)->levelWaves[0].additional, "{}");
}

TEST(LevelDesign, FormationsRoundTrip) {
    std::string slot = R"({"ph":"7","ep":[[0.5,1.0],[1.235,2.5]],"sd":0.25,"ms":5.0,"pt":1,"si":"2.3","et":2,)"
                       R"("ei":"0.1","spi":-1,"fs":0.0})";
    std::string entry = R"({"cet":0,"sle":3,"stp":[0.0,9.0],"spp":[1.0,2.0],"ucp":1,"sd":0.5,"fs":0.0,"sid":"-1",)"
                        R"("eg":[[0.25,0.1234]]})";
    std::string text = R"({"el":[)" + slot + R"(],"fs":0.0,"lo":1,"cc":4,"rc":2,"n":"line-a","wt":7,"fm":1,)" +
                       R"("mt":[["a",[1.0,2.0]]],"sx":0.75,"it":true,"ea":[)" + entry +
                       R"(],"ft":2,"sp":[0.5],"oa":[]})";
    Formation formation = *SaveLoad::LoadFormation("[" + text + "]").Find("line-a");
    EXPECT_EQ(WriteDesign(formation).Write(), text);
    // Path points are written with three decimals, so 1.23456 becomes 1.235 and the text stays the
    // same. This does not hold for every number: 0.1234 under eg keeps its four.
    formation.enemyList[0].enemyPath[1].x = 1.23456f;
    EXPECT_EQ(WriteDesign(formation).Write(), text);

    // With ft 1 the sp list is dropped, although the formation above keeps its list with ft 2. The
    // placeholder is given as a number here and as a string above, and both are read as 7.
    Formation minimal = *SaveLoad::LoadFormation(R"([{"n":"a","ft":1,"sp":[1],"el":[{"ph":7}],"ea":[{}]}])").Find("a");
    EXPECT_TRUE(minimal.spawnCheckPoints.empty());
    EXPECT_EQ(minimal.enemyList[0].placeHolder, 7);
    EXPECT_EQ(minimal.enemyList[0].entryId, "-1");
    EXPECT_EQ(minimal.enemyList[0].spawnCheckPointId, 0);
    EXPECT_EQ(minimal.carrierEntries[0].spawnPosition, Vec2{});

    PathData path = *SaveLoad::LoadPath(R"([{"n":"a","pth":[[1,0],[2,2]],"ea":1}])").Find("a");
    // The path is shifted so that its first point lands on the start: (1, 0) moves by (4, 5) to
    // (5, 5), so (2, 2) becomes (6, 7).
    EXPECT_EQ(path.StartingAt({5, 5}), (std::vector<Vec2>{{5, 5}, {6, 7}}));
    EXPECT_EQ(SaveLoad::LoadMobSet(R"([{"n":"a","b":[[7,"Diver"]]}])").Find("a")->enemyBinds.size(), 1u);
}

TEST(LevelDesign, DuplicateKeyKeepsFirst) {
    int errors = ErrorCount();
    auto enemies = SaveLoad::LoadEnemy(R"([{"n":"Worker1","hp":1},{"n":"Worker1","hp":2}])");
    EXPECT_EQ(enemies.size(), 1u);
    EXPECT_EQ(enemies.Find("Worker1")->baseHP, 1);
    // With true the two ships share one key, their sn, and only one remains. The earlier test
    // loads with false and finds both by id.
    EXPECT_EQ(SaveLoad::LoadShip(true, R"([{"id":"Ship01","sn":"A"},{"id":"Ship02","sn":"A"}])").size(), 1u);
    // Repeated enemies and ships are dropped without an error. This check must come before the
    // drop items, where a repeated key is reported.
    EXPECT_EQ(ErrorCount(), errors);
    EXPECT_EQ(SaveLoad::LoadDropItem(R"([{"id":"gun","dr":1},{"id":"gun","dr":2}])").Find("gun")->itemDropRate, 1);
    EXPECT_EQ(LastError(), "dropitems.txt: duplicate key \"gun\"");
    EXPECT_TRUE(SaveLoad::LoadEnemy("{broken").empty());
    // One error comes from the repeated drop item and one from the text that cannot be parsed.
    EXPECT_EQ(ErrorCount(), errors + 2);
}

// Sums up the stored enemies as name and whole hit points, for example "A5 B2 C0 ", so that one
// comparison covers content and order.
std::string Names() {
    std::string names;
    for (const auto& [name, enemy] : SaveLoad::LoadEnemy()) names += name + std::to_string(int(enemy.baseHP)) + " ";
    return names;
}

TEST(LevelDesign, EditorMergesAndDeletes) {
    FreshProfile profile;
    // The folder is shared state that redirects the loading and saving below. It is cleared at the
    // end so that later tests read the shipped data again.
    SaveLoad::projectFolder = profile.folder;
    std::string file = profile.folder + "/Resources/Data/enemies.txt";
    ASSERT_TRUE(WriteFile(file, R"([{"n":"A","hp":1}, {"n":"B","hp":2}])"));

    Enemy changed, added;
    added.enemyName = "C";
    changed.enemyName = "A";
    changed.baseHP = 5;
    // A is replaced, C is added and B, which is not passed in, must be kept.
    EXPECT_TRUE(SaveLoad::SaveEnemy({added, changed}));
    EXPECT_EQ(Names(), "A5 B2 C0 ");
    EXPECT_TRUE(ReadFile(file)->ends_with("}]\n"));

    EXPECT_TRUE(SaveLoad::DeleteEnemy("A"));
    EXPECT_EQ(Names(), "B2 C0 ");
    // The odd spaces act as a marker: a rewrite in the usual layout would lose them, even with the
    // same content.
    ASSERT_TRUE(WriteFile(file, R"([ {"n":"B"} ])"));
    EXPECT_TRUE(SaveLoad::DeleteEnemy("A"));   // not found: the file is untouched
    EXPECT_EQ(ReadFile(file), R"([ {"n":"B"} ])");

    ASSERT_TRUE(WriteFile(profile.folder + "/Resources/Data/levels.txt", R"([{"ln":2,"hc":1}])"));
    Level first, third;
    first.levelNumber = 1;
    third.levelNumber = 3;
    // Levels are passed out of order around the stored level 2, and must still come back as 1, 2,
    // 3.
    EXPECT_TRUE(SaveLoad::SaveLevel({third, first}, false));
    std::string numbers;
    for (const auto& [number, level] : SaveLoad::LoadLevel(false)) numbers += std::to_string(number);
    EXPECT_EQ(numbers, "123");

    // The fault sits between valid entries. Saving what could be parsed would lose the others, so
    // both calls must refuse and leave the text as it is.
    std::string broken = R"([{"n":"A"}, {"n":"B",,}, {"n":"D"}])";
    ASSERT_TRUE(WriteFile(file, broken));
    EXPECT_FALSE(SaveLoad::SaveEnemy({added}));
    EXPECT_FALSE(SaveLoad::DeleteEnemy("A"));
    EXPECT_EQ(ReadFile(file), broken);
    SaveLoad::projectFolder.clear();
}

TEST(LevelDesign, ShippedDataIsValid) {
    int errors = ErrorCount();
    Table<int, Level> levels = SaveLoad::LoadLevel(false);
    for (int number = 1; number <= Static::maxLevel; ++number) EXPECT_TRUE(levels.Has(number)) << number;
    EXPECT_EQ(SaveLoad::LoadLevel(true).size(), static_cast<size_t>(Static::maxHardModeLevel));
    for (int ship = 0; ship < 9; ++ship) EXPECT_TRUE(SaveLoad::LoadShip().Has(ShipData::KeyOf(ship))) << ship;
    EXPECT_EQ(SaveLoad::LoadDrone().size(), 5u);
    EXPECT_FALSE(SaveLoad::LoadDropItem().empty());
    EXPECT_TRUE(SaveLoad::GetBossScaling()[0].Has("boss_name"));
    Table<std::string, Enemy> enemies = SaveLoad::LoadEnemy();
    // Each enemy needs an evolveTo that names an entry of the same table, or evolving would find
    // nothing.
    for (const auto& [name, enemy] : enemies) EXPECT_TRUE(enemies.Has(enemy.evolveTo)) << name;
    for (const auto& [name, formation] : SaveLoad::LoadFormation()) {
        for (const EnemySlot& slot : formation.enemyList) {
            // A loop has a lead-in point at index 0, then starts at index 1 and ends on that same
            // point. Four points are the minimum: lead-in, start, one turning point, start again.
            // The size is asserted first because index 1 is read next.
            bool loops = slot.entryType == EntryType::InLoopEntry;
            ASSERT_GE(slot.enemyPath.size(), loops ? 4u : 1u) << name << " " << slot.slotId;
            if (loops) EXPECT_EQ(slot.enemyPath[1], slot.enemyPath.back()) << name << " " << slot.slotId;
            EXPECT_GT(slot.moveSpeed, 0) << name << " " << slot.slotId;
            // A negative id passes and needs no check point, but 0 already requires one in the
            // list.
            EXPECT_LT(slot.spawnCheckPointId, static_cast<int>(formation.spawnCheckPoints.size())) << name;
        }
    }
    DifficultScaling scaling;
    LoadContent("Data/DifficultScaling", scaling);
    // Levels past the last row just repeat it, so the table has to reach the last level.
    EXPECT_GE(scaling.difficults.back().level, Static::maxLevel);
    EXPECT_EQ(ErrorCount(), errors) << LastError();
}

// The numbers are chosen so that halves and quarters between the rows can be compared exactly as
// floats.
DifficultScaling TwoRows() {
    DifficultScaling scaling;
    scaling.difficults = {{.difficulty = 100, .mobHP = 1, .mobType = 0.5f, .mobBehavior = 10},
                          {.difficulty = 200, .mobHP = 3, .mobType = 0.7f, .mobBehavior = 20}};
    scaling.mobBehaviorDifficults = {{.difficulty = 10, .initialSpeed = 1, .fastAsteroidSpeed = 2},
                                     {.difficulty = 20, .initialSpeed = 2, .fastAsteroidSpeed = 4}};
    return scaling;
}

TEST(Difficulty, InterpolatesBetweenRows) {
    DifficultScaling scaling = TwoRows();
    struct Case {
        float difficulty, health, type, behavior;
    };
    // A type factor below 1 is clamped to 1, except exactly on a row or above the last.
    for (const Case& expected : std::vector<Case>{{50, 1, 1, 10},
                                                  {100, 1, 0.5f, 10},
                                                  {150, 2, 1, 15},
                                                  {175, 2.5f, 1, 17.5f},
                                                  {200, 3, 0.7f, 20},
                                                  {900, 3, 0.7f, 20}}) {
        Difficult row = scaling.LevelRow(expected.difficulty);
        EXPECT_EQ(row.mobHP, expected.health) << expected.difficulty;
        EXPECT_EQ(row.mobType, expected.type) << expected.difficulty;
        EXPECT_EQ(row.mobBehavior, expected.behavior) << expected.difficulty;
    }
    MobBehaviorDifficult middle = scaling.MobBehaviorRow(15);
    EXPECT_EQ(middle.difficulty, 15);
    EXPECT_EQ(middle.initialSpeed, 1.5f);
    EXPECT_EQ(middle.fastAsteroidSpeed, 3);
    // Unlike the level rows, this table scales down towards zero below its first row: 5 is half of
    // 10, so the speed is half of 2. Above the last row it returns that row unchanged, including
    // its difficulty of 20.
    MobBehaviorDifficult low = scaling.MobBehaviorRow(5);
    EXPECT_EQ(low.difficulty, 5);
    EXPECT_EQ(low.fastAsteroidSpeed, 1);
    EXPECT_EQ(scaling.MobBehaviorRow(80).difficulty, 20);
}

}   // namespace
