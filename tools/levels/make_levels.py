"""Composes the named levels anew, and keeps all others as they are in levels.txt and hardlevels.txt.

    make_levels.py 12 h3     level 12 and hard level 3 (-100 is the trial flight)
    make_levels.py all       everything; this discards all tuning by hand
    make_levels.py           only enemies.txt, and levels that don't exist yet

LESSONS lists the waves of the first levels by hand, and later levels follow WAVE_PATTERNS. The generator picks the least
recently used formations and the enemies that best fit each wave's target duration. The output is deterministic."""
import collections, itertools, json, sys
import make_tables as T
import model as M
from make_tables import write, ENEMIES

FORMATIONS = {f["n"]: f for f in M.load("formations.txt")}
DIFF = M.load("DifficultScaling.json")

# the first level in which an enemy, a pickup or a formation may appear
CREEPS = {"Worker1": 1, "CreepButter": 1, "Worker2": 3, "Dragonling": 7, "Worker3": 9, "Crab": 14, "Soldier": 22, "CreepSword": 31, "Abandon": 35}
ELITES = {"Shooter": 6, "Tanker": 11, "Diver": 13, "ShieldBearer": 19, "Voodoo": 26, "Umpire": 29, "Shell": 33, "Vampire": 37,
          "GravoxElite": 39, "EliteSaw": 43, "Grenadier": 46, "EliteSpark": 49}
ITEMS = [("ItemGunUpgrade", "gun", 1), ("ItemShield", "shield", 1), ("ItemMissile", "missile", 1), ("ItemMagnet", "magnet", 3),
         ("ItemOverload", "overload", 1), ("ItemWingman", "wingman", 13)]
LINES = ["line-two-streams", "line-curtain", "line-mirror-loops", "line-arrow", "line-grand-loop", "line-waterfall", "line-wings", "line-tower",
         "line-heart", "line-crossing-columns", "line-diamond", "line-fountain", "line-ring", "line-split-and-join", "line-flash-columns",
         "line-smile", "line-twin-portals", "line-zigzag", "line-braid", "line-sine-rows", "line-butterfly", "line-squadrons", "line-pyramid",
         "line-checkerboard", "line-crown", "line-figure-eight", "line-hourglass", "line-comet", "line-honeycomb", "line-star", "line-gate",
         "line-flash-fan", "line-trident", "line-spiral", "line-pincer", "line-portal-bloom", "line-chevrons", "line-twin-rings", "line-anchor",
         "line-carousel"]
LARGE_LINES = ["line-phalanx", "line-bat", "line-fortress", "line-skull", "line-shield", "line-lattice", "line-jaws", "line-goblet", "line-armada",
               "line-hive"]
ESCORTS = {"elite-champion": 6, "elite-twins": 6, "elite-rear-guard": 11, "elite-lantern": 13, "elite-high-towers": 15, "elite-triad": 17,
          "elite-ambush": 19, "elite-wedge": 21, "elite-four-corners": 23, "elite-portal-court": 25, "elite-procession": 29}
FREES = {"free-flyby": 7, "free-loop-the-loop": 7, "free-carousel": 10, "free-swallows": 13, "free-ribbons": 17, "free-crossfire": 21,
         "free-infinity": 26, "free-serpent": 31, "free-rosette": 34}
ROCKS = {"rock-rain": 5, "rock-diagonals": 9, "rock-pearls": 13, "rock-slalom": 18, "rock-funnel": 23, "rock-giants": 27, "rock-crossfire": 33}
HUNTS = {"hunt-pack": 10, "hunt-spokes": 14, "hunt-behind-the-wall": 20, "hunt-flash": 28}
FALLS = {"fall-minefield": 13, "fall-debris": 15, "fall-laser-gates": 21, "fall-drifting-rows": 22, "fall-gun-rocks": 25, "fall-windmills": 27,
         "fall-sliding-bars": 34, "fall-convoy": 38}
SHOWS = {"show-onslaught": 1, "show-pincers": 2, "show-three-acts": 2, "show-tides": 3, "show-avalanche": 4, "show-relay": 4,
         "show-champions-entrance": 33, "show-sky-writing": 36}
STANDING = {"line-laser-fence": 21, "line-windmill": 27}
STORMS = {"fast": 18, "crash": 30}
POOLS = dict(line=None, elite=ESCORTS, free=FREES, rock=ROCKS, hunt=HUNTS, fall=FALLS, show=SHOWS, stand=STANDING, storm=STORMS)

# ((group behaviours, script), first level)
BEHAVIOURS = [(([2], 14), 1), (([0], 0), 2), (([0, 2], 14), 3), (([2, 8], 14), 4), (([0, 2], 0), 5), (([2], 3), 8), (([0, 5, 4], 6), 12),
         (([2, 8, 0, 5, 4], 0), 15), (([2, 8], 4), 18), (([7], 5), 22), (([7, 2, 8], 2), 26), (([7, 2, 8], 1), 30)]

# named (group behaviours, script) pairs for use in LESSONS
NAMED_BEHAVIOURS = {"calm": ([], 11), "gentle": ([2], 14), "gentle-both": ([0, 2], 14), "shots": ([2], 0), "dives": ([0], 0), "both": ([0, 2], 0), "aimed": ([2, 8], 0)}

# level: its waves as kind[:formation[/behaviour]]
LESSONS = {
    1: ["line:line-two-streams/calm", "line:line-heart/gentle", "free:free-flyby", "line:line-curtain/gentle-both", "rock:rock-rain",
        "show:show-onslaught/gentle", "boss"],
    2: ["line:line-wings/both", "show:show-three-acts/shots", "free:free-swallows", "line:line-bat/both", "line:line-crossing-columns/shots",
        "rock:rock-slalom", "show:show-pincers/gentle-both", "line:line-butterfly/aimed"],
    3: ["line:line-waterfall/shots", "show:show-onslaught/both", "line:line-skull/shots", "free:free-crossfire", "line:line-phalanx/both",
        "line:line-twin-rings/aimed", "show:show-tides/shots", "line:line-honeycomb/both"],
    4: ["line:line-ring/aimed", "show:show-avalanche/both", "line:line-fortress/aimed", "free:free-flyby", "line:line-shield/both",
        "line:line-crown/shots", "show:show-relay/aimed", "mini"],
    5: ["line:line-comet/aimed", "show:show-pincers/shots", "rock:rock-diagonals", "line:line-jaws/both", "line:line-lattice/aimed",
        "free:free-rosette", "show:show-onslaught/both", "rock:rock-rain", "line:line-fountain/shots"],
    6: ["line:line-hourglass/aimed", "elite:elite-champion/shots", "show:show-avalanche/shots", "elite:elite-twins/shots", "free:free-crossfire",
        "line:line-bat/both", "line:line-phalanx/aimed", "elite:elite-lantern/both"],
    7: ["line:line-zigzag/both", "free:free-flyby", "line:line-skull/aimed", "show:show-pincers/both", "free:free-loop-the-loop",
        "elite:elite-wedge/both", "line:line-goblet/shots", "free:free-crossfire", "line:line-pincer/both"],
    8: ["line:line-lattice/aimed", "show:show-onslaught/shots", "elite:elite-rear-guard/shots", "free:free-ribbons", "line:line-hive/aimed",
        "rock:rock-diagonals", "line:line-fortress/aimed", "boss"],
    9: ["line:line-ring", "line", "elite", "rock:rock-diagonals", "line", "free", "line"],
    10: ["line", "hunt:hunt-pack", "line:line-split-and-join", "free:free-carousel", "elite", "hunt:hunt-pack", "line"],
    11: ["line", "line", "elite:elite-champion", "rock", "line", "elite:elite-rear-guard", "line"],
    12: ["line", "elite", "line", "hunt", "free", "line", "mini"],
    13: ["line", "fall:fall-minefield", "line", "free:free-swallows", "elite:elite-lantern", "fall:fall-minefield", "line"],
    14: ["line", "hunt:hunt-spokes", "line:line-checkerboard", "rock", "line", "elite", "line"],
    15: ["line:line-flash-columns", "line", "elite:elite-high-towers", "fall:fall-debris", "line:line-flash-columns", "line", "elite"],
    16: ["line", "elite", "line", "free", "hunt", "line", "boss"],
    17: ["line:line-twin-portals", "line", "elite:elite-triad", "free:free-ribbons", "line", "line:line-portal-bloom", "elite"],
    18: ["line", "storm:fast", "line", "elite", "rock:rock-slalom", "line", "storm:fast", "line"],
    19: ["line", "elite:elite-ambush", "line", "free", "hunt", "elite:elite-rear-guard", "line"],
    20: ["line", "line", "elite", "fall", "hunt:hunt-behind-the-wall", "line", "mini"],
    21: ["line", "fall:fall-laser-gates", "line", "elite:elite-wedge", "free:free-crossfire", "stand:line-laser-fence", "elite", "line"],
    22: ["line:line-squadrons", "line", "elite", "fall:fall-drifting-rows", "line:line-comet", "hunt", "elite", "line"],
    23: ["line", "show:show-three-acts", "elite:elite-four-corners", "rock:rock-funnel", "line", "show:show-three-acts", "line"],
    24: ["line", "elite", "line", "show", "free", "elite", "boss"],
    25: ["line", "fall:fall-gun-rocks", "elite:elite-portal-court", "line", "free", "fall:fall-gun-rocks", "line", "line"],
    26: ["line", "elite:elite-champion", "line", "free:free-infinity", "show:show-relay", "elite:elite-twins", "rock", "line"],
    27: ["line", "fall:fall-windmills", "line", "elite", "rock:rock-giants", "line", "stand:line-windmill", "line"],
    28: ["line", "hunt:hunt-flash", "elite", "line", "free", "line", "mini"],
    29: ["line", "elite:elite-champion", "line", "fall", "show", "elite:elite-procession", "free", "line"],
    30: ["line", "storm:crash", "elite", "line", "show:show-tides", "line", "free", "line"],
}
# the enemy that a level introduces, and therefore prefers
FEATURED_ELITE = {6: "Shooter", 11: "Tanker", 13: "Diver", 19: "ShieldBearer", 26: "Voodoo", 29: "Umpire", 33: "Shell", 37: "Vampire",
              39: "GravoxElite", 43: "EliteSaw", 46: "Grenadier", 49: "EliteSpark"}
FEATURED_CREEP = {3: "Worker2", 7: "Dragonling", 9: "Worker3", 14: "Crab", 22: "Soldier", 31: "CreepSword", 35: "Abandon"}

# later levels: the wave kinds, indexed by level % 8
WAVE_PATTERNS = {
    1: "line elite line free line show elite rock line", 2: "line hunt line fall elite line free line elite",
    3: "line show elite rock line hunt elite free line", 4: "line elite line fall show elite free line mini",
    5: "line free elite line storm line elite hunt line", 6: "line line elite fall line show elite free line",
    7: "line elite hunt line stand elite line rock show", 0: "line elite line show fall elite free boss",
}
MINI_AT = {4: "SuperShooter", 12: "NewMiniBoss", 20: "SuperDiver", 28: "Coral", 36: "SuperTank", 44: "RazorBall", 52: "WaterBall", 60: "Coral1",
           68: "Rocketeer", 76: "Yellow", 84: "Magbolt", 92: "Coral2", 100: "SuperTank"}
BOSS_AT = {1: "Diptera", 8: "Diptera", 16: "Roach", 24: "Coleo", 32: "Gravox", 40: "MegaSaw", 48: "Golem", 56: "Cyclops", 64: "Fulguros",
           72: "Overlord", 80: "Olipedra", 88: "Vision", 96: "BossNox", 104: "BossAngel"}
# a second fight in the middle of a level: (kind, name) replaces the fifth wave
MID_LEVEL_FIGHTS = {54: ("mini", "SuperShooter"), 62: ("mini", "SuperDiver"), 70: ("mini", "Coral"), 78: ("mini", "RazorBall"), 86: ("mini", "WaterBall"), 90: ("mini", "NewMiniBoss"),
           94: ("mini", "Rocketeer"), 100: ("mini", "Yellow"), 102: ("mini", "Magbolt"), 104: ("boss", "BossDarkCorvus")}
HARD_END = {2: ("mini", "SuperTank"), 4: ("mini", "Rocketeer"), 6: ("mini", "Yellow"), 8: ("boss", "BossMiner"), 10: ("mini", "WaterBall"),
            12: ("mini", "Magbolt"), 14: ("boss", "BossDarkValiant"), 16: ("boss", "BossTheCore"),
            # the odd levels bring back campaign fights that have a form for hard mode
            1: ("boss", "Diptera"), 3: ("mini", "SuperDiver"), 5: ("boss", "Coleo"), 7: ("boss", "Gravox"), 9: ("boss", "Golem"),
            11: ("boss", "Cyclops"), 13: ("mini", "SuperDiver"), 15: ("boss", "Diptera")}
BOSS_SECONDS = {"Diptera": 38, "Roach": 50, "Coleo": 54, "Gravox": 56, "MegaSaw": 58, "Golem": 62, "Cyclops": 58, "Fulguros": 56, "Overlord": 56,
                "Olipedra": 54, "Vision": 60, "BossNox": 64, "BossDarkCorvus": 52, "BossAngel": 100, "BossMiner": 70, "BossDarkValiant": 40, "BossTheCore": 92}
MINI_SECONDS = {"SuperShooter": 24, "NewMiniBoss": 24, "SuperDiver": 30, "Coral": 27, "SuperTank": 33, "RazorBall": 30, "WaterBall": 34, "Coral1": 26,
                "Rocketeer": 36, "Yellow": 37, "Magbolt": 38, "Coral2": 32}

# Announced before a fight. Never a shield, which would cover most of it.
FIGHT_PICKUPS = ("ItemGunUpgrade", "ItemMissile", "ItemOverload")
FIRST_LEVEL_PICKUPS = {0: "3,ItemGunUpgrade", 1: "4,ItemOverload", 2: "ItemMissile", 3: "ItemGunUpgrade", 5: "ItemShield"}   # by wave index
MAX_TIMED_SECONDS = 21   # estimated, which is about a fifth more than measured; the time star allows 22

last_used, clock = {}, 0
use_count = collections.Counter()   # how often each enemy was chosen; rarely used ones are preferred


def mean_use(group):
    return 1 + sum(use_count[k] for k in group) / len(group)


REQUIRED_ABILITY = {0: 0, 4: 0, 5: 0, 7: 0, 1: 1, 2: 2, 6: 2, 8: 2}   # group behaviour: the ability that an enemy needs for it


def pick_oldest(names):
    """Returns the least recently used formation and marks it as used."""
    global clock
    clock += 1
    n = min(names, key=lambda v: (last_used.get(v, -1), names.index(v)))
    last_used[n] = clock
    return n


def allowed(table, n):
    return [k for k, v in table.items() if v <= n]


def target_seconds(kind, i, count, n):
    """A wave's target duration: a short start, two peaks with a rest after each, and a long finale."""
    u = min(1, n / 60)
    beat = [0, 2.0, 4.0, 1.5, 0.5, 3.0, 5.0, 1.0, 3.0, 5.0][min(i, 9)]
    if i == count - 1:
        beat = 5.0
    return 9.6 + 1.8 * u + beat * (0.75 + 0.45 * u) + (2.0 if kind == "elite" else 0)


def creeps_for(n):
    """At most six creep types per level: two light ones in rotation and the newest of the others."""
    c = sorted(allowed(CREEPS, n), key=lambda k: CREEPS[k])
    if len(c) > 6:
        light = ("Worker1", "CreepButter", "Worker2")
        c = [light[n // 3 % 3], light[(n // 3 + 1) % 3]] + [k for k in c if k not in light][-4:]
    return c


def bind(f, kind, n, i, target, guns, behaviour, featured, variant):
    """Chooses an enemy for each placeholder so that the wave lasts about `target` seconds."""
    placeholders = sorted({int(s["ph"]) for s in f["el"]})
    small = [h for h in placeholders if h < 4]
    big = [h for h in placeholders if 4 <= h < 7]
    wave = dict(wt=f["wt"], ee=n >= 9 and kind != "free")
    pool = creeps_for(n) if (n, i) != (1, 0) else ["Worker1"]
    if kind == "free":
        pool = [k for k in ("Dragonling", "CreepButter", "Abandon") if CREEPS[k] <= n]
    shoots = behaviour[0] and behaviour[0][0] != 0 and 0 not in behaviour[0] and 7 not in behaviour[0]
    if shoots:
        pool = [k for k in pool if 2 in ENEMIES[k][2]] or pool
    elites = allowed(ELITES, n)
    recent = [e for e in elites if ELITES[e] > n - 26] or elites
    if len(recent) < 3:
        recent = elites[-3:]
    fighters = [e for e in recent if not ENEMIES[e][5]] or elites
    best = None
    for combo in itertools.product(pool, repeat=len(small)):
        spread = len(set(combo))
        if combo and any(not any(REQUIRED_ABILITY[b] in ENEMIES[k][2] for k in combo) for b in behaviour[0]):
            continue
        if len(small) > 1 and len(pool) > 1 and spread == 1:
            continue
        opts = [()]
        if big:
            a = featured or fighters[variant % len(fighters)]
            others = [e for e in recent if e != a] or [a]
            opts = [(a,) + tuple(others[(variant + j + k) % len(others)] for j in range(len(big) - 1)) for k in range(2)]
            if not featured or i > 4:
                opts += [("Shooter",) + tuple(("Diver" if n >= 13 else "Shooter") for _ in big[1:])]
                opts += [(fighters[(variant + 1) % len(fighters)],) + tuple(others[(variant + 1 + j) % len(others)] for j in range(len(big) - 1))]
        for e in opts:
            b = [[h, k] for h, k in zip(small, combo)] + [[h, k] for h, k in zip(big, e)]
            t = M.seconds(f, dict(wave, b=b), i, n, DIFF, TABLE, guns)
            cost = abs(t - target) * (1.6 if t > target else 1.0)
            lead = featured if featured in pool else None
            cost -= 4.0 if featured and featured in e else 0
            cost += sum(1.1 * use_count[k] / mean_use(CREEPS) for k in sorted(set(combo))) + sum(3.0 * use_count[k] / mean_use(ELITES) for k in sorted(set(e)))
            cost -= 1.4 * (spread - 1) + (4.0 if lead and lead in combo else 0)
            cost -= 0.8 * sum(CREEPS.get(k, 0) > n - 12 for k in sorted(set(combo)))
            cost += 0.35 * ((sum(map(len, combo)) + variant) % 5)
            if best is None or cost < best[0]:
                best = (cost, b)
    return best


TABLE = {k: dict(n=k, hp=v[0], et=v[1], bh=v[2], dp=v[3], e=v[4], dev=bool(v[5])) for k, v in ENEMIES.items()}
for k in T.MINIS:
    TABLE[k] = dict(n=k, hp=900, et=2, bh=[], dp=60, e=k, dev=False)
for k in T.BOSSES:
    TABLE[k] = dict(n=k, hp=1800, et=1, bh=[], dp=100, e=k, dev=False)


def new_wave(fn, i, wb=(), bs=11):
    return dict(fn=fn, wn=f"w{i + 1}", wb=list(wb), bs=bs, sw=False, ee=False, dp=False, pun="", esi=0, tl=0, add="{}", b=[], wt=FORMATIONS[fn]["wt"])


def parse_wave(token):
    kind, _, rest = token.partition(":")
    name, _, behaviour_name = rest.partition("/")
    return kind, name, behaviour_name


def rocks(n, i):
    return [[11, "MeteorL"], [12, "MeteorM1" if (n + i) % 2 else "MeteorM2"], [13, "MeteorS2" if (n + i) % 2 else "MeteorS1"]]


def make(n, plan, number, hard=False):
    """One level: n is the campaign level whose difficulty it has."""
    waves, guns, count = [], 0.0, len(plan)
    estimates = {}   # wave index: seconds, for the waves that can be timed
    items = [q for q in ITEMS if q[2] <= n]
    behaviours = [m for m, first_level in BEHAVIOURS if first_level <= n][-7:]
    for i, token in enumerate(plan):
        kind, name, behaviour_name = parse_wave(token)
        target = target_seconds(kind, i, count, n)
        variant = n * 3 + i
        behaviour = behaviours[(n * 3 + i) % len(behaviours)]
        if kind in ("boss", "mini"):
            boss = name or (BOSS_AT if kind == "boss" else MINI_AT)[number]
            if kind == "boss":
                fn = ("boss-descent", "boss-sweep", "boss-coil")[(T.BOSSES.index(boss)) % 3]
                w = new_wave(fn, i, bs=10)
                w["b"] = [[0, boss]]
            else:
                fn = ("mini-plunge", "mini-swoop", "mini-corkscrew")[T.MINIS.index(boss) % 3]
                if boss == "Coral":
                    fn = "mini-high"   # the first fight with fast aimed salvos keeps its distance
                if boss == "NewMiniBoss":
                    fn = "mini-honour-guard" if n > 20 else "mini-escort"
                w = new_wave(fn, i, bs=10)
                w["b"] = [[0, boss]] + [[int(s), e] for s, e in ((5, "Shooter"), (6, "Diver")) if any(q["ph"] == str(s) for q in FORMATIONS[fn]["el"])]
            w["dp"], w["pun"] = True, FIGHT_PICKUPS[number // 4 % 3] if n > 1 else "ItemMissile"
        elif kind == "storm":
            which = name or ("crash" if n >= 30 and number // 8 % 2 else "fast")
            w = new_wave("line-storm-eye", i, bs=12)
            w["b"] = [[0, "FastAsteroidShower" if which == "fast" else "CrashingAsteroidShower"]]
            if which == "crash":
                w["m"] = [[0, ["MeteorM1", "MeteorS1", "MeteorM2", "MeteorS2"] + (["MeteorTurretS"] if n >= 38 else []) + (["MeteorTurretB"] if n >= 66 else [])]]
        elif kind == "rock":
            w = new_wave(name or pick_oldest(allowed(ROCKS, n)), i, bs=9)
            hs = {int(s["ph"]) for s in FORMATIONS[w["fn"]]["el"]}
            w["b"] = [b for b in rocks(n, i) if b[0] in hs]
            if n < 9 or n > 20:
                w["add"] = json.dumps({"asm": 0.8 if n < 9 else round(1 + min(0.4, (n - 20) / 200), 2)})
        elif kind == "fall":
            w = new_wave(name or pick_oldest(allowed(FALLS, n)), i, bs=13)
            hs = {int(s["ph"]) for s in FORMATIONS[w["fn"]]["el"]}
            c = creeps_for(n)
            mine = "MineSpiked" if n >= 41 else "Mine"
            table = {"fall-minefield": ["Mine", mine], "fall-drifting-rows": [c[-1], c[-2], c[-3]], "fall-laser-gates": [c[0]],
                     "fall-windmills": ["Mine" if n < 41 else mine], "fall-sliding-bars": [c[1]], "fall-gun-rocks": ["MeteorTurretS", "MeteorTurretB", "MeteorTurret3Gun"],
                     "fall-convoy": ["Dragonling", "MeteorTurretS" if number % 2 else mine], "fall-debris": []}[w["fn"]]
            w["b"] = [[h, v] for h, v in enumerate(table) if h in hs] + [b for b in rocks(n, i) if b[0] in hs]
        else:
            pool = [name] if name else (LINES[:3 + int(n * 1.35)] + LARGE_LINES if kind == "line" else allowed(POOLS[kind], n))
            adjacent = {w["fn"] for w in waves[-1:]} | {parse_wave(token)[1] for token in plan[i + 1:i + 2]}
            pool = [v for v in pool if v not in adjacent] or pool
            oldest = sorted(pool, key=lambda v: (last_used.get(v, -1), pool.index(v)))[:{"line": 8, "hunt": 1}.get(kind, 4)]
            if kind == "free":
                behaviour = ([6], 8)
            elif kind == "hunt":
                behaviour = ([1, 2], 7)
            elif behaviour_name:
                behaviour = NAMED_BEHAVIOURS[behaviour_name]
            featured = FEATURED_ELITE.get(n) if kind == "elite" and not hard else FEATURED_CREEP.get(n) if not hard else None
            best = None
            for rank, v in enumerate(oldest):
                f = FORMATIONS[v]
                stalk = [[h, "Stalker"] for h in (35, 36, 37) if any(s["ph"] == str(h) for s in f["el"])]
                if stalk and not any(int(s["ph"]) < 7 for s in f["el"]):
                    cost, binds = 1.0, []
                else:
                    cost, binds = bind(f, kind, n, i, target, guns, behaviour if kind != "hunt" else ([2], 7), featured, variant)
                if best is None or cost + (1.1 if kind == "line" else 2.2) * rank < best[0]:
                    best = (cost + (1.1 if kind == "line" else 2.2) * rank, v, binds + stalk)
            _, name, binds = best
            pick_oldest([name])
            f = FORMATIONS[name]
            w = new_wave(name, i, *behaviour)
            w["b"] = binds
            use_count.update(e for _, e in binds)
            w["ee"] = n >= 9 and kind != "free" and n > 1
            w["sw"] = f["fm"] == 1 and n >= 14 and kind == "line" and variant % 3 == 0
            if kind != "free":
                estimates[i] = M.seconds(f, w, i, n, DIFF, TABLE, guns)
        # pickups: guns early, an announced one before each of the two peaks, kill-count drops in long waves
        if n == 1:
            pickup = FIRST_LEVEL_PICKUPS.get(i, "")
            if "," in pickup:
                w["pa"] = [pickup]
            elif pickup:
                w["dp"], w["pun"] = True, pickup
        elif kind not in ("boss", "mini"):
            if i in (2, 6) or (i == count - 1 and i not in (3,)):
                w["dp"] = True
                w["pun"] = "ItemGunUpgrade" if i == 2 else items[(number + i) % len(items)][0]
            elif i in (1, 4) and kind in ("line", "elite", "show"):
                w["pa"] = [f"{4 + (number % 3)},{'ItemGunUpgrade' if i == 1 or n < 4 else items[(number + 2) % len(items)][0]}"]
        guns = min(4, guns + (1 if w["dp"] and w["pun"] == "ItemGunUpgrade" else 0) + 0.25 + sum("Gun" in p for p in w.get("pa", [])))
        waves.append(w)
    # Half of the waves are timed: the longest that a normal player clears comfortably, then the shortest of the others.
    by_fit = sorted(estimates, key=lambda i: estimates[i] if estimates[i] > MAX_TIMED_SECONDS else -estimates[i])
    for i in by_fit[:(count + 1) // 2 if n > 1 else 0]:
        waves[i]["tl"] = 1
    drops = [dict(id=a, n=b, dr=next(d[2] for d in T.DROPS if d[0] == a), m=3, uc=0) for b, a, _ in items]
    eligible = sum(1 for w in waves if w["wt"] in (0, 4) and w["bs"] != 12)
    return dict(ln=number, lw=waves, di=drops, hc=min(2, eligible) if n >= 3 else 0, har=10, lg=0, lr=0, drm=1.0)


def plan_for(n):
    if n in LESSONS:
        plan = list(LESSONS[n])
        last = 8 if n < 9 or n % 4 == 0 else 9
        fill = ["line", "free" if n > 7 else "line", "elite" if n > 14 else "line"]
        while n > 1 and len(plan) < last:
            plan.insert(len(plan) - 1 - len(plan) % 2, fill[len(plan) % 3])
    else:
        plan = WAVE_PATTERNS[n % 8].split()
        if n > 64 and n % 8 not in (0, 4):
            plan.insert(5, ("hunt", "fall", "show", "free")[n % 4])
    if n in MID_LEVEL_FIGHTS:
        plan[4] = ":".join(MID_LEVEL_FIGHTS[n])
    return plan


class Campaign:
    """The stored levels, of which only the requested ones are replaced."""

    def __init__(self, requested):
        self.requested = set(requested)
        self.stored = {prefix + str(level["ln"]): level for prefix, name in (("", "levels.txt"), ("h", "hardlevels.txt"))
                       for level in M.load(name)}
        unknown = self.requested - set(self.stored) - {"all"}
        if unknown:
            sys.exit("unknown levels: " + " ".join(sorted(unknown)))

    def level(self, n, plan, number, hard=False):
        key = ("h" if hard else "") + str(number)
        if key not in self.stored or self.requested & {key, "all"}:
            return make(n, plan, number, hard)
        # A level composed later avoids what this one uses.
        for wave in self.stored[key]["lw"]:
            pick_oldest([wave["fn"]])
            use_count.update(enemy for _, enemy in wave["b"])
        return self.stored[key]


def main():
    campaign = Campaign(sys.argv[1:])
    levels = [campaign.level(n, plan_for(n), n) for n in range(1, 105)]
    trial = campaign.level(8, ["line:line-two-streams", "line:line-grand-loop", "elite:elite-twins", "rock:rock-rain", "free:free-carousel", "line:line-heart"], -100)
    trial["hc"] = 0
    hards = []
    for h in range(1, 17):
        n = 2 * h + 40
        plan = WAVE_PATTERNS[(h * 3) % 8 if (h * 3) % 8 not in (0, 4) else 5].split()
        plan = [k for k in plan if k != "rock"][:7 if HARD_END[h][0] == "mini" else 8] + [":".join(HARD_END[h])]
        hards.append(campaign.level(n, plan, h, True))
    # bisect each boss's and miniboss's health so that its first fight lasts the target time
    seen = {}
    for v, n in [(v, v["ln"]) for v in levels if v["ln"] > 1] + [(v, 2 * v["ln"] + 40) for v in hards]:
        g = M.guns_before(v)
        for i, w in enumerate(v["lw"]):
            boss = w["b"][0][1]
            if w["wt"] in (2, 3) and boss not in seen:
                goal = (BOSS_SECONDS if w["wt"] == 2 else MINI_SECONDS)[boss]
                lo, hi = 50.0, 40000.0
                for _ in range(40):
                    mid = (lo + hi) / 2
                    TABLE[boss]["hp"] = mid
                    lo, hi = (mid, hi) if M.seconds(FORMATIONS[w["fn"]], w, i, n, DIFF, TABLE, g[i]) < goal else (lo, mid)
                seen[boss] = TABLE[boss]["hp"] = round(lo / 10) * 10
    write("levels.txt", [trial] + levels)
    write("hardlevels.txt", hards)
    write("enemies.txt", TABLE.values())


if __name__ == "__main__":
    main()
