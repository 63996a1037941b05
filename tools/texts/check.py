#!/usr/bin/python3
"""Checks the tables in Resources/Data/Localization: every key in every language, in the same order and style,
with the same placeholders, no empty value, no missing glyph, and no text too wide for its widget. Widths are
measured with the game's fonts, in canvas units. Exits with 1 on any error."""
import json, re, subprocess, sys
from collections import Counter
from functools import lru_cache
from pathlib import Path
from fontTools.ttLib import TTFont

ROOT = Path(__file__).resolve().parents[2] / "Resources/Data/Localization"
LANGUAGES = ["English", "Vietnamese", "Russian", "Korean", "Japanese", "Spanish", "Portuguese"]
TABLES = [".", "Sentences"]
FIELDS = ["key", "value", "Font", "FontStyle", "FontSize", "LineSpacing"]

DISPLAY, TEXT = "Anton-Regular", "Teko-Light"      # the table format's names for our two typefaces
# Font, FontStyle, FontSize: maximum width, maximum number of lines
STYLES = {
    (DISPLAY, "Bold", "60"): (600, 1),             # victory, praise, the home screen's gold button
    (DISPLAY, "Bold", "48"): (560, 1),             # popup titles, gold buttons, wave banners
    (DISPLAY, "Bold", "34"): (440, 1),             # headings
    (TEXT, "Bold", "32"): (480, 1),                # texts that float over the battle
    (TEXT, "Bold", "30"): (360, 1),                # buttons
    (TEXT, "Bold", "28"): (400, 1),                # values
    (TEXT, "Bold", "26"): (560, 1),                # rows
    (TEXT, "Bold", "24"): (136, 1),                # tab labels, switches
    (TEXT, "Normal", "26"): (592, 5),              # body text in popups and on the loading screen
    (TEXT, "Normal", "24"): (440, 4),              # tooltips and notes
}
BUTTON_MAX_RATIO = 1.4                             # maximum width of a button's text relative to the English
BUTTON_MIN_WIDTH = 136                             # minimum inner width of a button
BUTTON_STYLE = (TEXT, "Bold", "30")
BUTTON_KEYS = ("btn_", "lb_btn_", "txt_subtab_", "txt_shop_")

# Scene texts that code fills with numbers; a key of that name would overwrite them.
RESERVED = {"lb_level", "lbl_lastsync", "txt_maxcampaignlevel", "txt_shipunlocked", "txt_upgradelevel", "txt_gold",
            "txt_crystal"}
# Quest titles are shown unformatted, so they can't have placeholders; some serve as the requirement too.
UNFORMATTED = re.compile(r"txt_quest_(?!.*require$)")

FAMILIES = {DISPLAY: "Jura", TEXT: "Noto Sans Display"}
CJK_FAMILIES = {"Japanese": "Noto Sans CJK JP", "Korean": "Noto Sans CJK KR"}      # for both faces
errors = []


class Face:
    def __init__(self, family, weight):
        found = subprocess.run(["fc-match", "-f", "%{family}|%{file}|%{index}", f"{family}:{weight}"],
                               capture_output=True, text=True, check=True).stdout
        names, path, number = found.split("|")
        if family not in names:
            sys.exit(f"The font {family} isn't installed.")
        font = TTFont(path, fontNumber=int(number), lazy=True)
        self.glyphs, self.advances, self.em = font.getBestCmap(), font["hmtx"], font["head"].unitsPerEm

    def width(self, text, size):
        return sum(self.advances[self.glyphs[ord(c)]][0] for c in text if ord(c) in self.glyphs) * size / self.em


@lru_cache(maxsize=None)
def face(language, font, style):
    return Face(CJK_FAMILIES.get(language, FAMILIES[font]), "bold" if style == "Bold" else "regular")


def wrap(text, measure, max_width, by_character):
    """Returns the number of lines after wrapping and the width of the widest unbreakable part."""
    count, longest = 0, 0
    for paragraph in text.split("\\n"):
        parts = re.findall(r"[A-Za-z0-9,.%{}:]+ ?|.", paragraph) if by_character else re.findall(r"\S+\s*", paragraph)
        count, line = count + 1, ""
        for part in parts:
            longest = max(longest, measure(part.rstrip()))
            if line and measure((line + part).rstrip()) > max_width:
                count, line = count + 1, ""
            line += part
    return count, longest


def placeholders(text):
    return Counter(re.findall(r"\{[^}]*\}|@\w+?@", text))


def read(path):
    try:
        items = json.loads(path.read_text(encoding="utf-8"))["items"]
    except (OSError, ValueError, KeyError, TypeError) as error:
        errors.append(f"{path.relative_to(ROOT)}: cannot be read: {error}")
        return {}
    for key, times in Counter(item.get("key") for item in items).items():
        if times > 1:
            errors.append(f"{path.relative_to(ROOT)}: {key}: defined {times} times")
    return {item.get("key"): item for item in items}


def check(where, language, item, english):
    key, value = item["key"], item["value"]

    def error(text):
        errors.append(f"{where}: {key}: {text}")

    if list(item) != FIELDS or not all(isinstance(field, str) for field in item.values()):
        return error("needs the fields " + ", ".join(FIELDS) + ", all strings")
    if not value.strip():
        return error("is empty")
    if value != value.strip() or re.search(r"[\n\r\t]|  ", value):
        error("has stray whitespace, or a line break that isn't written as \\n")
    rest = re.sub(r"\{\d(?::0+)?\}", "", value)
    if placeholders(value) != placeholders(english["value"]) or re.search(r"[{}]", rest):
        error(f"placeholders differ from the English: {value}")
    if UNFORMATTED.match(key) and "{" in value:
        error("is also shown unformatted, so it can't have a placeholder")

    style = item["Font"], item["FontStyle"], item["FontSize"]
    if style not in STYLES:
        return error(f"unknown style {style}")
    if style != (english["Font"], english["FontStyle"], english["FontSize"]):
        error("style differs from the English")

    typeface, size, (max_width, max_lines) = face(language, *style[:2]), int(style[2]), STYLES[style]
    missing = {c for c in value.replace("\\n", "") if ord(c) not in typeface.glyphs}
    if missing:
        error(f"the font lacks {' '.join(sorted(missing))}")

    def measure(text):                             # a placeholder is about four digits wide
        return typeface.width(re.sub(r"\{\d(?::0+)?\}", "0000", text), size)

    if style == BUTTON_STYLE or key.startswith(BUTTON_KEYS):
        english_width = face("English", *style[:2]).width(re.sub(r"\{\d(?::0+)?\}", "0000", english["value"]), size)
        max_width = min(max_width, max(BUTTON_MAX_RATIO * english_width, BUTTON_MIN_WIDTH))
    if max_lines == 1:
        if measure(value) > max_width + 0.5:
            error(f"is {measure(value):.0f} wide, the limit is {max_width:.0f}: {value}")
    else:
        count, longest = wrap(value, measure, max_width, language == "Japanese")
        if count > max_lines or longest > max_width:
            error(f"takes {count} lines of width {max_width}, the limit is {max_lines}: {value}")


known = {}
for table in TABLES:
    tables = {language: read(ROOT / table / f"{language}.json") for language in LANGUAGES}
    first = tables["English"]
    for key in first:
        if key in known or key in RESERVED:
            errors.append(f"{table}: {key}: duplicate or reserved key")
        known[key] = table
    for language, items in tables.items():
        where = f"{table}/{language}" if table != "." else language
        for key in first.keys() - items.keys():
            errors.append(f"{where}: {key}: missing")
        for key in items.keys() - first.keys():
            errors.append(f"{where}: {key}: not in the English table")
        if items.keys() == first.keys() and list(items) != list(first):
            errors.append(f"{where}: key order differs from the English table")
        for key in first.keys() & items.keys():
            check(where, language, items[key], first[key])

for line in sorted(errors):
    print(line)
print(f"{len(known)} keys in {len(LANGUAGES)} languages, {len(errors)} errors")
sys.exit(bool(errors))
