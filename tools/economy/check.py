#!/usr/bin/env python3
"""Validates the economy tables against the rules that the game relies on. Exits with 1 on any error.

  check.py [--art FOLDER ...]   search these folders for sprites, in addition to Resources/Art
"""
import argparse
import json
import re
import sys
from pathlib import Path

sys.dont_write_bytecode = True  # model.py is imported for its damage formulas
DATA = Path(__file__).resolve().parents[2] / "Resources" / "Data"
errors = []


def parse_table(text):
    """Parses lines of "name: words". An indented line continues the previous one."""
    lines = text.strip().replace("\n    ", " ").splitlines()
    return {k: v.split() for k, v in (line.split(": ") for line in lines)}


ITEMS = """
VALIANT_PIECES SPITFIRE_PIECES REDTAIL_PIECES PROXIMO_PIECES FIZARD_PIECES CRYO_PIECES CORSAIR_PIECES
PLACEHOLDER_PIECE CORVUS_PIECES TEMPEST_PIECES GUNERY_CARD MISSILE_CARD OVERLOAD_CARD SHIELD_CARD MAGNET_CARD
CRYSTAL_SMALL_AMOUNT CRYSTAL_MEDIUM_AMOUNT GOLD_BOOST DAMAGE_BOOST SHIELD_BOOST GOLD_SMALL_AMOUNT PIECE ENTRY
HERO_VANTOR BRAVE_PILOT DAILY_GIFT TRAINING_CARD OVERLOAD_BOOST DAMEGE_BUFF GOLD_BUFF FREE_REVIVE SUPPLY_BOX
RANDOM_BOOSTER RANDOM_RARE_SHIP RANDOM_EPIC_SHIP FALCON_PART GROSBEAK_PART KESTREL_PART NIGHTHAWK_PART HORNET_PART
NONE_ITEM""".split()
SHIPS = "VALIANT SPITFIRE REDTAIL FIZARD PROXIMO TEMPEST CORVUS CRYO".split()
DRONES = "Falcon Grosbeak Kestrel Nighthawk Hornet".split()
SHIP_PIECES = [s + "_PIECES" for s in SHIPS]
DRONE_PARTS = [d.upper() + "_PART" for d in DRONES]
# Items that a player can use. Any other would stay in the inventory forever.
USEFUL = set(SHIP_PIECES + DRONE_PARTS) | set("""
CRYSTAL_SMALL_AMOUNT CRYSTAL_MEDIUM_AMOUNT GOLD_BOOST DAMAGE_BOOST SHIELD_BOOST GOLD_SMALL_AMOUNT TRAINING_CARD
OVERLOAD_BOOST FREE_REVIVE SUPPLY_BOX""".split())
FEATURES = """
UNLOCK_CAMPAIGN_MAP UNLOCK_UPGRADESHIP UNLOCK_EVOLVESHIP UNLOCK_GACHA UNLOCK_QUEST UNLOCK_SHOP UNLOCK_SPITFIRE
UNLOCK_ENDLESS UNLOCK_PILOT_TRAINING UNLOCK_REDTAIL HAS_NEW_SHIP UNLOCK_CAMPAIGN_HARD""".split()
QUESTS = parse_table("""
cfgkillingQuest: ANY_ENEMY RANDOM_SHIP ANY_ENEMY_WEEKLY ANY_ENEMY_ACHIEVEMENTS
cfgSpendQuest: SPEND_CRYSTAL SPEND_GOLD UPGRADE USE_BOOSTER_ACHIEVEMENTS TOTAL_LEVEL_SHIP_ACHIEVEMENTS
    TOTAL_LEVEL_DRONE_ACHIEVEMENTS
cfgPerformanceQuest: PASS_WAVE_WITH_TIME GET_STAR_ACHIEVEMENTS
cfgItemQuest: POWER_UP_COLLECTED KILL_ENEMY_OVERLOAD PICK_GOLD COLLECTION_SHIP_ACHIEVEMENTS COMPLETE_A_DAILY_QUEST
    COLLECTION_DRONE_ACHIEVEMENTS
cfgDiversityQuest: PASS_WAVE_X_ENDLESS_WEEKLY PASS_X_CAMPAIGN PASS_WAVE_X_ENDLESS PASS_X_CAMPAIGN_ACHIEVEMENTS
    PASS_WAVE_X_ENDLESS_ACHIEVEMENTS PASS_X_CAMPAIGN_HARD_ACHIEVEMENTS
cfgBossQuest: KILLER_BOSS_WEEKLY KILLER_MINIBOSS_WEEKLY KILLER_BOSS KILLER_MINIBOSS
cfgAdsQuest: VIDEO_ADS
cfgLoginQuest: LOGIN""")
# The highest target that a player can reach.
LIMIT = {
    "PASS_X_CAMPAIGN_ACHIEVEMENTS": 104,
    "PASS_X_CAMPAIGN_HARD_ACHIEVEMENTS": 16,
    "GET_STAR_ACHIEVEMENTS": 360,
    "COLLECTION_SHIP_ACHIEVEMENTS": 8,
    "COLLECTION_DRONE_ACHIEVEMENTS": 5,
    "TOTAL_LEVEL_SHIP_ACHIEVEMENTS": 480,
    "TOTAL_LEVEL_DRONE_ACHIEVEMENTS": 300,
}
PRODUCTS = """
crystal_small_1 crystal_small_2 crystal_medium_dailybonus_5 crystal_medium_dailybonus_10 crystal_medium_5
crystal_medium_10 crystal_large_20 crystal_large_50 crystal_extralarge_100 starterpack_3 reinforcement_pack_5
reinforcement_pack_10 trading_license_7 brave_pack_20 rare_evolve_pack_5 rare_evolve_pack_10 epic_evolve_pack_10
epic_evolve_pack_20 survival_kit_2 enhancement_pack_10""".split()
TRACKS = {
    "listGunConfig": "PILOT_GUN",
    "listOverLoadConfig": "PILOT_OVERLOAD",
    "listShieldConfig": "PILOT_SHIELD",
    "listMissileConfig": "PILOT_MISSILE",
    "listWealthConfig": "PILOT_WEALTH",
    "listDronesConfig": "PILOT_DRONES",
}
BOSSES = parse_table("""
Diptera: attack1_bulletamount attack1_p2cooldown attack1_p3cooldown attack2_accelspeed attack3_p1cooldown
    attack3_p3cooldown attack3_p1stepcooldown attack3_p3stepcooldown attack3_speed attack4_init_speed attack4_accel
    attack4_turnspeed
Roach: spreadbullet_cooldownP1 spreadbullet_cooldownP2 spreadbullet_cooldownP3 twinlaser_warningtime
    twinlaser_volleycooldown fragrain_bulletamount rocket_rotatespeed
MegaSaw: saw_cooldownP2 saw_cooldownP3 saw_speed eb_cooldownp1 eb_cooldownp3
Coleo: attack1_bulletspeed attack2_bulletnumber attack3_speedbullet attack3_cooldown attack3_rotatespeed
Gravox: attack1_bulletaccel toxic_cooldownp1 toxic_cooldownp3 ccc_cooldownp2 ccc_cooldownp3
Golem: throwrock_bulletaccel throwrock_bulletamount meteor_speedmin meteor_speedmax
Cyclops: attack1_cooldown attack1_bulletspeed attack2_seekingspeed attack3_cooldown attack3_stepdelay
Fulguros: circleshot_cooldown circleshot_bulletaccel randomshot_bulletspeedmin randomshot_bulletspeedmax
    shardthrow_movespeed shardthrow_cooldown shardlightning_cooldown
Balos: attack1_bulletamount attack2_cooldownP1 attack2_cooldownP2 attack2_cooldownP3 attack3_bulletspeed
    attack4_bulletspeed
Olipedra: spreadshot_cooldownp1 spreadshot_cooldownp2 spreadshot_cooldownp3 straightshot_speed laser_cooldown
    dive_timedive
Vision: attack1_bulletnum blade_speed attack3_cooldown
Magbolt: attack1_bulletaccel attack1_cooldownp1 attack1_cooldownp2 attack2_bulletaccel attack2_cooldownp1
    attack2_cooldownp2 attack3_bulletaccel attack3_cooldownp1 attack3_cooldownp2
RazorBall: ars_cooldown speedmove1 speedmove2
Rocketeer: twingun_cooldown explosiverocket_cooldown homingmissile_rotatespeed
SuperDiver: as_bulletspeed as_cooldown tm_speed tm_rotate dive_divetime aoe_delay
SuperShooter: lls_bulletaccel bs_bulletaccel bs_nextlinedelay bs_betweenangle ae_amount ae_cooldown
SuperTank: as_bulletspeed laser_rotationaccel aoe_cooldown""")
STRENGTHS = [30, 35, 40, 45, 50, 55, 60, 65, 70, 75, 80, 85, 90, 95, 99, 100, 105, 100, 105, 110]


def require(ok, where, what):
    if not ok:
        errors.append(f"{where}: {what}")
    return ok


def require_keys(where, record, names):
    names = names.split()
    require(list(record) == names, where, f"fields are {' '.join(record)}, expected {' '.join(names)}")


def require_unique(where, values):
    values = list(values)
    for v in {str(v) for v in values if values.count(v) > 1}:
        require(False, where, f"duplicate {v}")


def require_increasing(where, values):
    values = list(values)
    require(all(a < b for a, b in zip(values, values[1:])), where, f"values must increase: {values}")


def unique_dict(pairs):
    names = [k for k, _ in pairs]
    require_unique("a record", names)
    return dict(pairs)


def read(name):
    try:
        return json.loads((DATA / name).read_text(encoding="utf-8"), object_pairs_hook=unique_dict,
                          parse_constant=lambda c: require(False, name, f"{c} is not a number"))
    except (OSError, ValueError) as e:
        require(False, name, str(e))
        return None


def check_reward(where, item, amount, allowed=USEFUL):
    require(item in allowed, where, f"{item} is not a usable reward here")
    require(amount >= 1, where, f"{item}: amount {amount} gives nothing")


# ------------------------------------------------------------------ one validator per file

def upgrade_config(c):
    ships = c["listUpgradeConfig"]
    require([s["nameShip"] for s in ships] == SHIPS, "ships", "expected eight, in the order of their ids")
    for i, s in enumerate(ships):
        w = s["nameShip"]
        require_keys(w, s,
             "nameShip base_power itemNamePieceForUpgrade max_level num_peice_to_unlock num_peice_to_evole max_evolve "
                   "spriteDefault spritePreShow spriteSelected listSpriteEvolve spPilot")
        require(s["itemNamePieceForUpgrade"] == SHIP_PIECES[i], w, "uses another ship's pieces")
        require(s["num_peice_to_unlock"] == 10, w, "num_peice_to_unlock: the bar on the screen shows 10")
        require(s["max_evolve"] == 3 and len(s["listSpriteEvolve"]) == 4, w, "three evolve steps, four sprites")
        require(s["max_level"] == 60, w, "max_level is 60, the cap of the last evolve step")
    require(len(c["listBackGroundNumerEvole"]) == 3, "listBackGroundNumerEvole", "needs one background per rarity")
    require([t["nameSkill"] for t in c["listTraining"]] == "GUNNERY MISSILE OVERLOAD SHIELD MAGNET".split(),
         "listTraining", "five skills in order")


def list_item(c):
    require(c["listUniveralPeice"] == [], "listUniveralPeice", "must stay empty, or the card range shifts")
    for k, rows in c.items():
        require_unique(k, (r["itemName"] for r in rows))
        for r in rows:
            require_keys(k, r, "itemName spriteItem spriteBgItem")
            require(r["itemName"] in ITEMS, k, f"no item {r['itemName']}")
    sprites = {r["itemName"] for rows in c.values() for r in rows}
    require(not set(ITEMS) - sprites - {"NONE_ITEM"}, "ListItem", f"no sprite for {sorted(set(ITEMS) - sprites)}")


def levels(count, pieces):
    def rule(c):
        rows = c["listLevelConfig"]
        require([r["level"] for r in rows] == list(range(1, count + 1)), "levels", f"1 to {count} in order")
        for r in rows:
            require_keys(f"level {r['level']}", r, "level rwPeice2Star sumReward")
            require(r["rwPeice2Star"] in pieces and r["sumReward"] >= 0, f"level {r['level']}",
                 "a piece that can be used there, amount 0 or more")
            require(r["level"] < 80 or r["rwPeice2Star"] != "VALIANT_PIECES", f"level {r['level']}",
                 "the starter has its last form by then")
    return rule


def loot_box(c):
    common, rare, epic = c["listCommondReward"], c["listRareReward"], c["listEpic"]
    require(len(common) >= 6 and len(rare) >= 8 and len(epic) >= 7, "ListLootBox",
         "at least 6 common, 8 rare and 7 epic entries")
    for name, rows, items in (("listRareReward", rare, SHIP_PIECES[:4] + DRONE_PARTS[:3]),
                              ("listEpic", epic, SHIP_PIECES[4:] + DRONE_PARTS[3:])):
        require([r["itemReward"] for r in rows[1:1 + len(items)]] == items, name, f"from index 1: {' '.join(items)}")
    for kind, rows in (("COMMON", common), ("RARE", rare), ("EPIC", epic)):
        for r in rows:
            require_keys(r["itemReward"], r, "itemReward sumReward itemType BGReward pClassicBox pRareBox pEpicBox")
            require(r["itemType"] == kind, r["itemReward"], f"itemType must be {kind} in this list")
            check_reward("ListLootBox", r["itemReward"], r["sumReward"])
    for column in ("pClassicBox", "pRareBox", "pEpicBox"):
        total = sum(r[column] for r in common + rare + epic)
        require(abs(total - 100) < 1e-6, column, f"weights sum to {total:g}, not 100")
        require(all(r[column] >= 0 and abs(r[column] * 100 - round(r[column] * 100)) < 1e-6
                    for r in common + rare + epic),
             column, "weights in hundredths of a percent")
    require(c["percentFocusRare"] >= 1 and c["percentFocusEpic"] >= 1, "focus",
         "without a weight for its own piece a ship box can never be opened")


def buffs(c):
    require([b["itemName"] for b in c["listBuffItem"]] == ["GOLD_BOOST", "HERO_VANTOR", "BRAVE_PILOT"], "ListBuff",
         "three buffs, each once")
    require(all(b["leftHour"] >= 1 for b in c["listBuffItem"]), "ListBuff",
         "leftHour below 1 makes a box's buff worth nothing")


def daily(c):
    rows = c["listDailyGiftCfg"]
    require(len(rows) == 15, "ListDailyReward", "15 days")
    for i, r in enumerate(rows):
        check_reward(f"day {i + 1}", r["nameReward"], r["sumReward"], USEFUL | {"PIECE"})


def unlocks(c):
    rows = c["listUnlockConfig"]
    require_increasing("ListUnlock levels", (r["level"] for r in rows))
    require(8 <= len(rows) <= 12 and rows[0]["level"] >= 1 and rows[-1]["level"] <= 104, "ListUnlock",
         "8 to 12 rows between level 1 and 104")
    names = [f for r in rows for f in r["listUnlock"]]
    require(sorted(names) == sorted(FEATURES), "ListUnlock", "each of the 12 features exactly once")


def quests(c):
    require(list(c) == list(QUESTS), "QuestConfig", "eight lists in order")
    for k, names in QUESTS.items():
        require([r["type"] for r in c[k]] == names, k, f"expected {' '.join(names)}")
        for r in c[k]:
            rows, w = r["listConfigReward"], r["type"]
            require(1 <= len(rows) <= 10, w, "1 to 10 reward levels")
            for row in rows:
                require_keys(w, row, "itemReward sumReward sumValQuest")
                check_reward(w, row["itemReward"], row["sumReward"])
                require(0 < row["sumValQuest"] <= LIMIT.get(w, 1e9), w, f"target {row['sumValQuest']} can't be reached")
            if w != "VIDEO_ADS":  # the only quest whose levels each start from the previous level's remainder
                require_increasing(w + " targets", (row["sumValQuest"] for row in rows))


def products(c):
    rows = c["listIAP"]
    require(sorted(r["nameProduct"] for r in rows) == sorted(PRODUCTS), "IAPConfig", "the twenty products, each once")
    for r in rows:
        w = r["nameProduct"]
        require_keys(w, r, "nameProduct type price listReward rewardPerDay sumRewardPerDay sumDayExceed")
        require(r["type"] in (0, 1), w, "type 2 is never registered with the store, so it can't be bought")
        require(int(r["price"] + 0.1) == int(re.search(r"\d+$", w)[0]), w, f"price {r['price']} does not match the id")
        require(r["listReward"], w, "sells nothing")
        require(r["rewardPerDay"] == "NONE_ITEM" and r["sumRewardPerDay"] == 0, w,
             "daily bonuses are never paid out: put the goods into listReward")
        for g in r["listReward"]:
            check_reward(w, g["itemReward"], g["sumReward"])
    by = {r["nameProduct"]: r for r in rows}
    require(by["crystal_small_2"]["listReward"] == [{"itemReward": "CRYSTAL_SMALL_AMOUNT", "sumReward": 10}],
         "crystal_small_2", "the revive screen sells it as 10 crystals")
    require(by["trading_license_7"]["sumDayExceed"] == 30, "trading_license_7", "runs 30 days")
    packs = [r for r in rows if len(r["listReward"]) == 1 and r["nameProduct"].startswith("crystal")]
    packs.sort(key=lambda r: r["price"])
    value = [r["listReward"][0]["sumReward"] / r["price"] for r in packs]
    require(all(b >= a * 0.98 for a, b in zip(value, value[1:])), "crystal packs",
         "a more expensive pack must not give less for the money")


def training(c):
    require(list(c) == list(TRACKS), "TrainingConfig", "six lists in order")
    for k, kind in TRACKS.items():
        for i, r in enumerate(c[k]):
            require_keys(k, r,
                 "nameTraining type level cardRequire descTraining spItemActive spSlotActive spItemDeActive "
                 "spSlotDeActive")
            require(r["type"] == kind and r["level"] == i + 1 and r["cardRequire"] > 0, k,
                 f"row {i + 1}: {kind}, level {i + 1}, a price above 0")
        require(len(c[k]) == 3, k, "three levels")
        require_increasing(k + " prices", (r["cardRequire"] for r in c[k]))


def boosters(c):
    require([b["type"] for b in c["listBooster"]] == ["SHIELD", "OVERLOAD", "GUN"], "BoosterConfig",
         "three boosters, each once")
    require(all(b["price"] > 0 for b in c["listBooster"]), "BoosterConfig", "prices above 0")


def supply(c):
    groups = {g["type"]: g["listItemSupplyProperties"] for g in c["listItemSupplyShop"]}
    require_unique("supply groups", (g["type"] for g in c["listItemSupplyShop"]))
    size = lambda k: len(groups.get(k, []))
    expected = {"GoldAds": (1, 1), "Gold": (2, 3), "ShipParts": (3, 3), "DroneParts": (3, 3), "ClassicBox": (1, 1),
            "FreeRevive": (1, 1)}
    for k, (lo, hi) in expected.items():
        require(lo <= size(k) <= hi, k, f"{size(k)} offers, expected {lo} to {hi}")
    fixed = size("BoostersX5") + size("PilotTrainingCard") + size("GoldAds")
    require(fixed <= 4, "supply shop",
         f"{fixed} boosters, cards and advertisements together: more than 4 can fill more than nine slots")
    require(fixed + 3 + 3 + size("ClassicBox") + size("FreeRevive") >= 9, "supply shop",
         "too few offers to fill nine slots")
    require(len(groups) == 8, "supply shop", "eight groups")
    for k, offers in groups.items():
        for o in offers:
            require_keys(k, o, "itemName Cost TypeCurrency IsActive CostDiscount timeBuff sumItem itemSupplyType")
            require(o["itemSupplyType"] == k, k, "itemSupplyType differs from its group")
            require(o["Cost"] > 0 and o["CostDiscount"] == 0 and o["IsActive"] is True, k,
                 "price above 0, no discount, active")
            require(o["TypeCurrency"] in ("Gold", "Crystal",
                 "GoldAds") and (o["TypeCurrency"] == "GoldAds") == (k == "GoldAds"), k, "wrong currency")
            if k not in ("PilotTrainingCard", "GoldAds"):
                require(o["Cost"] >= 5, k, f"a discount of 20 % on {o['Cost']} rounds to nothing")
            check_reward(k, o["itemName"], o["sumItem"])


def endless(c):
    rows = c["listEndlessReward"]
    require([r["requireWavePassed"] for r in rows] == [5, 10, 15, 20, 22, 25], "EndlessRewardConfig",
         "six, the last at wave 25")
    for r in rows:
        check_reward("EndlessRewardConfig", r["reward"], r["sumReward"], USEFUL | {"RANDOM_BOOSTER", "RANDOM_RARE_SHIP",
               "RANDOM_EPIC_SHIP"})


def drone_cards(c):
    rows = c["listDroneInfo"]
    require([r["drone_name"] for r in rows] == DRONES and [r["id"] for r in rows] == list(range(5)), "DroneUpdate",
         "five drones in order")
    for r, p in zip(rows, DRONE_PARTS):
        require_keys(r["drone_name"], r,
                     "id drone_name imgDrone imgSlotDrone bgImgRarity drone_part max_evolve droneRatity")
        require(r["drone_part"] == p and r["max_evolve"] == 4, r["drone_name"], "its own parts, four forms")


def drone_steps(c):
    rows = c["listDroneEvolve"]
    require([r["evolve"] for r in rows] == list(range(5)), "DroneEvolve", "rows 0 to 4")
    require(all(r["drone_part"] > 0 for r in rows), "DroneEvolve", "parts above 0, or the bar divides by zero")
    require([r["max_upgrade_lv"] for r in rows] == sorted(r["max_upgrade_lv"] for r in rows), "DroneEvolve",
         "caps must not fall")


def ships(rows):
    import model
    require([r["id"] for r in rows] == [f"Ship{i + 1:02d}" for i in range(9)], "ships.txt", "Ship01 to Ship09")
    require_unique("ships.txt", (r["sn"] for r in rows))
    for s in rows:
        require_keys(s["id"], s, "id sn sd mup tup stup rm")
        require(len(s["sd"]) == 5 and s["rm"] > 0, s["id"], "five rows, a rarity factor above 0")
        for r in s["sd"]:
            require_keys(s["id"], r, "cbd tbd stbd cas tas stas")
            require(min(r["cas"], r["tas"], r["stas"]) > 0 and r["cbd"] > 0 and min(r.values()) >= 0, s["id"],
                 "fire intervals above 0, no negative damage")
        total = [sum(model.damage(s, f)) for f in range(4)]
        require(all(abs(b / a - 1.35) < 0.02 for a, b in zip(total, total[1:])), s["sn"],
             f"each form does 35 % more: {[round(x, 1) for x in total]}")
        require(0.9 < total[0] / 60 / s["rm"] < 1.2, s["sn"],
                f"{total[0]:.1f} damage per second does not fit its power")
    require(abs(sum(model.damage(rows[0], 0)) - 60) < 1, "ships.txt", "the starter does 60 damage per second")


def drones(rows):
    require([r["dn"] for r in rows] == list(range(5)), "drones.txt", "drones 0 to 4")
    for r in rows:
        require_keys(f"drone {r['dn']}", r, "dn dd rm")
        require(len(r["dd"]) == 4 and all(min(x["mbd"], x["sbd"], x["as"]) > 0 for x in r["dd"]), f"drone {r['dn']}",
             "four rows above 0")


def bosses(rows):
    require([r["boss_name"] for r in rows] == list(BOSSES), "bossscaling.txt", f"the entries {' '.join(BOSSES)}")
    for r in rows:
        name = r["boss_name"]
        expected = [k + end for k in BOSSES.get(name, []) for end in ("_min", "_max")]
        require(list(r)[1:] == expected, name,
             f"missing {sorted(set(expected) - set(r))}, unknown {sorted(set(r) - set(expected) - {'boss_name'})}")
        for k, v in r.items():
            if k != "boss_name" and "accel" not in k:
                require(v > 0, name, f"{k} must be above 0")
            if k.endswith("warningtime_max") or k == "aoe_delay_max":
                require(v >= 0.5, name, f"{k}: the player needs at least half a second to react")


def duels(c):
    require_keys("pvp.json", c, "PvPRankings rankDict entryButton simulatedOpponents")
    leagues = "Iron Bronze Sliver Gold Dinamond Hero Elite".split()
    rows = c["PvPRankings"]
    require([(r["league"], r["rank"]) for r in rows] == [(l, k) for l in leagues for k in (3, 2, 1)], "PvPRankings",
         "21 rows, ranks 3, 2, 1 in each league")
    require(rows[0]["seasonPrizes"] == [], "PvPRankings", "the first row's prizes are never granted")
    for i, r in enumerate(rows):
        require_keys(f"league row {i}", r, "icon league rank areaPointRange seasonPrizes")
        require(r["areaPointRange"] > 0, f"league row {i}", "a range above 0")
        require(i == 0 or r["seasonPrizes"], f"league row {i}", "no prize")
        require(all(p["giftType"] in ("COIN", "GEM") and p["Value"] > 0 for p in r["seasonPrizes"]), f"league row {i}",
             "only COIN and GEM are granted")
        require_unique(f"league row {i}", (p["giftType"] for p in r["seasonPrizes"]))
    require(len(c["rankDict"]) == 3, "rankDict", "three badges")
    require(4 <= len(c["entryButton"]) <= 6, "entryButton", "4 to 6 entries")
    for e in c["entryButton"]:
        require_keys("entryButton", e, "type cost reward pvpPoint")
        require(e["type"] in ("COIN", "GEM", "NONE"), "entryButton", e["type"])
        require(e["type"] != "NONE" or not (e["cost"] or e["reward"] or e["pvpPoint"]), "entryButton",
             "a free match pays nothing and moves no points")
        require(not e["cost"] or e["cost"] < e["reward"] < 2 * e["cost"], "entryButton",
             f"{e['cost']} for {e['reward']}: a win must pay, but equal players must not make money")
    opponents = c["simulatedOpponents"]
    require([m["radioAI"] for m in opponents] == STRENGTHS, "opponents", "strengths")
    require_unique("opponents", [m["nameFake"] for m in opponents] + [m["idFake"] for m in opponents])
    require(sum(" " in m["nameFake"] for m in opponents) == 1, "opponents", "one name with a space")
    for m in opponents:
        require(re.fullmatch(r"[A-Za-z ]{3,8}", m["nameFake"]), m["nameFake"], "a name of 3 to 8 letters")
        require(re.fullmatch(r"[0-9A-F]{14,16}", m["idFake"]), m["nameFake"], "an id of 14 to 16 hexadecimal digits")


CONFIGS = {
    "upgradeConfig": upgrade_config, "ListItem": list_item, "LevelConfig_formula2": levels(104, SHIP_PIECES),
    "ListLootBox": loot_box, "ListBuff": buffs, "ListDailyReward": daily, "ListUnlock": unlocks, "QuestConfig": quests,
    "IAPConfig": products, "TrainingConfig": training, "BoosterConfig": boosters, "ItemSupplyShopConfig": supply,
    "EndlessRewardConfig": endless, "DroneUpdate": drone_cards, "DroneEvolve": drone_steps,
    "LevelConfigHardMode": levels(16, SHIP_PIECES + DRONE_PARTS)}
FILES = {f"Configs/{k}.json": rule for k, rule in CONFIGS.items()}
FILES |= {"ships.txt": ships, "drones.txt": drones, "bossscaling.txt": bosses, "pvp.json": duels}


def find_strings(value, pattern):
    """All strings in a JSON value that match the pattern at their start."""
    if isinstance(value, str):
        return {value} if re.match(pattern, value) else set()
    if isinstance(value, (dict, list)):
        parts = value.values() if isinstance(value, dict) else value
        return set().union(*(find_strings(v, pattern) for v in parts))
    return set()


def main():
    a = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    a.add_argument("--art", nargs="*", type=Path, default=[])
    art = [p for p in [DATA.parent / "Art", *a.parse_args().art] if p.is_dir()]
    available = {str(f.relative_to(p).with_suffix("")).lower()
             for p in art for f in p.rglob("*") if f.suffix in (".svg", ".png")}
    sprites, text_keys = set(), set()
    for name, rule in FILES.items():
        data = read(name)
        if data is None:
            continue
        try:
            rule(data)
        except (KeyError, IndexError, TypeError, ValueError) as e:
            require(False, name, f"malformed: {type(e).__name__} {e}")
        sprites |= find_strings(data, r"(Menu|Ships|Drones)/")
        text_keys |= find_strings(data, "txt_")
    for language in sorted((DATA / "Localization").glob("*.json")):
        known = {row["key"] for row in json.loads(language.read_text(encoding="utf-8")).get("items", ())}
        require(text_keys <= known, language.name, f"missing {sorted(text_keys - known)}")
    extra = {p.stem for p in (DATA / "Configs").glob("*")} - set(CONFIGS)
    require(not extra, "Configs", f"files that nothing loads: {sorted(extra)}")
    if available:
        for p in sorted(sprites):
            require(p.lower() in available, "sprites", f"{p} does not exist")
    for f in errors:
        print(f)
    suffix = "" if available else " (not checked)"
    print(f"{len(FILES)} files, {len(sprites)} sprites{suffix}: {len(errors)} errors")
    return bool(errors)


if __name__ == "__main__":
    sys.exit(main())
