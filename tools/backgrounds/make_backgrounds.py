#!/usr/bin/env python3
"""Draws the battle backgrounds into Resources/Art/Backgrounds and writes their prefabs. Manual edits are overwritten.

A map is a nebula three screens long, three landmarks that drift in front of it, a faster middle layer of large shapes
at the sides, and the stars and dust that all maps share (Prefabs/Maps/Base). To add one, add a row to MAPS and list it
in Prefabs/Others/Background.json. `LongBackgrounds.*` checks the brightness limit and the shots' contrast.
"""
import json
import pathlib
import random
import shutil

import landmarks as far
import props
from canvas import Canvas, Palette, mix

RESOURCES = pathlib.Path(__file__).resolve().parents[2] / "Resources"
WIDTH, LENGTH = 720, 3840  # pixels
PIXELS_PER_UNIT = 128
MIDDLE_LENGTH, PROP_COUNT = 40, 8  # units; shapes along it

# name: title, palette (night, cloud, light, accent), tilt of the nebula's streaks, props,
# landmarks as (function, size, x, arguments...)
MAPS = {
    "Map1": ("Home orbit", ("#0B1026", "#26378F", "#4F6FC8", "#1F8FA8"), -28, (props.girders, props.rocks),
             [(far.planet, 480, 270, "oceans"), (far.station, 330, -130), (far.fleet, 300, 110)]),
    "Map2": ("Green reef", ("#04161A", "#0C5450", "#2C8C80", "#3F9C4C"), 20, (props.coral, props.cloud),
             [(far.planet, 460, -130, "bands", True), (far.skeleton, 400, 90), (far.comet, 330, -40)]),
    "Map3": ("Dead moon", ("#0A0D18", "#252D48", "#68749A", "#B4642C"), 0, (props.rocks, props.girders),
             [(far.planet, 470, -260, "craters"), (far.shattered_moon, 360, 100), (far.station, 250, -110, 4)]),
    "Map4": ("Ice belt", ("#061320", "#10486C", "#3C86B0", "#2AA0B8"), -35, (props.shards, props.rocks),
             [(far.crystals, 330, 150), (far.planet, 430, -230, "ice"), (far.comet, 400, 40)]),
    "Map5": ("Red giant", ("#170812", "#56142C", "#8C4048", "#B8400C"), 15, (props.rocks, props.cloud),
             [(far.sun, 500, -210), (far.planet, 260, 170, "lava"), (far.gate, 300, -90, False)]),
    "Map6": ("Wreck field", ("#0A1416", "#1C3C44", "#54807C", "#B85C1C"), -10, (props.plates, props.girders),
             [(far.wreck, 440, 60), (far.gate, 340, -140, False), (far.wreck, 280, 130)]),
    "Map7": ("Storm", ("#0A0C24", "#2C3480", "#5660B8", "#3070D8"), 0, (props.cloud, props.cloud),
             [(far.whirlpool, 460, 80), (far.planet, 380, -240, "bands"), (far.station, 260, 150, 8)]),
    "Map8": ("Golden dust", ("#140E0A", "#4E3412", "#94703C", "#B87818"), -42, (props.rocks, props.shards),
             [(far.planet, 500, 110, "bands", True), (far.hive, 300, -170), (far.galaxy, 340, 80)]),
    "Map9": ("Shipyards", ("#080F1C", "#183454", "#54789C", "#C07820"), 30, (props.girders, props.plates),
             [(far.shipyard, 460, -70), (far.fleet, 340, 110), (far.planet, 400, -280, "oceans")]),
    "Map10": ("Leviathan's grave", ("#0C1410", "#28422C", "#788C6C", "#2C9C7C"), 35, (props.coral, props.rocks),
              [(far.skeleton, 500, -40), (far.shattered_moon, 300, 140), (far.whirlpool, 320, -120)]),
    "Map11": ("Crystal deep", ("#100A1E", "#38205C", "#6460A8", "#1C94B0"), -20, (props.shards, props.shards),
              [(far.crystals, 420, -150), (far.galaxy, 400, 70), (far.planet, 340, 200, "ice", True)]),
    "Map12": ("The gates", ("#061218", "#104050", "#4C7C94", "#14A890"), 50, (props.girders, props.rocks),
              [(far.gate, 420, 70), (far.fleet, 320, -120), (far.planet, 420, 280, "craters")]),
    "Map13": ("The hive", ("#140C08", "#40300C", "#80602C", "#7C9414"), 10, (props.coral, props.plates),
              [(far.hive, 460, 170), (far.wreck, 340, -100), (far.planet, 380, -250, "lava")]),
    "Map14": ("Event horizon", ("#07060F", "#281C48", "#585080", "#C85820"), -16, (props.rocks, props.plates),
              [(far.black_hole, 500, 20), (far.shattered_moon, 320, -130), (far.galaxy, 300, 130)]),
    # Cold colours, as most enemies of hard mode are red.
    "Hard1": ("Frozen furnace", ("#040A18", "#12305C", "#44709C", "#10A0D0"), -30, (props.rocks, props.plates),
              [(far.planet, 470, 250, "lava"), (far.wreck, 380, -80), (far.sun, 380, -170)]),
    "Hard2": ("The rift", ("#060C14", "#1A3440", "#4C7480", "#18A870"), 60, (props.shards, props.cloud),
              [(far.gate, 440, -60), (far.black_hole, 420, 70), (far.hive, 330, -170)]),
}


def nebula(c, tilt):
    """Each sheet of noise fades out at its own seam, and the seams lie apart, so the whole repeats without one."""
    p = c.palette
    c.box(-WIDTH / 2, -LENGTH / 2, WIDTH, LENGTH, p.night)
    fade = c.gradient("linearGradient", [(0, "#FFF", 0), (0.12, "#FFF", 1), (0.88, "#FFF", 1), (1, "#FFF", 0)], x2=0,
                      y2=1)
    mask = c.define("mask", f'<rect x="{-WIDTH // 2}" y="{-LENGTH // 2}" width="{WIDTH}" height="{LENGTH}" '
                            f'fill="{fade}"/>')
    sheets = [(p.cloud, "0.0022", 0.5, 3, 0.58, 0), (mix(p.cloud, p.accent, 0.6), "0.003", 0.22, 4, 0.45, 0),
              (p.light, "0.0016 0.007", 0.16, 4, 0.3, tilt), (p.night, "0.004 0.006", 0.3, 6, 0.7, 0)]
    for index, (color, frequency, cover, contrast, opacity, skew) in enumerate(sheets):
        with c.group(id=f"sheet{index}", mask=mask, opacity=opacity):
            with c.group(transform=f"skewY({skew})"):
                c.noise(WIDTH, LENGTH + 1400 * bool(skew), color, frequency, cover, contrast, 5)
        c.definitions.append("".join(c.body[1 + 2 * index:]))
        del c.body[1 + 2 * index:]
        for shift in (0, -LENGTH):
            c.add("use", href=f"#sheet{index}", y=index * LENGTH // 4 + shift)


def stars():
    c = Canvas("Stars", WIDTH, 1280, None)
    for _ in range(190):
        brightness = c.between(0, 1) ** 3
        c.circle((c.between(-356, 356), c.between(-636, 636)), 0.7 + 0.5 * brightness,
                 c.random.choice(["#9FB2E8", "#DCE6F7", "#F4DCB6"]),
                 opacity=round(0.25 + 0.6 * brightness, 2))
    return c


def save(canvas, name):
    path = RESOURCES / "Art/Backgrounds" / f"{name}.svg"
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(canvas.svg())
    return f"Backgrounds/{name}"


def sprite(name, picture, x, y, order, scale=1):
    node = {"name": name, "at": [round(x, 2), round(y, 2)], "scale": round(scale, 2),
            "Sprite": {"picture": picture, "layer": "Background", "order": order}}
    return "      " + json.dumps(node)


def make_map(name, title, colors, tilt, prop_kinds, landmarks):
    palette, placement = Palette(*colors), random.Random(title)
    sky = Canvas(f"{title}: nebula", WIDTH, LENGTH, palette)
    nebula(sky, tilt)

    far_nodes = []
    for index, (draw, size, x, *arguments) in enumerate(landmarks, 1):
        c = Canvas(f"{title}: {draw.__name__.replace('_', ' ')} {index}", size * 2, size * 2, palette)
        draw(c, size, *arguments)
        y = (index - 1) * LENGTH / len(landmarks) / PIXELS_PER_UNIT + 1.5
        far_nodes.append(sprite(f"Landmark{index}", save(c, f"{name}/landmark{index}"), x / PIXELS_PER_UNIT, y, -2))

    pictures = []
    for index, size in enumerate((230, 200, 170, 150), 1):
        c = Canvas(f"{title}: prop {index}", size * 2, size * 2, palette)
        prop_kinds[(index - 1) % 2](c, size)
        pictures.append(save(c, f"{name}/prop{index}"))
    # At the sides only, so that nobody mistakes them for obstacles. Each picture appears once on either side.
    middle_nodes = [sprite(f"Prop{index + 1}", pictures[index % 4],
                           (-1) ** (index + index // 4) * placement.uniform(2.25, 2.8),
                           (index + placement.uniform(-0.25, 0.25)) * MIDDLE_LENGTH / PROP_COUNT, -1,
                           placement.uniform(0.95, 1.25))
                    for index in range(PROP_COUNT)]

    separator = ",\n"
    (RESOURCES / "Prefabs/Maps" /
     f"{name}.json").write_text(f"""// {title}. Written by tools/backgrounds/make_backgrounds.py.
{{
  "from": "Prefabs/Maps/Base",
  "children": [
    {{ "name": "Nebula", "Sprite": {{ "picture": "{save(sky, f'{name}/nebula')}" }} }},
    {{ "name": "Far", "children": [
{separator.join(far_nodes)}] }},
    {{ "name": "Middle", "children": [
{separator.join(middle_nodes)}] }},
    {{ "name": "Dust", "Particles": {{ "color": "{mix(colors[2], '#FFFFFF', 0.5)}" }} }}
  ]
}}
""")


if __name__ == "__main__":
    shutil.rmtree(RESOURCES / "Art/Backgrounds")
    save(stars(), "stars")
    for map_name, row in MAPS.items():
        make_map(map_name, *row)
