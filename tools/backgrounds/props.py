"""The large, dark shapes of the middle layer. Each is drawn around 0,0 within `size` pixels; `light` scales its
shading."""
import math

from canvas import mix, polar


def rock(c, size, light=0.5):
    shade, count = c.palette.shade, 7 if size < 40 else 12
    angles = [(i + c.between(-0.3, 0.3)) * 360 / count for i in range(count)]
    outer = [polar(size * c.between(0.74, 1), angle) for angle in angles]
    inner = [polar(size * c.between(0.4, 0.62), angle + 180 / count, (-size * 0.08, -size * 0.1)) for angle in angles]
    c.polygon(outer, shade(light * 0.4))
    for i, angle in enumerate(angles):
        facing = math.cos(math.radians(angle + 180 / count - 225))
        following = (i + 1) % count
        for facet, slope in (([outer[i], outer[following], inner[i]], 0.5),
                             ([inner[i], outer[following], inner[following]], 0.36),
                             ([inner[i], inner[following], (-size * 0.1, -size * 0.12)], 0.13)):
            c.polygon(facet, shade(light * (0.5 + slope * facing + c.between(-0.05, 0.05))))
    for _ in range(4 if size >= 40 else 0):
        at, radius = polar(size * c.between(0.1, 0.5), c.between(0, 360)), size * c.between(0.05, 0.13)
        for shift, level in ((2, 0.75), (0, 0.2)):
            c.polygon([polar(radius, 51 * i, (at[0] + shift, at[1] + shift)) for i in range(7)], shade(light * level))


def rocks(c, size):
    rock(c, size * 0.7)
    for _ in range(4):
        with c.group(polar(size * 0.84, c.between(0, 360))):
            rock(c, size * c.between(0.06, 0.15))


def shard(c, size, light=0.55):
    p, width = c.palette, size * c.between(0.18, 0.26)
    top, bottom = (c.between(-0.3, 0.3) * width, -size), (0, size)
    edges = [[(x * width, -size * rise), (x * width * 0.75, size * 0.7)]
             for x, rise in ((-1, 0.62), (-0.35, 0.52), (0.45, 0.55), (1, 0.66))]
    for left, right, level in zip(edges, edges[1:], (1, 0.62, 0.3)):
        color = mix(p.shade(light * level), p.accent, 0.3 * light * level)
        c.polygon([left[0], right[0], right[1], bottom, left[1]], color)
        c.polygon([top, right[0], left[0]], mix(color, p.light, 0.3 * light))
    c.line([top, *edges[1]], p.shade(light * 1.3), 1.2)


def shards(c, size):
    for x, y, scale in ((0.3, 0.3, 0.5), (-0.3, -0.35, 0.35), (0, 0, 0.9), (0.45, -0.5, 0.16)):
        with c.group((x * size, y * size), c.between(-35, 35)):
            shard(c, size * scale)


def truss(c, start, end, width, light):
    """A lattice girder along the x axis."""
    bays = max(2, round((end - start) / width))
    bar = max(1.5, round(width * 0.12, 1))
    c.line([(start + (end - start) * i / bays, width * (i % 2 - 0.5)) for i in range(bays + 1)],
           c.palette.shade(light * 0.7), bar, stroke_linejoin="bevel")
    for side, level in ((-1, 1), (1, 0.6)):
        c.line([(start, side * width / 2), (end, side * width / 2)], c.palette.shade(light * level), bar * 1.5)


def girders(c, size):
    p = c.palette
    with c.group(turn=c.between(65, 115)):
        for x in (-0.45, 0.4):
            with c.group((x * size, 0), 90):
                truss(c, -size * c.between(0.3, 0.7), size * c.between(0.3, 0.7), size * 0.11, 0.4)
        truss(c, -size * 0.95, size * 0.95, size * 0.2, 0.5)
        for x in (-0.45, 0.4):
            half = size * 0.17
            c.polygon([polar(half * 1.15, 22 + 45 * i, (x * size, 0)) for i in range(8)], c.lit(0.55, 0.12),
                      stroke=p.shade(0.6), stroke_width=1.5)
            c.box(x * size - half * 0.5, -half * 0.4, half, half * 0.8, p.shade(0.1))
            c.box(x * size - half * 0.35, -3, half * 0.7, 6, mix(p.accent, p.night, 0.3))


def plates(c, size):
    """A torn piece of hull with its ribs showing."""
    p = c.palette
    with c.group(turn=c.between(-40, 40)):
        for rib in range(5):
            y = size * (rib * 0.26 - 0.52)
            c.line([(-size * 0.3, y), (size * 0.42, y), (size * c.between(0.5, 0.72), y + c.between(-20, 20))],
                   p.shade(0.36), 9)
        edge = [(-0.42, 0.72), (-0.5, 0.5), (-0.5, -0.55), (-0.32, -0.78)]
        edge += [(c.between(0.05, 0.42), i / 6 - 0.75) for i in range(10)]   # torn
        edge = [(x * size, y * size) for x, y in edge]
        c.polygon(edge, c.lit(0.45, 0.12), stroke=p.shade(0.55), stroke_width=1.5)
        with c.group(clip_path=c.clip(edge)):
            for row in range(6):
                y = size * (row * 0.26 - 0.78)
                c.line([(-size, y), (size, y)], p.shade(0.05), 2)
                c.box(size * c.between(-0.42, -0.1), y + size * 0.06, size * c.between(0.15, 0.4), size * 0.13,
                      p.shade(c.between(0.1, 0.45)))
            c.box(-size * 0.44, -size, size * 0.06, size * 2, p.accent, opacity=0.35)


def cloud(c, size):
    p = c.palette
    puff = c.gradient("radialGradient", [(0, mix(p.cloud, p.night, 0.3), 1), (0.75, mix(p.cloud, p.night, 0.68), 1),
                                         (1, mix(p.cloud, p.night, 0.75), 1)], cx=0.35, cy=0.2, r=0.8)
    puffs = [(polar(size * 0.62 * math.sqrt(c.between(0, 1)), c.between(0, 360))) for _ in range(34)]
    with c.group(filter=c.blur(2), opacity=0.85):
        for x, y in sorted(puffs, key=lambda at: at[1]):
            c.circle((x, y * 0.8), size * (0.34 - 0.3 * math.hypot(x, y) / size), puff)


def coral(c, size):
    p = c.palette

    def branch(at, heading, length, depth):
        end = polar(length, heading, at)
        c.line([at, end], mix(p.shade(0.4), p.accent, 0.5 - depth * 0.12), round(1.5 + depth * 2.2),
               stroke_linecap="round")
        for turn in (-26, 24) if depth else ():
            branch(end, heading + turn + c.between(-12, 12), length * c.between(0.62, 0.8), depth - 1)
    for heading in range(0, 360, 60):
        branch(polar(size * 0.2, heading), heading + c.between(-20, 20), size * c.between(0.18, 0.26), 4)
    rock(c, size * 0.36)
