"""A small SVG writer, and the palette that every shape of a map is shaded with. Light comes from the upper left."""
import contextlib
import math
import random

MAX_BRIGHTNESS = 0.35  # luma; anything brighter and wider than a speck competes with the bullets
MAX_LUMINANCE = 0.1  # linear; at the same luma, green and cyan are far brighter than grey
MAX_RED = 0.5  # bullets have red rims


def rgb(color):
    return [int(color[i:i + 2], 16) / 255 for i in (1, 3, 5)]


def mix(first, second, amount):
    return "#" + "".join(f"{round((a + (b - a) * amount) * 255):02X}" for a, b in zip(rgb(first), rgb(second)))


def luminance(color):
    red, green, blue = (c / 12.92 if c <= 0.04045 else ((c + 0.055) / 1.055) ** 2.4 for c in rgb(color))
    return 0.2126 * red + 0.7152 * green + 0.0722 * blue


def dimmed(color):
    """Darkens a colour to the brightness limits."""
    red, green, blue = rgb(color)
    luma = 0.299 * red + 0.587 * green + 0.114 * blue
    color = mix("#000000", color, min(1, MAX_BRIGHTNESS / luma, MAX_RED / red))
    while luminance(color) > MAX_LUMINANCE:
        color = mix("#000000", color, 0.98)
    return color


def polar(radius, degrees, centre=(0, 0)):
    return centre[0] + radius * math.cos(math.radians(degrees)), centre[1] + radius * math.sin(math.radians(degrees))


class Palette:
    """`night` is empty space, `cloud` the nebula, `light` a lit surface and `accent` whatever glows."""

    def __init__(self, night, cloud, light, accent):
        self.night, self.cloud, self.light, self.accent = night, dimmed(cloud), dimmed(light), dimmed(accent)
        self.lamp = mix(accent, "#FFFFFF", 0.45)  # for specks only

    def shade(self, light):
        """The colour of a surface: 0 is in shadow, 1 fully lit."""
        return mix(mix(self.night, "#000000", 0.25), self.light, min(max(light, 0), 1))


class Canvas:
    """One drawing, centred on 0,0. The same title always gives the same random numbers."""

    def __init__(self, title, width, height, palette):
        self.title, self.width, self.height, self.palette = title, width, height, palette
        self.random = random.Random(title)
        self.definitions, self.body = [], []

    def between(self, low, high):
        return self.random.uniform(low, high)

    @staticmethod
    def attributes(values):
        def text(value):
            return f"{value:.4g}" if isinstance(value, float) else value
        return "".join(f' {name.replace("_", "-")}="{text(value)}"' for name, value in values.items())

    def add(self, tag, **values):
        self.body.append(f"<{tag}{self.attributes(values)}/>")

    def define(self, tag, content, **values):
        name = f"d{len(self.definitions)}"
        self.definitions.append(f'<{tag} id="{name}"{self.attributes(values)}>{content}</{tag}>')
        return f"url(#{name})"

    @contextlib.contextmanager
    def group(self, at=(0, 0), turn=0, scale=(1, 1), **values):
        steps = [f"translate({at[0]:.0f} {at[1]:.0f})"] * (at != (0, 0)) + [f"rotate({turn:.0f})"] * (turn != 0)
        steps += [f"scale({scale[0]:.3g} {scale[1]:.3g})"] * (scale != (1, 1))
        if steps:
            values["transform"] = " ".join(steps)
        self.body.append(f"<g{self.attributes(values)}>")
        yield
        self.body.append("</g>")

    @staticmethod
    def points(corners):
        return " ".join(f"{x:.0f},{y:.0f}" for x, y in corners)

    def polygon(self, corners, fill, **values):
        self.add("polygon", points=self.points(corners), fill=fill, **values)

    def line(self, corners, color, width, **values):
        self.add("polyline", points=self.points(corners), fill="none", stroke=color, stroke_width=width, **values)

    def circle(self, centre, radius, fill, **values):
        self.add("circle", cx=round(centre[0]), cy=round(centre[1]), r=round(radius, 1), fill=fill, **values)

    def box(self, x, y, width, height, fill, **values):
        self.add("rect", x=round(x), y=round(y), width=round(width), height=round(height), fill=fill, **values)

    def gradient(self, tag, stops, **values):
        """Stops are (offset, colour, opacity)."""
        return self.define(tag, "".join(f'<stop offset="{offset:.3g}" stop-color="{color}" '
                                        f'stop-opacity="{opacity:.2g}"/>'
                                        for offset, color, opacity in stops), **values)

    def lit(self, bright, dark):
        """A fill that darkens from the upper left to the lower right."""
        shade = self.palette.shade
        return self.gradient("linearGradient", [(0, shade(bright), 1), (1, shade(dark), 1)], x2=1, y2=1)

    def glow(self, centre, radius, color, opacity):
        stops = [(0, color, opacity), (0.35, color, opacity * 0.5), (0.7, color, opacity * 0.12), (1, color, 0)]
        self.circle(centre, radius, self.gradient("radialGradient", stops))

    def clip(self, corners):
        return self.define("clipPath", f'<polygon points="{self.points(corners)}"/>')

    def clip_disc(self, radius):
        return self.define("clipPath", f'<circle r="{radius:.0f}"/>')

    def blur(self, amount):
        return self.define("filter", f'<feGaussianBlur stdDeviation="{amount}"/>', x="-30%", y="-30%", width="160%",
                           height="160%")

    def noise(self, width, height, color, frequency, cover=0.5, contrast=4, octaves=4, **values):
        """Fills a box with patches of a colour; `cover` is roughly the share that they take."""
        red, green, blue = (f"{channel:.2f}" for channel in rgb(color))
        offset = 0.5 - contrast * (0.72 - 0.44 * cover)
        content = (f'<feTurbulence type="fractalNoise" baseFrequency="{frequency}" numOctaves="{octaves}" '
                   f'seed="{self.random.randrange(999)}"/><feColorMatrix values="0 0 0 0 {red} 0 0 0 0 {green} '
                   f'0 0 0 0 {blue} {contrast} 0 0 0 {offset:.2f}"/>')
        patches = self.define("filter", content, x=0, y=0, width=1, height=1, color_interpolation_filters="sRGB")
        self.box(-width / 2, -height / 2, width, height, "#000", filter=patches, **values)

    def svg(self):
        return "\n".join([
            f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{-self.width // 2} {-self.height // 2} {self.width} '
            f'{self.height}" width="{self.width}" height="{self.height}">',
            f"<title>{self.title}</title>", "<!-- Written by tools/backgrounds/make_backgrounds.py. -->",
            "<defs>", *self.definitions, "</defs>", "".join(self.body), "</svg>", ""])
