"""Checks every level-design file against the record rules. Prints each fault; exit code 1 when there is one.
Also prints notes (crowded flights and the like), which are no faults."""
import json, math, os, sys
from fly import flights, HALF_W, TALL_H
from make_tables import BOSSES, DATA, ENEMIES, MINIS

faults, notes = [], []
fault, note = faults.append, notes.append
NUM, INT, TEXT, BOOL, LIST = (int, float), int, str, bool, list

KEYS = {
    "levels": dict(ln=INT, lw=LIST, di=LIST, hc=INT, har=INT, lg=INT, lr=INT, drm=NUM),
    "wave": dict(fn=TEXT, wn=TEXT, wb=LIST, bs=INT, sw=BOOL, ee=BOOL, dp=BOOL, pun=TEXT, esi=INT, tl=INT, add=TEXT, b=LIST, wt=INT),
    "drop": dict(id=TEXT, n=TEXT, dr=NUM, m=INT, uc=INT),
    "formations": dict(n=TEXT, wt=INT, ft=INT, fm=INT, lo=INT, cc=INT, rc=INT, sx=NUM, fs=NUM, it=BOOL, mt=LIST, el=LIST, ea=LIST, oa=LIST),
    "slot": dict(ph=TEXT, ep=LIST, sd=NUM, ms=NUM, pt=INT, si=TEXT, et=INT, ei=TEXT, spi=INT, fs=NUM),
    "carrier": dict(cet=INT, sle=INT, stp=LIST, spp=LIST, ucp=INT, sd=NUM, fs=NUM, sid=TEXT, eg=LIST),
    "group": dict(lp=LIST, on=LIST, ot=INT, pn=LIST, fs=NUM),
    "paths": dict(n=TEXT, pth=LIST, ea=INT, pt=INT),
    "enemies": dict(n=TEXT, hp=NUM, et=INT, bh=LIST, dp=INT, e=TEXT, dev=BOOL),
    "dropitems": dict(id=TEXT, n=TEXT, dr=NUM),
}
OPTIONAL = {"wave": dict(m=LIST, pa=LIST), "formations": dict(sp=LIST)}
SCRIPTS = {0: {2, 8, 0, 5, 4}, 14: {2, 8, 0, 5, 4}, 1: {7, 2, 8}, 2: {7, 2, 8}, 3: {2}, 4: {2, 8}, 15: {2, 8}, 5: {7}, 6: {0, 5, 4}, 7: {1, 2}, 8: {6},
           9: set(), 10: set(), 11: set(), 12: set(), 13: set()}


def typed(kind, rec, where):
    want, extra = KEYS[kind], OPTIONAL.get(kind, {})
    for k, t in want.items():
        if k not in rec:
            fault(f"{where}: no key {k}")
    for k, v in rec.items():
        t = want.get(k) or extra.get(k)
        if t is None:
            fault(f"{where}: unknown key {k}")
        elif not isinstance(v, t) or (isinstance(v, bool) and t is not BOOL):
            fault(f"{where}: {k} has the wrong kind of value: {v!r}")


def point(p):
    return isinstance(p, list) and len(p) == 2 and all(isinstance(v, (int, float)) for v in p)


def load(name):
    def pairs(items):
        keys = [k for k, _ in items]
        if len(keys) != len(set(keys)):
            fault(f"{name}: a key stands twice in one record")
        return dict(items)
    with open(os.path.join(DATA, name), encoding="utf-8") as f:
        return json.load(f, object_pairs_hook=pairs, parse_constant=lambda c: fault(f"{name}: {c}"))


def table(name, rows, key):
    out = {}
    for r in rows:
        if r[key] in out:
            fault(f"{name}: {r[key]} stands twice")
        out[r[key]] = r
    return out


def formation(f):
    n, wt = f["n"], f["wt"]
    typed("formations", f, n)
    if not (0 <= wt <= 8 and 0 <= f["fm"] <= 2 and f["lo"] in (0, 1)):
        fault(f"{n}: wave type, movement or looping out of range")
    if f["ft"] != {1: 1, 7: 2}.get(wt, 0):
        fault(f"{n}: formation type {f['ft']} does not suit wave type {wt}")
    if ("sp" in f) != (f["ft"] == 2):
        fault(f"{n}: check points belong to floating formations and only there")
    if not f["el"]:
        fault(f"{n}: no slots")
    ids = set()
    for i, s in enumerate(f["el"]):
        w = f"{n} slot {i}"
        typed("slot", s, w)
        ph = int(s["ph"])
        ok = {1: range(4), 2: range(4), 5: (11, 12, 13)}.get(wt, (0, 1, 2, 3, 4, 5, 6, 11, 12, 13, 35, 36, 37))
        if ph not in ok and not (wt == 3 and f["it"]):
            fault(f"{w}: placeholder {ph} may not stand in wave type {wt}")
        if not s["ep"] or not all(point(p) for p in s["ep"]) or len(s["ep"]) > 12:
            fault(f"{w}: bad path")
            continue
        if s["ms"] <= 0 or s["sd"] < 0 or s["pt"] not in (0, 1) or s["et"] not in (0, 1, 2, 3):
            fault(f"{w}: speed, delay, path kind or entry out of range")
        if s["si"] in ids:
            fault(f"{w}: slot id {s['si']} stands twice")
        ids.add(s["si"])
        if s["et"] in (1, 3) and len(s["ep"]) < 2:
            fault(f"{w}: a leap needs two points")
        if s["et"] == 3 and (wt not in (1, 7) or s["ep"][1] != s["ep"][-1]):
            fault(f"{w}: a loop entry needs a free or floating wave and a closed path")
        if s["et"] == 2:
            k, g = (int(v) for v in s["ei"].split("."))
            if k >= len(f["ea"]) or g >= len(f["ea"][k]["eg"]):
                fault(f"{w}: carrier {s['ei']} is missing")
            elif math.dist(s["ep"][0], f["ea"][k]["spp"]) > 0.01:
                fault(f"{w}: the path does not start at its carrier")
        elif s["ei"] != "-1":
            fault(f"{w}: names a carrier without a carrier entry")
        if s["spi"] != -1 and (wt != 7 or not 0 <= s["spi"] < len(f.get("sp", []))):
            fault(f"{w}: check point {s['spi']} is missing")
        if wt == 7 and s["et"] != 3 and s["fs"] <= 0:
            fault(f"{w}: does not fall")
        x, y = s["ep"][0]
        if s["et"] != 2 and abs(x) < HALF_W + 0.5 and abs(y) < TALL_H + 0.45:
            fault(f"{w}: starts in sight, at {x}, {y}")
        if wt in (1, 5) and not f["lo"] and s["et"] != 3:
            x, y = s["ep"][-1]
            if abs(x) < HALF_W + 0.5 and abs(y) < TALL_H + 0.45:
                fault(f"{w}: vanishes in sight, at {x}, {y}")
        if wt == 2 and (s["sd"] or s["et"]):
            fault(f"{w}: a boss enters at once and along its path")
    for k, e in enumerate(f["ea"]):
        typed("carrier", e, f"{n} carrier {k}")
        if e["cet"] != 0:
            fault(f"{n} carrier {k}: only portals bring enemies")
        if not any(s["ei"].startswith(f"{k}.") for s in f["el"]):
            fault(f"{n} carrier {k}: brings nobody")
    for k, o in enumerate(f["oa"]):
        typed("group", o, f"{n} obstacle {k}")
        nodes = [q["ni"] for q in o["on"]]
        if len(nodes) != len(set(nodes)):
            fault(f"{n} obstacle {k}: node ids repeat")
        for p in o["pn"]:
            if not all(v.isdigit() and int(v) in nodes for v in p.split(".")):
                fault(f"{n} obstacle {k}: link {p} has no nodes")
        for q in o["on"]:
            if wt != 7 and not q["ad"]:
                fault(f"{n} obstacle {k}: a standing node would hold the wave open")
            if q["on"] not in ("Barrier", "BarrierHard"):
                fault(f"{n} obstacle {k}: unknown node {q['on']}")
    if wt in (2, 3) and sum(s["ph"] == "0" for s in f["el"]) != 1:
        fault(f"{n}: exactly one boss")
    if f["fm"] == 1:
        room = HALF_W - (f["cc"] * 0.5 - 0.5) * f["sx"] - 0.4
        if room < 0.1:
            fault(f"{n}: no room to swing ({room:.2f})")
    fl = flights(f)
    if wt in (0, 2, 3, 4, 6):
        end = max(q.end for q in fl)
        if not 1.8 <= end <= 6.0 and len(fl) > 1:
            fault(f"{n}: the flight takes {end:.1f} s")
    if wt in (0, 3, 4, 6, 8):
        big = lambda s: 1.0 if s["ph"] == "0" and wt == 3 else {4: 0.68, 5: 0.5, 6: 0.5}.get(int(s["ph"]), 0.36)
        for i, a in enumerate(f["el"]):
            x, y = a["ep"][-1]
            if abs(x) > 2.45 or not (0 <= y <= 4.0) and not f["it"]:
                fault(f"{n} slot {i}: rests at {x}, {y}")
            for b in f["el"][:i]:
                if math.dist(a["ep"][-1], b["ep"][-1]) < big(a) + big(b):
                    fault(f"{n}: two rest too close, at {a['ep'][-1]} and {b['ep'][-1]}")
        low = min(p[1] for q in fl for p in q.line)
        if low < -1.35:
            fault(f"{n}: flies down to {low:.1f}, into the ship's room")
        crowd = 0
        t = 0.0
        while t < max(q.end for q in fl):
            p = [v for v in (q.pos(t) for q in fl) if v]
            crowd += sum(math.dist(a, b) < 0.42 for i, a in enumerate(p) for b in p[:i])
            t += 0.1
        if crowd > 2.5 * len(fl):
            note(f"{n}: crowded flight ({crowd / len(fl):.1f})")


def level(v, where, forms, enemies, drops):
    typed("levels", v, where)
    n = v["ln"]
    if n > 0 and not (4 if n == 1 and where[0] == "l" else 6) <= len(v["lw"]) <= 12:
        fault(f"{where}: {len(v['lw'])} waves")
    names = set()
    for d in v["di"]:
        typed("drop", d, where)
        if d["id"] not in drops or drops[d["id"]]["n"] != d["n"]:
            fault(f"{where}: unknown drop {d['id']}")
        names.add(d["n"])
    room = 0
    for i, w in enumerate(v["lw"]):
        at = f"{where} wave {i + 1}"
        typed("wave", w, at)
        f = forms.get(w["fn"])
        if i and w["fn"] == v["lw"][i - 1]["fn"]:
            fault(f"{at}: the same flight twice in a row")
        if not f:
            fault(f"{at}: no formation {w['fn']}")
            continue
        if w["wt"] != f["wt"]:
            fault(f"{at}: wave type {w['wt']}, formation type {f['wt']}")
        if w["tl"] not in (0, 1) or w["bs"] not in SCRIPTS or not set(w["wb"]) <= SCRIPTS[w["bs"]]:
            fault(f"{at}: behaviours {w['wb']} do not suit script {w['bs']}")
        if w["tl"] and w["wt"] not in (0, 4, 6, 8):
            fault(f"{at}: this kind of wave is never timed")
        extra = json.loads(w["add"])
        if not isinstance(extra, dict) or set(extra) - {"asm"}:
            fault(f"{at}: bad additional text")
        binds = dict((a, b) for a, b in w["b"])
        if len(binds) != len(w["b"]):
            fault(f"{at}: a placeholder is bound twice")
        used = [binds.get(int(s["ph"])) for s in f["el"]]
        for s, e in zip(f["el"], used):
            if e is None:
                fault(f"{at}: placeholder {s['ph']} is not bound")
            elif e != "Empty" and e not in enemies:
                fault(f"{at}: no enemy {e}")
        kinds = [enemies[e] for e in used if e in enemies]
        if not kinds:
            fault(f"{at}: starts with nobody")
        for a, e in binds.items():
            if not any(int(s["ph"]) == a for s in f["el"]):
                fault(f"{at}: binds {a}, which the formation does not have")
        if w["wt"] in (2, 3) and sum(e["et"] == {2: 1, 3: 2}[w["wt"]] for e in kinds) != 1:
            fault(f"{at}: needs exactly one boss")
        if w["wt"] not in (2, 3) and any(e["et"] in (1, 2) for e in kinds):
            fault(f"{at}: a boss outside its kind of wave")
        need = {0: 0, 4: 0, 5: 0, 7: 0, 1: 1, 2: 2, 8: 2, 6: 2}
        for b in w["wb"]:
            if w["wt"] != 8 and not any(e["et"] == 0 and need[b] in e["bh"] for e in kinds) and not (b == 2 and w["wt"] == 6):
                fault(f"{at}: nobody can follow behaviour {b}")
        for a, m in w.get("m", []):
            if a not in binds or not m or any(e not in enemies for e in m):
                fault(f"{at}: bad minions for {a}")
        if "CrashingAsteroidShower" in binds.values() and not w.get("m"):
            fault(f"{at}: a crashing shower needs minions")
        if any("AsteroidShower" in e for e in binds.values()) and w["bs"] != 12:
            fault(f"{at}: a shower must keep hoarders out")
        if w["dp"] != bool(w["pun"]) or (w["pun"] and w["pun"] not in names):
            fault(f"{at}: announced pickup {w['pun']!r}")
        for p in w.get("pa", []):
            k, _, item = p.partition(",")
            if not k.isdigit() or not 0 < int(k) <= len(used) or item not in names:
                fault(f"{at}: counted pickup {p!r}")
        if w["wt"] in (0, 4) and w["bs"] != 12:
            room += any(e["et"] == 0 for e in kinds)
            if not any(e["et"] == 0 for e in kinds):
                fault(f"{at}: no creep for a hoarder's place")
    if v["hc"] > room:
        fault(f"{where}: {v['hc']} hoarders, room for {room}")
    if n > 2 and v["hc"] != 2:
        fault(f"{where}: two hoarders from level 3 on")
    last = v["lw"][-1]["wt"]
    if n > 1 and n % 4 == 0 and last != (2 if n % 8 == 0 else 3):
        fault(f"{where}: ends in wave type {last}")


def main():
    forms = table("formations", load("formations.txt"), "n")
    for f in forms.values():
        formation(f)
    types = {f["wt"] for f in forms.values()}
    if types != set(range(9)) or {s["et"] for f in forms.values() for s in f["el"]} != {0, 1, 2, 3}:
        fault("formations: a wave type or an entry kind is not used")
    for t in range(7):
        if not any(f["wt"] == t and not f["it"] for f in forms.values()):
            fault(f"formations: endless play has none of type {t}")
    enemies = table("enemies", load("enemies.txt"), "n")
    for e in enemies.values():
        typed("enemies", e, e["n"])
        if e["hp"] <= 0 or e["dp"] <= 0 or not 0 <= e["et"] <= 5 or not set(e["bh"]) <= {0, 1, 2}:
            fault(f"{e['n']}: value out of range")
        if e["et"] != 0 and e["bh"]:
            fault(f"{e['n']}: only creeps follow group behaviours")
        at, steps = e, 0
        while at["e"] != at["n"]:
            nxt = enemies.get(at["e"])
            steps += 1
            if nxt is None or steps > 10 or nxt["dp"] <= at["dp"] or nxt["hp"] <= at["hp"]:
                fault(f"{e['n']}: the evolve chain breaks at {at['n']}")
                break
            at = nxt
    for k in list(ENEMIES) + MINIS + BOSSES:
        if k not in enemies:
            fault(f"enemies: no {k}")
    drops = table("dropitems", load("dropitems.txt"), "id")
    for d in drops.values():
        typed("dropitems", d, d["id"])
        if d["dr"] < 1:
            fault(f"{d['id']}: never drops")
    paths = table("paths", load("paths.txt"), "n")
    for p in paths.values():
        typed("paths", p, p["n"])
        if not all(point(q) for q in p["pth"]) or p["pth"][0] != p["pth"][-1]:
            fault(f"{p['n']}: not a closed lap")
        if any(abs(x) > HALF_W - 1.25 or not 0.9 <= 2.6 + y <= 3.4 for x, y in p["pth"]):
            fault(f"{p['n']}: leaves the miniboss's room")
    for k in ("MinibossFlightPath", "MinibossFlightPath1", "MinibossFlightPath2"):
        if k not in paths:
            fault(f"paths: no {k}")
    met = set()
    for file, want in (("levels.txt", [-100] + list(range(1, 105))), ("hardlevels.txt", list(range(1, 17)))):
        rows = table(file, load(file), "ln")
        if sorted(rows) != want:
            fault(f"{file}: the levels are not complete")
        for v in rows.values():
            level(v, f"{file[:-4].rstrip('s')} {v['ln']}", forms, enemies, drops)
            met |= {b for w in v["lw"] for _, b in w["b"]}
            if file == "levels.txt" and v["ln"] > 0:
                for w in v["lw"]:
                    forms[w["fn"]]["seen"] = 1
    for k in set(MINIS + BOSSES) - met:
        fault(f"{k} has no place in any level")
    for f in forms.values():
        if "seen" not in f:
            note(f"{f['n']}: no campaign level uses it")
    d = load("DifficultScaling.json")
    if len(d) != 35:
        fault(f"difficulty: {len(d)} fields")
    rows, mobs = d["difficults"], d["mobBehaviorDifficults"]
    if not (12 <= len(rows) <= 20 and 8 <= len(mobs) <= 12):
        fault("difficulty: number of rows")
    for a, b in zip(rows, rows[1:]):
        if not (a["level"] < b["level"] and a["difficulty"] < b["difficulty"] and a["mobHP"] <= b["mobHP"] and a["mobBehavior"] < b["mobBehavior"]):
            fault(f"difficulty: rows do not rise at level {b['level']}")
    for a, b in zip(mobs, mobs[1:]):
        if any(a[k] > b[k] for k in a) or a["difficulty"] >= b["difficulty"]:
            fault(f"difficulty: behaviour rows do not rise at {b['difficulty']}")
    if rows[0]["level"] != 1 or rows[-1]["level"] < 104 or mobs[0]["difficulty"] > d["baseMod"] * rows[0]["mobBehavior"]:
        fault("difficulty: the rows do not cover the game")
    if not d["minBossDifficult"] < d["maxBossDifficult"]:
        fault("difficulty: boss bounds")
    for q in notes:
        print("note:", q)
    for q in faults[:80]:
        print("FAULT:", q)
    print(f"{len(forms)} formations, {len(enemies)} enemies, {len(faults)} faults, {len(notes)} notes")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main())
