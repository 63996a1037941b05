"""Validates the level data files. Prints each error and exits with 1 if there are any.
Also prints notes (crowded entry paths, for example), which are not errors."""
import collections, json, math, os, sys
from fly import flights, HALF_W, TALL_H
from make_tables import BOSSES, DATA, ENEMIES, MINIS, UNARMED
from model import volleys

errors, notes = [], []
error, note = errors.append, notes.append
NUM, INT, STRING, BOOL, LIST = (int, float), int, str, bool, list

KEYS = {
    "levels": dict(ln=INT, lw=LIST, di=LIST, hc=INT, har=INT, lg=INT, lr=INT, drm=NUM),
    "wave": dict(fn=STRING, wn=STRING, wb=LIST, bs=INT, sw=BOOL, ee=BOOL, dp=BOOL, pun=STRING, esi=INT, tl=INT,
                 add=STRING, b=LIST, wt=INT),
    "drop": dict(id=STRING, n=STRING, dr=NUM, m=INT, uc=INT),
    "formations": dict(n=STRING, wt=INT, ft=INT, fm=INT, lo=INT, cc=INT, rc=INT, sx=NUM, fs=NUM, it=BOOL, mt=LIST,
                       el=LIST, ea=LIST, oa=LIST),
    "slot": dict(ph=STRING, ep=LIST, sd=NUM, ms=NUM, pt=INT, si=STRING, et=INT, ei=STRING, spi=INT, fs=NUM),
    "carrier": dict(cet=INT, sle=INT, stp=LIST, spp=LIST, ucp=INT, sd=NUM, fs=NUM, sid=STRING, eg=LIST),
    "group": dict(lp=LIST, on=LIST, ot=INT, pn=LIST, fs=NUM),
    "paths": dict(n=STRING, pth=LIST, ea=INT, pt=INT),
    "enemies": dict(n=STRING, hp=NUM, et=INT, bh=LIST, dp=INT, e=STRING, dev=BOOL),
    "dropitems": dict(id=STRING, n=STRING, dr=NUM),
}
OPTIONAL = {"wave": dict(m=LIST, pa=LIST), "formations": dict(sp=LIST)}
SCRIPTS = {0: {2, 8, 0, 5, 4}, 14: {2, 8, 0, 5, 4}, 1: {7, 2, 8, 0}, 2: {7, 2, 8}, 3: {2}, 4: {2, 8},
           15: {2, 8, 0, 5, 4, 1}, 5: {7}, 6: {0, 5, 4}, 7: {1, 2}, 8: {6}, 9: set(), 10: set(), 11: set(), 12: set(),
           13: set()}


def check_fields(kind, rec, where):
    expected, extra = KEYS[kind], OPTIONAL.get(kind, {})
    for k, t in expected.items():
        if k not in rec:
            error(f"{where}: missing key {k}")
    for k, v in rec.items():
        t = expected.get(k) or extra.get(k)
        if t is None:
            error(f"{where}: unknown key {k}")
        elif not isinstance(v, t) or (isinstance(v, bool) and t is not BOOL):
            error(f"{where}: {k} has the wrong type: {v!r}")


def is_point(p):
    return isinstance(p, list) and len(p) == 2 and all(isinstance(v, (int, float)) for v in p)


def load(name):
    def pairs(items):
        keys = [k for k, _ in items]
        if len(keys) != len(set(keys)):
            error(f"{name}: duplicate key in a record")
        return dict(items)
    with open(os.path.join(DATA, name), encoding="utf-8") as f:
        return json.load(f, object_pairs_hook=pairs, parse_constant=lambda c: error(f"{name}: {c}"))


def index_by(name, rows, key):
    out = {}
    for r in rows:
        if r[key] in out:
            error(f"{name}: duplicate {r[key]}")
        out[r[key]] = r
    return out


def check_formation(f):
    n, wt = f["n"], f["wt"]
    check_fields("formations", f, n)
    if not (0 <= wt <= 8 and 0 <= f["fm"] <= 2 and f["lo"] in (0, 1)):
        error(f"{n}: wave type, movement or looping out of range")
    if f["ft"] != {1: 1, 7: 2}.get(wt, 0):
        error(f"{n}: formation type {f['ft']} does not match wave type {wt}")
    if ("sp" in f) != (f["ft"] == 2):
        error(f"{n}: floating formations, and only those, must have check points")
    if not f["el"]:
        error(f"{n}: no slots")
    ids = set()
    for i, s in enumerate(f["el"]):
        w = f"{n} slot {i}"
        check_fields("slot", s, w)
        ph = int(s["ph"])
        ok = {1: range(4), 2: range(4), 5: (11, 12, 13)}.get(wt, (0, 1, 2, 3, 4, 5, 6, 11, 12, 13, 35, 36, 37))
        if ph not in ok and not (wt == 3 and f["it"]):
            error(f"{w}: placeholder {ph} is not allowed in wave type {wt}")
        if not s["ep"] or not all(is_point(p) for p in s["ep"]) or len(s["ep"]) > 12:
            error(f"{w}: bad path")
            continue
        if s["ms"] <= 0 or s["sd"] < 0 or s["pt"] not in (0, 1) or s["et"] not in (0, 1, 2, 3):
            error(f"{w}: speed, delay, path kind or entry out of range")
        if s["si"] in ids:
            error(f"{w}: duplicate slot id {s['si']}")
        ids.add(s["si"])
        if s["et"] in (1, 3) and len(s["ep"]) < 2:
            error(f"{w}: a leap needs two points")
        if s["et"] == 3 and (wt not in (1, 7) or s["ep"][1] != s["ep"][-1]):
            error(f"{w}: a loop entry needs a free or floating wave and a closed path")
        if s["et"] == 2:
            k, g = (int(v) for v in s["ei"].split("."))
            if k >= len(f["ea"]) or g >= len(f["ea"][k]["eg"]):
                error(f"{w}: carrier {s['ei']} is missing")
            elif math.dist(s["ep"][0], f["ea"][k]["spp"]) > 0.01:
                error(f"{w}: the path does not start at its carrier")
        elif s["ei"] != "-1":
            error(f"{w}: names a carrier without a carrier entry")
        if s["spi"] != -1 and (wt != 7 or not 0 <= s["spi"] < len(f.get("sp", []))):
            error(f"{w}: check point {s['spi']} is missing")
        if wt == 7 and s["et"] != 3 and s["fs"] <= 0:
            error(f"{w}: does not fall")
        x, y = s["ep"][0]
        if s["et"] != 2 and abs(x) < HALF_W + 0.5 and abs(y) < TALL_H + 0.45:
            error(f"{w}: spawns on screen, at {x}, {y}")
        if wt in (1, 5) and not f["lo"] and s["et"] != 3:
            x, y = s["ep"][-1]
            if abs(x) < HALF_W + 0.5 and abs(y) < TALL_H + 0.45:
                error(f"{w}: despawns on screen, at {x}, {y}")
        if wt == 2 and (s["sd"] or s["et"]):
            error(f"{w}: a boss must enter without delay, along its path")
    for k, e in enumerate(f["ea"]):
        check_fields("carrier", e, f"{n} carrier {k}")
        if e["cet"] != 0:
            error(f"{n} carrier {k}: only portals can spawn enemies")
        if not any(s["ei"].startswith(f"{k}.") for s in f["el"]):
            error(f"{n} carrier {k}: spawns no enemies")
    for k, o in enumerate(f["oa"]):
        check_fields("group", o, f"{n} obstacle {k}")
        nodes = [q["ni"] for q in o["on"]]
        if len(nodes) != len(set(nodes)):
            error(f"{n} obstacle {k}: duplicate node ids")
        for p in o["pn"]:
            if not all(v.isdigit() and int(v) in nodes for v in p.split(".")):
                error(f"{n} obstacle {k}: link {p} has no nodes")
        for q in o["on"]:
            if wt != 7 and not q["ad"]:
                error(f"{n} obstacle {k}: a stationary node would keep the wave from ending")
            if q["on"] not in ("Barrier", "BarrierHard"):
                error(f"{n} obstacle {k}: unknown node {q['on']}")
    if wt in (2, 3) and sum(s["ph"] == "0" for s in f["el"]) != 1:
        error(f"{n}: needs exactly one boss")
    if f["fm"] == 1:
        margin = HALF_W - (f["cc"] * 0.5 - 0.5) * f["sx"] - 0.4
        if margin < 0.1:
            error(f"{n}: no room to swing ({margin:.2f})")
    fl = flights(f)
    if wt in (0, 2, 3, 4, 6):
        end = max(q.end for q in fl)
        if not 1.8 <= end <= 6.0 and len(fl) > 1:
            error(f"{n}: the flight takes {end:.1f} s")
    if wt in (0, 3, 4, 6, 8):
        radius = lambda s: 1.0 if s["ph"] == "0" and wt == 3 else {4: 0.68, 5: 0.5, 6: 0.5}.get(int(s["ph"]), 0.36)
        for i, a in enumerate(f["el"]):
            x, y = a["ep"][-1]
            if abs(x) > 2.45 or not (0 <= y <= 4.0) and not f["it"]:
                error(f"{n} slot {i}: final position out of bounds: {x}, {y}")
            for b in f["el"][:i]:
                if math.dist(a["ep"][-1], b["ep"][-1]) < radius(a) + radius(b):
                    error(f"{n}: two final positions are too close, at {a['ep'][-1]} and {b['ep'][-1]}")
        low = min(p[1] for q in fl for p in q.line)
        if low < -1.35:
            error(f"{n}: flies down to {low:.1f}, into the player's area")
        crowd = 0
        t = 0.0
        while t < max(q.end for q in fl):
            p = [v for v in (q.pos(t) for q in fl) if v]
            crowd += sum(math.dist(a, b) < 0.42 for i, a in enumerate(p) for b in p[:i])
            t += 0.1
        if crowd > 2.5 * len(fl):
            note(f"{n}: crowded flight ({crowd / len(fl):.1f})")


def check_level(v, where, formations, enemies, drops):
    check_fields("levels", v, where)
    n = v["ln"]
    if n > 0 and not (4 if n == 1 and where[0] == "l" else 6) <= len(v["lw"]) <= 12:
        error(f"{where}: {len(v['lw'])} waves")
    names = set()
    for d in v["di"]:
        check_fields("drop", d, where)
        if d["id"] not in drops or drops[d["id"]]["n"] != d["n"]:
            error(f"{where}: unknown drop {d['id']}")
        names.add(d["n"])
    hoarder_waves = 0
    for i, w in enumerate(v["lw"]):
        at = f"{where} wave {i + 1}"
        check_fields("wave", w, at)
        f = formations.get(w["fn"])
        if w["fn"] in [earlier["fn"] for earlier in v["lw"][:i]]:
            error(f"{at}: {w['fn']} comes twice in this level")
        if not f:
            error(f"{at}: no formation {w['fn']}")
            continue
        if w["wt"] != f["wt"]:
            error(f"{at}: wave type {w['wt']}, formation type {f['wt']}")
        if w["tl"] not in (0, 1) or w["bs"] not in SCRIPTS or not set(w["wb"]) <= SCRIPTS[w["bs"]]:
            error(f"{at}: behaviours {w['wb']} do not match script {w['bs']}")
        if w["tl"] and w["wt"] not in (0, 4, 6, 8):
            error(f"{at}: this wave type can't be timed")
        extra = json.loads(w["add"])
        if not isinstance(extra, dict) or set(extra) - {"asm"}:
            error(f"{at}: invalid JSON object in 'add'")
        binds = dict((a, b) for a, b in w["b"])
        if len(binds) != len(w["b"]):
            error(f"{at}: a placeholder is bound twice")
        used = [binds.get(int(s["ph"])) for s in f["el"]]
        for s, e in zip(f["el"], used):
            if e is None:
                error(f"{at}: placeholder {s['ph']} is not bound")
            elif e != "Empty" and e not in enemies:
                error(f"{at}: no enemy {e}")
        kinds = [enemies[e] for e in used if e in enemies]
        if not kinds:
            error(f"{at}: has no enemies")
        for a, e in binds.items():
            if not any(int(s["ph"]) == a for s in f["el"]):
                error(f"{at}: binds {a}, which the formation does not have")
        if w["wt"] in (2, 3) and sum(e["et"] == {2: 1, 3: 2}[w["wt"]] for e in kinds) != 1:
            error(f"{at}: needs exactly one boss")
        if w["wt"] not in (2, 3) and any(e["et"] in (1, 2) for e in kinds):
            error(f"{at}: a boss outside a boss or miniboss wave")
        large = [e["n"] for e in kinds if e["et"] in (1, 2, 3)]
        if large and all(e in UNARMED for e in large):
            error(f"{at}: {large[0]} never attacks and needs an elite beside it that does")
        if w["wt"] in (2, 3) and binds[0] in UNARMED and w is v["lw"][-1]:
            error(f"{at}: {binds[0]} never attacks and can't end a level")
        if w["wb"] and not {2, 6} & set(w["wb"]) and n > 0:
            error(f"{at}: its enemies dive, but none of them shoots")
        need = {0: 0, 4: 0, 5: 0, 7: 0, 1: 1, 2: 2, 8: 2, 6: 2}
        for b in w["wb"]:
            is_supported = any(e["et"] == 0 and need[b] in e["bh"] for e in kinds)
            if w["wt"] != 8 and not is_supported and not (b == 2 and w["wt"] == 6):
                error(f"{at}: no enemy supports behaviour {b}")
        for a, m in w.get("m", []):
            if a not in binds or not m or any(e not in enemies for e in m):
                error(f"{at}: bad minions for {a}")
        if "CrashingAsteroidShower" in binds.values() and not w.get("m"):
            error(f"{at}: a crashing shower needs minions")
        if any("AsteroidShower" in e for e in binds.values()) and w["bs"] != 12:
            error(f"{at}: a shower needs script 12, which excludes hoarders")
        if w["dp"] != bool(w["pun"]) or (w["pun"] and w["pun"] not in names):
            error(f"{at}: invalid announced pickup {w['pun']!r}")
        for p in w.get("pa", []):
            k, _, item = p.partition(",")
            if not k.isdigit() or not 0 < int(k) <= len(used) or item not in names:
                error(f"{at}: invalid kill-count pickup {p!r}")
        if w["wt"] in (0, 4) and w["bs"] != 12:
            hoarder_waves += any(e["et"] == 0 for e in kinds)
            if not any(e["et"] == 0 for e in kinds):
                error(f"{at}: no creep for a hoarder to replace")
    looks = [(w["wt"], w["wb"]) for w in v["lw"]]
    for i in range(2, len(looks)):
        if looks[i - 2] == looks[i - 1] == looks[i]:
            error(f"{where} wave {i + 1}: the third wave in a row of one type and behaviour")
    if any(w["wt"] in (2, 3) and w["pun"] == "ItemShield" for w in v["lw"]):
        error(f"{where}: a shield before a fight")
    if n > 1 and sum(w["tl"] for w in v["lw"]) < len(v["lw"]) // 2:
        error(f"{where}: fewer than half of the waves are timed")
    if v["hc"] > hoarder_waves:
        error(f"{where}: {v['hc']} hoarders, but only {hoarder_waves} eligible waves")
    if n > 2 and v["hc"] != 2:
        error(f"{where}: needs two hoarders from level 3 on")
    last = v["lw"][-1]["wt"]
    if n > 1 and n % 4 == 0 and last != (2 if n % 8 == 0 else 3):
        error(f"{where}: ends in wave type {last}")


def check_campaign(levels, enemies, difficulty):
    """Every stretch of eight levels shows an enemy in a new place, opens in several ways, and its light creeps pop."""
    seen = set()
    for start in range(1, 105, 8):
        stretch = [levels[n] for n in range(start, start + 8)]
        where = f"levels {start} to {start + 7}"
        common = [w for v in stretch for w in v["lw"] if w["wt"] not in (2, 3)]
        # Elites and hazards count with the kind of wave that they are in.
        sights = {(e, None if enemies[e]["bh"] else w["fn"].split("-")[0]) for w in common for _, e in w["b"]
                  if e in enemies}
        if sights <= seen or {w["fn"] for w in common} <= seen:
            error(f"{where}: needs a new formation, and a new enemy or a known one in a new kind of wave")
        seen |= sights | {w["fn"] for w in common}
        if len({v["lw"][0]["wt"] for v in stretch}) < 3:
            error(f"{where}: fewer than three kinds of opening")
        for v in stretch:
            for i, w in enumerate(v["lw"]):
                for e in {e for _, e in w["b"]} & {"Worker1", "CreepButter"}:
                    if volleys(enemies[e]["hp"], v, i, difficulty) > 4:
                        error(f"level {v['ln']} wave {i + 1}: {e} takes more than four volleys")
    last_uses = collections.Counter(w["fn"] for n in range(89, 105) for w in levels[n]["lw"])
    for name, uses in last_uses.items():
        if uses > 7:
            error(f"levels 89 to 104: {name} comes {uses} times, and may come 7 times")


def main():
    formations = index_by("formations", load("formations.txt"), "n")
    for f in formations.values():
        check_formation(f)
    types = {f["wt"] for f in formations.values()}
    if types != set(range(9)) or {s["et"] for f in formations.values() for s in f["el"]} != {0, 1, 2, 3}:
        error("formations: a wave type or an entry kind is not used")
    for t in range(7):
        if not any(f["wt"] == t and not f["it"] for f in formations.values()):
            error(f"formations: endless mode has none of type {t}")
    enemies = index_by("enemies", load("enemies.txt"), "n")
    for e in enemies.values():
        check_fields("enemies", e, e["n"])
        if e["hp"] <= 0 or e["dp"] <= 0 or not 0 <= e["et"] <= 5 or not set(e["bh"]) <= {0, 1, 2}:
            error(f"{e['n']}: value out of range")
        if e["et"] != 0 and e["bh"]:
            error(f"{e['n']}: only creeps follow group behaviours")
        at, steps = e, 0
        while at["e"] != at["n"]:
            nxt = enemies.get(at["e"])
            steps += 1
            if nxt is None or steps > 10 or nxt["dp"] <= at["dp"] or nxt["hp"] <= at["hp"]:
                error(f"{e['n']}: the evolve chain breaks at {at['n']}")
                break
            at = nxt
    for k in ENEMIES | MINIS | BOSSES:
        if k not in enemies:
            error(f"enemies: no {k}")
    drops = index_by("dropitems", load("dropitems.txt"), "id")
    for d in drops.values():
        check_fields("dropitems", d, d["id"])
        if d["dr"] < 1:
            error(f"{d['id']}: never drops")
    paths = index_by("paths", load("paths.txt"), "n")
    for p in paths.values():
        check_fields("paths", p, p["n"])
        if not all(is_point(q) for q in p["pth"]) or p["pth"][0] != p["pth"][-1]:
            error(f"{p['n']}: not a closed loop")
        if any(abs(x) > HALF_W - 1.25 or not 0.9 <= 2.6 + y <= 3.4 for x, y in p["pth"]):
            error(f"{p['n']}: leaves the miniboss's area")
    for k in ("MinibossFlightPath", "MinibossFlightPath1", "MinibossFlightPath2"):
        if k not in paths:
            error(f"paths: no {k}")
    used_enemies = set()
    for file, expected in (("levels.txt", [-100] + list(range(1, 105))), ("hardlevels.txt", list(range(1, 17)))):
        rows = index_by(file, load(file), "ln")
        if sorted(rows) != expected:
            error(f"{file}: the levels are not complete")
        for v in rows.values():
            check_level(v, f"{file[:-4].rstrip('s')} {v['ln']}", formations, enemies, drops)
            used_enemies |= {b for w in v["lw"] for _, b in w["b"]}
            if file == "levels.txt" and v["ln"] > 0:
                for w in v["lw"]:
                    formations[w["fn"]]["seen"] = 1
    for k in set(MINIS | BOSSES) - used_enemies:
        error(f"{k} is not used in any level")
    for f in formations.values():
        if "seen" not in f:
            note(f"{f['n']}: no campaign level uses it")
    d = load("DifficultScaling.json")
    if len(d) != 35:
        error(f"difficulty: {len(d)} fields")
    check_campaign({v["ln"]: v for v in load("levels.txt")}, enemies, d)
    rows, mobs = d["difficults"], d["mobBehaviorDifficults"]
    if not (12 <= len(rows) <= 20 and 8 <= len(mobs) <= 12):
        error("difficulty: wrong number of rows")
    for a, b in zip(rows, rows[1:]):
        if not (a["level"] < b["level"] and a["difficulty"] < b["difficulty"] and a["mobHP"] <= b["mobHP"]
                and a["mobBehavior"] < b["mobBehavior"]):
            error(f"difficulty: rows do not increase at level {b['level']}")
    for a, b in zip(mobs, mobs[1:]):
        if any(a[k] > b[k] for k in a) or a["difficulty"] >= b["difficulty"]:
            error(f"difficulty: behaviour rows do not increase at {b['difficulty']}")
    if (rows[0]["level"] != 1 or rows[-1]["level"] < 104
            or mobs[0]["difficulty"] > d["baseMod"] * rows[0]["mobBehavior"]):
        error("difficulty: the rows do not cover the game")
    if not d["minBossDifficult"] < d["maxBossDifficult"]:
        error("difficulty: minBossDifficult must be below maxBossDifficult")
    for q in notes:
        print("note:", q)
    for q in errors[:80]:
        print("error:", q)
    print(f"{len(formations)} formations, {len(enemies)} enemies, {len(errors)} errors, {len(notes)} notes")
    return 1 if errors else 0


if __name__ == "__main__":
    sys.exit(main())
