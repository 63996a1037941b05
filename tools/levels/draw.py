"""Draws every formation: final positions, entry paths coloured by start order, and six snapshots of the entry.
Usage: draw.py [substring ...]   Writes all images to build/formations/, or the matching formations to one file whose
path is printed."""
import colorsys, json, math, os, shutil, subprocess, sys, tempfile
from fly import flights, HALF_W, HALF_H
from make_tables import DATA, PROJECT

OUT = os.path.join(PROJECT, "build", "formations")
FILL = {0: "#e5484d", 1: "#f29d38", 2: "#8f6bff", 3: "#ffd84a", 4: "#39c6c0", 5: "#4aa3ff", 6: "#58d68d",
        11: "#9aa0b8", 12: "#8b90a6", 13: "#7d8298", 35: "#ff5fa2", 36: "#ff7fb6", 37: "#ff9fca"}
SIZE = {4: 0.75, 5: 0.6, 6: 0.6, 11: 0.6, 12: 0.42, 13: 0.28}


def radius(f, s):
    ph = int(s["ph"])
    return 1.15 if f["wt"] in (2, 3) and ph == 0 else SIZE.get(ph, 0.4)


def glyph(f, s, x, y, k):
    ph, r = int(s["ph"]), radius(f, s) * k
    c = FILL.get(ph, "#fff")
    st = f'fill="{c}" stroke="#0a0f24" stroke-width="{0.07 * k:.2f}"'
    if ph in (11, 12, 13):
        return f'<circle cx="{x:.1f}" cy="{y:.1f}" r="{r:.1f}" {st}/>'
    if r > 0.5 * k:
        p = [(0, 1), (.8, .35), (1, -.5), (.35, -.8), (-.35, -.8), (-1, -.5), (-.8, .35)]
    else:
        p = [(0, 1), (.35, .1), (1, .25), (.75, -.75), (0, -.45), (-.75, -.75), (-1, .25), (-.35, .1)]
    pts = " ".join(f"{x + a * r:.1f},{y + b * r:.1f}" for a, b in p)
    return f'<polygon points="{pts}" {st} stroke-linejoin="round"/>'


def panel(x, y, k, body, note=""):
    w, h = HALF_W * 2 * k, HALF_H * 2 * k
    ship = (f'<path d="M{w / 2:.1f},{h * .755:.1f} l{.5 * k:.1f},{.9 * k:.1f} h{-k:.1f} z" '
            f'fill="#9fd8ff" opacity=".55"/>')
    return (f'<svg x="{x:.1f}" y="{y:.1f}" width="{w:.1f}" height="{h:.1f}">'
            '<rect width="100%" height="100%" fill="#121a38"/>'
            f'<rect width="100%" height="{.8 * k:.1f}" fill="#1b2550"/>{ship}{body}'
            f'<text x="3" y="{h - 4:.1f}" font-size="9" fill="#9fb0e8" font-family="DejaVu Sans">{note}</text></svg>')


def time_range(f, fl):
    if f["wt"] in (1, 5) and not any(q.loop for q in fl):
        return 0.3, max(q.end for q in fl) * 0.93
    if f["wt"] == 7:
        return 0.8, max([q.start for q in fl]) + 4.0
    if any(q.loop for q in fl):
        return 0.4, max(q.start for q in fl) + 2.0
    return 0.35, max(q.end for q in fl) + 0.05


def obstacles(f, t, k):
    """Obstacle groups, drawn at rest or falling."""
    out = ""
    for o in f["oa"]:
        ox, oy = o["lp"][0], o["lp"][1] - (o["fs"] * t if f["wt"] == 7 else 0)
        to_pixels = lambda x, y: ((HALF_W + ox + x) * k, (HALF_H - oy - y) * k)
        positions = {n["ni"]: n["lp"] for n in o["on"]}
        for p in o["pn"]:
            a, b = (to_pixels(*positions[int(v)]) for v in p.split(".")[:2])
            out += (f'<line x1="{a[0]:.1f}" y1="{a[1]:.1f}" x2="{b[0]:.1f}" y2="{b[1]:.1f}" '
                    f'stroke="#ff3b6b" stroke-width="{.12 * k:.1f}"/>')
        for n in o["on"]:
            x, y = to_pixels(*n["lp"])
            if n["r"]:
                for j in range(n["ac"]):
                    a = math.radians(90 - 2 * n["sa"] - 360 * j / n["ac"] + n["rs"] * t)
                    end = x + n["al"] * k * math.cos(a), y - n["al"] * k * math.sin(a)
                    out += (f'<line x1="{x:.1f}" y1="{y:.1f}" x2="{end[0]:.1f}" y2="{end[1]:.1f}" '
                            f'stroke="#ff3b6b" stroke-width="{.12 * k:.1f}"/>')
            color = "#6b7390" if n["on"] == "BarrierHard" else "#c98b4a"
            out += (f'<rect x="{x - .3 * k:.1f}" y="{y - .3 * k:.1f}" width="{.6 * k:.1f}" height="{.6 * k:.1f}" '
                    f'rx="{.12 * k:.1f}" fill="{color}" stroke="#0a0f24"/>')
    return out


def card(f, x, y, big=30.0, small=14.6):
    fl = flights(f)
    order = sorted(range(len(fl)), key=lambda i: fl[i].start)
    rank = {i: n / max(1, len(order) - 1) for n, i in enumerate(order)}
    to_pixels = lambda p, k: ((HALF_W + p[0]) * k, (HALF_H - p[1]) * k)
    body = obstacles(f, 0 if f["wt"] != 7 else sum(time_range(f, fl)) * 0.45, big)
    for i in order:
        q = fl[i]
        c = "#%02x%02x%02x" % tuple(int(v * 255) for v in colorsys.hsv_to_rgb(0.58 - 0.58 * rank[i], 0.75, 1))
        pts = ([q.first[0]] if q.first else []) + list(q.line)
        d = " ".join("%.1f,%.1f" % to_pixels(p, big) for p in pts)
        body += f'<polyline points="{d}" fill="none" stroke="{c}" stroke-width="1.1" opacity=".75"/>'
    mid = (time_range(f, fl)[0] + time_range(f, fl)[1]) * 0.45
    for i in order:
        p = fl[i].line[-1] if f["wt"] not in (1, 5, 7) else fl[i].pos(mid)
        if not p:
            continue
        body += glyph(f, f["el"][i], *to_pixels(p, big), big)
    a, b = time_range(f, fl)
    n = len(f["el"])
    out = (f'<text x="{x}" y="{y + 13}" font-size="13" font-weight="bold" fill="#e8eeff" '
           f'font-family="DejaVu Sans">{f["n"]}</text>')
    out += (f'<text x="{x + 424}" y="{y + 13}" font-size="10" text-anchor="end" fill="#9fb0e8" '
            f'font-family="DejaVu Sans">type {f["wt"]}, {n} slots, {b:.1f} s</text>')
    out += panel(x, y + 18, big, body)
    for m in range(6):
        t = a + (b - a) * m / 5
        s = obstacles(f, t, small)
        for i, q in enumerate(fl):
            p = q.pos(t)
            if p:
                s += glyph(f, f["el"][i], *to_pixels(p, small), small)
        out += panel(x + 174 + (m % 3) * 84, y + 18 + (m // 3) * 151, small, s, f"{t:.1f} s")
    return out


def sheet(rows, path):
    cols = 3
    lines = (len(rows) + cols - 1) // cols
    w, h = 10 + cols * 440, 10 + lines * 332
    body = "".join(card(f, 10 + (i % cols) * 440, 6 + (i // cols) * 332) for i, f in enumerate(rows))
    svg = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{w}" height="{h}">'
           f'<rect width="100%" height="100%" fill="#070b1c"/>{body}</svg>')
    subprocess.run(["rsvg-convert", "-o", path], input=svg.encode(), check=True)
    if shutil.which("convert"):
        subprocess.run(["convert", path, "+dither", "-colors", "200", "-define", "png:compression-level=9",
                        "png8:" + path], check=False)


def main():
    rows = json.load(open(os.path.join(DATA, "formations.txt")))
    selected = sys.argv[1:]
    os.makedirs(OUT, exist_ok=True)
    if selected:
        path = os.path.join(tempfile.gettempdir(), "formations.png")
        sheet([r for r in rows if any(p in r["n"] for p in selected)], path)
        print(path)
        return
    for old in os.listdir(OUT):
        os.remove(os.path.join(OUT, old))
    groups = {}
    for r in rows:
        if all(len(q["ep"]) == 1 for q in r["el"]) and not r["oa"] and r["wt"] == 0:
            continue   # an invisible spawner: nothing to draw
        groups.setdefault(r["n"].split("-")[0], []).append(r)
    for g, items in groups.items():
        for i in range(0, len(items), 9):
            sheet(items[i:i + 9], os.path.join(OUT, f"{g}-{i // 9 + 1}.png"))


if __name__ == "__main__":
    main()
