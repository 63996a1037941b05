"""Writes paths.txt, dropitems.txt and DifficultScaling.json, and holds the enemy table that make_levels.py
completes."""
import json, os, re

PROJECT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..")
DATA = os.path.join(PROJECT, "Resources", "Data")
CREEP, BOSS, MINI, ELITE, METEOR, OBSTACLE = range(6)
DIVE, STALK, SHOOT = 0, 1, 2

# name: health, type, behaviours, points, evolves to, excluded from endless mode
ENEMIES = {
    "Worker1": (13, CREEP, [DIVE, SHOOT], 2, "Worker2", 0),
    "Worker2": (21, CREEP, [DIVE, SHOOT], 3, "Worker3", 0),
    "Worker3": (27, CREEP, [DIVE, SHOOT], 4, "Crab", 0),
    "Crab": (34, CREEP, [DIVE, SHOOT], 6, "Crab", 0),
    "CreepButter": (13, CREEP, [DIVE, SHOOT], 2, "Dragonling", 0),
    "Dragonling": (20, CREEP, [DIVE, SHOOT], 4, "Dragonling", 0),
    "CreepSword": (22, CREEP, [DIVE], 3, "Soldier", 0),
    "Soldier": (29, CREEP, [DIVE, SHOOT], 5, "Abandon", 0),
    "Abandon": (48, CREEP, [DIVE, SHOOT], 8, "Abandon", 0),
    "Stalker": (30, CREEP, [STALK], 4, "Stalker", 0),
    "Hoarder": (65, CREEP, [], 4, "Hoarder", 0),
    "Worker2Diptera": (40, CREEP, [DIVE, SHOOT], 3, "Worker2Diptera", 1),
    "Shooter": (130, ELITE, [], 10, "Shooter", 0),
    "Diver": (120, ELITE, [], 10, "Diver", 0),
    "Tanker": (230, ELITE, [], 18, "Tanker", 0),
    "ShieldBearer": (180, ELITE, [], 16, "ShieldBearer", 1),
    "Voodoo": (150, ELITE, [], 18, "Voodoo", 0),
    "Umpire": (210, ELITE, [], 20, "Umpire", 0),
    "Shell": (215, ELITE, [], 20, "Shell", 0),
    "Vampire": (200, ELITE, [], 20, "Vampire", 0),
    "GravoxElite": (220, ELITE, [], 22, "GravoxElite", 0),
    "EliteSaw": (240, ELITE, [], 16, "EliteSaw", 1),
    "Grenadier": (260, ELITE, [], 16, "Grenadier", 1),
    "EliteSpark": (230, ELITE, [], 16, "EliteSpark", 1),
    "MeteorL": (39, METEOR, [], 3, "MeteorL", 0),
    "MeteorM1": (20, METEOR, [], 2, "MeteorM1", 0),
    "MeteorM2": (22, METEOR, [], 2, "MeteorM2", 0),
    "MeteorS1": (8, METEOR, [], 1, "MeteorS1", 0),
    "MeteorS2": (9, METEOR, [], 1, "MeteorS2", 0),
    "MeteorTurretS": (90, CREEP, [], 6, "MeteorTurretS", 1),
    "MeteorTurret3Gun": (110, CREEP, [], 8, "MeteorTurret3Gun", 1),
    "MeteorTurretB": (160, CREEP, [], 10, "MeteorTurretB", 1),
    "FastAsteroidShower": (1000000, METEOR, [], 1, "FastAsteroidShower", 1),
    "CrashingAsteroidShower": (1000000, METEOR, [], 1, "CrashingAsteroidShower", 1),
    "Mine": (60, CREEP, [], 3, "Mine", 1),
    "MineSpiked": (80, CREEP, [], 5, "MineSpiked", 1),
    "Barrier": (100, OBSTACLE, [], 4, "Barrier", 1),
}
# name: health
MINIS = {"SuperShooter": 510, "NewMiniBoss": 600, "SuperDiver": 780, "Coral": 820, "SuperTank": 780, "RazorBall": 800,
         "WaterBall": 1220, "Coral1": 920, "Rocketeer": 1370, "Yellow": 1310, "Magbolt": 1700, "Coral2": 1330}
BOSSES = {"Diptera": 840, "Roach": 1250, "Coleo": 1980, "Gravox": 1940, "MegaSaw": 1980, "Golem": 2180, "Cyclops": 2350,
          "Fulguros": 2410, "Overlord": 2320, "Olipedra": 1990, "Vision": 2840, "BossNox": 2500, "BossDarkCorvus": 2000,
          "BossAngel": 4000, "BossMiner": 2410, "BossDarkValiant": 1000, "BossTheCore": 2900}
# Their attacks don't scale with difficulty: too hard for an early endless wave, and merely long in a late one.
SET_PIECES = ("BossNox", "BossDarkCorvus", "BossAngel", "BossMiner", "BossDarkValiant", "BossTheCore")
# They never attack, so they appear only as armour beside an elite that does.
UNARMED = ("ShieldBearer", "EliteSaw", "Grenadier", "EliteSpark", "NewMiniBoss")

DROPS = [("gun", "ItemGunUpgrade", 50), ("shield", "ItemShield", 14), ("missile", "ItemMissile", 24),
         ("magnet", "ItemMagnet", 14),
         ("overload", "ItemOverload", 14), ("wingman", "ItemWingman", 12)]

# Narrow, because a player follows the miniboss and needs room beyond it to sidestep an aimed salvo. Coral1's is wide,
# as its shots are too fast to be sidestepped at close range.
PATHS = {   # closed loops relative to the miniboss's position; each ends in the direction in which it starts
    "MinibossFlightPath": [[0, 0], [0.6, 0.3], [1.0, 0], [0.6, -0.3], [0, 0], [-0.6, 0.3], [-1.0, 0], [-0.6, -0.3],
                           [0, 0]],
    "MinibossFlightPath1": [[0, 0], [0.9, 0.3], [1.45, 0.55], [0.9, 0.6], [0, 0.55], [-0.9, 0.6], [-1.45, 0.55],
                            [-0.9, 0.3], [0, 0]],
    "MinibossFlightPath2": [[0, 0], [0.4, 0.12], [0.6, 0.41], [0.4, 0.7], [0, 0.75], [-0.4, 0.7], [-0.6, 0.41],
                            [-0.4, 0.12], [0, 0]],
}

# A normal player: ship level 1 + 0.55 x campaign level, evolved at these campaign levels; see model.py.
EVOLVES = (17, 49, 82)


def evolve_smooth(n):
    """Evolve steps, smoothed for the difficulty curve: half a step behind before an evolve, half a step ahead after
    it."""
    pts = [(1, 0.0), (8, 0.1), (17, 0.5), (33, 1.0), (49, 1.5), (66, 2.0), (82, 2.5), (102, 3.0), (200, 3.0)]
    for (a, u), (b, v) in zip(pts, pts[1:]):
        if a <= n <= b:
            return u + (v - u) * (n - a) / (b - a)
    return 0.0


def growth(n):
    return (1 + 0.08 * min(0.55 * n, 59)) * 1.35 ** evolve_smooth(n)


# More would turn most of an endless wave into the last type of its chain, the Crab.
MOST_EVOLUTION = 1.15
ROWS = [1, 3, 6, 10, 16, 22, 28, 36, 44, 52, 60, 68, 76, 84, 92, 98, 104, 128]


def hp_factor(n):
    # Extra health in the first levels lets enemies survive long enough to show their behaviour.
    return max(1.0, growth(n) * (0.99 - 0.0055 * min(n, 60)) + 0.55 * max(0, 1 - n / 20))


def difficulty():
    asset = dict(initialSpeed=3.5, diveAcceleration=4.0, maxDiveNumber=1, diveCoolDown=6.0, turnRate=30.0,
                 bulletSpeed=2.5, maxBulletNumber=4, bulletCoolDown=2.5, stalkCoolDown=0.75, stalkAccel=4.0,
                 fastAsteroidSpeed=10.0, endlessScaleFactor=1.13, endlessFirstWaveDif=300.0, endlessBalanceMod=0.93,
                 baseShipPower=350.0, baseDronePower=70.0, hoarderWaveGold=108, bossWaveGold=96, miniBossWaveGold=84,
                 eliteWaveGold=72, normalWaveGold=60, easierWaveAmount=3, upgradeShipBaseGolds=[], shipUpgradeKs=[],
                 shipUpgradeAmount=0.08, droneUpgradeAmount=0.08, shipEvolvePower=0.35, droneEvolvePower=0.35,
                 baseMod=0.65, maxMod=1.35, modChange=0.35, minBossDifficult=0.0, maxBossDifficult=0.0)
    rows, hp = [], 1.0
    for n in ROWS:
        hp = max(hp, hp_factor(n))
        u = (n - 1) / 103
        rows.append(dict(level=n, difficulty=float(round(350 * growth(n) * 0.94 / 5) * 5), mobHP=round(hp, 2),
                         mobType=min(MOST_EVOLUTION, round(1 + 0.4 * min(1, max(0, (n - 5) / 99)) ** 0.8, 2)),
                         mobBehavior=round(10 + 90 * u ** 0.92, 1), mobNumber=1))
    asset["minBossDifficult"] = rows[0]["difficulty"]
    asset["maxBossDifficult"] = next(r["difficulty"] for r in rows if r["level"] == 104)
    # Endless mode leaves the campaign's range at wave 24 and gets here at wave 38. Health grows there by itself, so
    # aggression must end a run before its waves drag.
    rows.append(rows[-1] | dict(level=200, difficulty=28000.0, mobBehavior=330.0))
    asset["difficults"] = rows
    cols = ["difficulty", "initialSpeed", "acceleration", "diveMaxNumber", "diveCoolDown", "diveTurnRate",
            "bulletSpeed", "bulletMaxNumber", "bulletCoolDown", "formationSpeed", "stalkCoolDown", "stalkAccel",
            "fastAsteroidSpeed"]
    # Shots grow in number far more than in speed: slow ones fill the screen and can still be read.
    mob = [(5, 0.72, 0.85, 1.6, 2.2, 0.80, 0.95, 2.4, 3.0, 1.15, 0.30, 0.65, 0.60),
           (10, 0.77, 0.90, 1.9, 2.6, 0.85, 1.05, 3.0, 3.6, 1.18, 0.35, 0.70, 0.65),
           (16, 0.80, 0.91, 1.9, 2.6, 0.86, 1.06, 3.8, 4.0, 1.20, 0.40, 0.75, 0.70),
           (24, 0.82, 0.92, 1.9, 2.6, 0.88, 1.07, 5.2, 4.4, 1.22, 0.44, 0.80, 0.75),
           (34, 0.84, 0.93, 2.0, 2.7, 0.90, 1.08, 6.0, 4.9, 1.24, 0.48, 0.84, 0.80),
           (46, 0.86, 0.94, 2.0, 2.7, 0.92, 1.09, 6.6, 5.4, 1.26, 0.52, 0.88, 0.84),
           (60, 0.88, 0.95, 2.1, 2.8, 0.94, 1.10, 7.2, 6.0, 1.28, 0.56, 0.92, 0.88),
           (78, 0.90, 0.96, 2.1, 2.8, 0.96, 1.11, 7.9, 6.8, 1.30, 0.60, 0.96, 0.92),
           (100, 0.92, 0.98, 2.2, 2.9, 1.00, 1.12, 9.0, 7.6, 1.32, 0.64, 1.00, 0.96),
           (135, 1.00, 1.05, 2.6, 3.2, 1.10, 1.20, 10.5, 8.5, 1.36, 0.70, 1.08, 1.04),
           # Only reached in endless mode and by waves that run out of time. Every creep already fires as often as it
           # can, so faster shots would empty the screen: the divers grow instead.
           (170, 1.25, 1.35, 5.5, 5.5, 1.70, 1.20, 18.0, 9.0, 1.38, 0.90, 1.50, 1.40),
           (300, 1.70, 1.90, 13.0, 9.0, 2.60, 1.20, 22.0, 10.0, 1.42, 1.40, 2.20, 1.80)]
    asset["mobBehaviorDifficults"] = [dict(zip(cols, r)) for r in mob]
    return asset


def write(name, rows):
    """One row per line, and within a level one wave per line, so that a diff can be read."""
    lines = [json.dumps(row, separators=(",", ":")) for row in rows]
    text = ",\n".join(line.replace('{"fn":', '\n  {"fn":').replace('],"di":', '],\n  "di":') for line in lines)
    with open(os.path.join(DATA, name), "w") as o:
        o.write("[\n" + text + "\n]\n")


def main():
    write("paths.txt", [dict(n=k, pth=v, ea=1, pt=1) for k, v in PATHS.items()])
    write("dropitems.txt", [dict(id=a, n=b, dr=c) for a, b, c in DROPS])
    with open(os.path.join(DATA, "DifficultScaling.json"), "w") as o:
        text = json.dumps(difficulty(), indent=1)
        o.write(re.sub(r"\{\n\s+([^{}\[\]]*?)\n\s+\}", lambda m: "{" + re.sub(r"\n\s+", " ", m.group(1)) + "}", text) +
                "\n")


if __name__ == "__main__":
    main()
