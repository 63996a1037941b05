#!/usr/bin/python3
"""Measures the level, spectrum and loop seam of rendered sounds.

measure.py [--sheet IMAGE] FILE...     prints a line for each file and draws waveforms above spectrograms
measure.py --battle ASSETS             mixes forty random effects in ten seconds, thirty times, at the game's volumes,
                                       over ten seconds of battle music

Needs sox, numpy and Pillow.
"""
import functools
import glob
import os
import random
import re
import subprocess
import sys
import tempfile

import numpy as np

RATE = 44100
SPEAKER = ["highpass", "250"]   # approximates a phone speaker

# The game's playback volumes (default 1), and each effect's relative frequency in a battle.
VOLUMES = {
    "spitfireMissile": 0.7, "proximo_turret": 0.8, "enemy_shoot": 0.6, "enemy_die": 0.45, "elite_dive": 0.7,
    "elite_get_hit": 0.1, "elite_tank_get_hit": 0.1, "miniboss_target_bomb": 0.7, "miniboss_get_hit": 0.3,
    "boss_get_hit": 0.5, "effBtnClick": 0.5,
}
BATTLE = {
    "main_gun": 8, "proximo_turret": 6, "valiantSuperTurret": 4, "fizard_missile": 4, "spitfireMissile": 4,
    "tempest_lightning": 2, "cryOIce": 2, "redTailShootLaser": 2, "rocket_launch": 1, "enemy_shoot": 8, "enemy_die": 8,
    "enemy_dive": 2, "elite_shoot": 2, "elite_get_hit": 6, "elite_tank_get_hit": 4, "get_item_gold": 6,
    "get_item_gun_upgrade": 1, "miniboss_shoot_small": 3, "miniboss_shoot_medium": 1, "miniboss_get_hit": 4,
    "miniboss_die": 0.3, "boss_get_hit": 6, "boss_bullet_medium": 2, "boss_bullet_hellshoot": 0.5,
    "boss_part_explode": 0.3,
}

MUSIC = {"soundTracks": 0.7, "soundtrack_boss": 0.6}


@functools.lru_cache(maxsize=None)
def load(file, *effects):
    command = ["sox", file, "-t", "f32", "-c", "1", "-r", str(RATE), "-", *effects]
    raw = subprocess.run(command, check=True, capture_output=True).stdout
    return np.frombuffer(raw, dtype=np.float32).astype(float)


def decibels(value):
    return 20 * np.log10(max(value, 1e-6))


def rms(samples):
    return decibels(np.sqrt(np.mean(samples ** 2))) if len(samples) else -120


def loudest(samples, seconds=0.2):
    """Returns the RMS level of the loudest window; shorter sounds are padded with silence."""
    window = int(seconds * RATE)
    energy = np.concatenate([np.zeros(window), np.cumsum(samples ** 2)])
    return 10 * np.log10(max((energy[window:] - energy[:-window]).max() / window, 1e-12))


def window_levels(samples, seconds=0.2):
    """Returns the RMS level of each window."""
    return [rms(part) for part in np.array_split(samples, int(len(samples) / seconds / RATE))]


def centroid(samples):
    power = np.abs(np.fft.rfft(samples)) ** 2
    return (np.fft.rfftfreq(len(samples), 1 / RATE) * power).sum() / power.sum()


def print_line(file):
    samples = load(file)
    peak = np.abs(samples).max()
    start = np.argmax(np.abs(samples) > 0.01 * peak) / RATE * 1000
    seam = ""
    loop = re.search(rb"LOOPSTART=(\d+)", open(file, "rb").read(4096))
    if loop:
        jump = abs(samples[int(loop[1])] - samples[-1])   # compared with the usual sample-to-sample step
        usual = np.percentile(np.abs(np.diff(samples)), 99.5)
        seam = f"  loop, seam {jump / usual:4.1f}"
    print(f"{os.path.basename(file):34}{len(samples) / RATE:7.3f} s  peak {decibels(peak):6.1f}"
          f"  rms {rms(samples):6.1f}  heard {loudest(load(file, *SPEAKER)):6.1f}"
          f"  centre {centroid(samples):6.0f} Hz  starts {start:4.1f} ms{seam}")


def draw_cell(file, width, height):
    from PIL import Image, ImageDraw
    cell = Image.new("RGB", (width, 2 * height + 14), "black")
    draw = ImageDraw.Draw(cell)
    samples = load(file)
    draw.text((2, 1), f"{os.path.basename(file)[:-4]}  {len(samples) / RATE:.2f} s", fill="white")
    for x, part in enumerate(np.array_split(samples, width)):
        if len(part):
            middle = 14 + height / 2
            draw.line([x, middle - part.max() * height / 2, x, middle - part.min() * height / 2], fill=(90, 200, 255))
    with tempfile.NamedTemporaryFile(suffix=".png") as image:
        subprocess.run(["sox", file, "-n", "remix", "1", "rate", "16000", "spectrogram", "-r", "-x", str(width),
                        "-y", "129", "-z", "80", "-o", image.name], check=True, capture_output=True)
        cell.paste(Image.open(image.name).convert("RGB").resize((width, height)), (0, 14 + height))
    return cell


def draw_sheet(files, image, columns=8, width=230, height=90):
    from PIL import Image
    rows = -(-len(files) // columns)
    sheet = Image.new("RGB", (columns * (width + 6), rows * (2 * height + 20)), (40, 40, 40))
    for index, file in enumerate(files):
        position = (index % columns * (width + 6), index // columns * (2 * height + 20))
        sheet.paste(draw_cell(file, width, height), position)
    sheet.save(image)


def files_of(assets, name):
    return sorted(glob.glob(f"{assets}/*/{name}.ogg") + glob.glob(f"{assets}/*/{name}-[0-9].ogg"))


def mix_battle(assets, seed, effects=()):
    rng = random.Random(seed)
    mix = np.zeros(16 * RATE)
    for name in rng.choices(list(BATTLE), BATTLE.values(), k=40):
        sound = load(rng.choice(files_of(assets, name)), *effects) * VOLUMES.get(name, 1)
        start = int(rng.uniform(0, 10) * RATE)
        mix[start:start + len(sound)] += sound[:len(mix) - start]
    name = rng.choice(list(MUSIC))
    music = load(rng.choice(files_of(assets, name)), *effects) * MUSIC[name]
    start = int(rng.uniform(0, len(music) / RATE - 10) * RATE)
    return mix[:10 * RATE] + music[start:start + 10 * RATE]


def check_battle(assets):
    """Fails if the mix clips, or if a loud battle masks the boss warning or the player's death."""
    lowest, highest = 99, -99
    for seed in range(30):
        mix = mix_battle(assets, seed)
        heard = np.percentile(window_levels(mix_battle(assets, seed, SPEAKER)), 90)   # 90th percentile of the level
        line = f"battle {seed}: peak {decibels(np.abs(mix).max()):5.1f}  heard {heard:6.1f}"
        for name in ("boss_warning", "ship_explode"):
            sound = load(f"{assets}/Sounds/{name}.ogg")
            above = loudest(load(f"{assets}/Sounds/{name}.ogg", *SPEAKER)) - heard
            both = max(np.abs(mix[at:at + len(sound)] + sound[:len(mix) - at]).max() for at in range(0, 8 * RATE, RATE))
            lowest, highest = min(lowest, above), max(highest, decibels(both))
            line += f"  {name} +{above:4.1f} dB, peak with it {decibels(both):5.1f}"
        print(line)
    print(f"stands out by at least {lowest:.1f} dB, highest peak {highest:.1f} dB")
    return lowest >= 6 and highest <= 0


if __name__ == "__main__":
    args = sys.argv[1:]
    if args[:1] == ["--battle"]:
        sys.exit(0 if check_battle(args[1]) else 1)
    else:
        image = args[1] if args[:1] == ["--sheet"] else None
        files = args[2:] if image else args
        for file in files:
            print_line(file)
        if image:
            draw_sheet(files, image)
