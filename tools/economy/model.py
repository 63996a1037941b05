#!/usr/bin/env python3
"""Simulates the economy: a player's progress, power and wealth, day by day.

  model.py                 a normal player (3 battles a day) and a heavy one (10), 60 days each
  model.py --levels        level by level: required power, power reached by then, gold needed for it, gold earned
  model.py --no-videos     the same without a single rewarded video
  model.py --ships         damage per second of every ship and drone, and what each gun adds

Reads the game's own tables in Resources/Data. Exits with 1 if a balance goal is missed.
"""
import argparse
import json
import math
import random
import statistics
import struct
from collections import Counter, namedtuple
from pathlib import Path

DATA = Path(__file__).resolve().parents[2] / "Resources" / "Data"
GOLD, CRYSTAL = "GOLD_SMALL_AMOUNT", "CRYSTAL_SMALL_AMOUNT"
STEP = 0.02  # seconds of a physics step: guns fire on whole steps


def float32(x):
    return struct.unpack("f", struct.pack("f", x))[0]


def read(name):
    return json.loads((DATA / name).read_text(encoding="utf-8"))


# ------------------------------------------------------------------ tables and formulas

class Tables:
    def __init__(self):
        config = lambda n: read(f"Configs/{n}.json")
        self.ships = read("ships.txt")
        self.drones = read("drones.txt")
        self.hoarders = [level["hc"] for level in read("levels.txt")]
        self.upgrade = config("upgradeConfig")["listUpgradeConfig"]
        self.levels = config("LevelConfig_formula2")["listLevelConfig"]
        self.hard_levels = config("LevelConfigHardMode")["listLevelConfig"]
        self.gifts = config("ListDailyReward")["listDailyGiftCfg"]
        self.unlock = {f: r["level"] for r in config("ListUnlock")["listUnlockConfig"] for f in r["listUnlock"]}
        self.loot = config("ListLootBox")
        self.boxes = [self.loot[k] for k in ("listCommondReward", "listRareReward", "listEpic")]
        self.quests = {r["type"]: r["listConfigReward"] for rows in config("QuestConfig").values() for r in rows}
        self.endless = config("EndlessRewardConfig")["listEndlessReward"]
        self.shop = {g["type"]: g["listItemSupplyProperties"]
                     for g in config("ItemSupplyShopConfig")["listItemSupplyShop"]}
        self.buff_hours = {b["itemName"]: int(b["leftHour"]) for b in config("ListBuff")["listBuffItem"]}

        scale = read("DifficultScaling.json")
        self.base_power, self.level_gain = scale["baseShipPower"], scale["shipUpgradeAmount"]
        self.evolve_gain = scale["shipEvolvePower"]
        self.rows = [(r["level"], r["difficulty"]) for r in scale["difficults"]]
        self.endless_gold = scale["normalWaveGold"]

    def difficulty(self, level):
        """The power that a level requires."""
        level = max(level, self.rows[0][0])
        for (a, x), (b, y) in zip(self.rows, self.rows[1:]):
            if a <= level <= b:
                return int(x + (level - a) / (b - a) * (y - x))
        return int(self.rows[-1][1])

    def power(self, ship, level, evolve):
        gain = (1 + self.level_gain * (level - 1)) * (1 + self.evolve_gain) ** evolve
        return round(self.base_power * gain * self.ships[ship]["rm"])

    def level_gold(self, level):
        """Gold dropped as coins in a level, and its first-win reward."""
        pool = 20 * level + 500 + 0.3 * self.difficulty(level)
        # Each Hoarder takes 15 % of the coins and drops a power-up instead.
        hoarders = self.hoarders[min(int(level), len(self.hoarders)) - 1]
        return 0.4 * pool * (1 - 0.15 * hoarders), int(0.6 * pool)


def upgrade_price(level):
    return int((float32(float32(level * 60) ** float32(1.31)) + 800) / 100) * 100


def evolve_price(step):
    return 30 * step - 10 if 1 <= step <= 3 else 10


def star_gate(level):
    return 0 if level < 24 else level // 8 * 16 - 26


# ------------------------------------------------------------------ a player

class Profile:
    """How much and how well a player plays. `skill` is added to the win probability."""

    def __init__(self, battles, skill, endless, videos):
        self.battles, self.skill, self.endless, self.videos = battles, skill, endless, videos


NORMAL = Profile(battles=3, skill=0.0, endless=0, videos=1)
HEAVY = Profile(battles=10, skill=0.05, endless=2, videos=3)

Day = namedtuple("Day", "reached new gold gold_spent crystal crystal_spent ship evolve power required boxes fleet")

POWER_UPS = 7   # per battle won

# Measured by the career run; see README.md.
PICKED_UP = 0.78                       # fraction of a level's coin gold that the ship collects
WON, HARD_WON = 0.84, 0.75             # fractions of all tries, retries included
TIME_STAR, HOARDER_STAR = 0.99, 0.89   # fractions of the wins
DEFEAT_BONUS = 335                     # gold, in levels not won yet
# The chance to win by power / required power. The run covers 0.9 to 1.3, and finds no trend; the rest is assumed.
WIN_CHANCES = ((0.5, 0.02), (0.7, 0.2), (0.8, 0.5), (0.9, WON), (1.3, WON), (9, 0.95))


# Per battle won, as measured by the tuning run; see ../levels/README.md.
def kills(level):
    return round(149 + 0.83 * level)


def coins_collected(level):
    return round(PICKED_UP * (26 + level))


class Player:
    def __init__(self, t, profile, rng):
        self.t, self.h, self.rng = t, profile, rng
        self.gold, self.crystal = 100, 8
        self.items = Counter(VALIANT_PIECES=3, SPITFIRE_PIECES=2, REDTAIL_PIECES=1, FIZARD_PIECES=1, SUPPLY_BOX=1)
        self.owned = {0: [1, 0]}              # ship: level, evolve
        self.stars = {}                       # level: set of conditions met
        self.total = Counter()                # achievements: progress
        self.claimed = Counter()
        self.gift = 0
        self.hard = 0                         # hard levels won
        self.boost = 0                        # battles left with the gold boost
        self.log, self.upgrades, self.unlock_day = [], [], {}
        self.earned, self.spent, self.opened = Counter(), Counter(), 0
        self.battle_gold = []                 # gold earned up to each battle
        self.first_attempts = {}                    # level: power, ship level, evolve and gold earned at its first try

    # wallet
    def give(self, item, amount, source="other"):
        if item == GOLD:
            self.gold += int(amount)
            self.earned["gold"] += int(amount)
            self.by_source[source] += int(amount)
        elif item == CRYSTAL:
            self.crystal += int(amount)
            self.earned["crystal"] += int(amount)
        elif item == "PIECE":
            row = self.t.boxes[2 if self.gift % 15 == 14 else 1][self.rng.randint(1, 4)]
            self.items[row["itemReward"]] += int(amount)
        elif item == "GOLD_BOOST":
            self.boost += 2 * int(amount)     # about two battles are played within an hour
        else:
            self.items[item] += int(amount)

    def pay(self, kind, amount):
        setattr(self, kind, getattr(self, kind) - amount)
        self.spent[kind] += amount
        if kind == "gold":
            self.today["SPEND_GOLD"] += amount

    # progress
    @property
    def reached(self):
        return len(self.stars)

    def has(self, feature):
        return self.reached + 1 >= self.t.unlock[feature]

    def ratio(self, level):
        return self.t.power(0, *self.owned[0]) / self.t.difficulty(level)

    def win_chance(self, level):
        if level == 1:
            return 1.0
        r = self.ratio(level)
        chance = WIN_CHANCES[0][1]
        for (a, x), (b, y) in zip(WIN_CHANCES, WIN_CHANCES[1:]):
            if a <= r <= b:
                chance = x + (r - a) / (b - a) * (y - x)
        return min(0.97, chance + self.h.skill)

    def hard_fight(self):
        """After the campaign: the hard levels, each balanced like campaign level 2h + 40."""
        h = self.hard + 1
        equivalent = 2 * h + 40
        self.today["ANY_ENEMY"] += kills(equivalent)
        if self.rng.random() < HARD_WON + self.h.skill:
            coins, reward = self.t.level_gold(equivalent)
            self.give(GOLD, coins * PICKED_UP + reward, "battles")
            self.give(CRYSTAL, 3 if h % 8 == 0 else 2 if h % 4 == 0 else 1)
            row = self.t.hard_levels[h - 1]
            self.items[row["rwPeice2Star"]] += row["sumReward"]
            self.hard = h
        else:
            self.give(GOLD, DEFEAT_BONUS, "battles")

    def fight(self):
        level = min(self.reached + 1, 104)
        if self.reached >= 104:
            return self.hard_fight() if self.hard < len(self.t.hard_levels) else self.endless_run()
        if sum(map(len, self.stars.values())) < star_gate(level):  # replay for missing stars
            level = min((k for k, s in self.stars.items() if len(s) < 3), default=104)
        ship, evolve = self.owned[0]
        earned = sum(self.by_source.values())
        self.first_attempts.setdefault(level, (self.t.power(0, ship, evolve), ship, evolve, earned))
        if self.rng.random() > self.win_chance(level):
            if level not in self.stars:
                self.give(GOLD, DEFEAT_BONUS, "battles")
            self.today["ANY_ENEMY"] += kills(level) * 0.5
            return
        coins, reward = self.t.level_gold(level)
        boost = 3 if self.boost > 0 else 1
        self.boost -= self.boost > 0
        self.give(GOLD, coins * PICKED_UP * boost, "battles")
        old = self.stars.get(level)
        if old is None:
            self.give(GOLD, reward, "battles")
        met = set(old or ()) | {1}
        for condition, chance in ((2, TIME_STAR), (3, HOARDER_STAR)):
            if self.rng.random() < chance + self.h.skill:
                met.add(condition)
        before = len(old or ())
        kind = 3 if level % 8 == 0 else 2 if level % 4 == 0 else 1
        if before < 2 <= len(met):
            row = self.t.levels[level - 1]
            self.items[row["rwPeice2Star"]] += row["sumReward"] or kind
        if before < 3 <= len(met):
            if level > 3:
                self.give(CRYSTAL, kind)
            else:
                self.items[("DAMAGE_BOOST", "OVERLOAD_BOOST", "SHIELD_BOOST")[level - 1]] += 2
        self.stars[level] = met
        self.today.update(ANY_ENEMY=kills(level), PICK_GOLD=coins_collected(level), POWER_UP_COLLECTED=POWER_UPS,
                          KILL_ENEMY_OVERLOAD=16, PASS_WAVE_WITH_TIME=2 in met, KILLER_BOSS=level % 8 == 0)

    def endless_run(self):
        waves = self.rng.randint(10, 24)
        cleared = self.reached // 8
        per_wave = int((1 + (cleared - 1) * 0.2) * self.t.endless_gold) * 0.4
        self.give(GOLD, sum(per_wave * (1 + 0.2 * n) for n in range(waves)) * PICKED_UP, "battles")
        self.today["PASS_WAVE_X_ENDLESS"] += waves
        self.today["ANY_ENEMY"] += waves * 10
        for i, row in enumerate(self.t.endless):
            if row["requireWavePassed"] <= waves and i not in self.milestones:
                self.milestones.add(i)
                if not row["reward"].startswith("RANDOM"):
                    self.give(row["reward"], row["sumReward"], "endless")
        self.total["PASS_WAVE_X_ENDLESS_ACHIEVEMENTS"] = max(waves, self.total["PASS_WAVE_X_ENDLESS_ACHIEVEMENTS"])

    # menus
    def open_box(self, column="pClassicBox", focus=None, percent=0, boxes=1):
        entries = [e for rows in self.t.boxes for e in rows]
        weights = [e[column] for e in entries]
        if focus:
            entries, weights = entries + [{"itemReward": focus, "sumReward": 1}], weights + [percent]
        for e in self.rng.choices(entries, weights, k=3 * boxes):
            self.give(e["itemReward"], e["sumReward"] * self.t.buff_hours.get(e["itemReward"], 1), "boxes")
        self.opened += boxes

    def spend(self, day):
        while self.has("UNLOCK_GACHA") and self.items["SUPPLY_BOX"] > 0:
            self.items["SUPPLY_BOX"] -= 1
            self.open_box()
        if self.has("UNLOCK_GACHA") and self.crystal >= 22:  # five boxes of the next ship to evolve
            self.pay("crystal", 22)
            main = self.owned[0][1] < 3
            self.open_box(*(("pRareBox", "VALIANT_PIECES", self.t.loot["percentFocusRare"]) if main
                            else ("pEpicBox", "TEMPEST_PIECES", self.t.loot["percentFocusEpic"])), boxes=5)
        for ship, row in enumerate(self.t.upgrade):
            piece = row["itemNamePieceForUpgrade"]
            if ship not in self.owned and self.items[piece] >= row["num_peice_to_unlock"]:
                self.items[piece] -= row["num_peice_to_unlock"]
                self.owned[ship] = [1, 0]
                self.unlock_day[ship] = day
            elif ship in self.owned and self.owned[ship][1] < row["max_evolve"]:
                price = evolve_price(self.owned[ship][1] + 1)
                if self.items[piece] >= price:
                    self.items[piece] -= price
                    self.owned[ship][1] += 1
        if not self.has("UNLOCK_UPGRADESHIP"):
            return
        order = sorted(self.owned, key=lambda s: (s != 0, -self.owned[s][0]))
        for ship in order:  # the flagship first; the others get gold only while it is at its level cap
            level, evolve = self.owned[ship]
            while level < 15 * evolve + 15 and self.gold >= upgrade_price(level):
                if ship == 0:
                    self.upgrades.append((day, len(self.battle_gold), level, upgrade_price(level)))
                self.pay("gold", upgrade_price(level))
                level += 1
                self.owned[ship][0] = level
                self.today["UPGRADE"] += 1
            if ship == 0 and level < 15 * evolve + 15:
                break

    def claim(self, name, progress, counter, source):
        rows = self.t.quests[name]
        while counter[name] < len(rows) and progress >= rows[counter[name]]["sumValQuest"]:
            row = rows[counter[name]]
            counter[name] += 1
            bonus = 0
            if source == "achievements" and row["itemReward"] == GOLD:
                bonus = 125 * (math.ceil((self.reached + 1) / 8) - 1)
            self.give(row["itemReward"], row["sumReward"] + bonus, source)
        return counter[name] == len(rows)

    def quest_round(self):
        if not self.has("UNLOCK_QUEST"):
            return
        for name in self.daily:
            if name not in self.finished and self.claim(name, self.today[name], self.day_claims, "daily quests"):
                self.finished.add(name)
                self.total["COMPLETE_A_DAILY_QUEST"] += 1
        a = self.total
        a["TOTAL_LEVEL_SHIP_ACHIEVEMENTS"] = sum(l for l, _ in self.owned.values())
        a["GET_STAR_ACHIEVEMENTS"] = sum(map(len, self.stars.values()))
        a["COLLECTION_SHIP_ACHIEVEMENTS"] = len(self.owned)
        a["PASS_X_CAMPAIGN_ACHIEVEMENTS"] = self.reached
        a["PASS_X_CAMPAIGN_HARD_ACHIEVEMENTS"] = self.hard
        a["ANY_ENEMY_ACHIEVEMENTS"] = self.kills + self.today["ANY_ENEMY"]
        for name in list(a):
            if name in self.t.quests:
                self.claim(name, a[name], self.claimed, "achievements")

    def play(self, days):
        self.by_source, self.kills = Counter(), 0
        for day in range(1, days + 1):
            self.earned, self.spent, self.opened = Counter(), Counter(), 0
            self.today, self.day_claims = Counter(LOGIN=1), Counter()
            self.finished, self.milestones = set(), set()
            self.daily = ["ANY_ENEMY", "PASS_WAVE_WITH_TIME", "KILLER_BOSS", "PASS_WAVE_X_ENDLESS", "LOGIN",
                          self.rng.choice(("SPEND_GOLD", "UPGRADE")),
                          self.rng.choice(("POWER_UP_COLLECTED", "KILL_ENEMY_OVERLOAD", "PICK_GOLD"))]
            gift = self.t.gifts[self.gift % 15]
            self.give(gift["nameReward"], gift["sumReward"], "daily gift")
            self.gift += 1
            if self.has("UNLOCK_GACHA"):
                self.items["SUPPLY_BOX"] += self.h.videos  # one free box for a video, every eight hours
            start = self.reached
            for n in range(self.h.battles):
                if n >= self.h.battles - self.h.endless and self.has("UNLOCK_ENDLESS"):
                    self.endless_run()
                else:
                    self.fight()
                self.quest_round()
                self.spend(day)
                self.battle_gold.append(sum(self.by_source.values()))
            self.kills += self.today["ANY_ENEMY"]
            level, evolve = self.owned[0]
            goal = min(self.reached + 1, 104)
            self.log.append(Day(self.reached, self.reached - start, self.earned["gold"], self.spent["gold"],
                                self.earned["crystal"], self.spent["crystal"], level, evolve,
                                self.t.power(0, level, evolve), self.t.difficulty(goal), self.opened, len(self.owned)))
        return self

    def price_in_battles(self):
        """Each flagship upgrade measured in battles: its price against the gold of the week around it."""
        out = []
        week = 7 * self.h.battles
        for _, battle, level, price in self.upgrades:
            a, b = max(0, battle - week // 2), min(len(self.battle_gold) - 1, battle + week // 2)
            if b - a >= week // 2:
                out.append((price * (b - a) / max(1, self.battle_gold[b] - self.battle_gold[a]), level))
        return out


# ------------------------------------------------------------------ reports

def simulate(t, profile, days, runs, seed):
    return [Player(t, profile, random.Random(seed * 10007 + i)).play(days) for i in range(runs)]


def table(title, players, every):
    print(f"\n{title}\n day level   gold +/-          crystals +/-   ship       power / required    boxes ships")
    for day, logs in enumerate(zip(*(p.log for p in players)), 1):
        if day > 3 and day % every:
            continue
        m = Day(*map(statistics.fmean, zip(*logs)))
        print(f"{day:4} {m.reached:5.0f} {m.gold:8,.0f} {-m.gold_spent:8,.0f} {m.crystal:7.1f} {-m.crystal_spent:6.1f}"
              f"   {m.ship:4.0f} E{m.evolve:3.1f} {m.power:7,.0f} /{m.required:6,.0f} {m.power / m.required:5.2f}"
              f" {m.boxes:5.1f} {m.fleet:4.1f}")


def gold_needed(t, level, evolve):
    """The cost of upgrading the flagship to the power that a level requires."""
    ship = 1
    while ship < 60 and t.power(0, ship, evolve) < t.difficulty(level):
        ship += 1
    return sum(map(upgrade_price, range(1, ship)))


def show_levels(t, players, every):
    print("level  needs  power  ship form  gold needed  gold earned")
    for level in range(1, 105):
        if level > 8 and level % every:
            continue
        met = [p.first_attempts[level] for p in players if level in p.first_attempts]
        if not met:
            break
        power, ship, evolve, gold = map(statistics.fmean, zip(*met))
        needed = statistics.fmean(gold_needed(t, level, m[2]) for m in met)
        print(f"{level:5} {t.difficulty(level):6,} {power:6,.0f} {ship:5.0f} {evolve + 1:4.1f} "
              f"{needed:12,.0f} {gold:12,.0f}")


def quantile(values, q):
    values = sorted(values)
    return values[min(len(values) - 1, int(q * len(values)))]


def longest_stall(player):
    """Most days in a row without a new level, before level 60."""
    worst = run = 0
    for day in player.log:
        if day.reached >= 60:
            break
        run = 0 if day.new else run + 1
        worst = max(worst, run)
    return worst


def unit_price(t, item):
    """An item's unit price in the supply shop, in crystals."""
    per_gold = min(o["Cost"] / o["sumItem"] for o in t.shop["Gold"])
    if item in (GOLD, CRYSTAL):
        return per_gold if item == GOLD else 1
    rare, epic = t.boxes[1], t.boxes[2]
    for rows, first, last, kind in ((rare, 1, 4, "ShipParts"), (rare, 5, 7, "DroneParts"),
                                    (epic, 1, 4, "ShipParts"), (epic, 5, 6, "DroneParts")):
        if item in [e["itemReward"] for e in rows[first:last + 1]]:
            o = t.shop[kind][2 if rows is epic else 0]
            return o["Cost"] / o["sumItem"]
    for offers in t.shop.values():
        for o in offers:
            if o["itemName"] == item and o["TypeCurrency"] != "GoldAds":
                return o["Cost"] / o["sumItem"] * (per_gold if o["TypeCurrency"] == "Gold" else 1)
    return {"GOLD_BOOST": 2, "OVERLOAD_BOOST": 600 * per_gold}.get(item, 0)


def box_value(t, column="pClassicBox"):
    return 3 * sum(e[column] / 100 * e["sumReward"] * unit_price(t, e["itemReward"]) for rows in t.boxes for e in rows)


def goals(t, normal, heavy):
    """Prints each goal with its result. Maximum and minimum are the 95th and 5th percentiles."""
    upper, lower = 0.95, 0.05
    stalls = [longest_stall(p) for p in normal]
    prices = [x for p in normal for x, _ in p.price_in_battles()]
    second = [min(p.unlock_day.values(), default=99) for p in normal]
    epic = [min((d for s, d in p.unlock_day.items() if s > 3), default=99) for p in normal]
    ahead = [d.ship - min(60, 1 + 0.55 * d.reached) for p in normal for d in p.log if d.reached < 100]
    won = [next((i for i, d in enumerate(p.log, 1) if d.reached >= 104), 99) for p in heavy]
    ok = True
    print()
    for name, value, low, high in (
            ("maximum days in a row without a new level, before level 60", quantile(stalls, upper), 0, 1),
            ("minimum price of an upgrade, in battles", quantile(prices, lower), 1, 4),
            ("maximum price of an upgrade, in battles", quantile(prices, upper), 1, 4),
            ("second ship at the latest on day", quantile(second, upper), 1, 3),
            ("first epic ship at the latest on day", quantile(epic, upper), 4, 21),
            ("ship levels ahead of 1 + 0.55 x campaign level", statistics.fmean(ahead), -2, 3),
            ("value in crystals of a box that costs 5", box_value(t), 6, 12),
            ("heavy player has won the campaign on day", statistics.median(won), 12, 40)):
        passed = low <= value <= high
        ok &= passed
        print(f"{'ok  ' if passed else 'MISS'} {name}: {value:.1f} (goal {low} to {high})")
    return ok


# ------------------------------------------------------------------ damage of ships and drones

def interval(seconds):
    """A gun fires on the first physics step after its cooldown."""
    return STEP * (math.floor(seconds / STEP + 1e-6) + 1)


# Hits per shot on one target, for forms 1 to 4; turret and sub-turret with the seconds that a shot adds to its
# cooldown.
MAIN_HITS = {
    "Valiant": (3, 4, 5, 5), "Spitfire": (3, 3, 4, 4), "RedTail": (2, 3, 5, 5), "Fizard": (4, 4, 6, 6),
    "Proximo": (3, 3, 5, 5), "Tempest": (3, 6, 6, 6), "Corvus": (3, 3, 5, 5), "Cryo": (3, 3, 5, 5),
    "Corsair": (2, 2, 3, 3)}
TURRET_HITS = {
    "Valiant": ((8, 1.2), (8, 1.2), (8, 0.6), (0, 0)),      # a burst of eight; form 4 has its rail gun instead
    "Spitfire": ((2, 0), (2, 0), (2, 0), (4, 0)),           # missiles
    "RedTail": ((1.25, 0), (1.25, 0), (2.5, 0), (2.5, 0)),  # seconds of beam
    "Fizard": ((2, 0), (2, 0), (2, 0), (6, 0)),             # homing missiles; those of form 4 come back
    "Proximo": ((1, 0),) * 4,                               # a sphere that bursts
    "Tempest": ((1, 0),) * 4,                               # lightning
    "Corvus": ((1, 0),) * 4,                                # a blade of the ring, at close range
    "Cryo": ((2.3, 0),) * 4,                                # ice hits twice, and with a splinter
    "Corsair": ((2, 0),) * 4}                               # rockets
SUB_HITS = {"Valiant": {3: (2, 0.55)}, "Spitfire": {2: (1, 0), 3: (1, 0)}, "Corvus": {3: (3, 0)}, "Cryo": {3: (4, 0)}}


# A drone's plain and charged shot: hits on one target, and the seconds that the shot adds to the cooldown.
DRONE_HITS = {
    "Falcon": (((3, 0.15), (1, 0.5)),) * 4,
    "Grosbeak": (((1, 0), (3, 0.95)),) * 4,
    "Kestrel": tuple(((1, 0), (n, 0.22 * n)) for n in (1, 2, 3, 3)),
    "Nighthawk": (((1, 0), (1, 0)),) * 4,
    "Hornet": (((2, 1.9), (2, 2.6)),) * 3 + (((3, 2.5), (3, 3)),)}   # the throw and the flight back
OVERLOAD_GAIN = 2.4   # gun level 4


def damage(ship, form, gain=1):
    """Damage per second of main gun, turret and sub-turret on one target at ship level 1; `gain` is the gun level's."""
    row, name = ship["sd"][form], ship["sn"]

    def gun(hits, shot_damage, seconds, raises_damage, extra=0):
        if raises_damage:
            return hits * shot_damage * gain / (interval(seconds) + extra)
        return hits * shot_damage / (interval(seconds / gain) + extra / gain)

    hits, burst = TURRET_HITS[name][form]
    sub, after = SUB_HITS.get(name, {}).get(form, (0, 0))
    return (gun(MAIN_HITS[name][form], row["cbd"], row["cas"], ship["mup"]),
            gun(hits, row["tbd"], row["tas"], ship["tup"], burst),
            gun(sub, row["stbd"], row["stas"], ship["stup"], after))


def drone_damage(drone, form):
    """Damage per second on one target at drone level 1. From form 2 every fourth shot is charged."""
    row = drone["dd"][form]
    plain, charged = list(DRONE_HITS.values())[drone["dn"]][form]
    shots = [(*plain, row["mbd"])] * 3 + ([(*charged, row["sbd"])] if form else [])
    return sum(hits * each for hits, _, each in shots) / sum(interval(row["as"]) + extra for _, extra, _ in shots)


def damage_table(t):
    """For each ship and drone, per form: damage per second without and with overload."""
    table = {s["sn"]: [[sum(damage(s, f, gain)) for gain in (1, OVERLOAD_GAIN)] for f in range(4)] for s in t.ships}
    return table | {list(DRONE_HITS)[d["dn"]]: [[drone_damage(d, f)] * 2 for f in range(4)] for d in t.drones}


def show_ships(t):
    print("damage per second on one target at level 1, forms 1 to 4 (main gun + turret + sub-turret);\n"
          "volleys per second; what power-ups raise: damage or rate of each gun")
    for s in t.ships:
        forms = [damage(s, f) for f in range(4)]
        up = "/".join("damage" if s[k] else "rate" for k in ("mup", "tup", "stup"))
        print(f"{s['sn']:9}" + " ".join(f"{sum(d):6.1f} ({d[0]:3.0f}+{d[1]:3.0f}+{d[2]:3.0f})" for d in forms)
              + f"  {1 / interval(s['sd'][0]['cas']):4.1f}/s  {up}")
    for d in t.drones:
        forms = " ".join(f"{drone_damage(d, f):6.1f}{'':14}" for f in range(4))
        print(f"{list(DRONE_HITS)[d['dn']]:9}" + forms.rstrip())


def main():
    a = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    a.add_argument("--days", type=int, default=60)
    a.add_argument("--runs", type=int, default=200, help="players to average")
    a.add_argument("--seed", type=int, default=1)
    a.add_argument("--every", type=int, default=1, help="print every n-th day or level")
    a.add_argument("--levels", action="store_true")
    a.add_argument("--no-videos", action="store_true")
    a.add_argument("--ships", action="store_true")
    a.add_argument("--damage-json", action="store_true", help="the totals of --ships, which a test compares with play")
    o = a.parse_args()
    t = Tables()
    if o.damage_json:
        return print(json.dumps(damage_table(t)))
    if o.ships:
        return show_ships(t)
    if o.no_videos:
        NORMAL.videos = HEAVY.videos = 0
    if o.levels:
        return show_levels(t, simulate(t, NORMAL, o.days, o.runs, o.seed), o.every)
    normal, heavy = (simulate(t, h, o.days, o.runs, o.seed) for h in (NORMAL, HEAVY))
    table("Normal player: 3 battles a day, pays nothing", normal, o.every)
    sources = sum((p.by_source for p in normal), Counter())
    print("gold from " + ", ".join(f"{k} {v / sum(sources.values()):.0%}" for k, v in sources.most_common()))
    table("Heavy player: 10 battles a day, pays nothing", heavy, o.every)
    return 0 if goals(t, normal, heavy) else 1


if __name__ == "__main__":
    raise SystemExit(main())
