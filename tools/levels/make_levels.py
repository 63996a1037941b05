"""Composes the named levels anew, and keeps all others as they are in levels.txt and hardlevels.txt.

    make_levels.py 12 h3     level 12 and hard level 3 (-100 is the trial flight)
    make_levels.py 12:3      another take of level 12: the same rules with other random choices
    make_levels.py all       everything; this discards all tuning by hand
    make_levels.py           only enemies.txt, and levels that don't exist yet

LESSONS lists the waves of the first levels by hand; later levels are shuffled around their NOVELTIES. The generator
picks the least recently used formations and the enemies that best fit each wave's target duration. The output is
deterministic."""
import collections, itertools, json, random, sys
import make_tables as T
import model as M
from make_tables import write, ENEMIES

FORMATIONS = {f["n"]: f for f in M.load("formations.txt")}
DIFF = M.load("DifficultScaling.json")

# the first level in which an enemy, a pickup or a formation may appear
CREEPS = {"Worker1": 1, "CreepButter": 1, "Worker2": 2, "Dragonling": 7, "Worker3": 9, "Crab": 14, "Soldier": 22,
          "CreepSword": 37, "Abandon": 77}
ELITES = {"Shooter": 6, "Tanker": 11, "ShieldBearer": 19, "Diver": 26, "Shell": 33, "Umpire": 41, "EliteSaw": 45,
          "Voodoo": 49, "GravoxElite": 57, "Grenadier": 61, "Vampire": 65, "EliteSpark": 85}
WORKERS = ("Worker1", "Worker2", "Worker3")   # they can't aim, so they become rare and never make a curtain
SPIKED_MINES = 53
# Their attacks leave little time, so they come alone, from the back of a formation that doesn't dive.
SWIFT_ELITES = ("Diver", "Shell", "Voodoo", "GravoxElite", "Vampire")
ITEMS = [("ItemGunUpgrade", "gun", 1), ("ItemShield", "shield", 1), ("ItemMissile", "missile", 1),
         ("ItemMagnet", "magnet", 3),
         ("ItemOverload", "overload", 1), ("ItemWingman", "wingman", 13)]
SMALL_LINES = ["line-two-streams", "line-curtain", "line-mirror-loops", "line-arrow", "line-grand-loop",
               "line-waterfall", "line-wings", "line-tower", "line-heart", "line-crossing-columns", "line-diamond",
               "line-fountain", "line-ring", "line-split-and-join", "line-flash-columns", "line-smile",
               "line-twin-portals", "line-zigzag", "line-braid", "line-sine-rows", "line-butterfly", "line-squadrons",
               "line-pyramid", "line-checkerboard", "line-crown", "line-figure-eight", "line-hourglass", "line-comet",
               "line-honeycomb", "line-star", "line-gate", "line-flash-fan", "line-trident", "line-spiral",
               "line-pincer", "line-portal-bloom", "line-chevrons", "line-twin-rings", "line-anchor", "line-carousel"]
LINES = {name: 1 + k * 2 // 3 for k, name in enumerate(SMALL_LINES)} | {
    "line-phalanx": 1, "line-bat": 1, "line-fortress": 1, "line-skull": 1, "line-shield": 1, "line-lattice": 1,
    "line-jaws": 1, "line-goblet": 1, "line-armada": 1, "line-hive": 1, "line-mask": 9, "line-rampart": 13,
    "line-moth": 17, "line-anvil": 21, "line-crab": 26, "line-temple": 31, "line-eye": 35, "line-portcullis": 42,
    "line-manta": 50, "line-scarab": 58, "line-wave-crest": 62, "line-dreadnought": 66, "line-labyrinth": 74,
    "line-monolith": 82, "line-phoenix": 90, "line-legion": 98}
ESCORTS = {"elite-champion": 6, "elite-twins": 6, "elite-rear-guard": 9, "elite-lantern": 9, "elite-high-towers": 9,
           "elite-triad": 12, "elite-ambush": 12, "elite-wedge": 9, "elite-four-corners": 14, "elite-portal-court": 15,
           "elite-procession": 14, "elite-citadel": 13, "elite-two-kings": 17, "elite-spearhead": 17,
           "elite-bodyguards": 19, "elite-vanguard": 23, "elite-flanks": 29, "elite-bastions": 38,
           "elite-watchtower": 26, "elite-redoubt": 35, "elite-keep": 45, "elite-sanctum": 55, "elite-council": 63,
           "elite-garrison": 69, "elite-palace": 79, "elite-tribunal": 97}
FREES = {"free-flyby": 7, "free-loop-the-loop": 7, "free-carousel": 10, "free-swallows": 13, "free-ribbons": 9,
         "free-crossfire": 9, "free-infinity": 12, "free-serpent": 14, "free-rosette": 9, "free-wheels": 17,
         "free-stampede": 27, "free-whirlpools": 43, "free-conveyors": 70}
ROCKS = {"rock-rain": 5, "rock-diagonals": 9, "rock-pearls": 13, "rock-slalom": 18, "rock-funnel": 23,
         "rock-giants": 27, "rock-crossfire": 33}
HUNTS = {"hunt-pack": 10, "hunt-spokes": 14, "hunt-behind-the-wall": 12, "hunt-flash": 16, "hunt-nest": 20,
         "hunt-kennel": 36, "hunt-beaters": 59}
FALLS = {"fall-minefield": 13, "fall-debris": 15, "fall-laser-gates": 21, "fall-drifting-rows": 22,
         "fall-gun-rocks": 25, "fall-windmills": 29, "fall-sliding-bars": 34, "fall-convoy": 38}
SHOWS = {"show-onslaught": 1, "show-pincers": 2, "show-three-acts": 2, "show-tides": 3, "show-avalanche": 4,
         "show-relay": 4, "show-champions-entrance": 12, "show-sky-writing": 14, "show-breakers": 18, "show-siege": 30,
         "show-heralds": 39, "show-crescendo": 51, "show-coronation": 67}
STANDING = {"line-laser-fence": 23, "line-windmill": 31, "line-twin-windmills": 89}
POOLS = dict(line=LINES, elite=ESCORTS, free=FREES, rock=ROCKS, hunt=HUNTS, fall=FALLS, show=SHOWS, stand=STANDING)

# ((group behaviours, script), first level). All of them shoot, the diving ones too. A creep fires once in 3.5 s at
# most, so it takes slow shots to fill the screen: the share of these curtains grows through the campaign. Straight
# shots from seven columns leave no lane, so the wide formations of later levels always aim.
VOLLEYS = [(([2, 8], 0), 1), (([0, 2, 8], 14), 5), (([2, 8, 0, 5, 4], 14), 12), (([2, 8], 4), 18)]
CURTAINS = [(([2, 8], 15), 1), (([0, 2, 8], 15), 13), (([2, 8, 0, 5, 4], 15), 17)]
MASS_DIVE = (([7, 2, 8], 1), 22)
DENSE_CURTAINS = [(([2, 8], 1), 81), (([0, 2, 8], 1), 81)]   # as slow, with twice the shots
FAST_SCRIPTS, LAST_FAST_LEVEL = (0, 4), 48   # later formations are too large for shots at full speed

# named (group behaviours, script) pairs for use in LESSONS
NAMED_BEHAVIOURS = {"calm": ([], 11), "gentle": ([2], 14), "gentle-both": ([0, 2], 14), "shots": ([2], 0),
                    "dives": ([0], 0), "both": ([0, 2], 0), "aimed": ([2, 8], 0), "brisk": ([2, 8], 4)}

# level: its waves as kind[:formation][/behaviour][+enemy that it features]
LESSONS = {
    1: ["line:line-two-streams/calm", "line:line-bat/gentle", "free:free-flyby", "show:show-tides/gentle-both",
        "rock:rock-rain", "show:show-siege/gentle", "boss"],
    2: ["line:line-bat/both+Worker2", "show:show-three-acts/shots", "free:free-swallows", "line:line-goblet/both",
        "line:line-crossing-columns/shots", "rock:rock-slalom", "line:line-phalanx/gentle",
        "show:show-pincers/gentle-both", "line:line-wings/aimed"],
    3: ["line:line-waterfall/shots", "show:show-onslaught/gentle-both", "line:line-skull/shots", "free:free-crossfire",
        "line:line-phalanx/both", "line:line-armada/gentle-both", "show:show-tides/shots", "line:line-honeycomb/both",
        "line:line-twin-rings/aimed"],
    4: ["show:show-avalanche/both", "line:line-armada/aimed", "line:line-fortress/shots",
        "show:show-pincers/gentle-both", "line:line-hive/both", "line:line-jaws/shots", "show:show-relay/aimed",
        "mini"],
    5: ["line:line-comet/aimed", "show:show-pincers/shots", "rock:rock-diagonals", "line:line-shield/both",
        "line:line-lattice/aimed", "free:free-ribbons", "show:show-onslaught/both", "line:line-goblet/shots",
        "line:line-fountain/both"],
    6: ["line:line-skull/aimed", "elite:elite-wedge/shots", "show:show-avalanche/gentle",
        "elite:elite-rear-guard/shots", "free:free-ribbons", "line:line-armada/gentle-both", "line:line-fortress/aimed",
        "elite:elite-lantern/gentle-both", "line:line-hourglass/both"],
    7: ["free:free-flyby+Dragonling", "line:line-shield/gentle-both+Dragonling", "line:line-skull/aimed",
        "show:show-pincers/both", "free:free-loop-the-loop", "elite:elite-rear-guard/both", "line:line-goblet/gentle",
        "line:line-bat/aimed", "line:line-pincer/both"],
    8: ["line:line-lattice/brisk", "show:show-pincers/gentle", "elite:elite-twins/gentle", "free:free-ribbons",
        "line:line-shield/aimed", "rock:rock-diagonals", "line:line-fortress/brisk", "boss"],
}
TRIAL_FLIGHT = ["line:line-two-streams", "line:line-grand-loop", "elite:elite-twins", "rock:rock-rain",
                "free:free-carousel", "line:line-heart"]
# level: the wave that it introduces. The rest of its stretch of eight levels comes back to it.
NOVELTIES = {
    9: "line+Worker3", 10: "hunt:hunt-pack", 11: "elite+Tanker", 13: "fall:fall-minefield", 14: "line+Crab",
    15: "line:line-flash-columns", 17: "line:line-twin-portals", 18: "storm:fast", 19: "elite+ShieldBearer",
    20: "hunt:hunt-nest", 21: "fall:fall-laser-gates", 22: "line+Soldier", 23: "stand:line-laser-fence",
    25: "fall:fall-gun-rocks", 26: "elite+Diver", 27: "free:free-stampede", 29: "fall:fall-windmills",
    30: "storm:crash", 31: "stand:line-windmill", 33: "elite+Shell", 34: "fall:fall-sliding-bars",
    37: "line+CreepSword", 38: "fall:fall-convoy", 39: "show:show-heralds", 41: "elite+Umpire",
    43: "free:free-whirlpools", 45: "elite+EliteSaw", 49: "elite+Voodoo", 51: "show:show-crescendo",
    53: "fall:fall-minefield", 57: "elite+GravoxElite", 59: "hunt:hunt-beaters", 61: "elite+Grenadier",
    65: "elite+Vampire", 67: "show:show-coronation", 69: "elite:elite-garrison", 70: "free:free-conveyors",
    73: "line:line-battery+MeteorTurretS", 75: "line:line-broadside+MeteorTurretS", 77: "line+Abandon",
    81: "line:line-booby-trap+Mine", 83: "line:line-battery+MineSpiked", 85: "elite+EliteSpark",
    89: "stand:line-twin-windmills", 91: "line:line-battery+MeteorTurret3Gun", 93: "line:line-broadside+MineSpiked",
    97: "elite:elite-tribunal", 99: "line:line-battery+MeteorTurretB", 101: "line:line-legion",
}
HAZARDS = ("rock", "fall", "storm")   # few shots and few enemies, so a level has one of them at most
MINI_AT = {4: "SuperShooter", 12: "SuperTank", 20: "SuperDiver", 28: "Coral", 36: "SuperShooter", 44: "RazorBall",
           52: "WaterBall", 60: "Coral1", 68: "Rocketeer", 76: "Yellow", 84: "Magbolt", 92: "Coral2", 100: "SuperTank"}
# levels whose miniboss brings Shooters and Divers
ESCORTED = {20: "mini-escort", 36: "mini-escort", 54: "mini-escort", 90: "mini-honour-guard"}
BOSS_AT = {1: "Diptera", 8: "Diptera", 16: "Roach", 24: "Coleo", 32: "Gravox", 40: "MegaSaw", 48: "Golem",
           56: "Cyclops", 64: "Fulguros", 72: "Overlord", 80: "Olipedra", 88: "Vision", 96: "BossNox", 104: "BossAngel"}
LATE_BOSSES = ("Cyclops", "BossDarkValiant", "BossTheCore")   # their first shots come too soon after the boss warning
# a second fight in the middle of a level: (kind, name) replaces the fifth wave
MID_LEVEL_FIGHTS = {54: ("mini", "NewMiniBoss"), 62: ("mini", "SuperDiver"), 70: ("mini", "Coral"),
                    78: ("mini", "SuperTank"), 86: ("mini", "WaterBall"), 90: ("mini", "NewMiniBoss"),
                    94: ("mini", "Rocketeer"), 100: ("mini", "Yellow"), 102: ("mini", "Magbolt"),
                    104: ("boss", "BossDarkCorvus")}
HARD_END = {2: ("mini", "SuperTank"), 4: ("mini", "Rocketeer"), 6: ("mini", "Yellow"), 8: ("boss", "BossMiner"),
            10: ("mini", "WaterBall"), 12: ("mini", "Magbolt"), 14: ("boss", "BossDarkValiant"),
            16: ("boss", "BossTheCore"),
            # the odd levels bring back campaign fights that have a form for hard mode
            1: ("boss", "Diptera"), 3: ("mini", "SuperDiver"), 5: ("boss", "Coleo"), 7: ("boss", "Gravox"),
            9: ("boss", "Golem"), 11: ("boss", "Cyclops"), 13: ("mini", "SuperDiver"), 15: ("boss", "Diptera")}

# Announced before a fight. Never a shield, which would cover most of it.
FIGHT_PICKUPS = ("ItemGunUpgrade", "ItemMissile", "ItemOverload")
# by wave index
FIRST_LEVEL_PICKUPS = {0: "3,ItemGunUpgrade", 1: "4,ItemOverload", 2: "ItemMissile", 3: "ItemGunUpgrade",
                       5: "ItemShield"}
# on average, in the first levels and in the more uneven later ones; the star allows 22
MAX_TIMED_SECONDS, SAFE_TIMED_SECONDS = 17, 15

last_used, clock = {}, 0
use_count = collections.Counter()   # how often each enemy was chosen; rarely used ones are preferred


def mean_use(group):
    return 1 + sum(use_count[k] for k in group) / len(group)


def pick_oldest(names):
    """Returns the least recently used formation and marks it as used."""
    global clock
    clock += 1
    n = min(names, key=lambda v: (last_used.get(v, -1), names.index(v)))
    last_used[n] = clock
    return n


def allowed(table, n):
    return [k for k, v in table.items() if v <= n]


def target_seconds(kind, i, count):
    """A wave's target duration: a short start, two peaks with a rest after each, and a long finale."""
    beat = 3.0 if i == count - 1 else [0, 1.5, 3.0, 1.5, 0.5, 2.0, 3.0, 1.0][i]
    return {"free": 12.0, "elite": 14.0}.get(kind, 14.0) + beat + (1.0 if count < 9 else 0)


def target_size(n, rng):
    """The number of enemies that a wave should have at least. The small formations die out over the first half."""
    return rng.choice((0, 18, 18)) if n < 17 else 14 if rng.random() < (56 - n) / 160 else min(28, 18 + (n - 17) / 6.5)


def choose_behaviour(n, previous, binds, rng):
    may_dive = not any(e in SWIFT_ELITES for _, e in binds)
    has_workers = any(e in WORKERS for h, e in binds if h < 2)
    if may_dive and n >= MASS_DIVE[1] and rng.random() < 0.07:
        return MASS_DIVE[0]
    table = CURTAINS if not has_workers and rng.random() < (0.4 if n < 17 else 0.75 if n < 81 else 0.95) else VOLLEYS
    if table is CURTAINS and may_dive and n >= DENSE_CURTAINS[0][1] and (n <= 88 or rng.random() < 0.5):
        table = DENSE_CURTAINS
    options = [b for b, first_level in table
               if first_level <= n and (may_dive or 0 not in b[0])
               and (n <= LAST_FAST_LEVEL or b[1] not in FAST_SCRIPTS)]
    options = options or [CURTAINS[0][0]]
    return rng.choice([b for b in options if b[0] != previous] or options)


def shelters_leader(f):
    """True if the formation has a single large elite, in one of its back rows."""
    return [s["ep"][-1][1] > 2.5 for s in f["el"] if s["ph"] == "4"] == [True]


def placeholders(f, among):
    return sorted({int(s["ph"]) for s in f["el"]} & set(among))


def choose_elites(f, count, n, featured, rng):
    """An attacker, then its company: Shooters, armour or a second attacker."""
    attackers = [e for e in allowed(ELITES, n) if e not in T.UNARMED and (e not in SWIFT_ELITES or shelters_leader(f))]
    armour = [e for e in allowed(ELITES, n) if e in T.UNARMED]
    if featured in attackers:
        lead = featured
    else:
        lead = min(attackers, key=lambda e: use_count[e] / (n + 8 - ELITES[e]) * rng.uniform(0.5, 1.5))
    if featured in armour:
        return ["Shooter", featured, "Shooter"][:count]
    company = ["Shooter", "Tanker"] if count == 3 else [rng.choice(armour[-1:] + ["Shooter"] * 3)]
    return ([lead] + company)[:count]


def bind(f, kind, n, i, target, guns, featured, rng):
    """Chooses an enemy for each placeholder so that the wave lasts about `target` seconds. Returns (cost, binds)."""
    big = placeholders(f, range(4, 7))
    fixed = list(zip(big, choose_elites(f, len(big), n, featured, rng))) if big else []
    fixed += [(h, "Stalker") for h in placeholders(f, range(35, 38))]
    is_guest = featured and featured not in CREEPS and featured not in ELITES
    if is_guest:
        fixed.append((3, featured))
    small = placeholders(f, range(3 if is_guest else 4))
    pool = allowed(CREEPS, n) if (n, i) != (1, 0) else ["Worker1"]
    if kind == "free":
        pool = [k for k in pool if k in ("Dragonling", "CreepButter", "Abandon")]
    if len(pool) > 5:
        light = ["CreepButter", "Dragonling"]
        pool = light + rng.sample([k for k in pool if k not in light], 4) + [featured] * (featured in CREEPS)
    best = None
    for combo in itertools.product(pool, repeat=len(small)):
        kinds = sorted(set(combo))
        # Placeholder 0 is the bulk of a formation, which has to shoot.
        if combo and T.SHOOT not in ENEMIES[combo[0]][2] or len(small) > 1 and len(pool) > 1 and len(kinds) == 1:
            continue
        binds = [list(b) for b in sorted(list(zip(small, combo)) + fixed)]
        seconds = M.seconds(f, dict(wt=f["wt"], ee=False, b=binds), i, n, DIFF, TABLE, guns)
        cost = abs(seconds - target) * 1.5 - 0.7 * len(kinds) - (8 if featured in combo[:2] else 0)
        cost += min(5, n / 7) * sum(k in WORKERS for k in combo[:2])
        cost += sum(0.6 * use_count[k] / mean_use(CREEPS) - 0.6 * (CREEPS[k] > n - 12) for k in kinds)
        if best is None or cost < best[0]:
            best = (cost, binds)
    return best


def choose_formation(kind, name, n, i, target, guns, featured, avoid, rng):
    """The formation and binds that fit best, of the named formation or the least recently used ones that are large
    enough."""
    pool = [name] if name else [v for v in allowed(POOLS[kind], n) if v not in avoid] or allowed(POOLS[kind], n)
    if featured in T.UNARMED:
        pool = [v for v in pool if len(placeholders(FORMATIONS[v], range(4, 7))) > 1]
    if featured in SWIFT_ELITES:
        pool = [v for v in pool if shelters_leader(FORMATIONS[v])]
    sizes = sorted(len(FORMATIONS[v]["el"]) for v in pool)
    size = min(target_size(n, rng), sizes[-max(1, round(len(sizes) * 0.3))])
    pool = [v for v in pool if len(FORMATIONS[v]["el"]) >= size]
    oldest = sorted(pool, key=lambda v: last_used.get(v, -1))[:5 if kind == "line" else 3]
    options = [(*bind(FORMATIONS[v], kind, n, i, target, guns, featured, rng), v) for v in oldest]
    _, binds, name = min(options, key=lambda option: option[0] + oldest.index(option[2]) + rng.random())
    return pick_oldest([name]), binds


TABLE = {k: dict(n=k, hp=v[0], et=v[1], bh=v[2], dp=v[3], e=v[4], dev=bool(v[5])) for k, v in ENEMIES.items()}
TABLE |= {k: dict(n=k, hp=hp, et=T.MINI, bh=[], dp=60, e=k, dev=k in T.UNARMED) for k, hp in T.MINIS.items()}
TABLE |= {k: dict(n=k, hp=hp, et=T.BOSS, bh=[], dp=100, e=k, dev=k in T.SET_PIECES) for k, hp in T.BOSSES.items()}


def new_wave(fn, i, wb=(), bs=11):
    return dict(fn=fn, wn=f"w{i + 1}", wb=list(wb), bs=bs, sw=False, ee=False, dp=False, pun="", esi=0, tl=0, add="{}",
                b=[], wt=FORMATIONS[fn]["wt"])


def parse_wave(token):
    """Returns kind, formation, behaviour and featured enemy."""
    token, _, featured = token.partition("+")
    token, _, behaviour_name = token.partition("/")
    kind, _, name = token.partition(":")
    return kind, name, behaviour_name, featured


def named_formation(token):
    return parse_wave(token)[1] or token   # a kind alone names none


def rocks(f, n, i):
    names = {11: "MeteorL", 12: "MeteorM1" if (n + i) % 2 else "MeteorM2",
             13: "MeteorS2" if (n + i) % 2 else "MeteorS1"}
    return [[h, names[h]] for h in placeholders(f, names)]


def falling_enemies(name, n):
    """The enemies for a falling field's placeholders 0 to 2."""
    mine = "MineSpiked" if n >= SPIKED_MINES else "Mine"
    creeps = allowed(CREEPS, n)
    return {"fall-minefield": ["Mine", mine], "fall-drifting-rows": creeps[-3:], "fall-laser-gates": creeps[-1:],
            "fall-windmills": creeps[-1:], "fall-sliding-bars": creeps[-1:],
            "fall-gun-rocks": ["MeteorTurretS", "MeteorTurretB", "MeteorTurret3Gun"],
            "fall-convoy": ["Dragonling", "Mine"], "fall-debris": []}[name]


def pickups(n, i, count, items, rng):
    """The pickup that wave i announces, and the one that a number of kills drops. Guns come early, as health grows
    fast."""
    if n == 1:
        pickup = FIRST_LEVEL_PICKUPS.get(i, "")
        return ("", pickup) if "," in pickup else (pickup, "")
    other = rng.choice(items[1 if n < 9 else 2:])[0]   # later levels place their shields by danger
    announced = "ItemGunUpgrade" if i in (2, 5) else other if i in (6, count - 1) else ""
    return announced, {0: "4,ItemGunUpgrade", 3: "3,ItemGunUpgrade", 4: "3," + other}.get(i, "")


def danger(wave):
    """Ranks waves as the tuning run's deaths do."""
    enemies = {e for _, e in wave["b"]}
    by_type = {4: 2, 5: 1, 7: 4, 8: 2}.get(wave["wt"], 0)
    by_enemy = (8 * bool(enemies & {"Voodoo", "Vampire", "GravoxElite", "FastAsteroidShower"})
                + 4 * any("Mine" in e or "Turret" in e for e in enemies))
    return by_type + by_enemy + 4 * (7 in wave["wb"]) + (0 in wave["wb"])


def place_shields(waves):
    """The two most dangerous waves announce a shield; a gun that they had is dropped by their second kill instead."""
    common = [w for w in waves if w["wt"] not in (2, 3)]
    for w in sorted(common, key=danger)[-2:]:
        if w["pun"] == "ItemGunUpgrade" and w["bs"] == 12:   # a storm has no kills to count
            continue
        if w["pun"] == "ItemGunUpgrade":
            w["pa"] = ["2,ItemGunUpgrade"]
        w["dp"], w["pun"] = True, "ItemShield"


def make(n, plan, number, rng, hard=False):
    """One level: n is the campaign level whose difficulty it has."""
    waves, guns, count = [], 0.0, len(plan)
    estimates = {}   # wave index: seconds, for the waves that can be timed
    items = [q for q in ITEMS if q[2] <= n]
    for i, token in enumerate(plan):
        kind, name, behaviour_name, featured = parse_wave(token)
        announced, counted = pickups(n, i, count, items, rng) if kind not in ("boss", "mini") else ("", "")
        guns = min(4, guns + (announced == "ItemGunUpgrade"))
        if kind in ("boss", "mini"):
            boss = name or (BOSS_AT if kind == "boss" else MINI_AT)[number]
            if kind == "boss":
                fn = ("boss-descent", "boss-sweep", "boss-coil")[list(T.BOSSES).index(boss) % 3]
                fn = "boss-late-descent" if boss in LATE_BOSSES else fn
                w = new_wave(fn, i, bs=10)
                w["b"] = [[0, boss]]
            else:
                fn = ("mini-plunge", "mini-swoop", "mini-corkscrew")[list(T.MINIS).index(boss) % 3]
                if boss.startswith("Coral"):
                    fn = "mini-high"
                fn = fn if hard else ESCORTED.get(number, fn)
                w = new_wave(fn, i, bs=10)
                w["b"] = [[0, boss]] + [[int(s), e] for s, e in ((5, "Shooter"), (6, "Diver"))
                                        if any(q["ph"] == str(s) for q in FORMATIONS[fn]["el"])]
            w["dp"], w["pun"] = True, FIGHT_PICKUPS[number // 4 % 3] if n > 1 else "ItemMissile"
        elif kind == "storm":
            which = name or rng.choice(("fast", "crash") if n > 30 else ("fast",))
            w = new_wave("line-storm-eye", i, bs=12)
            w["b"] = [[0, "FastAsteroidShower" if which == "fast" else "CrashingAsteroidShower"]]
            if which == "crash":
                w["m"] = [[0, ["MeteorM1", "MeteorS1", "MeteorM2", "MeteorS2"] +
                           (["MeteorTurretS"] if n >= 38 else []) + (["MeteorTurretB"] if n >= 66 else [])]]
        elif kind == "rock":
            w = new_wave(name or pick_oldest(allowed(ROCKS, n)), i, bs=9)
            w["b"] = rocks(FORMATIONS[w["fn"]], n, i)
            if n < 9 or n > 20:
                w["add"] = json.dumps({"asm": 0.8 if n < 9 else round(1 + min(0.15, (n - 20) / 400), 2)})
        elif kind == "fall":
            w = new_wave(name or pick_oldest(allowed(FALLS, n)), i, bs=13)
            w["b"] = [[h, v] for h, v in enumerate(falling_enemies(w["fn"], n))] + rocks(FORMATIONS[w["fn"]], n, i)
        else:
            avoid = {w["fn"] for w in waves} | {parse_wave(token)[1] for token in plan}
            name, binds = choose_formation(kind, name, n, i, target_seconds(kind, i, count), guns, featured, avoid, rng)
            f = FORMATIONS[name]
            hunt = ([1, 2], 7) if n < 25 else ([1, 2, 8], 15)
            behaviour = {"free": ([6], 8), "hunt": hunt}.get(kind) or NAMED_BEHAVIOURS.get(behaviour_name)
            behaviour = behaviour or choose_behaviour(n, waves[-1]["wb"] if waves else [], binds, rng)
            w = new_wave(name, i, *behaviour)
            w["b"] = binds
            use_count.update(e for _, e in binds)
            w["sw"] = f["fm"] == 1 and n >= 14 and kind == "line" and rng.random() < 0.5
            if kind not in ("free", "stand"):
                estimates[i] = M.seconds(f, w, i, n, DIFF, TABLE, guns)
        if announced:
            w["dp"], w["pun"] = True, announced
        if counted and kind != "storm":
            w["pa"] = [counted]
        guns = min(4, guns + 0.25 + sum("Gun" in p for p in w.get("pa", [])))
        waves.append(w)
    if n >= 9:
        place_shields(waves)
    # Half of the waves are timed: the longest that a normal player clears comfortably, then the shortest of the others.
    longest = MAX_TIMED_SECONDS if n < 9 else SAFE_TIMED_SECONDS
    by_fit = sorted(estimates, key=lambda i: estimates[i] if estimates[i] > longest else -estimates[i])
    for i in by_fit[:(count + 1) // 2 if n > 1 else 0]:
        waves[i]["tl"] = 1
    drops = [dict(id=a, n=b, dr=4 if a == "shield" and n > 1 else next(d[2] for d in T.DROPS if d[0] == a), m=3, uc=0)
             for b, a, _ in items]
    eligible = sum(1 for w in waves if w["wt"] in (0, 4) and w["bs"] != 12)
    return dict(ln=number, lw=waves, di=drops, hc=min(2, eligible) if n >= 3 else 0, har=10, lg=0, lr=0, drm=1.0)


def shuffled_plan(n, count, rng):
    """Wave kinds in a random order: the level's novelty, one of its stretch, one from before, and a mix of the
    others."""
    start = (n - 1) // 8 * 8
    plan = [NOVELTIES[n]] if n in NOVELTIES else []
    for levels in (range(start + 1, n), range(max(17, start - 15), start + 1)):
        planned = [named_formation(token) for token in plan]
        known = [NOVELTIES[k] for k in levels if k in NOVELTIES and named_formation(NOVELTIES[k]) not in planned]
        if any(parse_wave(token)[0] in HAZARDS for token in plan):
            known = [token for token in known if parse_wave(token)[0] not in HAZARDS]
        plan += rng.sample(known, min(1, len(known)))
    kinds = [parse_wave(token)[0] for token in plan]
    if not set(kinds) & set(HAZARDS) and count > 7 and rng.random() < 1.1 - n / 90:
        plan.append(rng.choice(HAZARDS[:1 + (n > 13) + (n > 18)]))
    mix = ["elite", "line", "show", "line", "free", "elite", "hunt" if n > 10 and rng.random() < 0.6 else "show",
           "line", "show"]
    for kind in kinds:
        if kind in mix:
            mix.remove(kind)
    plan += mix[:count - len(plan)]
    opening = ("line", "elite", "show", "free", "elite", "show", "hunt")[n % 7]
    for attempt in itertools.count():
        rng.shuffle(plan)
        kinds = [parse_wave(token)[0].replace("stand", "line") for token in plan]
        repeats = sum(a == b for a, b in zip(kinds, kinds[1:]))
        starts_well = kinds[0] == (opening if opening in kinds else "line")
        if repeats <= attempt // 500 and starts_well and kinds[-1] in ("line", "elite", "show"):
            return plan


def plan_for(n, rng):
    if n in LESSONS:
        return LESSONS[n]
    fight = {0: ["boss"], 4: ["mini"]}.get(n % 8, [])
    middle = [":".join(MID_LEVEL_FIGHTS[n])] if n in MID_LEVEL_FIGHTS else []
    plan = shuffled_plan(n, (7 if fight else 9) - len(middle), rng)
    return plan[:4] + middle + plan[4:] + fight


def hard_plan_for(h, rng):
    return shuffled_plan(2 * h + 40, 7 if HARD_END[h][0] == "mini" else 8, rng) + [":".join(HARD_END[h])]


class Campaign:
    """The stored levels, of which only the requested ones are replaced."""

    def __init__(self, requested):
        self.takes = dict(argument.partition(":")[::2] for argument in requested)
        tables = {"": "levels.txt", "h": "hardlevels.txt"}
        self.stored = {prefix + str(level["ln"]): level for prefix, name in tables.items() for level in M.load(name)}
        unknown = set(self.takes) - set(self.stored) - {"all"}
        if unknown:
            sys.exit("unknown levels: " + " ".join(sorted(unknown)))

    def level(self, n, planner, number, hard=False):
        key = ("h" if hard else "") + str(number)
        if key not in self.stored or key in self.takes or "all" in self.takes:
            rng = random.Random(f"{key}:{self.takes.get(key, '')}")
            return make(n, planner(number, rng), number, rng, hard)
        # A level composed later avoids what this one uses.
        for wave in self.stored[key]["lw"]:
            pick_oldest([wave["fn"]])
            use_count.update(enemy for _, enemy in wave["b"])
        return self.stored[key]


def main():
    campaign = Campaign(sys.argv[1:])
    levels = [campaign.level(n, plan_for, n) for n in range(1, 105)]
    trial = campaign.level(8, lambda *_: TRIAL_FLIGHT, -100)
    trial["hc"] = 0
    hards = [campaign.level(2 * h + 40, hard_plan_for, h, True) for h in range(1, 17)]
    write("levels.txt", [trial] + levels)
    write("hardlevels.txt", hards)
    write("enemies.txt", TABLE.values())


if __name__ == "__main__":
    main()
