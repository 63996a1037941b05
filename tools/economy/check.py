#!/usr/bin/env python3
"""Checks every table of the economy against the rules that the game relies on. Exit code 1 when one is broken.

  check.py [--art FOLDER ...]   look for the pictures there too, not in Resources/Art alone
"""
import argparse
import json
import re
import sys
from pathlib import Path

sys.dont_write_bytecode = True  # it borrows the damage rules of model.py
DATA = Path(__file__).resolve().parents[2] / "Resources" / "Data"
faults = []


def table(text):
    """Lines of "name: words"; a line that is set in goes on with the one before."""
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
# What a player can use. Everything else would lie in the inventory for ever.
USEFUL = set(SHIP_PIECES + DRONE_PARTS) | set("""
CRYSTAL_SMALL_AMOUNT CRYSTAL_MEDIUM_AMOUNT GOLD_BOOST DAMAGE_BOOST SHIELD_BOOST GOLD_SMALL_AMOUNT TRAINING_CARD
OVERLOAD_BOOST FREE_REVIVE SUPPLY_BOX""".split())
FEATURES = """
UNLOCK_CAMPAIGN_MAP UNLOCK_UPGRADESHIP UNLOCK_EVOLVESHIP UNLOCK_GACHA UNLOCK_QUEST UNLOCK_SHOP UNLOCK_SPITFIRE
UNLOCK_ENDLESS UNLOCK_PILOT_TRAINING UNLOCK_REDTAIL HAS_NEW_SHIP UNLOCK_CAMPAIGN_HARD""".split()
QUESTS = table("""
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
BOSSES = table("""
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


def need(ok, where, what):
    if not ok:
        faults.append(f"{where}: {what}")
    return ok


def keys(where, record, names):
    names = names.split()
    need(list(record) == names, where, f"fields are {' '.join(record)}, wanted {' '.join(names)}")


def once(where, values):
    values = list(values)
    for v in {str(v) for v in values if values.count(v) > 1}:
        need(False, where, f"{v} stands there more than once")


def rising(where, values):
    values = list(values)
    need(all(a < b for a, b in zip(values, values[1:])), where, f"values must rise: {values}")


def strict(pairs):
    names = [k for k, _ in pairs]
    once("a record", names)
    return dict(pairs)


def read(name):
    try:
        return json.loads((DATA / name).read_text(encoding="utf-8"), object_pairs_hook=strict,
                          parse_constant=lambda c: need(False, name, f"{c} is no number"))
    except (OSError, ValueError) as e:
        need(False, name, str(e))
        return None


def reward(where, item, amount, allowed=USEFUL):
    need(item in allowed, where, f"{item} is no use to the player here")
    need(amount >= 1, where, f"{item}: amount {amount} gives nothing")


# ------------------------------------------------------------------ one function a file

def up_config(c):
    ships = c["listUpgradeConfig"]
    need([s["nameShip"] for s in ships] == SHIPS, "ships", "eight, in the order of their ids")
    for i, s in enumerate(ships):
        w = s["nameShip"]
        keys(w, s,
             "nameShip base_power itemNamePieceForUpgrade max_level num_peice_to_unlock num_peice_to_evole max_evolve "
                   "spriteDefault spritePreShow spriteSelected listSpriteEvolve spPilot")
        need(s["itemNamePieceForUpgrade"] == SHIP_PIECES[i], w, "another ship's pieces")
        need(s["num_peice_to_unlock"] == 10, w, "num_peice_to_unlock: the bar on the screen shows 10")
        need(s["max_evolve"] == 3 and len(s["listSpriteEvolve"]) == 4, w, "three evolve steps, four pictures")
        need(s["max_level"] == 60, w, "max_level is 60, the cap of the last evolve step")
    need(len(c["listBackGroundNumerEvole"]) == 3, "listBackGroundNumerEvole", "one background a rarity")
    need([t["nameSkill"] for t in c["listTraining"]] == "GUNNERY MISSILE OVERLOAD SHIELD MAGNET".split(),
         "listTraining", "five skills in order")


def list_item(c):
    need(c["listUniveralPeice"] == [], "listUniveralPeice", "must stay empty, or the card range shifts")
    for k, rows in c.items():
        once(k, (r["itemName"] for r in rows))
        for r in rows:
            keys(k, r, "itemName spriteItem spriteBgItem")
            need(r["itemName"] in ITEMS, k, f"no item {r['itemName']}")
    shown = {r["itemName"] for rows in c.values() for r in rows}
    need(not set(ITEMS) - shown - {"NONE_ITEM"}, "ListItem", f"no picture for {sorted(set(ITEMS) - shown)}")


def levels(count, pieces):
    def rule(c):
        rows = c["listLevelConfig"]
        need([r["level"] for r in rows] == list(range(1, count + 1)), "levels", f"1 to {count} in order")
        for r in rows:
            keys(f"level {r['level']}", r, "level rwPeice2Star sumReward")
            need(r["rwPeice2Star"] in pieces and r["sumReward"] >= 0, f"level {r['level']}",
                 "a piece that can be used there, amount 0 or more")
    return rule


def loot_box(c):
    common, rare, epic = c["listCommondReward"], c["listRareReward"], c["listEpic"]
    need(len(common) >= 6 and len(rare) >= 8 and len(epic) >= 7, "ListLootBox",
         "at least 6 common, 8 rare and 7 epic entries")
    for name, rows, items in (("listRareReward", rare, SHIP_PIECES[:4] + DRONE_PARTS[:3]),
                              ("listEpic", epic, SHIP_PIECES[4:] + DRONE_PARTS[3:])):
        need([r["itemReward"] for r in rows[1:1 + len(items)]] == items, name, f"from index 1: {' '.join(items)}")
    for kind, rows in (("COMMON", common), ("RARE", rare), ("EPIC", epic)):
        for r in rows:
            keys(r["itemReward"], r, "itemReward sumReward itemType BGReward pClassicBox pRareBox pEpicBox")
            need(r["itemType"] == kind, r["itemReward"], f"stands among the {kind} entries")
            reward("ListLootBox", r["itemReward"], r["sumReward"])
    for column in ("pClassicBox", "pRareBox", "pEpicBox"):
        total = sum(r[column] for r in common + rare + epic)
        need(abs(total - 100) < 1e-6, column, f"weights sum to {total:g}, not 100")
        need(all(r[column] >= 0 and abs(r[column] * 100 - round(r[column] * 100)) < 1e-6 for r in common + rare + epic),
             column, "weights in hundredths of a percent")
    need(c["percentFocusRare"] >= 1 and c["percentFocusEpic"] >= 1, "focus",
         "without tickets for its own piece a ship box can never be opened")


def buffs(c):
    need([b["itemName"] for b in c["listBuffItem"]] == ["GOLD_BOOST", "HERO_VANTOR", "BRAVE_PILOT"], "ListBuff",
         "three buffs, each once")
    need(all(b["leftHour"] >= 1 for b in c["listBuffItem"]), "ListBuff",
         "leftHour below 1 makes a box's buff worth nothing")


def daily(c):
    rows = c["listDailyGiftCfg"]
    need(len(rows) == 15, "ListDailyReward", "15 days")
    for i, r in enumerate(rows):
        reward(f"day {i + 1}", r["nameReward"], r["sumReward"], USEFUL | {"PIECE"})


def unlocks(c):
    rows = c["listUnlockConfig"]
    rising("ListUnlock levels", (r["level"] for r in rows))
    need(8 <= len(rows) <= 12 and rows[0]["level"] >= 1 and rows[-1]["level"] <= 104, "ListUnlock",
         "8 to 12 rows between level 1 and 104")
    names = [f for r in rows for f in r["listUnlock"]]
    need(sorted(names) == sorted(FEATURES), "ListUnlock", "each of the 12 features exactly once")


def quests(c):
    need(list(c) == list(QUESTS), "QuestConfig", "eight lists in order")
    for k, names in QUESTS.items():
        need([r["type"] for r in c[k]] == names, k, f"wanted {' '.join(names)}")
        for r in c[k]:
            rows, w = r["listConfigReward"], r["type"]
            need(1 <= len(rows) <= 10, w, "1 to 10 reward levels")
            for row in rows:
                keys(w, row, "itemReward sumReward sumValQuest")
                reward(w, row["itemReward"], row["sumReward"])
                need(0 < row["sumValQuest"] <= LIMIT.get(w, 1e9), w, f"target {row['sumValQuest']} can't be reached")
            if w != "VIDEO_ADS":  # the only one that starts each level from the rest of the last
                rising(w + " targets", (row["sumValQuest"] for row in rows))


def products(c):
    rows = c["listIAP"]
    need(sorted(r["nameProduct"] for r in rows) == sorted(PRODUCTS), "IAPConfig", "the twenty products, each once")
    for r in rows:
        w = r["nameProduct"]
        keys(w, r, "nameProduct type price listReward rewardPerDay sumRewardPerDay sumDayExceed")
        need(r["type"] in (0, 1), w, "type 2 is never registered with the store, so it can't be bought")
        need(int(r["price"] + 0.1) == int(re.search(r"\d+$", w)[0]), w, f"price {r['price']} does not follow the id")
        need(r["listReward"], w, "sells nothing")
        need(r["rewardPerDay"] == "NONE_ITEM" and r["sumRewardPerDay"] == 0, w,
             "daily bonuses are never paid out: put the goods into listReward")
        for g in r["listReward"]:
            reward(w, g["itemReward"], g["sumReward"])
    by = {r["nameProduct"]: r for r in rows}
    need(by["crystal_small_2"]["listReward"] == [{"itemReward": "CRYSTAL_SMALL_AMOUNT", "sumReward": 10}],
         "crystal_small_2", "the revive screen sells it as 10 crystals")
    need(by["trading_license_7"]["sumDayExceed"] == 30, "trading_license_7", "runs 30 days")
    packs = [r for r in rows if len(r["listReward"]) == 1 and r["nameProduct"].startswith("crystal")]
    packs.sort(key=lambda r: r["price"])
    value = [r["listReward"][0]["sumReward"] / r["price"] for r in packs]
    need(all(b >= a * 0.98 for a, b in zip(value, value[1:])), "crystal packs",
         "a dearer pack must not give less for the money")


def training(c):
    need(list(c) == list(TRACKS), "TrainingConfig", "six lists in order")
    for k, kind in TRACKS.items():
        for i, r in enumerate(c[k]):
            keys(k, r,
                 "nameTraining type level cardRequire descTraining spItemActive spSlotActive spItemDeActive spSlotDeActive")
            need(r["type"] == kind and r["level"] == i + 1 and r["cardRequire"] > 0, k,
                 f"row {i + 1}: {kind}, level {i + 1}, a price above 0")
        need(len(c[k]) == 3, k, "three levels")
        rising(k + " prices", (r["cardRequire"] for r in c[k]))


def boosters(c):
    need([b["type"] for b in c["listBooster"]] == ["SHIELD", "OVERLOAD", "GUN"], "BoosterConfig",
         "three boosters, each once")
    need(all(b["price"] > 0 for b in c["listBooster"]), "BoosterConfig", "prices above 0")


def supply(c):
    groups = {g["type"]: g["listItemSupplyProperties"] for g in c["listItemSupplyShop"]}
    once("supply groups", (g["type"] for g in c["listItemSupplyShop"]))
    size = lambda k: len(groups.get(k, []))
    want = {"GoldAds": (1, 1), "Gold": (2, 3), "ShipParts": (3, 3), "DroneParts": (3, 3), "ClassicBox": (1, 1),
            "FreeRevive": (1, 1)}
    for k, (lo, hi) in want.items():
        need(lo <= size(k) <= hi, k, f"{size(k)} offers, wanted {lo} to {hi}")
    fixed = size("BoostersX5") + size("PilotTrainingCard") + size("GoldAds")
    need(fixed <= 4, "supply shop",
         f"{fixed} boosters, cards and advertisements together: more than 4 can fill more than nine places")
    need(fixed + 3 + 3 + size("ClassicBox") + size("FreeRevive") >= 9, "supply shop",
         "too few offers to fill nine places")
    need(len(groups) == 8, "supply shop", "eight groups")
    for k, offers in groups.items():
        for o in offers:
            keys(k, o, "itemName Cost TypeCurrency IsActive CostDiscount timeBuff sumItem itemSupplyType")
            need(o["itemSupplyType"] == k, k, "an offer of another kind")
            need(o["Cost"] > 0 and o["CostDiscount"] == 0 and o["IsActive"] is True, k,
                 "price above 0, no discount, active")
            need(o["TypeCurrency"] in ("Gold", "Crystal",
                 "GoldAds") and (o["TypeCurrency"] == "GoldAds") == (k == "GoldAds"), k, "wrong currency")
            if k not in ("PilotTrainingCard", "GoldAds"):
                need(o["Cost"] >= 5, k, f"a discount of 20 % on {o['Cost']} rounds to nothing")
            reward(k, o["itemName"], o["sumItem"])


def endless(c):
    rows = c["listEndlessReward"]
    need([r["requireWavePassed"] for r in rows] == [5, 10, 15, 20, 25, 30], "EndlessRewardConfig",
         "every fifth wave up to 30")
    for r in rows:
        reward("EndlessRewardConfig", r["reward"], r["sumReward"], USEFUL | {"RANDOM_BOOSTER", "RANDOM_RARE_SHIP",
               "RANDOM_EPIC_SHIP"})


def drone_cards(c):
    rows = c["listDroneInfo"]
    need([r["drone_name"] for r in rows] == DRONES and [r["id"] for r in rows] == list(range(5)), "DroneUpdate",
         "five drones in order")
    for r, p in zip(rows, DRONE_PARTS):
        keys(r["drone_name"], r, "id drone_name imgDrone imgSlotDrone bgImgRarity drone_part max_evolve droneRatity")
        need(r["drone_part"] == p and r["max_evolve"] == 4, r["drone_name"], "its own parts, four forms")


def drone_steps(c):
    rows = c["listDroneEvolve"]
    need([r["evolve"] for r in rows] == list(range(5)), "DroneEvolve", "rows 0 to 4")
    need(all(r["drone_part"] > 0 for r in rows), "DroneEvolve", "parts above 0, or the bar divides by zero")
    need([r["max_upgrade_lv"] for r in rows] == sorted(r["max_upgrade_lv"] for r in rows), "DroneEvolve",
         "caps must not fall")


def ships(rows):
    import model
    need([r["id"] for r in rows] == [f"Ship{i + 1:02d}" for i in range(9)], "ships.txt", "Ship01 to Ship09")
    once("ships.txt", (r["sn"] for r in rows))
    for s in rows:
        keys(s["id"], s, "id sn sd mup tup stup rm")
        need(len(s["sd"]) == 5 and s["rm"] > 0, s["id"], "five rows, a rarity factor above 0")
        for r in s["sd"]:
            keys(s["id"], r, "cbd tbd stbd cas tas stas")
            need(min(r["cas"], r["tas"], r["stas"]) > 0 and r["cbd"] > 0 and min(r.values()) >= 0, s["id"],
                 "pauses above 0, no negative damage")
        total = [sum(model.damage(s, f)) for f in range(4)]
        need(all(abs(b / a - 1.35) < 0.02 for a, b in zip(total, total[1:])), s["sn"],
             f"each form does 35 % more: {[round(x, 1) for x in total]}")
        need(0.9 < total[0] / 60 / s["rm"] < 1.2, s["sn"], f"{total[0]:.1f} damage a second does not fit its power")
    need(abs(sum(model.damage(rows[0], 0)) - 60) < 1, "ships.txt", "the starter does 60 damage a second")


def drones(rows):
    need([r["dn"] for r in rows] == list(range(5)), "drones.txt", "drones 0 to 4")
    for r in rows:
        keys(f"drone {r['dn']}", r, "dn dd rm")
        need(len(r["dd"]) == 4 and all(min(x["mbd"], x["sbd"], x["as"]) > 0 for x in r["dd"]), f"drone {r['dn']}",
             "four rows above 0")


def bosses(rows):
    need([r["boss_name"] for r in rows] == list(BOSSES), "bossscaling.txt", f"the entries {' '.join(BOSSES)}")
    for r in rows:
        name = r["boss_name"]
        want = [k + end for k in BOSSES.get(name, []) for end in ("_min", "_max")]
        need(list(r)[1:] == want, name,
             f"missing {sorted(set(want) - set(r))}, unknown {sorted(set(r) - set(want) - {'boss_name'})}")
        for k, v in r.items():
            if k != "boss_name" and "accel" not in k:
                need(v > 0, name, f"{k} must be above 0")
            if k.endswith("warningtime_max") or k == "aoe_delay_max":
                need(v >= 0.5, name, f"{k}: less than half a second can't be answered")


def duels(c):
    keys("pvp.json", c, "PvPRankings cupDict rankDict gifts entryButton simulatedOpponents")
    leagues = "Iron Bronze Sliver Gold Dinamond Hero Elite".split()
    rows = c["PvPRankings"]
    need([(r["league"], r["rank"]) for r in rows] == [(l, k) for l in leagues for k in (3, 2, 1)], "PvPRankings",
         "21 rows, ranks 3, 2, 1 in each league")
    need(rows[0]["seasonPrizes"] == [], "PvPRankings", "the first row's prizes are never granted")
    for i, r in enumerate(rows):
        keys(f"league row {i}", r, "icon league rank areaPointRange seasonPrizes")
        need(r["areaPointRange"] > 0, f"league row {i}", "a range above 0")
        need(i == 0 or r["seasonPrizes"], f"league row {i}", "no prize")
        need(all(p["giftType"] in ("COIN", "GEM") and p["Value"] > 0 for p in r["seasonPrizes"]), f"league row {i}",
             "only COIN and GEM are granted")
        once(f"league row {i}", (p["giftType"] for p in r["seasonPrizes"]))
    need([r["rankingEnum"] for r in c["cupDict"]] == leagues and len(c["rankDict"]) == 3, "cups",
         "seven cups, three badges")
    need([g["type"] for g in c["gifts"]] == ["COIN", "GEM"], "gifts", "COIN and GEM")
    need(4 <= len(c["entryButton"]) <= 6, "entryButton", "4 to 6 entries")
    for e in c["entryButton"]:
        keys("entryButton", e, "type cost reward pvpPoint")
        need(e["type"] in ("COIN", "GEM", "NONE"), "entryButton", e["type"])
        need(e["type"] != "NONE" or not (e["cost"] or e["reward"] or e["pvpPoint"]), "entryButton",
             "a free match pays nothing and moves no points")
        need(not e["cost"] or e["cost"] < e["reward"] < 2 * e["cost"], "entryButton",
             f"{e['cost']} for {e['reward']}: a win must pay, but equal players must not make money")
    men = c["simulatedOpponents"]
    need([m["radioAI"] for m in men] == STRENGTHS, "opponents", "strengths")
    once("opponents", [m["nameFake"] for m in men] + [m["idFake"] for m in men])
    need(sum(" " in m["nameFake"] for m in men) == 1, "opponents", "one name with a space")
    for m in men:
        need(re.fullmatch(r"[A-Za-z ]{3,8}", m["nameFake"]), m["nameFake"], "a name of 3 to 8 letters")
        need(re.fullmatch(r"[0-9A-F]{14,16}", m["idFake"]), m["nameFake"], "an id of 14 to 16 hexadecimal digits")
        need(re.fullmatch(r"[A-Z]{2}", m["country"]), m["nameFake"], "a country of two letters")


CONFIGS = {
    "upgradeConfig": up_config, "ListItem": list_item, "LevelConfig_formula2": levels(104, SHIP_PIECES),
    "ListLootBox": loot_box, "ListBuff": buffs, "ListDailyReward": daily, "ListUnlock": unlocks, "QuestConfig": quests,
    "IAPConfig": products, "TrainingConfig": training, "BoosterConfig": boosters, "ItemSupplyShopConfig": supply,
    "EndlessRewardConfig": endless, "DroneUpdate": drone_cards, "DroneEvolve": drone_steps,
    "LevelConfigHardMode": levels(16, SHIP_PIECES + DRONE_PARTS)}
FILES = {f"Configs/{k}.json": rule for k, rule in CONFIGS.items()}
FILES |= {"ships.txt": ships, "drones.txt": drones, "bossscaling.txt": bosses, "pvp.json": duels}


def words(value, pattern):
    """Every text in a table that begins like the pattern."""
    if isinstance(value, str):
        return {value} if re.match(pattern, value) else set()
    if isinstance(value, (dict, list)):
        parts = value.values() if isinstance(value, dict) else value
        return set().union(*(words(v, pattern) for v in parts))
    return set()


def main():
    a = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    a.add_argument("--art", nargs="*", type=Path, default=[])
    art = [p for p in [DATA.parent / "Art", *a.parse_args().art] if p.is_dir()]
    drawn = {str(f.relative_to(p).with_suffix("")).lower()
             for p in art for f in p.rglob("*") if f.suffix in (".svg", ".png")}
    shown, said = set(), set()
    for name, rule in FILES.items():
        data = read(name)
        if data is None:
            continue
        try:
            rule(data)
        except (KeyError, IndexError, TypeError, ValueError) as e:
            need(False, name, f"broken shape: {type(e).__name__} {e}")
        shown |= words(data, r"(Menu|Ships|Drones)/")
        said |= words(data, "txt_")
    for language in sorted((DATA / "Localization").glob("*.json")):
        known = {row["key"] for row in json.loads(language.read_text(encoding="utf-8")).get("items", ())}
        need(said <= known, language.name, f"missing {sorted(said - known)}")
    extra = {p.stem for p in (DATA / "Configs").glob("*")} - set(CONFIGS)
    need(not extra, "Configs", f"files that nothing loads: {sorted(extra)}")
    if drawn:
        for p in sorted(shown):
            need(p.lower() in drawn, "pictures", f"{p} is not drawn")
    for f in faults:
        print(f)
    looked = "" if drawn else " (not looked for)"
    print(f"{len(FILES)} files, {len(shown)} pictures{looked}: {f'{len(faults)} faults' if faults else 'all rules hold'}")
    return bool(faults)


if __name__ == "__main__":
    sys.exit(main())
