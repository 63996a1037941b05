"""Fails if a source file includes a header from a higher layer. docs/architecture.md explains the layers."""

import re
import sys
from pathlib import Path

SOURCE = Path(__file__).resolve().parent.parent / "src"

# Lowest first. A layer is a folder with all its subfolders; it may include itself and the layers before it.
LAYERS = [
    "platform",
    "backend",
    "server",
    "game/core",
    "game/data",
    "game/services",
    "game/session",
    "game/ui",
    "game/battle",
    "game/bosses",
    "game/pvp",
    "game/screens",
    "game/app",
]

# Layers that are programs of their own, so no other layer may include them.
PROGRAMS = {"server"}

INCLUDE = re.compile(r'\s*#\s*include\s*["<]([^">]+)[">]')


def layer_of(path):
    """Returns the layer of a resolved path, or None if it is in no layer."""
    return next((layer for layer in LAYERS if path.is_relative_to(SOURCE / layer)), None)


def may_include(layer, target):
    if target == layer:
        return True
    return target is not None and target not in PROGRAMS and LAYERS.index(target) < LAYERS.index(layer)


def errors_in(file):
    name = file.relative_to(SOURCE.parent)
    layer = layer_of(file)
    if layer is None:
        yield f"{name}: not in any layer; move it, or add its folder to LAYERS in tools/check_includes.py"
        return
    for number, line in enumerate(file.read_text(encoding="utf-8").splitlines(), 1):
        match = INCLUDE.match(line)
        if not match:
            continue
        candidates = (folder / match[1] for folder in (file.parent, SOURCE))
        header = next((path.resolve() for path in candidates if path.is_file()), None)
        if header and not may_include(layer, layer_of(header)):
            yield f"{name}:{number}: {layer} must not include {match[1]}"


def main():
    files = sorted(path for path in SOURCE.rglob("*") if path.suffix in (".h", ".cpp"))
    errors = [error for file in files for error in errors_in(file)]
    for error in errors:
        print(error, file=sys.stderr)
    return 1 if errors else 0


if __name__ == "__main__":
    sys.exit(main())
