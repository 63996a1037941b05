"""Packs the flags of Debian's iso-flags-svg into one picture, and lists them with the names from iso-codes.

usage: make_flags.py OUTPUT_FOLDER
"""
import base64
import json
import subprocess
import sys
from pathlib import Path

COUNTRIES = Path("/usr/share/iso-codes/json/iso_3166-1.json")
DRAWINGS = Path("/usr/share/iso-flags-svg/country-4x3")
WIDTH, HEIGHT, MARGIN, COLUMNS = 64, 48, 4, 16  # pixels; the margin keeps neighbours out of the mipmaps


def rasterize(svg, *options):
    return subprocess.run(["rsvg-convert", *options], input=svg, stdout=subprocess.PIPE, check=True).stdout


def main(folder):
    entries, images = [], []
    for index, country in enumerate(json.loads(COUNTRIES.read_text(encoding="utf-8"))["3166-1"]):
        code = country["alpha_2"].lower()
        x = index % COLUMNS * (WIDTH + 2 * MARGIN) + MARGIN
        y = index // COLUMNS * (HEIGHT + 2 * MARGIN) + MARGIN
        name = country.get("common_name", country["name"])
        entries.append({"name": name, "code": code, "position": [x, y], "size": [WIDTH, HEIGHT]})
        drawing = base64.b64encode((DRAWINGS / f"{code}.svg").read_bytes()).decode()
        images.append(f'<image x="{x}" y="{y}" width="{WIDTH}" height="{HEIGHT}" preserveAspectRatio="none" '
                      f'href="data:image/svg+xml;base64,{drawing}"/>')
    size = f'width="{COLUMNS * (WIDTH + 2 * MARGIN)}" height="{y + HEIGHT + MARGIN}"'
    sheet = f'<svg xmlns="http://www.w3.org/2000/svg" {size}>{"".join(images)}</svg>'
    folder.mkdir(parents=True, exist_ok=True)
    (folder / "Flags.png").write_bytes(rasterize(sheet.encode(), "--unlimited"))
    (folder / "dataFlag.json").write_text(json.dumps(entries))


main(Path(sys.argv[1]))
