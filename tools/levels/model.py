"""Estimates how long each wave lasts for a normal player, from the data files alone.
Usage: model.py            one line per level, then a summary
       model.py 12 40      the waves of these levels (h3 is hard level 3)
The player: ship level 1 + 0.55 x campaign level (at most 60), +8 % damage per level, +35 % per evolve step,
60 damage per second with all guns on one target at the start; gun power-ups add 35 % each during a level."""
import json, os, sys
from fly import flights
from make_tables import DATA, EVOLVES

FORM_HITS = (1.08, 1.0, 1.05, 1.25)   # measured for each form of the ship; more barrels miss less


def load(name):
    return json.load(open(os.path.join(DATA, name)))


def dps(n):
    ship = min(1 + 0.55 * n, 60)
    return 60 * (1 + 0.08 * (ship - 1)) * 1.35 ** sum(n >= e for e in EVOLVES)


def difficulty_at(diff, n):
    """A level's interpolated health factor, type factor, required power and behaviour factor."""
    r = diff["difficults"]
    n = 8 if n < 1 else n
    for a, b in zip(r, r[1:]):
        if a["level"] <= n <= b["level"]:
            u = (n - a["level"]) / (b["level"] - a["level"])
            return [a[k] + (b[k] - a[k]) * u for k in ("mobHP", "mobType", "difficulty", "mobBehavior")]
    return [r[-1][k] for k in ("mobHP", "mobType", "difficulty", "mobBehavior")]


def mob_row(diff, x):
    r = diff["mobBehaviorDifficults"]
    if x >= r[-1]["difficulty"]:
        return r[-1]
    for a, b in zip(r, r[1:]):
        if a["difficulty"] <= x <= b["difficulty"]:
            u = (x - a["difficulty"]) / (b["difficulty"] - a["difficulty"])
            return {k: a[k] + (b[k] - a[k]) * u for k in a}
    return {k: 1 for k in r[0]}


_timing_cache = {}


def timing(f):
    if f["n"] not in _timing_cache:
        fl = flights(f)
        _timing_cache[f["n"]] = (max(q.start for q in fl), max(q.end for q in fl), any(q.loop for q in fl),
                          min(q.start for q in fl) + 0.9)
    return _timing_cache[f["n"]]


def seconds(f, wave, i, n, diff, enemies, guns, bosshp=None, power=None):
    """Duration in seconds of wave i of a level balanced like campaign level n."""
    hp, kind, _, _ = difficulty_at(diff, n)
    k = max(1.0, hp * 1.184 ** i)
    binds = dict((a, b) for a, b in wave["b"])
    d = (power or dps(n)) * (1 + 0.35 * min(4, guns)) * FORM_HITS[sum(n >= e for e in EVOLVES)]
    small = large = 0.0
    for s in f["el"]:
        name = binds.get(int(s["ph"]), "Empty")
        if name == "Empty":
            continue
        e = enemies[name]
        h = (bosshp if e["et"] in (1, 2) and bosshp else e["hp"]) * k
        if e["et"] in (1, 2, 3):
            large += h
        else:
            small += h * (1 + (kind - 1) * 0.8 if wave["ee"] and e["et"] == 0 and e["e"] != e["n"] else 1)
    start, end, loop, first = timing(f)
    wt = wave["wt"]
    if any("AsteroidShower" in v for v in binds.values()):
        return 14.0 if "FastAsteroidShower" in binds.values() else 24.0
    fight = small / (d * 0.6) + large / (d * 0.75)
    if wt == 2:
        fraction = 1 / 3 if n == 1 else 1
        return 3 + (4 if n > 1 else 2) + fight * fraction
    if wt == 3:
        return 3 + fight
    if wt == 1:
        t = first + small / (d * 0.42)
        return t if loop or f["lo"] else min(max(t, start + 1.5), end)
    if wt == 5:
        return end * 0.9
    if wt == 7:
        return start + 2.5 + min(7, small / (d * 0.5) * 0.4 + 3)
    return max(first + fight, start + 1.4)


def guns_before(level):
    """Expected gun level at each wave: announced and counted gun pickups, and one random drop every four waves."""
    g, out = 0.0, []
    for w in level["lw"]:
        if w["dp"] and w["pun"] == "ItemGunUpgrade":
            g += 1
        out.append(min(4, g))
        g += 0.25 + sum("ItemGunUpgrade" in p for p in w.get("pa", []))
    return out


def volleys(health, level, i, diff):
    """How many volleys of the Valiant's three first barrels an enemy takes in wave i of a campaign level."""
    n = level["ln"]
    bullet = load("ships.txt")[0]["sd"][int(guns_before(level)[i])]["cbd"] * dps(n) / 60
    return health * difficulty_at(diff, n)[0] * 1.184 ** i / (3 * bullet)


def level_times(level, n, formations, enemies, diff):
    g = guns_before(level)
    return [seconds(formations[w["fn"]], w, i, n, diff, enemies, g[i]) for i, w in enumerate(level["lw"])]


def main():
    formations = {f["n"]: f for f in load("formations.txt")}
    enemies = {e["n"]: e for e in load("enemies.txt")}
    diff = load("DifficultScaling.json")
    sets = [(str(v["ln"]), v["ln"], v) for v in load("levels.txt") if v["ln"] > 0]
    sets += [(f"h{v['ln']}", 2 * v["ln"] + 40, v) for v in load("hardlevels.txt")]
    selected = sys.argv[1:]
    third, rest, boss, mini, total = [], [], [], [], []
    for name, n, v in sets:
        t = level_times(v, n, formations, enemies, diff)
        total.append(sum(t) + 1.1 * len(t))
        for w, s in zip(v["lw"], t):
            if n > 1:
                (boss if w["wt"] == 2 else mini if w["wt"] == 3 else third if n <= 35 else rest).append(s)
        if selected and name not in selected:
            continue
        if selected:
            for i, (w, s) in enumerate(zip(v["lw"], t)):
                print(f"{name:>4} wave {i + 1:>2} {s:5.1f} s  {w['fn']:<26} {', '.join(b for _, b in w['b'])}")
        else:
            required = difficulty_at(diff, n)[2]
            have = 350 * dps(n) / 60
            print(f"{name:>4} needs {required:5.0f} has {have:5.0f}  {total[-1]:4.0f} s  " +
                  " ".join(f"{s:.0f}" + {2: "B", 3: "m", 4: "e"}.get(w["wt"], "") for w, s in zip(v["lw"], t)))
    if not selected:
        for label, v in (("waves, first third", third), ("waves, later", rest), ("bosses", boss), ("minibosses", mini),
                         ("levels", total)):
            v = sorted(v)
            q = lambda u: v[int(u * (len(v) - 1))]
            print(f"{label:<20} {len(v):>4}   5 % {q(.05):5.1f}   median {q(.5):5.1f}   "
                  f"95 % {q(.95):5.1f}   max {v[-1]:5.1f} s")


if __name__ == "__main__":
    main()
