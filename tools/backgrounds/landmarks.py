"""What stands far away. Each function draws around 0,0 and stays within `size` pixels of it."""
import math

from canvas import mix, polar
from props import rock, shard, truss


def night_side(c, radius, strength=0.94):
    dark = c.palette.shade(0)
    stops = [(0.25, dark, 0), (0.62, dark, strength * 0.6), (0.86, dark, strength), (1, dark, strength)]
    c.circle((0, 0), radius + 0.6, c.gradient("radialGradient", stops, cx=0.27, cy=0.24, r=0.86))


def craters(c, radius, count):
    shade = c.palette.shade
    for _ in range(count):
        distance, angle = radius * math.sqrt(c.between(0, 0.92)), c.between(0, 360)
        size = radius * (0.025 + 0.15 * c.between(0, 1) ** 3)
        foreshortening = math.sqrt(1 - (distance / radius) ** 2)
        for offset, light, scale in ((0.14, 1, 1.06), (0, 0.36, 1), (0.2, 0.62, 0.76)):
            with c.group(polar(size * offset, 45, polar(distance, angle)), angle, (foreshortening, 1)):
                c.circle((0, 0), size * scale, shade(light), opacity=0.75)


def globe(c, radius, surface):
    p, side = c.palette, radius * 2
    with c.group(clip_path=c.clip_disc(radius)):
        c.circle((0, 0), radius, p.shade(0.35 if surface == "lava" else 0.78))
        if surface == "bands":
            with c.group(turn=-18):
                c.noise(side, side, p.shade(0.3), f"{0.4 / radius:.4f} {7 / radius:.4f}", 0.4, 5)
                c.noise(side, side, p.accent, f"{0.9 / radius:.4f} {11 / radius:.4f}", 0.3, 5, opacity=0.8)
                with c.group((-radius * 0.3, radius * 0.1), scale=(1, 0.5)):
                    for ring in range(4):
                        c.circle((ring, 0), radius * (0.17 - ring * 0.04), p.shade(0.45) if ring % 2 else p.accent,
                                 opacity=0.8)
        elif surface == "oceans":
            c.circle((0, 0), radius, mix(p.cloud, p.night, 0.15))
            c.noise(side, side, mix(p.accent, p.night, 0.15), f"{2.2 / radius:.4f}", 0.42, 40, 5)
            with c.group(turn=-25):
                c.noise(side, side, p.light, f"{1.6 / radius:.4f} {6 / radius:.4f}", 0.33, 8, 5)
        elif surface == "craters":
            c.noise(side, side, p.shade(0.45), f"{2.5 / radius:.4f}", 0.4, 9, 5)
            craters(c, radius, 46)
        else:
            c.noise(side, side, p.shade(1 if surface == "ice" else 0.6), f"{4 / radius:.4f}", 0.5, 7, 5)
            for _ in range(30):
                crack, heading = [polar(c.between(0, radius), c.between(0, 360))], c.between(0, 360)
                for _ in range(7):
                    heading += c.between(-40, 40)
                    crack.append(polar(radius * 0.08, heading, crack[-1]))
                color = p.accent if surface == "lava" else p.shade(0.35)
                c.line(crack, color, 8, opacity=0.22, stroke_linejoin="round", stroke_linecap="round")
                c.line(crack, color, round(c.between(1, 3), 1))
    night_side(c, radius)


def planet(c, size, surface, rings=False):
    p = c.palette
    radius = size * (0.5 if rings else 0.88)
    air = p.light if surface == "craters" else mix(p.light, p.accent, 0.5)
    halo = [(0.8, air, 0.9), (0.88, air, 0.3), (1, air, 0)]
    c.circle((-radius * 0.025, -radius * 0.025), radius * 1.1, c.gradient("radialGradient", halo))
    bands = [(radius * (1.25 + 0.06 * i), c.between(0.25, 0.85)) for i in range(12) if i != 7] if rings else []

    def half_rings(side):
        with c.group(turn=-18, scale=(1, 0.27)):
            stops = [(0, p.light, 1), (0.55, mix(p.light, p.accent, 0.5), 1), (1, p.shade(0.35), 1)]
            fade = c.gradient("linearGradient", stops)
            for r, opacity in bands:
                c.add("path", d=f"M{-r:.0f} 0A{r:.0f} {r:.0f} 0 0 {side} {r:.0f} 0", fill="none", stroke=fade,
                      stroke_width=round(radius * 0.055), opacity=round(opacity, 2))
    half_rings(1)
    globe(c, radius, surface)
    half_rings(0)


def shattered_moon(c, size):
    radius = size * 0.62
    fracture = [(c.between(-0.13, 0.13) * radius + radius * 0.2, radius * (i / 5 - 1.2)) for i in range(13)]
    with c.group((-size * 0.2, size * 0.1)):
        c.glow((radius * 0.3, 0), radius * 1.1, c.palette.accent, 0.8)
        for side, at, turn in ((-1, (0, 0), -20), (1, (radius * 0.3, -radius * 0.16), -11)):
            with c.group(at, turn, clip_path=c.clip(fracture + [(side * size, size), (side * size, -size)])):
                with c.group(turn=-turn):
                    globe(c, radius, "craters")
                c.line(fracture, c.palette.accent, 9, clip_path=c.clip_disc(radius))
    for _ in range(26):
        with c.group(polar(size * c.between(0.58, 0.9), c.between(-110, -25))):
            rock(c, size * c.between(0.012, 0.06), 0.9)


def sun(c, size):
    p, radius = c.palette, size * 0.56
    c.glow((0, 0), size, p.accent, 1)
    c.glow((0, 0), size * 0.9, p.accent, 1)
    with c.group(filter=c.blur(2.5)):
        for _ in range(14):
            angle, span, height = c.between(0, 360), c.between(4, 11), c.between(1.2, 1.6)
            start, top, end = polar(radius, angle - span), polar(radius * height, angle), polar(radius, angle + span)
            c.add("path", d=f"M{c.points([start])}Q{c.points([top, end])}", fill="none", stroke=p.accent,
                  stroke_width=round(c.between(3, 8)))
    with c.group(clip_path=c.clip_disc(radius)):
        c.circle((0, 0), radius, p.accent)
        c.noise(radius * 2, radius * 2, mix(p.accent, p.night, 0.3), "0.05", 0.45, 4, 3)
        c.noise(radius * 2, radius * 2, mix(p.accent, p.night, 0.65), "0.014", 0.08, 12, 4)
        c.circle((0, 0), radius, c.gradient("radialGradient", [(0.6, p.accent, 0), (1, p.accent, 1)]))


def galaxy(c, size, tilt=0.45, arms=2):
    p = c.palette
    with c.group(turn=c.between(-50, -15), scale=(1, tilt)):
        c.glow((0, 0), size, p.cloud, 0.9)

        def on_arm(arm, along, scatter):
            return polar(c.between(0, scatter), c.between(0, 360),
                         polar(size * 0.84 * along, arm * 360 / arms + along * 470))
        with c.group(filter=c.blur(size // 40)):
            for arm in range(arms):
                for step in range(8, 100):
                    along = step / 100
                    c.circle(on_arm(arm, along, size * 0.03), size * 0.075 * (1.15 - along),
                             mix(p.accent, p.light, along), opacity=round(0.75 - 0.5 * along, 2))
        c.glow((0, 0), size * 0.42, p.accent, 1)
        for star in range(150):
            c.circle(on_arm(star % arms, c.between(0.05, 1), size * 0.07), c.between(0.6, 1.2), p.lamp, opacity=0.5)


def whirlpool(c, size):
    galaxy(c, size, tilt=0.85, arms=4)
    c.glow((0, 0), size * 0.3, c.palette.shade(0), 1)


def black_hole(c, size):
    p, radius = c.palette, size * 0.24
    c.glow((0, 0), size * 0.85, p.accent, 0.7)

    def disc():
        with c.group(scale=(1, 0.2)):
            for step in range(26):
                along = step / 26
                c.circle((0, 0), radius * 1.3 + along * size * 0.64, "none", stroke=mix(p.accent, p.cloud, along),
                         stroke_width=round(size * 0.03), opacity=round(c.between(0.6, 1) * (1 - along * 0.85), 2))
    with c.group(turn=-16):
        disc()
        for step in range(8):
            c.circle((0, 0), radius * (1.05 + step * 0.07), "none", stroke=p.accent, stroke_width=round(radius * 0.06),
                     opacity=round(1 - step / 8, 2))
        c.circle((0, 0), radius, "#020208")
        with c.group(clip_path=c.clip([(-size, 0), (size, 0), (size, size), (-size, size)])):
            disc()


def comet(c, size):
    p = c.palette
    with c.group(turn=c.between(-60, -35)):
        with c.group(filter=c.blur(4)):
            for streak in range(16):
                color, end = (p.accent, p.light)[streak % 2], c.between(-0.22, 0.22) * size
                tail = c.gradient("linearGradient", [(0, color, 0.7), (1, color, 0)])
                c.polygon([(-size * 0.72, -9), (size * c.between(0.3, 0.92), end - 10), (size * 0.5, end + 14),
                           (-size * 0.72, 9)], tail)
        c.glow((-size * 0.7, 0), size * 0.22, p.light, 1)
        with c.group((-size * 0.7, 0)):
            rock(c, size * 0.07, 1)


def lamps(c, positions):
    for at in positions:
        c.circle(at, 1, c.palette.lamp, opacity=round(c.between(0.35, 0.8), 2))


def ring_segment(c, inner, outer, start, end, lift=0):
    """A piece of a ring with a bevelled rim on each side."""
    facing = math.cos(math.radians((start + end) / 2 - 225))
    angles = [start + (end - start) * step / 4 for step in range(5)]
    width = outer - inner
    for low, high, light in ((0, 1, 0.5 + 0.14 * facing), (0.78, 1, 0.6 + 0.4 * facing), (0, 0.2, 0.5 - 0.3 * facing)):
        upper = [polar(inner + width * high, a) for a in angles]
        lower = [polar(inner + width * low, a) for a in angles[::-1]]
        c.polygon(upper + lower, c.palette.shade(light + lift))


def solar_wing(c, length, width):
    p = c.palette
    c.box(0, -2, length, 4, p.shade(0.6))
    for cell in range(5):
        for y in (-width - 4, 4):
            c.box(length * (0.3 + cell * 0.14), y, length * 0.125, width, mix(p.cloud, p.night, c.between(0, 0.4)),
                  stroke=p.shade(0.7), stroke_width=1)


def station(c, size, spokes=6):
    p, radius = c.palette, size * 0.62
    with c.group(turn=c.between(-30, 30), scale=(1, 0.8)):
        for spoke in range(spokes):
            with c.group(turn=spoke * 360 / spokes):
                truss(c, 0, radius, size * 0.045, 0.6)
                if spoke % 2:
                    with c.group((radius * 0.92, 0)):
                        solar_wing(c, size * 0.4, size * 0.075)
        c.circle((3, 12), radius * 0.93, "none", stroke=p.shade(0.12), stroke_width=round(radius * 0.17))
        for segment in range(24):
            is_dock = segment % (24 // spokes) == 0
            inner, outer = (0.8, 1.06) if is_dock else (0.85, 1)
            ring_segment(c, radius * inner, radius * outer, segment * 15 - 7.2, segment * 15 + 7.2, 0.12 * is_dock)
        for segment in range(12):
            ring_segment(c, radius * 0.42, radius * 0.48, segment * 30, segment * 30 + 29)
        for scale, bright in ((0.27, 0.75), (0.2, 0.3), (0.15, 1)):
            c.polygon([polar(radius * scale, 22 + 45 * i) for i in range(8)], c.lit(bright, 0.25))
        c.circle((0, 0), radius * 0.07, p.accent)
        lamps(c, [polar(radius * 0.925, angle) for angle in range(0, 360, 3) if c.between(0, 1) < 0.6])


def gate(c, size, is_open=True):
    p, radius = c.palette, size * 0.7
    with c.group(turn=c.between(-35, -10), scale=(1, 0.72)):
        if is_open:
            with c.group(clip_path=c.clip_disc(radius)):
                glow = [(0, p.night, 0.9), (0.5, p.accent, 0.35), (0.9, p.accent, 0.9)]
                c.circle((0, 0), radius, c.gradient("radialGradient", glow))
                for _ in range(22):
                    c.circle((0, 0), radius * c.between(0.15, 0.8), "none", stroke=p.accent,
                             stroke_width=round(c.between(1, 4)), opacity=0.5,
                             stroke_dasharray=f"{c.between(60, 200):.0f} {c.between(90, 300):.0f}")
        for segment in range(12):
            is_loose = not is_open and segment in (1, 2, 3, 9)
            angle = segment * 30
            with c.group(polar(c.between(0.08, 0.2) * size, angle) if is_loose else (0, 0),
                         c.between(-6, 6) if is_loose else 0):
                ring_segment(c, radius * 0.8, radius * 1.03, angle - 14.3, angle + 14.3)
                c.line([polar(radius * 0.91, angle + step) for step in (-9, -3, 3, 9)],
                       p.accent if is_open else p.shade(0.2), 5)
                if segment % 2 == 0:
                    with c.group(turn=angle):
                        for side, light in ((-1, 0.85), (1, 0.35)):
                            c.polygon([(radius * 0.7, 0), (radius * 0.84, side * radius * 0.07),
                                       (radius * 1.08, side * radius * 0.06), (radius * 1.34, 0)], p.shade(light))


def hull(c, length, has_power):
    """A capital ship from above, bow to the right."""
    p, beam = c.palette, length * 0.2
    profile = [(1, 0.06), (0.72, 0.42), (0.3, 0.52), (0.24, 0.72), (-0.3, 0.8), (-0.38, 1.25), (-0.7, 1.3),
               (-0.78, 0.8), (-0.9, 0.7)]

    def outline(scale_x, scale_y):
        upper = [(x * length * scale_x, -y * beam * scale_y) for x, y in profile]
        return upper + [(x, -y) for x, y in upper[::-1]]
    for y in (-0.45, 0, 0.45):
        if has_power:
            with c.group((-length * 0.98, y * beam), scale=(2.2, 1)):
                c.glow((0, 0), beam * 0.36, p.accent, 1)
        c.box(-length * 0.98, (y - 0.15) * beam, length * 0.1, beam * 0.3, p.shade(0.4))
    c.polygon(outline(1, 1), p.shade(0.52), stroke=p.shade(0.85), stroke_width=1.2)
    with c.group(clip_path=c.clip(outline(1, 1))):
        for _ in range(int(length / 3)):
            c.box(c.between(-1, 1) * length, c.between(-1.3, 1.2) * beam, c.between(0.03, 0.14) * length,
                  c.between(0.05, 0.22) * beam, p.shade(c.between(0.3, 0.75)))
    for scale_x, scale_y, light in ((0.82, 0.52, 0.7), (0.5, 0.26, 0.95)):
        c.polygon([(x + 3, y + 5) for x, y in outline(scale_x, scale_y)], p.shade(0.15), opacity=0.8)
        c.polygon(outline(scale_x, scale_y), c.lit(light, light - 0.2))
    for x in (0.62, 0.5, -0.56):
        c.box(x * length, -beam * 0.04, beam * 0.45, beam * 0.08, p.shade(0.25))
        c.circle((x * length, 0), beam * 0.12, p.shade(0.95), stroke=p.shade(0.25), stroke_width=1.5)
    c.polygon([(x, max(y, 0)) for x, y in outline(1, 1)], p.shade(0), opacity=0.38)
    if has_power:
        lamps(c, [(c.between(-0.7, 0.25) * length, side * beam * 0.6) for side in (-1, 1)
                  for _ in range(int(length / 22))])


def wreck(c, size):
    length, p = size * 0.8, c.palette
    tear = [(c.between(-0.08, 0.08) * length, length * (i / 18 - 0.33)) for i in range(13)]
    with c.group(turn=c.between(-60, -25)):
        c.glow((0, 0), size * 0.4, p.accent, 0.75)
        for side in (-1, 1):
            with c.group((side * size * 0.11, 0), side * 11):
                for rib in (-0.11, -0.04, 0.03, 0.1):
                    tip = (-side * c.between(0.06, 0.13) * length, rib * length + c.between(-6, 6))
                    c.line([(side * 30, rib * length), tip], p.shade(0.6), 4)
                with c.group(clip_path=c.clip(tear + [(side * size, size), (side * size, -size)])):
                    hull(c, length, False)
        for _ in range(30):
            with c.group((c.between(-0.2, 0.2) * size, c.between(-0.6, 0.6) * size), c.between(0, 360)):
                c.polygon([(0, 0), (c.between(4, 20), 1), (c.between(3, 14), c.between(3, 10))],
                          p.shade(c.between(0.4, 0.9)))


def fleet(c, size):
    with c.group(turn=c.between(-75, -50)):
        for x, y, length in ((0.05, 0, 0.55), (-0.3, -0.45, 0.24), (-0.22, 0.47, 0.27), (0.45, 0.36, 0.14),
                             (0.4, -0.38, 0.12)):
            with c.group((x * size, y * size)):
                hull(c, length * size, True)


def shipyard(c, size):
    with c.group(turn=c.between(-80, -55)):
        for frame in range(6):
            with c.group((size * (frame * 0.27 - 0.68), 0), 90):
                truss(c, -size * 0.38, size * 0.38, size * 0.045, 0.45)
        with c.group(clip_path=c.clip([(-size, -size), (size * 0.3, -size), (size * 0.3, size), (-size, size)])):
            hull(c, size * 0.78, False)
        for rib in range(7):
            half = size * (0.08 - rib * 0.01)
            c.box(size * (0.33 + rib * 0.06), -half, 4, half * 2, c.palette.shade(0.85))
        c.box(size * 0.3, -2, size * 0.46, 5, c.palette.shade(0.85))
        for side in (-1, 1):
            with c.group((0, side * size * 0.34)):
                truss(c, -size * 0.85, size * 0.85, size * 0.07, 0.75)
                for x in (-0.68, -0.14, 0.4):
                    c.glow((x * size, -side * size * 0.1), size * 0.16, c.palette.accent, 0.6)
                    c.box((x - 0.07) * size, -size * 0.055, size * 0.14, size * 0.11, c.lit(0.95, 0.35))
                lamps(c, [(size * step / 12, side * size * 0.035) for step in range(-10, 11)])


def crystals(c, size):
    c.glow((0, 0), size * 0.9, c.palette.accent, 0.7)
    for length in sorted((c.between(0.3, 0.92) for _ in range(17)), reverse=True):
        with c.group(turn=c.between(0, 360)):
            with c.group((0, -size * length / 2)):
                shard(c, size * length / 2, 1)
    rock(c, size * 0.2, 0.7)


def hive(c, size):
    p, cell = c.palette, size * 0.1
    c.glow((0, 0), size, p.accent, 0.45)
    with c.group(turn=c.between(0, 60)):
        for row in range(-6, 7):
            for column in range(-6, 7):
                at = ((column + row % 2 / 2) * cell * 1.732, row * cell * 1.5)
                distance = math.hypot(*at) / size
                if distance > c.between(0.55, 0.88):
                    continue
                light = 0.62 - (at[0] + at[1]) / size * 0.3 - distance * 0.2
                inside = mix(p.accent, p.night, distance) if c.between(0, 1) > distance + 0.2 else p.shade(0.08)
                layers = ((1.01, 0, p.shade(light)), (0.76, 0, p.shade(light * 0.4)), (0.62, 2, inside))
                for scale, shift, color in layers:
                    centre = (at[0] + shift, at[1] + shift)
                    c.polygon([polar(cell * scale, 30 + 60 * i, centre) for i in range(6)], color)


def skeleton(c, size):
    """The bones of something that swam here."""
    p = c.palette
    c.glow((0, 0), size * 0.85, p.cloud, 0.8)
    with c.group(turn=c.between(15, 40)):
        for joint in range(21, -1, -1):
            along = joint / 21
            with c.group((math.sin(along * 5) * size * 0.13, size * (along * 1.45 - 0.55)), -math.cos(along * 5) * 24):
                rib = size * 0.36 * math.sin(min(along * 4.4 + 0.6, math.pi))
                for side, light in ((-1, 0.9), (1, 0.55)):
                    if rib > 12 and c.between(0, 1) > 0.08:
                        c.add("path", fill=p.shade(light),
                              d=f"M0 -5Q{side * rib:.0f} {-rib * 0.3:.0f} {side * rib:.0f} "
                              f"{rib * 0.55:.0f}Q{side * rib * 0.86:.0f} {-rib * 0.16:.0f} 0 5Z")
                width = size * 0.05 * (1.2 - along)
                c.polygon([(-width, -size * 0.02), (0, -size * 0.04), (width, -size * 0.02), (0, size * 0.04)],
                          p.shade(0.95), stroke=p.shade(0.3), stroke_width=1)
        with c.group((-size * 0.04, -size * 0.7), -18):
            for side, light in ((-1, 0.95), (1, 0.6)):
                skull = [(0, -0.26), (0.04, -0.23), (0.07, -0.08), (0.13, 0.02), (0.19, 0.19), (0.09, 0.1), (0, 0.13)]
                c.polygon([(side * x * size, y * size) for x, y in skull], p.shade(light))
                c.polygon([(side * x * size, y * size) for x, y in ((0.03, -0.05), (0.09, 0.03), (0.04, 0.03))],
                          p.shade(0.05))
