"""Builds formations.txt. Each formation is a final shape plus the entry paths that lead into it; see README.md."""
import json, math, os
from fly import catmull, length, point_at, HALF_W
from make_tables import DATA

TOP, SIDE = 7.4, 3.7
TOP_ROW, BOSS_Y = 3.65, 1.3  # any higher, and creeps or a boss's head would stand behind the display
ALL = []
# wave type: speed factor, divisor of delays
PACE = {0: (0.78, 0.78), 1: (0.8, 0.8), 4: (0.78, 0.78), 6: (0.78, 0.78), 8: (0.82, 1)}


def mirror(ps):
    return [(-x, y) for x, y in ps]


def arc(cx, cy, r, a, b, step=60, ry=None):
    """Points on an arc from angle a to b in degrees, counter-clockwise when b > a."""
    n = max(1, math.ceil(abs(b - a) / step))
    return [(cx + r * math.cos(math.radians(a + (b - a) * k / n)),
             cy + (ry or r) * math.sin(math.radians(a + (b - a) * k / n))) for k in range(n + 1)]


def along(line, distance, step=1.3):
    """Points on a line from its start to the given distance, at most step apart, the end included."""
    n = max(1, math.ceil(distance / step))
    return [point_at(line, distance * k / n) for k in range(n + 1)]


def grid(cols, rows, sx, sy, top, ph=lambda r, c: 0):
    return [((c - (cols - 1) / 2) * sx, top - r * sy, ph(r, c)) for r in range(rows) for c in range(cols)]


class Formation:
    def __init__(self, name, wt=0, fm=0, lo=0, ft=0, it=False, sp=None):
        self.d = dict(n=name, wt=wt, ft=ft, fm=fm, lo=lo, cc=1, rc=1, sx=1.0, fs=0.0, it=it, mt=[], el=[], ea=[], oa=[])
        if ft == 2:
            self.d["sp"] = sp or []
        ALL.append(self)

    def add_slot(self, ph, path, sd=0.0, ms=7.5, pt=1, et=0, ei="-1", fs=0.0, spi=-1):
        clean = []
        for x, y in path:
            q = [round(x, 2) + 0.0, round(y, 2) + 0.0]
            if not clean or math.dist(clean[-1], q) > 0.2 or len(path) < 3:
                clean.append(q)
            else:
                clean[-1] = q
        self.d["el"].append(dict(ph=str(ph), ep=clean, sd=round(sd, 2), ms=ms, pt=pt, si="0.0", et=et, ei=ei, spi=spi,
                                 fs=fs))
        return self

    def train(self, items, lead, sd=0.0, gap=0.13, ms=7.5, **kw):
        """Enemies in single file along a shared entry path. `lead` is a list of points or a function of (i, x, y)."""
        for i, (x, y, ph) in enumerate(items):
            p = lead(i, x, y) if callable(lead) else lead
            self.add_slot(ph, list(p) + [(x, y)], sd + i * gap, ms, **kw)
        return self

    def pair(self, items, lead, sd=0.0, gap=0.13, shift=0.0, **kw):
        """The same train from the left and, mirrored, from the right. Items are those of the left train."""
        self.train(items, lead, sd, gap, **kw)
        other = (lambda i, x, y: mirror(lead(i, -x, y))) if callable(lead) else mirror(lead)
        return self.train([(-x, y, ph) for x, y, ph in items], other, sd + shift, gap, **kw)

    def portal(self, x, y, sd, groups):
        self.d["ea"].append(dict(cet=0, sle=1, stp=[x, 9], spp=[x, y], ucp=0, sd=sd, fs=0, sid="-1",
                                 eg=[list(g) for g in groups]))
        return self

    def obstacle(self, x, y, nodes, pairs=(), fs=1.0):
        self.d["oa"].append(dict(lp=[x, y], on=nodes, ot=0, pn=list(pairs), fs=fs))
        return self

    def finalize(self):
        el, d = self.d["el"], self.d
        k, w = PACE.get(d["wt"], (1, 1))
        for s in el:
            s["ms"], s["sd"] = round(s["ms"] * k, 2), round(s["sd"] / w, 2)
        for e in d["ea"]:
            e["sd"], e["eg"] = round(e["sd"] / w, 2), [[round(v / w, 2) for v in g] for g in e["eg"]]
        if d["wt"] in (0, 4, 8) and el and not d["it"]:
            excess = max(0, max(s["ep"][-1][1] for s in el) - TOP_ROW)
            for s in el:
                s["ep"][-1] = [s["ep"][-1][0], round(s["ep"][-1][1] - excess, 2)]
        ends = [s["ep"][-1] for s in el]
        if d["wt"] in (0, 4, 6, 8) and el:
            xs, ys = [], []
            for v, store in ((0, xs), (1, ys)):
                for e in sorted(ends, key=lambda e: e[v]):
                    if not store or e[v] - store[-1] > 0.06:
                        store.append(e[v])
            ys.reverse()
            used = set()
            for s, e in zip(el, ends):
                c = min(range(len(xs)), key=lambda k: abs(xs[k] - e[0]))
                r = min(range(len(ys)), key=lambda k: abs(ys[k] - e[1]))
                while (r, c) in used:
                    r += 1
                used.add((r, c))
                s["si"] = f"{r}.{c}"
            d["cc"], d["rc"] = len(xs), max(r for r, _ in used) + 1
            half = max(abs(x) for x in xs)
            d["sx"] = round(2 * half / (len(xs) - 1), 3) if len(xs) > 1 else 1.0
            if d["fm"] == 1 and HALF_W - half - 0.4 < 0.12:
                d["fm"] = 0
        else:
            for i, s in enumerate(el):
                s["si"] = f"0.{i}"
            d["cc"] = max(1, len(el))
            d["sx"] = round(4.0 / max(1, len(el)), 3)
        return d


def left(items):
    return [q for q in items if q[0] < -0.01]


def middle(items):
    return [q for q in items if abs(q[0]) <= 0.01]


def node(i, x, y, name="Barrier", arms=0, al=1.5, sa=0, rs=40, move=None, ad=0):
    n = dict(ni=i, on=name, lp=[x, y], r=1 if arms else 0, m=1 if move else 0, ad=ad)
    if arms:
        n.update(ac=arms, sa=sa, al=al, rs=rs)
    if move:
        n.update(l=1, os=move[1], md=move[0], ms=move[2], mdl=0)
    return n


# ---------------------------------------------------------------- 0: formations that assemble and hold position

def line_two_streams():
    f = Formation("line-two-streams", fm=1)
    q = grid(4, 2, 1.05, 1.0, 3.3)
    f.pair(sorted(left(q), key=lambda e: (e[1], -e[0])), [(-1.0, TOP), (-2.3, 4.9), (-2.2, 2.0), (-1.0, 0.4)], gap=0.2,
           ms=6.5)


def line_curtain():
    f = Formation("line-curtain", fm=1)
    for x, y, ph in grid(5, 3, 0.95, 0.85, 3.6, lambda r, c: 1 if r == 0 else 0):
        col, row = round(abs(x) / 0.95), round((3.6 - y) / 0.85)
        f.add_slot(ph, [(x * 0.5, TOP), (x * 1.25, 5.3), (x * 0.85, 2.6), (x, y - 1.3), (x, y)],
                   0.22 * col + 0.3 * (2 - row), 7.0)


def line_crossing_columns():
    f = Formation("line-crossing-columns", fm=0)
    q = grid(6, 3, 0.88, 0.85, 3.6, lambda r, c: 1 if c in (2, 3) else 0)
    right = sorted([e for e in q if e[0] > 0], key=lambda e: (-e[1], e[0]))
    lead = [(-2.4, TOP), (-2.2, 5.6), (-0.9, 3.4), (0.9, 1.2), (2.2, 0.2), (2.5, 1.2)]
    f.pair(right, lead, gap=0.2, shift=0.1, ms=7.5)


def line_grand_loop():
    f = Formation("line-grand-loop", fm=1)
    q = grid(5, 3, 0.95, 0.85, 3.5, lambda r, c: 2 if c == 2 else 0)
    order = []
    for r in range(3):
        row = q[r * 5:r * 5 + 5]
        order += row if r % 2 == 0 else row[::-1]
    f.train(order, [(-SIDE, 0.6), (-1.2, -0.3), (1.3, 0.2), (2.3, 2.2), (1.0, 4.2), (-1.5, 4.0), (-2.2, 2.0),
                    (-1.0, 0.9)],
            gap=0.13, ms=8.5)


def line_mirror_loops():
    f = Formation("line-mirror-loops", fm=1)
    q = grid(6, 2, 0.82, 0.9, 3.5, lambda r, c: 1 if r == 0 else 0)
    items = sorted(left(q), key=lambda e: (-e[1], e[0]))
    f.pair(items, [(-0.7, TOP), (-0.5, 4.2)] + arc(-1.35, 1.2, 1.0, 20, -270, 75), gap=0.16, ms=8)


def heart_line():
    pts = []
    for k in range(61):
        t = math.pi * (1 - k / 60)
        pts.append((0.131 * 16 * math.sin(t) ** 3,
                    2.15 + 0.118 * (13 * math.cos(t) - 5 * math.cos(2 * t) - 2 * math.cos(3 * t) - math.cos(4 * t))))
    return pts


def line_heart():
    f = Formation("line-heart", fm=1)
    h = heart_line()
    total = length(h)
    n = 7
    lead = [(-0.5, TOP), (-2.3, 5.2), (-2.4, 2.2), (-1.2, 0.2)]
    f.add_slot(3, mirror(lead[:3]) + [(0.9, -0.4), h[0]], 1.3, 7.5)
    for k in range(n, 0, -1):
        distance = total * k / n
        path = along(h, distance, 1.9)
        sd = (n - k) * 0.17
        if k == n:
            f.add_slot(3, lead + [(0.2, -0.1)] + path[1:], 0, 7.5)
            continue
        f.add_slot(0, lead + path[0:], sd, 7.5)
        f.add_slot(0, mirror(lead + path[0:]), sd + 0.085, 7.5)


def line_arrow():
    f = Formation("line-arrow", fm=1)
    q = [(0, 0.9, 2)] + [(s * 0.72 * k, 0.9 + 0.62 * k, 0) for k in (1, 2, 3) for s in (-1, 1)]
    q += [(0, 1.9 + 0.85 * k, 1) for k in range(3)]
    for x, y, ph in q:
        f.add_slot(ph, [(x, y + 6.6), (x * 0.8, y + 3.2), (x * 0.8, y + 0.4), (x, y - 1.3), (x, y)],
              0.1 + 0.28 * max(abs(x) / 0.72, 0 if y < 1 else (y - 0.9) / 0.9), 8.0)


def line_diamond():
    f = Formation("line-diamond", fm=1)
    edge = [(0.0, 0.5), (-0.7, 1.2), (-1.4, 1.9), (-0.7, 2.6), (0, 3.3)]
    f.train([(0, 3.75, 1), (-0.8, 3.0, 0), (-1.6, 2.2, 0)],
            [(-SIDE, 0.4), (-1.8, 0.2), (0.2, 0.9), (0.9, 2.3), (0.6, 3.4)], gap=0.2, ms=7.5)
    f.train([(0.8, 3.0, 0), (1.6, 2.2, 0)], mirror([(-SIDE, 0.4), (-1.8, 0.2), (0.2, 0.9), (0.9, 2.3), (0.4, 3.4)]),
            0.3, 0.2, 7.5)
    f.train([(0, 0.65, 1), (-0.8, 1.4, 0)], [(-1.6, TOP), (-2.3, 4.6), (-2.3, 2.2), (-1.6, 0.2)], 1.0, 0.2, 7.5)
    f.train([(0.8, 1.4, 0)], mirror([(-1.6, TOP), (-2.3, 4.6), (-2.3, 2.2), (-1.6, 0.2)]), 1.2, 0.2, 7.5)
    f.add_slot(3, [(0, TOP), (0.5, 5.4), (-0.5, 3.9), (0, 2.2)], 1.6, 5.5)


def line_ring():
    f = Formation("line-ring", fm=2)
    n, r, cy = 12, 1.65, 2.15
    for k in range(n):
        a = 540 - 30 * k - 15
        f.add_slot(1 if k % 3 == 0 else 0, [(-0.9, TOP), (-1.75, 4.8)] + arc(0, cy, r, 165, a, 62), k * 0.115, 8.0)


def spiral_line(cx, cy, r0, r1, a0, turns):
    pts = []
    for k in range(121):
        u = k / 120
        r = r0 + (r1 - r0) * u
        a = math.radians(a0 + 360 * turns * u)
        pts.append((cx + r * math.cos(a), cy + r * math.sin(a)))
    return pts


def line_spiral():
    f = Formation("line-spiral")
    s = spiral_line(0, 2.1, 2.05, 0.25, 130, 1.8)
    total = length(s)
    n = 15
    for k in range(n):
        distance = total * (1 - k / (n - 0.4))
        pts = along(s, max(distance, 0.3), 2.05)
        f.add_slot(3 if k == 0 else (1 if k < 5 else 0), [(-0.6, TOP)] + pts[-8:] if len(pts) < 9
                   else [(-0.6, TOP)] + pts[:1] + pts[2:], k * 0.12, 8.5)


def line_wings():
    f = Formation("line-wings", fm=1)
    w = [(-0.72, 2.05, 0), (-1.35, 2.65, 0), (-1.95, 3.15, 0), (-2.4, 3.75, 2), (-1.4, 1.7, 1), (-2.05, 2.25, 1)]
    f.add_slot(3, [(0, TOP), (0, 4.2), (0, 0.4), (0, 1.2)], 0, 6.5)
    f.add_slot(1, [(0, TOP), (0, 5.0), (0, 1.5), (0, 2.6)], 0.25, 6.5)
    for i, (x, y, ph) in enumerate(w):
        p = [(x * 0.9, TOP), (x * 0.7, 4.4), (x * 1.05, y - 2.0), (x * 0.75, y - 0.9), (x, y)]
        f.add_slot(ph, p, 0.15 + 0.16 * i, 7.0)
        f.add_slot(ph, mirror(p), 0.15 + 0.16 * i, 7.0)


def line_crown():
    f = Formation("line-crown", fm=1)
    q = [(-0.9, 1.2, 0), (-1.8, 1.2, 0), (-2.1, 2.05, 0), (-1.05, 2.05, 1), (-2.2, 2.95, 2), (-0.65, 2.85, 1)]
    lead = [(-SIDE, 4.4), (-1.7, 3.7), (-0.4, 1.4), (-1.2, 0.0), (-2.3, 0.5)]
    f.pair(q[::-1], lead, gap=0.17, ms=7.5)
    f.add_slot(0, [(0, TOP), (0, 4.6), (0, 2.2), (0, 0.1), (0, 1.2)], 1.0, 7.5)
    f.add_slot(1, [(0, TOP), (0, 4.6), (0, 1.3), (0, 2.05)], 1.25, 7.5)
    f.add_slot(3, [(0, TOP), (0, 5.2), (0, 2.6), (0, 3.6)], 1.5, 7.5)


def line_hourglass():
    f = Formation("line-hourglass", fm=1)
    rows = [(3.7, 4), (2.95, 3), (2.2, 2), (1.45, 3), (0.7, 4)]
    q = []
    for y, n in rows:
        q += [((c - (n - 1) / 2) * 0.85, y, 2 if n == 2 else (1 if n == 3 else 0)) for c in range(n)]
    up = [e for e in q if e[1] > 2.1]
    low = [e for e in q if e[1] < 2.1]
    f.train(sorted(up, key=lambda e: (-e[1], e[0])),
            [(-SIDE, -0.3), (-1.6, 0.0), (0.0, 2.2), (1.6, 4.2), (0.2, 4.9), (-0.8, 4.4)], gap=0.15, ms=8)
    f.train(sorted(low, key=lambda e: (e[1], -e[0])),
            mirror([(-SIDE, 4.7), (-1.6, 4.4), (0.0, 2.2), (1.7, 0.2), (0.2, -0.6)]), 1.0, 0.18, 8)


def line_chevrons():
    f = Formation("line-chevrons", fm=1)
    for j, (y0, side) in enumerate(((2.5, -1), (0.9, 1))):
        for x in range(-2, 3):
            X, Y = x * 1.0, y0 + 0.55 * abs(x)
            off = (x * 0.75, 0.42 * abs(x))
            lead = [(side * 3.9 + 0, 5.8), (side * 1.6, 3.6), (-side * 0.9, 1.2), (-side * 1.0, 0.0), (0, -0.3)]
            path = [(a + (off[0] if k else side * abs(off[0])), b + off[1]) for k, (a, b) in enumerate(lead)]
            f.add_slot(3 if x == 0 else j, path + [(X, Y)], j * 1.1 + 0.05 * abs(x), 7.5)


def line_split_and_join():
    f = Formation("line-split-and-join", fm=1)
    q = grid(6, 3, 0.84, 0.85, 3.6, lambda r, c: 1 if c in (0, 5) else 0)
    items = sorted(left(q), key=lambda e: (-e[1], -e[0]))
    f.pair(items, [(-0.42, TOP), (-0.42, 4.8), (-0.42, 1.6), (-1.1, 0.1), (-2.2, 0.4), (-2.5, 1.8)], gap=0.16, ms=8)


def line_fountain():
    f = Formation("line-fountain", fm=0)
    q = [(-0.42, 3.7, 1), (-1.25, 3.45, 1), (-2.0, 2.8, 0), (-2.35, 1.95, 0), (-1.2, 2.5, 0), (-0.42, 2.8, 2)]
    f.pair(q, [(-SIDE, -0.9), (-2.0, -0.8), (-0.7, -0.4), (-0.4, 1.0), (-0.45, 2.2)], gap=0.2, ms=7.0)


def line_sine_rows():
    f = Formation("line-sine-rows", fm=1)
    for r, y in enumerate((3.55, 2.6, 1.65)):
        s = -1 if r % 2 == 0 else 1
        for i in range(5):
            x = (i - 2) * 0.95 * s * -1
            peaks, u = [], 3.0
            while u > s * x + 0.45:
                peaks.append((s * u, y + (0.55 if round(u + 3) % 2 == 0 else -0.55)))
                u -= 1.0
            f.add_slot(r, [(s * SIDE, y)] + peaks + [(x, y)], r * 0.9 + 0.22 * i, 6.0)


def line_figure_eight():
    f = Formation("line-figure-eight", fm=1)
    q = [(-0.48, 3.55, 0), (0.48, 3.55, 0), (-1.44, 3.55, 0), (1.44, 3.55, 0), (-0.96, 2.65, 1), (0.96, 2.65, 1),
         (0, 2.65, 1),
         (-0.48, 1.75, 2), (0.48, 1.75, 2), (0, 0.9, 3)]
    eight = [(-SIDE, 3.4), (-1.6, 3.0), (0, 1.6), (1.5, 0.4), (2.2, 1.7), (1.4, 2.9), (0, 1.6), (-1.5, 0.4)]
    f.train(q, eight, gap=0.16, ms=8.5)


def line_braid():
    f = Formation("line-braid", fm=1)
    q = grid(4, 4, 0.95, 0.8, 3.7, lambda r, c: 1 if c in (1, 2) else 0)
    lead = [(-1.1, TOP), (-1.0, 6.2), (0.9, 4.9), (-0.9, 3.3), (0.9, 1.7), (-0.9, 0.1), (-2.2, 0.4)]
    f.pair(sorted(left(q), key=lambda e: (-e[1], -e[0])), lead, gap=0.2, shift=0.1, ms=8.0)


def line_butterfly():
    f = Formation("line-butterfly", fm=1)
    wing = [(-0.8, 2.5, 0), (-1.35, 3.15, 0), (-2.1, 3.55, 2), (-2.3, 2.7, 0), (-1.55, 2.25, 1), (-0.95, 1.55, 0),
            (-1.7, 1.2, 1)]
    f.add_slot(3, [(0, TOP), (0, 5.0), (0, 3.6), (0, 0.6), (0, 1.35)], 0, 6)
    f.add_slot(3, [(0, TOP), (0, 5.0), (0, 3.0), (0, 2.2)], 0.3, 6)
    for i, (x, y, ph) in enumerate(wing):
        p = [(-0.3, TOP), (-0.9, 4.9), (-2.5, 3.6), (-2.4, 1.3), (-0.9, 0.4), (x * 0.6, 1.6)]
        f.add_slot(ph, p + [(x, y)], 0.35 + i * 0.17, 8)
        f.add_slot(ph, mirror(p) + [(-x, y)], 0.35 + i * 0.17, 8)


def line_star():
    f = Formation("line-star", fm=1)
    v = []
    for k in range(6):
        a = math.radians(90 - 36 * k)
        r = 2.0 if k % 2 == 0 else 0.95
        v.append((r * math.cos(a), 2.05 + 0.92 * r * math.sin(a)))
    lead = [(0.5, TOP), (0.3, 5.0), (0.15, v[0][1] + 0.1)]
    for n, k in enumerate((4, 3, 2, 1)):
        p = lead + v[1:k + 1]
        f.add_slot(1 if k % 2 == 0 else 0, p, 0.28 * n, 7)
        f.add_slot(1 if k % 2 == 0 else 0, mirror(p), 0.28 * n, 7)
    f.add_slot(0, [(0, TOP), (0, 4.6), (0, 2.0), v[5]], 1.1, 7)
    f.add_slot(1, [(0, TOP), (0, 5.6), v[0]], 1.5, 6)
    f.add_slot(3, [(0, TOP), (0.5, 5.2), (-0.4, 3.4), (0, 2.05)], 1.7, 6)


def line_smile():
    f = Formation("line-smile", fm=1)
    mouth = [(1.75 * math.cos(math.radians(a)), 2.2 + 1.5 * math.sin(math.radians(a)), 0)
             for a in (-170, -142, -116, -90, -64, -38, -10)]
    f.train([m for m in mouth], [(-SIDE, 4.0), (-1.0, 4.3), (1.5, 4.0), (2.4, 2.4), (1.7, 0.4), (0, -0.3),
                                 (-1.5, 0.5)][:7], gap=0.2, ms=8)
    for s in (-1, 1):
        f.add_slot(3, [(s * 0.3, TOP), (s * 2.2, 5.4), (s * 2.0, 3.4), (s * 0.8, 2.2), (s * 0.8, 3.2)], 1.6, 7)
        f.add_slot(1, [(s * 0.3, TOP), (s * 2.2, 5.4), (s * 2.4, 4.2), (s * 1.65, 3.45)], 1.85, 7)


def line_trident():
    f = Formation("line-trident", fm=1)
    f.train([(0, 0.6 + 0.8 * k, 1 if k else 3) for k in range(5)],
            lambda i, x, y: [(0, TOP), (0.5, 5.9), (-0.5, 4.6), (0, y + 0.5)], 0, 0.22, 6.5)
    side = [(-1.6, 0.9, 2), (-1.6, 1.75, 0), (-1.5, 2.6, 0), (-0.85, 3.1, 0)]
    f.pair(side, [(-2.2, TOP), (-2.3, 5.0), (-0.9, 3.6), (-0.8, 1.4), (-1.3, 0.0)], 0.5, 0.2, ms=7.5)


def line_checkerboard():
    f = Formation("line-checkerboard", fm=2)
    q = [e for k, e in enumerate(grid(5, 4, 0.98, 0.85, 3.7)) if (k // 5 + k % 5) % 2 == 0]
    for i, (x, y, ph) in enumerate(sorted(q, key=lambda e: (e[0] + e[1] * 1.01))):
        s = -1 if i % 2 == 0 else 1
        f.add_slot(1 if i % 2 else 0, [(s * 3.8, y + 1.6), (x, y)], 0.16 * i, 8, 0, et=1)


def line_flash_columns():
    f = Formation("line-flash-columns", fm=1)
    q = grid(5, 3, 0.95, 0.9, 3.6, lambda r, c: 2 if c % 2 == 0 else 0)
    for x, y, ph in q:
        c, r = round(x / 0.95), round((3.6 - y) / 0.9)
        f.add_slot(ph, [(x, TOP), (x, 0.2 if c % 2 == 0 else 0.9), (x * 1.08, 0.7 if c % 2 == 0 else 1.4), (x, y)],
                   0.35 * (c + 2) + 0.12 * r, 5.5, 1, et=1)


def line_flash_fan():
    f = Formation("line-flash-fan", fm=0)
    k = 0
    for r, n, ph in ((1.25, 5, 3), (2.25, 8, 0)):
        for j in range(n):
            a = math.radians(200 + 140 * j / (n - 1)) if n > 1 else 0
            x, y = r * 1.05 * math.cos(a), 3.75 + r * 1.2 * math.sin(a)
            f.add_slot(ph, [(0, TOP), (0, 3.7), (x * 0.45, 3.75 + r * 0.75 * math.sin(a)), (x, y)], 0.13 * k, 5, 1,
                       et=1)
            k += 1
    f.add_slot(1, [(0, TOP), (0, 3.7)], 0.13 * k + 0.2, 5, 0, et=1)


def line_twin_portals():
    f = Formation("line-twin-portals", fm=1)
    f.portal(-1.7, 0.9, 0.2, [(0.1, 0.22), (1.5, 0.22)]).portal(1.7, 0.9, 0.2, [(0.1, 0.22), (1.5, 0.22)])
    q = grid(6, 3, 0.84, 0.85, 3.7, lambda r, c: (0, 1, 2)[r])
    items = sorted(left(q), key=lambda e: (-e[1], -e[0]))
    for i, (x, y, ph) in enumerate(items):
        for s, ei in ((1, 0), (-1, 1)):
            p = [(-1.7, 0.9), (-0.6, 0.1), (-0.35, 1.2), (x * 0.7, y - 0.6), (x, y)]
            f.add_slot(ph, [(a * s, b) for a, b in p], 0, 6, et=2, ei=f"{ei}.{0 if i < 6 else 1}")


def line_portal_bloom():
    f = Formation("line-portal-bloom", fm=0)
    f.portal(0, 2.2, 0.1, [(0.1, 0.1), (1.0, 0.1)])
    for g, (r, n, off, ph) in enumerate(((1.95, 10, 18, 0), (1.0, 5, 90, 1))):
        for k in range(n):
            a = off + 360 / n * k
            p = [(0.0, 2.2)] + [(0 + r * u * math.cos(math.radians(a - 95 * (1 - u))),
                                 2.2 + r * 0.85 * u * math.sin(math.radians(a - 95 * (1 - u))))
                                for u in (0.3, 0.6, 0.85, 1)]
            f.add_slot(ph, p, 0, 4.5, et=2, ei=f"0.{g}")


def line_squadrons():
    f = Formation("line-squadrons", fm=1)
    spots = [(-1.5, 3.1), (1.5, 3.1), (-1.5, 1.3), (1.5, 1.3)]
    for j, (cx, cy) in enumerate(spots):
        s = -1 if cx < 0 else 1
        lead = [(-s * 1.2, TOP + 0.3), (-s * 1.9, 4.6), (-s * 0.9, 1.4 if j < 2 else 0.6),
                (s * 1.4, 0.3 if j < 2 else -0.6), (s * 2.0, 1.2 if j < 2 else 0.2)]
        for dx, dy, ph in ((0, -0.35, 2), (-0.55, 0.35, 0), (0.55, 0.35, 0)):
            f.add_slot(ph, [(x + dx * 0.85, y + dy) for x, y in lead] + [(cx + dx, cy + dy)],
                       0.55 * j + (0 if dx == 0 else 0.05), 7.5)


def line_carousel():
    f = Formation("line-carousel", fm=2)
    cy = 2.15
    for k in range(10):
        a = 180 + 36 * (10 - k) - 18
        f.add_slot(0, [(-1.0, TOP), (-2.1, 4.5)] + arc(0, cy, 1.95, 175, a, 70, 1.6), k * 0.15, 8.5)
    for k in range(5):
        a = 0 - 72 * (5 - k) + 18
        f.add_slot(1, [(1.2, TOP), (1.4, 4.6)] + arc(0, cy, 0.92, 10, a, 85, 0.8), 0.5 + k * 0.2, 6.5)


def line_pincer():
    f = Formation("line-pincer", fm=0)
    q = []
    for k in range(6):
        a = math.radians(115 + 130 * k / 5)
        q.append((-0.55 + 1.75 * math.cos(a), 2.1 + 1.75 * math.sin(a), 2 if k in (0, 5) else 0))
    f.pair(q[::-1], [(-SIDE, 5.4), (-1.9, 4.7), (0.1, 3.3), (0.3, 1.4), (-0.5, 0.1)], gap=0.17, ms=7.5, shift=0.08)
    f.add_slot(3, [(0, TOP), (0, 4.6), (0, 1.2), (0, 2.1)], 1.7, 6)


def line_zigzag():
    f = Formation("line-zigzag", fm=1)
    q = [(-2.25, 3.5), (-1.85, 2.75), (-1.45, 2.0), (-1.1, 1.25), (-0.7, 2.0), (-0.39, 2.75)]
    z = [(-2.3, TOP), (-2.25, 4.6), (-1.1, 1.0), (0.0, 3.5)]
    for i, (x, y) in enumerate(q[::-1]):
        pre = z[:3] if i < 2 else z[:2]
        f.add_slot(1 if i % 2 else 0, pre + [(x, y)], i * 0.2, 7)
        f.add_slot(1 if i % 2 else 0, mirror(pre + [(x, y)]), i * 0.2, 7)
    f.add_slot(3, [(0, TOP), (0, 5.4), (0, 2.7), (0, 3.5)], 1.3, 7)
    f.add_slot(2, [(0, TOP), (0, 4.6), (0, 0.3), (0, 1.2)], 0.8, 7)


def line_twin_rings():
    f = Formation("line-twin-rings", fm=0)
    n, r = 7, 0.95
    for k in range(n):
        p = [(0.6, TOP), (0.0, 4.6), (-0.35, 3.2)] + arc(-1.32, 2.4, r, 20, 20 - 360 / n * (n - 1 - k), 85)
        f.add_slot(1 if k % 2 else 0, p, k * 0.17, 7.5)
        f.add_slot(1 if k % 2 else 0, mirror(p), k * 0.17 + 0.08, 7.5)


def line_anchor():
    f = Formation("line-anchor", fm=1)
    bow = [(2.2 * math.cos(math.radians(a)), 2.95 + 1.55 * math.sin(math.radians(a)), 0)
           for a in (-176, -148, -120, -60, -32, -4)]
    l = [b for b in bow if b[0] < 0]
    f.pair(l[::-1], [(-0.4, TOP), (-0.8, 5.0), (-0.5, 3.0), (-0.6, 0.8)], 0, 0.2, ms=7)
    f.train([(0, 0.55, 3), (0, 1.35, 1), (0, 2.15, 1), (0, 2.95, 1), (0, 3.75, 2)],
            lambda i, x, y: [(0, TOP), (0, 5.2), (0, y + 0.9), (0, max(-0.6, y - 1.1))], 0.9, 0.16, 8)


def line_pyramid():
    f = Formation("line-pyramid", fm=1)
    for r, n in enumerate((5, 4, 3, 2, 1)):
        for c in range(n):
            x, y = (c - (n - 1) / 2) * 0.92, 3.75 - r * 0.75
            s = -1 if r % 2 == 0 else 1
            k = c if s > 0 else n - 1 - c
            lead = [(s * SIDE, y - 0.9), (s * 1.9, y - 1.2), (-s * 0.2, y - 0.6 + 0.2), (x - s * 0.5, y + 0.75)]
            f.add_slot(3 if n == 1 else (1 if r % 2 else 0), lead + [(x, y)], 0.5 * r + 0.17 * k, 6.5)


def line_tower():
    f = Formation("line-tower", fm=1)
    q = grid(3, 5, 0.9, 0.78, 3.8, lambda r, c: 2 if c == 1 else 0)
    for s, items in ((-1, [e for e in q if e[0] < 0]), (1, [e for e in q if e[0] > 0])):
        f.train(items, [(s * 2.3, TOP), (s * 2.3, 4.0), (s * 2.1, 1.2), (s * 0.9, -0.2)], 0, 0.22, 7)
    f.train([e for e in q if e[0] == 0], [(0, TOP), (0, 5.6)], 1.3, 0.2, 5.5)


def line_gate():
    f = Formation("line-gate", fm=1)
    q = [(-2.0, 3.6, 0), (-1.15, 3.6, 0), (-2.0, 2.75, 0), (-1.15, 2.75, 1), (-2.0, 1.9, 0), (-1.15, 1.9, 1),
         (-2.0, 1.05, 2)]
    f.pair(q, [(-0.5, TOP), (-0.5, 4.4), (-0.5, 1.6), (-1.0, 0.2), (-2.2, 0.1), (-2.55, 1.3)], 0, 0.17, ms=8)
    f.add_slot(3, [(0, TOP), (0, 5.6), (0, 3.1), (0, 3.7)], 1.9, 5)


def line_honeycomb():
    f = Formation("line-honeycomb", fm=2)
    rows = [(4, 3.7), (5, 2.98), (4, 2.26), (5, 1.54)]
    i = 0
    for r, (n, y) in enumerate(rows):
        for c in range(n):
            x = (c - (n - 1) / 2) * 0.96
            w = abs(c - (n - 1) / 2)
            s = -1 if x < 0 or (x == 0 and r % 2) else 1
            f.add_slot((0, 1, 0, 2)[r], [(s * 2.0, TOP), (s * 2.4, 5.2), (s * 1.9, 3.0 - 0.3 * r),
                                         (x * 0.5 + s * 0.3, 0.5), (x, y)], 0.42 * r + 0.14 * w, 7.5)


def line_waterfall():
    f = Formation("line-waterfall", fm=1)
    q = []
    for r in range(3):
        for c in range(5):
            q.append(((c - 2) * 0.98, 3.6 - r * 0.85 - 0.0, r))
    for x, y, ph in q:
        c, r = round(x / 0.98) + 2, ph
        f.add_slot(ph, [(-SIDE - 0.2, 5.3), (-1.9, 4.9), (x - 0.6, 4.75), (x + 0.1, 3.7), (x, y - 0.7), (x, y)],
                   0.32 * (4 - c) + 0.13 * (2 - r), 7.5)


def line_comet():
    f = Formation("line-comet", fm=1)
    q = [(0, 0.8, 3), (-0.75, 1.3, 1), (0.75, 1.3, 1), (0, 1.75, 1), (-1.15, 2.15, 0), (1.15, 2.15, 0),
         (-0.42, 2.55, 0), (0.42, 2.55, 0),
         (-1.5, 3.0, 0), (1.5, 3.0, 0), (-0.8, 3.4, 0), (0.8, 3.4, 0), (0, 3.5, 0), (-1.85, 3.85, 2), (1.85, 3.85, 2)]
    lead = [(-0.8, 7.6), (-0.95, 4.2), (-0.3, 0.4), (0.7, -0.5), (0.85, 0.5), (0, 0.8)]
    for x, y, ph in q:
        f.add_slot(ph, [(a + x * 0.92, b + (y - 0.8)) for a, b in lead[:-1]] + [(x, y)], 0.0, 6.0)


def line_windmill():
    f = Formation("line-windmill", fm=0, it=True)
    f.obstacle(0, 1.1, [node(0, 0, 0, "Barrier", arms=2, al=1.45, sa=20, rs=45, ad=1)])
    rain_down(f, picture("001.100 001.100 00...00 0.....0"))


def line_twin_windmills():
    f = Formation("line-twin-windmills", it=True)
    for s in (-1, 1):
        f.obstacle(s * 1.45, 0.3, [node(0, 0, 0, "Barrier", arms=2, al=0.95, sa=45 * s, rs=55 * s, ad=1)])
    rain_down(f, picture("1111111 0000000 0002000 ..000.."))


def line_laser_fence():
    f = Formation("line-laser-fence", fm=1, it=True)
    f.obstacle(0, 0.3, [node(k, x, 0, "Barrier", ad=1, move=([1, 0], 3.6, 1.2)) for k, x in enumerate((-2.5, -1.1))],
               ["0.1"])
    q = grid(5, 3, 0.95, 0.85, 3.7, lambda r, c: r % 2)
    for x, y, ph in q:
        c, r = round(x / 0.95), round((3.7 - y) / 0.85)
        f.add_slot(ph, [(x * 0.3, TOP), (x * 1.2, 5.6), (x * 1.2, 3.8), (x * 0.7, y - 0.6), (x, y)],
                   0.2 * r + 0.12 * abs(c), 6.5)


def line_storm_eye():
    """One placeholder in the middle for the spawner of an asteroid shower."""
    f = Formation("line-storm-eye", it=True)
    f.add_slot(0, [(0, 9)], 0, 5, 0)


# ---------------------------------------------------------------- 4: elites and their escorts

def elite_champion():
    f = Formation("elite-champion", 4, fm=1)
    f.add_slot(4, [(0, TOP), (-1.8, 5.0), (-1.2, 1.2), (1.0, 1.4), (0, 2.9)], 0, 5.5)
    ring = [(1.75 * math.cos(math.radians(a)), 2.5 + 1.5 * math.sin(math.radians(a)), 0)
            for a in (180, 216, 252, 288, 324, 360)]
    f.pair([r for r in ring if r[0] < 0][::-1], [(-SIDE, 4.0), (-1.6, 4.4), (-2.4, 2.2), (-1.4, 0.2)], 1.0, 0.22, ms=7)


def elite_twins():
    f = Formation("elite-twins", 4, fm=0)
    f.pair([(-1.4, 3.1, 4)], [(1.6, TOP), (1.9, 5.0), (0.5, 2.0), (-1.6, 1.4)], 0, 0.2, shift=0.45, ms=6)
    f.train([(x * 0.92, 1.35 + (0.25 if x in (-2, 2) else 0), 0) for x in (2, 1, 0, -1, -2)],
            [(-SIDE, 0.4), (-1.6, -0.2), (1.2, 0.2), (2.3, 0.9)], 1.2, 0.2, 7)


def elite_triad():
    f = Formation("elite-triad", 4, fm=0)
    f.add_slot(4, [(0, TOP), (0, 4.8), (0, 0.8), (0, 1.9)], 0, 6)
    f.pair([(-1.75, 3.2, 5)], [(-SIDE, 1.0), (-1.9, 0.7), (-0.9, 2.4)], 0.5, 0.2, ms=6)
    f.pair([(-0.8, 3.6, 1), (-1.6, 1.6, 0)], [(-1.2, TOP), (-2.4, 4.6), (-2.4, 1.6), (-1.3, 0.4)], 1.1, 0.3, ms=7)


def elite_rear_guard():
    f = Formation("elite-rear-guard", 4, fm=1)
    q = grid(5, 2, 0.95, 0.85, 2.0, lambda r, c: 1 if r else 0)
    lead = [(-SIDE, 2.6), (-1.7, 2.7), (-0.6, 0.8), (-1.5, -0.3)]
    f.pair([e for e in q if e[0] < 0], lead, 0, 0.2, ms=7)
    f.train(middle(q), [(0, TOP), (0.4, 5.2), (-0.3, 2.6), (0, 0.2)], 0.4, 0.25, 7)
    f.pair([(-1.15, 3.4, 4)], [(-1.15, TOP), (-2.0, 5.6), (-1.9, 4.2)], 1.5, 0.2, ms=5)


def elite_wedge():
    f = Formation("elite-wedge", 4, fm=1)
    off = [(0, 1.1, 4), (-1.35, 2.0, 0), (1.35, 2.0, 0), (-2.0, 2.8, 0), (2.0, 2.8, 0), (-0.6, 2.5, 1), (0.6, 2.5, 1),
           (0, 3.4, 1), (-1.2, 3.4, 1), (1.2, 3.4, 1)]
    lead = [(-0.7, 8.0), (-0.7, 4.6), (0.2, 0.6), (0.75, 0.0), (0.6, 1.0)]
    for x, y, ph in off:
        f.add_slot(ph, [(a + x * 0.9, b + (y - 1.1)) for a, b in lead] + [(x, y)], 0, 5.5)


def elite_ambush():
    f = Formation("elite-ambush", 4, fm=0)
    f.add_slot(5, [(-3.9, 5.0), (-1.6, 3.0)], 0, 6, 0, et=1)
    f.add_slot(5, [(3.9, 5.0), (1.6, 3.0)], 0.5, 6, 0, et=1)
    f.add_slot(4, [(0, TOP), (0, 1.0), (0, 1.7)], 1.1, 4, 1, et=1)
    for i, (x, y) in enumerate([(-0.55, 3.6), (0.55, 3.6), (-1.5, 1.3), (1.5, 1.3), (-2.3, 1.8), (2.3, 1.8)]):
        f.add_slot(0, [(math.copysign(3.9, x), 6.5), (x, y)], 1.7 + 0.15 * i, 6, 0, et=1)


def elite_portal_court():
    f = Formation("elite-portal-court", 4, fm=0)
    f.portal(0, 3.0, 0.1, [(0.1, 0.5), (1.1, 0.14)])
    f.add_slot(4, [(0, 3.0), (0.8, 2.0), (0, 1.5), (0, 2.6)], 0, 3.5, et=2, ei="0.0")
    for k in range(8):
        a = 0 + 360 / 8 * k + 22.5
        x, y = 2.0 * math.cos(math.radians(a)), 2.3 + 1.55 * math.sin(math.radians(a))
        p = [(0.0, 3.0)] + [(2.0 * u * math.cos(math.radians(a + 80 * (1 - u))),
                             2.3 + 1.55 * u * math.sin(math.radians(a + 80 * (1 - u)))) for u in (0.45, 0.75, 1)]
        f.add_slot(0 if k % 2 else 1, p, 0, 5, et=2, ei="0.1")


def elite_high_towers():
    f = Formation("elite-high-towers", 4, fm=0)
    f.pair([(-1.8, 3.3, 4)], [(-2.6, TOP), (-2.3, 5.6), (-1.2, 3.9)], 0, 0.2, ms=5)
    d = [(-1.8, 2.2, 0), (-1.2, 1.55, 0), (-0.6, 0.9, 0)]
    f.pair(d[::-1], [(0.6, TOP), (0.5, 4.8), (-0.4, 3.2), (0.5, 1.6), (0.3, 0.3)], 0.6, 0.22, shift=0.11, ms=7)
    f.train([(0, 3.4, 1), (0, 2.5, 1)], [(0, TOP), (0, 5.2), (0, 1.6)], 1.8, 0.25, 6)


def elite_four_corners():
    f = Formation("elite-four-corners", 4, fm=0)
    for i, (s, y) in enumerate(((-1, 3.4), (1, 3.4), (1, 1.4), (-1, 1.4))):
        f.add_slot(5 if y > 2 else 6, [(-s * 0.8, TOP), (-s * 2.2, 4.7), (-s * 1.2, 2.4),
                                       (s * 0.6, 1.2 if y > 2 else 0.6), (s * 1.9, y - 0.7 if y > 2 else y + 0.6),
                                       (s * 1.85, y)], 0.35 * i, 7)
    for k in range(6):
        a = 90 + 60 * k
        f.add_slot(0, [(0, TOP), (0, 4.6)] + arc(0, 2.4, 0.9, 90, 90 + 60 * (6 - k) - 0, 75), 1.2 + 0.16 * k, 6.5)


def elite_procession():
    f = Formation("elite-procession", 4, fm=1)
    s = [(-2.0, 3.3, 5), (0, 3.3, 4), (2.0, 3.3, 6)]
    wave = [(-SIDE - 0.3, 1.2), (-2.0, 1.9), (-0.6, 0.7), (0.9, 1.7), (2.2, 1.9)]
    f.train([s[2], s[1], s[0]], lambda i, x, y: wave[:5 - i] if i < 2 else wave[:3], 0, 0.55, 5.5)
    f.train([((c - 2) * 0.95, 1.5 - 0.12 * abs(c - 2), 0) for c in (0, 1, 2, 3, 4)],
            [(SIDE, 0.2), (1.6, -0.3), (-0.6, 0.2), (-2.2, 0.3)], 1.5, 0.2, 7)


def elite_lantern():
    f = Formation("elite-lantern", 4, fm=1)
    f.add_slot(4, [(0, TOP), (0, 5.2), (0, 1.6), (0, 2.3)], 0.9, 5.5)
    shell = [(-0.65, 3.7, 1), (-1.4, 3.05, 0), (-1.55, 2.2, 0), (-1.4, 1.35, 0), (-0.65, 0.75, 1)]
    f.pair(shell[::-1], [(-0.6, TOP), (-2.0, 5.2), (-2.4, 2.8), (-1.9, 0.5), (-0.6, -0.2)] [:5], 0, 0.2, ms=7.5)


# ---------------------------------------------------------------- 0, 4, 6 and 8: large formations, drawn as pictures

def picture(text):
    """Slots from rows of placeholder digits, top row first; `s` is a Stalker and a dot is a gap. Up to seven columns
    and five rows. An elite needs gaps above, below and beside it."""
    rows = text.split()
    cells = grid(len(rows[0]), len(rows), 0.74, 0.76, 3.6, lambda r, c: rows[r][c].replace("s", "35"))
    return [q for q in cells if q[2] != "."]


def rain_down(f, items):
    """Row by row from above, the lowest first, with a dip."""
    for x, y, ph in items:
        f.add_slot(ph, [(x, TOP), (x, y + 1.5), (x, y - 0.6), (x, y)], 0.35 * (y - items[-1][1]) + 0.12 * abs(x), 7.5)


def from_both_sides(lead):
    """Two mirrored trains, while the middle column drops in from above."""
    def enter(f, items):
        half = sorted(left(items), key=lambda e: (-e[1], -e[0]))
        f.pair(half, lead, gap=0.115, ms=9.5)
        f.train(middle(items)[::-1], [(0, TOP)], 0.9, 0.15, 7)
    return enter


def weave_in(f, items):
    """Each row slides in from one side, the next from the other."""
    for x, y, ph in items:
        row = round((3.6 - y) / 0.76)
        s = 1 if row % 2 else -1
        f.add_slot(ph, [(s * SIDE, y + 0.9), ((s * SIDE + x) / 2, y - 0.2), (x, y)], 0.25 * row + 0.15 * (2.3 + s * x),
                   6.5)


def fan_out(f, items):
    """One stream down the middle that fans out to the slots, the outermost first."""
    for k, (x, y, ph) in enumerate(sorted(items, key=lambda e: (-abs(e[0]), -e[1], e[0]))):
        f.add_slot(ph, [(x * 0.15, TOP), (x * 0.2, 3.5), (x * 0.55, y - 1.0), (x, y)], 0.05 * k, 9.5)


def zip_across(f, items):
    """Column by column from left to right, each on a diagonal."""
    for x, y, ph in items:
        f.add_slot(ph, [(x - 2.5, TOP + y - items[-1][1]), (x - 0.5, y + 0.8), (x, y)], 0.22 * (x + 2.3), 7.5)


HOOK = from_both_sides([(-0.6, TOP), (-0.6, 4.4), (-0.7, 1.8), (-1.5, 0.5), (-2.4, 1.2)])
SWEEP = from_both_sides([(-SIDE, -0.6), (-1.8, -0.4), (-0.6, 0.3)])
PICTURES = {
    "phalanx": ("1111111 0000000 .00200.", rain_down),
    "bat": ("1.....1 10.2.01 0001000 .00000. ...0...", HOOK),
    "fortress": ("1.1.1.1 0000000 00.2.00 00...00", weave_in),
    "skull": (".00000. 0210120 0000000 .0.0.0.", SWEEP),
    "shield": ("1002001 1000001 .00100. ..000.. ...0...", rain_down),
    "lattice": ("1.1.1.1 .0.0.0. 0.020.0 .0.0.0. 0.0.0.0", weave_in),
    "jaws": ("0112110 0000000 00...00 0.....0", HOOK),
    "goblet": ("1000001 .00200. ..010.. ..000.. .00000.", SWEEP),
    "armada": ("1112111 0000000 0000000 .00000.", weave_in),
    "hive": (".11111. 0002000 0020200 0000000 ..000..", rain_down),
    "mask": ("11...11 0012100 0000000 .00000. .0.0.0.", fan_out),
    "rampart": ("1111111 0000000 0020200 0000000", zip_across),
    "moth": ("11.2.11 0001000 .00000. 0000000 00...00", HOOK),
    "anvil": ("1111111 0002000 .00000. ..000.. .00000.", weave_in),
    "crab": ("1.....1 1002001 0000000 0000000 0.0.0.0", SWEEP),
    "temple": ("..121.. .11111. 0000000 0.0.0.0 0000000", zip_across),
    "eye": (".11111. 00...00 00.2.00 0000000 .00000.", fan_out),
    "portcullis": ("1111111 0202020 0000000 0.0.0.0 0.0.0.0", rain_down),
    "manta": ("..121.. 1100011 0000000 0000000 0..0..0", SWEEP),
    "scarab": ("1.121.1 0000000 .00200. 0000000 0.000.0", fan_out),
    "wave-crest": ("11...11 0011100 0002000 0000000 ..000..", zip_across),
    "dreadnought": (".11211. 1000001 0002000 0000000 ..000..", HOOK),
    "labyrinth": ("1111111 00.2.00 0000000 0.000.0 000.000", weave_in),
    "monolith": (".11111. 1002001 0000000 .00000. .00000.", rain_down),
    "phoenix": ("11.2.11 0011100 0000000 .00000. 000.000", fan_out),
    "legion": ("1112111 0000000 0000000 0000000 .0...0.", zip_across),
    # Placeholder 3 has room for a gun rock or a mine.
    "battery": ("1.111.1 .3.0.3. 0.000.0 0000000 0000000", rain_down),
    "broadside": (".11111. 3.000.3 .00000. 0000000 0000000", zip_across),
    "booby-trap": ("1111111 0000000 0000000 0.0.0.0 .3.3.3.", weave_in),
}
ELITE_PICTURES = {
    "citadel": ("111.111 10.4.01 000.000 .00000.", rain_down),
    "two-kings": ("1.111.1 .4.0.4. 0.000.0 0000000", zip_across),
    "vanguard": ("1111111 0000000 0.000.0 .4.0.4.", weave_in),
    "spearhead": ("1111111 .00000. 000.000 .0.4.0.", fan_out),
    "bastions": ("1.111.1 .4.0.4. 0.0.0.0 00.5.00 .00.00.", rain_down),
    "bodyguards": ("111.111 00.4.00 0.0.0.0 .5.0.5. ..000..", zip_across),
    "flanks": (".11111. 4.000.4 .00000. 0000000", fan_out),
    "council": ("1.1.1.1 .5.4.5. 0.0.0.0 0000000 .00000.", rain_down),
    "keep": ("111.111 00.4.00 000.000 00.5.00 000.000", weave_in),
    "watchtower": ("1.11111 .4.0000 0.00000 0000000", weave_in),
    "redoubt": (".11.11. 5..4..5 .00.00. 0000000 .00000.", zip_across),
    "sanctum": ("111.111 00.4.00 000.000 0000000 .00000.", fan_out),
    "garrison": ("1.1.1.1 .5.4.5. 0.0.0.0 0000000 0000000", rain_down),
    "palace": ("1.111.1 .4.0.4. 0.000.0 0000000 0000000", weave_in),
    "tribunal": ("1.1.1.1 .5.4.6. 0.0.0.0 0000000 000.000", zip_across),
}
HUNT_PICTURES = {
    "nest": ("s.s.s.s 1111111 0000000", rain_down),
    "kennel": ("1s111s1 000s000 0000000 ..000..", fan_out),
    "beaters": ("s11111s 0s000s0 0000000 0000000", weave_in),
}
# Three flights that arrive one after another. The first attacks while the others are still coming.
RELAYS = {
    "onslaught": ("....... ....... 0000000", "....... 1000001 ....... .00000.", "1122211"),
    "pincers": ("00...00 00...00", "....... ....... 10...01 10...01", "..121.. ..000.. ..000.."),
    "avalanche": ("....... ....... ....... 0.0.0.0 .0.0.0.", "....... .00000. 1.010.1", "1002001 0.....0"),
    "breakers": ("....... ....... ....... 0000000 .00000.", "....... 0000000 .0.0.0.", "1112111"),
    "siege": ("1.....1 00...00 00...00 00...00", "....... ....... ..000.. ..000.. .00000.", ".11211. ..000.."),
    "crescendo": ("....... ....... ....... 0000000", "....... ....... 0000000 ....... ..0.0..", "1112111 0000000"),
    "heralds": ("....... ....... ....... 0000000 .00000.", "....... .4...4. ...0...", "1.111.1 ...0... 0.0.0.0"),
    "coronation": ("0.....0 00...00 00...00", "....... ....... ....... .00000. .00000.", ".11.11. ...4... ..1.1.."),
}


def pictures():
    for prefix, wave_type, table in (("line-", 0, PICTURES), ("elite-", 4, ELITE_PICTURES),
                                     ("hunt-", 6, HUNT_PICTURES)):
        for name, (text, enter) in table.items():
            enter(Formation(prefix + name, wave_type), picture(text))
    for name, stages in RELAYS.items():
        f = Formation("show-" + name, 8)
        for k, (text, enter) in enumerate(zip(stages, (weave_in, HOOK, rain_down))):
            first = len(f.d["el"])
            enter(f, picture(text))
            for s in f.d["el"][first:]:
                s["sd"] += 2.8 * k


# ---------------------------------------------------------------- 1: free flight

def free_flyby():
    f = Formation("free-flyby", 1, ft=1)
    for j in range(3):
        s = -1 if j % 2 == 0 else 1
        y = 3.2 - 1.1 * j
        p = [(s * SIDE, y), (s * 1.9, y + 0.9), (s * 0.6, y - 0.7), (-s * 0.6, y + 0.7), (-s * 1.9, y - 0.9),
             (-s * (SIDE + 0.2), y)]
        for k in range(6):
            f.add_slot(j, p, 1.6 * j + 0.26 * k, 4.2)


def free_crossfire():
    f = Formation("free-crossfire", 1, ft=1)
    p = [(-2.2, TOP), (-2.2, 5.0), (-1.2, 2.6), (0.9, 1.0), (2.2, 2.4), (1.2, 4.2), (-0.9, 3.0), (-2.2, 0.8),
         (-SIDE - 0.3, -0.4)]
    for k in range(8):
        f.add_slot(0, p, 0.3 * k, 5)
        f.add_slot(1, mirror(p), 0.3 * k + 0.15, 5)


def free_loop_the_loop():
    f = Formation("free-loop-the-loop", 1, lo=1, ft=1)
    p = [(-SIDE, 2.0), (-1.4, 1.3)] + arc(0, 2.5, 1.2, -90, 250, 85) + [(1.6, 1.3), (SIDE, 2.2)]
    for k in range(10):
        f.add_slot(2 if k == 0 else 0, p[:9] if len(p) > 9 else p, 0.22 * k, 5.5)


def free_ribbons():
    f = Formation("free-ribbons", 1, lo=1, ft=1)
    p = [(-1.6, TOP), (-2.0, 5.4), (0.2, 4.0), (-2.0, 2.6), (0.2, 1.2), (-1.9, 0.0), (-SIDE, -0.9)]
    for k in range(7):
        f.add_slot(1 if k % 3 == 0 else 0, p, 0.27 * k, 5.0)
        f.add_slot(1 if k % 3 == 0 else 0, mirror(p), 0.27 * k + 1.1, 5.0)


def free_carousel():
    f = Formation("free-carousel", 1, ft=1)
    circle(f, arc(0, 2.3, 2.0, 90, 450, 60, 1.35), 10, (0, 1), 4.0)


def circle(f, ring, count, phs, speed=3.2):
    """Enemies that drop onto a closed path one after another, and end up evenly spaced on it."""
    lap = length(catmull(ring))
    for k in range(count):
        f.add_slot(phs[k % len(phs)], [(ring[0][0], TOP)] + ring, k * lap / speed / count, speed, et=3)


def free_wheels():
    f = Formation("free-wheels", 1, ft=1)
    circle(f, arc(0, 2.0, 2.1, 90, 450, 60, 1.6), 16, (0,), 4)
    circle(f, arc(0, 2.0, 1.15, 90, -270, 60, 0.8), 9, (1,))


def free_whirlpools():
    f = Formation("free-whirlpools", 1, ft=1)
    ring = arc(-1.2, 1.9, 0.85, 90, 450, 60, 1.7)
    circle(f, ring, 11, (0,))
    circle(f, mirror(ring), 11, (1,))


def free_conveyors():
    f = Formation("free-conveyors", 1, ft=1)
    circle(f, arc(0, 3.0, 2.1, 90, 450, 60, 0.55), 12, (1,))
    circle(f, arc(0, 1.1, 2.1, 90, -270, 60, 0.55), 12, (0,))


def free_stampede():
    f = Formation("free-stampede", 1, ft=1)
    for j in range(4):
        s, y = (-1) ** j, 3.4 - 0.85 * j
        p = [(s * SIDE, y), (s * 1.6, y + 0.3), (0, y - 0.3), (-s * 1.6, y + 0.3), (-s * (SIDE + 0.2), y)]
        for k in range(7):
            f.add_slot(j % 2, p, 0.2 * j + 0.5 * k, 1.6)


def free_infinity():
    f = Formation("free-infinity", 1, ft=1)
    eight = [(0, 2.3), (1.3, 3.2), (2.2, 2.3), (1.3, 1.4), (0, 2.3), (-1.3, 3.2), (-2.2, 2.3), (-1.3, 1.4), (0, 2.3)]
    lap = length(catmull(eight))
    n = 11
    for k in range(n):
        f.add_slot(1 if k % 3 == 0 else 0, [(-1.4, TOP)] + eight, k * lap / 4.2 / n, 4.2, et=3)


def free_serpent():
    f = Formation("free-serpent", 1, lo=1, ft=1)
    p = [(-2.0, TOP), (-1.9, 4.2), (1.9, 3.7), (2.1, 2.4), (-1.9, 2.0), (-2.1, 0.7), (1.6, 0.2), (SIDE + 0.2, 0.6)]
    for k in range(14):
        f.add_slot(3 if k == 0 else (1 if k % 4 == 0 else 0), p, 0.2 * k, 5)


def free_rosette():
    f = Formation("free-rosette", 1, ft=1)
    for j, (s, sd) in enumerate(((-1, 0.0), (1, 0.0))):
        p = [(s * 0.4, TOP), (s * 0.4, 4.0), (s * 2.2, 3.6), (s * 1.2, 2.1), (s * -1.6, 0.9), (s * -2.2, 2.6),
             (s * -0.3, 2.3), (s * 1.7, 0.4), (s * (SIDE + 0.2), -0.6)]
        for k in range(7):
            f.add_slot(j, p, sd + 0.32 * k + 0.16 * j, 5)


def free_swallows():
    f = Formation("free-swallows", 1, ft=1)
    for j in range(4):
        s = -1 if j % 2 == 0 else 1
        p = [(s * 1.4, TOP + 0.4), (s * 2.0, 4.6), (s * 0.8, 1.6), (-s * 0.8, 0.6), (-s * 1.8, 2.2), (-s * 1.6, 4.6),
             (-s * 0.9, TOP + 0.6)]
        for dx, dy, ph in ((0, -0.45, 2), (-0.6, 0.1, 0), (0.6, 0.1, 0), (0, 0.5, 1)):
            f.add_slot(ph, [(x + dx * 0.9, y + dy) for x, y in p], 1.5 * j, 5.2)


# ---------------------------------------------------------------- 2 and 3: bosses and minibosses

def bosses():
    Formation("boss-descent", 2).add_slot(0, [(0, 9.0), (0, 6.0), (0, 0.9), (0, BOSS_Y)], 0, 2.8)
    # Starts higher, which delays the arrival by 1 s: for a boss whose first shots come too soon after the warning.
    Formation("boss-late-descent", 2, it=True).add_slot(0, [(0, 11.8), (0, 6.0), (0, 0.9), (0, BOSS_Y)], 0, 2.8)
    Formation("boss-sweep", 2).add_slot(0, [(-2.0, 9.0), (-1.6, 4.0), (0.9, 1.6), (1.0, 2.4), (0, BOSS_Y)], 0, 3.2)
    Formation("boss-coil", 2).add_slot(0, [(0.6, 9.0), (1.4, 4.4), (0.2, 1.0), (-1.2, 2.0), (0, BOSS_Y)], 0, 3.4)
    Formation("mini-plunge", 3).add_slot(0, [(0, 8.6), (0, 5.2), (0, 1.4), (0, 2.1)], 0, 4.5)
    Formation("mini-swoop", 3).add_slot(0, [(-4.6, 4.4), (-1.6, 2.2), (1.3, 1.7), (1.2, 3.3), (0, 2.1)], 0, 4.5)
    Formation("mini-corkscrew", 3).add_slot(
        0, [(1.4, 8.6), (1.4, 5.2), (-1.1, 3.8), (-1.0, 1.8), (0.9, 1.7), (0, 2.1)], 0, 5.0)
    Formation("mini-high", 3, it=True).add_slot(0, [(-1.4, 8.6), (-1.2, 4.6), (0.6, 1.6), (0.9, 2.5), (0, 2.4)], 0, 4.5)
    f = Formation("mini-escort", 3, it=True)
    f.add_slot(0, [(0, 8.6), (0, 5.2), (0, 1.6), (0, 2.4)], 0, 4.0)
    f.pair([(-2.15, 3.3, 5)], [(-SIDE, 0.6), (-1.9, 0.4), (-1.2, 1.6)], 0.9, 0.2, ms=5.5)
    f = Formation("mini-honour-guard", 3, it=True)
    f.add_slot(0, [(0, 8.6), (0, 5.2), (0, 1.6), (0, 2.4)], 0, 4.0)
    f.pair([(-2.2, 3.4, 5), (-1.9, 1.3, 6)], [(1.4, TOP), (1.8, 5.4), (0.4, 1.6), (-1.6, 0.4)], 0.8, 0.4, shift=0.2,
           ms=6.5)


# ---------------------------------------------------------------- 5: drifting rocks

def rocks():
    def fall(x, bend=0.0, x2=None):
        e = x if x2 is None else x2
        return [(x, TOP), (x + (e - x) * 0.3 + bend, 3.0), (x + (e - x) * 0.65 - bend, -1.4), (e, -TOP - 0.2)]
    f = Formation("rock-rain", 5)
    xs = [-1.9, 0.6, 2.1, -0.7, 1.4, -2.3, 0.1, 2.3, -1.3, 0.9, -0.2, -2.0, 1.8, -0.9, 2.2, 0.4]
    for i, x in enumerate(xs):
        f.add_slot((12, 13, 11, 13)[i % 4], fall(x, 0.25 if i % 2 else -0.25), 0.42 * i, (3.4, 4.2, 2.8, 4.2)[i % 4])
    f = Formation("rock-slalom", 5)
    for j, gap in enumerate((-1.5, 1.5, -0.6, 1.0)):
        for k, x in enumerate((-2.35, -1.45, -0.5, 0.5, 1.45, 2.35)):
            if abs(x - gap) > 0.95:
                f.add_slot(12 if k % 2 else 13, [(x, TOP), (x, 2.5), (x, -2.5), (x, -TOP - 0.2)], 2.0 * j, 3.3)
    f = Formation("rock-diagonals", 5)
    for j in range(3):
        s = -1 if j % 2 == 0 else 1
        for k in range(6):
            if k in (2 + j % 2, 3 + j % 2):   # the lane
                continue
            x = s * (2.3 - 0.85 * k)
            f.add_slot(12 if k % 3 else 11, fall(x, 0, x + s * -0.5), 2.1 * j + 0.26 * k, 3.6)
    f = Formation("rock-crossfire", 5)
    for k in range(8):
        for s in (-1, 1):
            y = 5.2 - 0.25 * k
            f.add_slot((13, 12)[k % 2], [(s * SIDE, y), (s * 1.3, y - 2.2), (-s * 1.1, y - 5.0),
                                         (-s * (SIDE + 0.2), y - 8.2)], 0.75 * k + (0.37 if s > 0 else 0), 4.0)
    f = Formation("rock-funnel", 5)
    for k in range(7):
        for s in (-1, 1):
            f.add_slot((12, 13)[k % 2], [(s * 2.4, TOP), (s * 2.3, 3.6), (s * (0.75 + 0.0), 0.2), (s * 1.0, -3.4),
                                         (s * 2.2, -TOP - 0.2)], 0.55 * k, 3.6)
    f.add_slot(11, [(0, TOP), (0, 2.6), (0, -2.2), (0, -TOP - 0.4)], 4.4, 3.0)
    f = Formation("rock-pearls", 5)
    p = [(-1.8, TOP), (1.9, 4.4), (-1.9, 1.6), (1.9, -1.2), (-1.8, -4.0), (0.4, -TOP - 0.3)]
    for k in range(14):
        f.add_slot(11 if k % 5 == 0 else 13, p if k < 14 else mirror(p), 0.42 * k, 4.4)
    f = Formation("rock-giants", 5)
    for k, x in enumerate((0, -1.8, 1.8, -0.8, 0.9, 0)):
        f.add_slot(11, fall(x, 0.1), 1.25 * k, 2.7)
        f.add_slot(13, fall(-x * 0.6 + (0.9 if k % 2 else -0.9), -0.2), 1.25 * k + 0.6, 4.4)


# ---------------------------------------------------------------- 6: hunters

def hunters():
    f = Formation("hunt-pack", 6)
    for i, (x, y) in enumerate(((0, 3.6), (-0.95, 3.3), (0.95, 3.3), (-1.85, 2.8), (1.85, 2.8))):
        s = -1 if x <= 0 else 1
        f.add_slot(35, [(s * 0.8, TOP), (s * 2.2, 5.0), (s * 2.3, 2.4), (x * 0.7, 1.6), (x, y)], 0.3 * i, 7)
    f = Formation("hunt-spokes", 6, fm=1)
    for k in range(6):
        a = math.radians(90 + 60 * k)
        x, y = 1.5 * math.cos(a), 2.4 + 1.2 * math.sin(a)
        f.add_slot((35, 36)[k % 2], [(0, TOP), (0, 4.7)] + arc(0, 2.4, 1.5, 90, 90 + 60 * k if k else 450, 70, 1.2),
                   0.27 * (6 - k if k else 0), 7)
    f.add_slot(0, [(0, TOP), (0, 5), (0, 1.9), (0, 2.4)], 1.8, 6)
    f = Formation("hunt-behind-the-wall", 6)
    q = grid(5, 1, 0.98, 0.85, 1.5)
    f.train(q, [(SIDE, 0.3), (1.4, -0.2), (-0.8, 0.4), (-2.3, 0.9)], 0, 0.2, 7)
    f.pair([(-0.6, 3.5, 35), (-1.5, 3.2, 36), (-2.2, 2.6, 37)], [(-0.5, TOP), (-2.3, 5.6), (-2.4, 3.4), (-1.2, 2.5)],
           0.9, 0.25, ms=7)
    f = Formation("hunt-flash", 6)
    for i, (x, y) in enumerate(((-2.0, 3.5), (2.0, 3.5), (-1.0, 2.4), (1.0, 2.4), (0, 3.5), (-2.0, 1.4), (2.0, 1.4))):
        f.add_slot((35, 36, 37)[i % 3], [(math.copysign(3.9, x) if x else 0, 7.4 if x == 0 else y + 1.8), (x, y)],
                   0.3 * i, 6, 0, et=1)


# ---------------------------------------------------------------- 7: fields that scroll down the screen

def sink(x):
    """Moves quickly to the edge of the screen, so that the screen doesn't stay empty for long."""
    return [(x, TOP), (x, 5.3)]


def falls():
    f = Formation("fall-minefield", 7, ft=2, sp=[0.1, 4.5])
    for i, (x, t) in enumerate(((-1.7, 0), (1.3, 0.6), (-0.2, 1.5), (2.1, 2.2), (-2.2, 2.5), (0.9, 3.4), (-1.1, 3.9))):
        for c in (0, 1):
            f.add_slot(1 if i % 3 == 2 else 0, sink(x * (1 if c == 0 else -1)), t, 3.5, 0, fs=1.9, spi=c)
    f = Formation("fall-drifting-rows", 7, ft=2, sp=[0.1, 3.2, 6.4])
    for c in range(3):
        for k in range(5):
            x = (k - 2) * 0.98
            s = -1 if c % 2 == 0 else 1
            f.add_slot(c, [(s * SIDE, 4.9), (s * 1.9, 4.0), (x * 0.6, 5.2), (x, 4.2 - 0.25 * abs(k - 2))],
                       0.18 * (k if s < 0 else 4 - k), 6, fs=0.75, spi=c)
    f = Formation("fall-laser-gates", 7, ft=2, sp=[0.1])
    for j, x in enumerate((-1.0, 1.0, -0.3)):
        posts = [node(0, -2.7, 0, "BarrierHard", ad=1), node(1, x - 1.15, 0),
                 node(2, x + 1.15, 0), node(3, 2.7, 0, "BarrierHard", ad=1)]
        f.obstacle(0, TOP + 0.6 + 4.2 * j, posts, ["0.1", "2.3"], 1.6)
        f.add_slot(0, [(x, TOP + 1.4)], 4.2 * j / 1.6 + 0.8, 5, 0, fs=1.6, spi=0)
    f = Formation("fall-windmills", 7, ft=2, sp=[0.1])
    for j, (x, rs) in enumerate(((-1.1, 50), (1.1, -50), (0, 65))):
        hub = node(0, 0, 0, "Barrier", arms=2 if j < 2 else 3, al=1.35, sa=30 * j, rs=rs)
        f.obstacle(x, TOP + 1.9 + 4.6 * j, [hub], [], 1.5)
        f.add_slot(0, [(-x * 1.6 if x else -2.2, TOP + 0.4)], 4.6 * j / 1.5 + 0.9, 5, 0, fs=1.5, spi=0)
        f.add_slot(0, [(-x * 0.4 if x else 2.2, TOP + 0.4)], 4.6 * j / 1.5 + 2.2, 5, 0, fs=1.5, spi=0)
    f = Formation("fall-sliding-bars", 7, ft=2, sp=[0.1])
    for j in range(3):
        s = -1 if j % 2 == 0 else 1
        ends = [node(k, s * x, 0, move=([-s, 0], 1.5, 0.7)) for k, x in enumerate((2.5, 1.0))]
        f.obstacle(0, TOP + 0.6 + 3.4 * j, ends, ["0.1"], 1.4)
        f.add_slot(0, [(-s * 1.5, TOP + 0.2)], 3.4 * j / 1.4 + 1.2, 5, 0, fs=1.4, spi=0)
    f = Formation("fall-gun-rocks", 7, ft=2, sp=[0.1, 3.6, 7.2])
    for c, xs in enumerate(((-1.5, 1.5), (0,), (-2.0, 0, 2.0))):
        for k, x in enumerate(xs):
            f.add_slot(c, sink(x), 0.4 * k, 3.5, 0, fs=1.25, spi=c)
        for k, x in enumerate((-0.6, 0.7) if c != 1 else (-1.9, 1.9)):
            f.add_slot(12, sink(x), 1.3 + 0.5 * k, 3.5, 0, fs=1.8, spi=c)
    f = Formation("fall-debris", 7, ft=2, sp=[0.1])
    xs = [0.2, -1.8, 1.7, -0.8, 2.2, -2.3, 1.0, -0.3, 2.0, -1.4, 0.6, -2.1]
    for i, x in enumerate(xs):
        f.add_slot((12, 13, 13, 11)[i % 4], [(x, TOP)], 0.6 * i, 5, 0, fs=(2.2, 2.9, 2.9, 1.7)[i % 4], spi=0)
    f = Formation("fall-convoy", 7, ft=2, sp=[0.1, 3.5])
    loop = arc(0, 3.1, 1.9, 90, 450, 60, 0.75)
    lap = length(catmull(loop))
    for k in range(6):
        f.add_slot(0, [(0, TOP)] + loop, k * lap / 3.6 / 6, 3.6, et=3)
    for c in (0, 1):
        for k, x in enumerate((-1.9, 0, 1.9)):
            f.add_slot(1, [(x, TOP)], 0.7 + 0.5 * k, 5, 0, fs=1.6, spi=c)


# ---------------------------------------------------------------- 8: multi-stage waves

def shows():
    f = Formation("show-three-acts", 8, fm=1)
    for a, (y, ph) in enumerate(((3.6, 0), (2.6, 1), (1.6, 2))):
        s = -1 if a % 2 == 0 else 1
        lead = [(s * SIDE, y - 1.8), (s * 1.6, y - 2.2 if y > 2 else -0.4), (-s * 1.2, y - 1.2), (-s * 2.2, y + 0.2)]
        f.train([((2 - c) * 0.95 * -s, y - 0.14 * abs(c - 2), ph) for c in range(5)], lead, 4.0 * a, 0.2, 6.5)
    f = Formation("show-relay", 8, fm=0)
    for a in range(4):
        s = -1 if a % 2 == 0 else 1
        cx, cy = s * 1.35, 3.3 - 1.75 * (a // 2)
        for k, (dx, dy) in enumerate(((0, 0.45), (-0.75, 0), (0.75, 0), (0, -0.45))):
            p = [(0, TOP), (0, 4.4), (0, 1.2), (s * 1.0, -0.3), (s * 2.3, 0.4 if a < 2 else 0.2),
                 (cx + dx, cy + dy - 0.9)]
            f.add_slot(3 if k == 3 else a % 2, p + [(cx + dx, cy + dy)], 2.8 * a + 0.2 * k, 7.5)
    f = Formation("show-champions-entrance", 8, fm=1)
    q = grid(6, 1, 0.86, 0.85, 1.4)
    f.pair([e for e in q if e[0] < 0][::-1], [(-SIDE, 3.4), (-1.8, 3.0), (-0.5, 1.2), (-1.2, -0.2)], 0, 0.22, ms=7)
    f.pair([(-1.6, 3.1, 4)], [(-SIDE - 0.3, 1.4), (-2.0, 1.9)], 3.6, 0.2, ms=4.5)
    f.train([(-0.43, 3.75, 1), (0.43, 3.75, 1), (0, 2.4, 1)], [(0, TOP), (0.6, 5.4), (0, 4.4)], 6.4, 0.3, 6)
    f = Formation("show-tides", 8, fm=0)
    for a in range(3):
        for s in (-1, 1):
            row = [(s * 0.48, 3.7 - a * 0.95, 0), (s * 1.44, 3.7 - a * 0.95, a % 2),
                   (s * 2.2, 3.4 - a * 0.95, 2 if a == 2 else 0)]
            come = [(s * 2.4, TOP), (s * 2.3, 4.4)] if a == 0 else [(s * SIDE, 1.8 - 0.6 * a), (s * 2.2, 1.3 - 0.5 * a)]
            lead = come + [(s * 1.2, 0.9 - 0.4 * a), (s * 0.2, 0.6 - 0.3 * a)]
            f.train(row, lead, 3.3 * a + (0.1 if s > 0 else 0), 0.22, 7)
    f = Formation("show-sky-writing", 8, fm=0)
    ring = [(1.1 * math.cos(math.radians(90 + 45 * k)), 2.9 + 0.95 * math.sin(math.radians(90 + 45 * k)))
            for k in range(8)]
    for k in range(8):
        f.add_slot(0, [(-SIDE, 4.0), (-2.0, 4.2)] + arc(0, 2.9, 1.1, 120, 90 + 45 * (8 - k), 70, 0.95), 0.17 * k, 7.5)
    tail = [(-2.1, 3.6), (-2.1, 2.7), (-2.0, 1.8), (-1.2, 1.35)]
    f.pair([(x, y, 1) for x, y in tail[::-1]], [(-0.5, TOP), (-1.9, 5.4), (-2.4, 3.0), (-1.9, 0.4), (-0.6, 0.3)], 3.4,
           0.2, ms=7.5)
    f.add_slot(3, [(0, TOP), (0, 5.2), (0, 2.1), (0, 2.9)], 6.2, 5.5)


def build():
    families = ("pictures", "bosses", "rocks", "hunters", "falls", "shows")
    for k, v in list(globals().items()):
        if k.startswith(("line_", "elite_", "free_")) or k in families:
            v()
    return [f.finalize() for f in ALL]


if __name__ == "__main__":
    rows = build()
    with open(os.path.join(DATA, "formations.txt"), "w") as o:
        o.write("[\n" + ",\n".join(json.dumps(r, separators=(",", ":")) for r in rows) + "\n]\n")
    print(len(rows), "formations,", sum(len(r["el"]) for r in rows), "slots")
