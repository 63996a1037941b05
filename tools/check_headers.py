"""Fails if a header uses something that it doesn't include, which the precompiled headers would hide.

Compiles every header by itself, with the options of the sources beside it. Needs the play preset's build folder.
"""

import json
import os
import shlex
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
BUILD = ROOT / "build/play"
OUTPUT = BUILD / "headers"

# Game code uses engine names unqualified, see game/core/prelude.h.
PRELUDE = "namespace engine {}\nusing namespace engine;\n"


def layer_of(file):
    """Returns the folder in src that the file belongs to."""
    return file.relative_to(ROOT / "src").parts[0]


def options_by_layer():
    """Returns the compiler call for each layer, without the precompiled header, input and output."""
    options = {}
    for entry in json.loads((BUILD / "compile_commands.json").read_text(encoding="utf-8")):
        file = Path(entry["file"])
        if not file.is_relative_to(ROOT / "src"):
            continue
        words = iter(shlex.split(entry["command"]))
        call = []
        for word in words:
            if word == "-Xclang":
                if next(words) == "-fno-pch-timestamp":
                    continue
                next(words), next(words)   # -Xclang and the precompiled header
            elif word in ("-o", "-c"):
                next(words)
            elif not word.startswith(("-O", "-g")):
                call.append(word)
        options[layer_of(file)] = call
    return options


def error_in(header, call):
    """Returns the compiler's messages, or an empty string."""
    name = header.relative_to(ROOT / "src")
    output = OUTPUT / name.with_suffix(".o")
    output.parent.mkdir(parents=True, exist_ok=True)
    prelude = ["-include", str(OUTPUT / "prelude.h")] if layer_of(header) == "game" else []
    command = [ROOT / "tools/compile.sh", ROOT, *call, *prelude, "-Wno-pragma-once-outside-header", "-Wno-unused",
               "-x", "c++", "-MD", "-c", header, "-o", output]
    result = subprocess.run(command, capture_output=True, text=True, cwd=BUILD, check=False)
    return f"src/{name} doesn't compile by itself:\n{result.stderr}" if result.returncode else ""


def main():
    OUTPUT.mkdir(parents=True, exist_ok=True)
    (OUTPUT / "prelude.h").write_text(PRELUDE, encoding="utf-8")
    options = options_by_layer()
    headers = sorted((ROOT / "src").rglob("*.h"))
    with ThreadPoolExecutor(os.cpu_count()) as pool:
        results = pool.map(lambda header: error_in(header, options[layer_of(header)]), headers)
        errors = [error for error in results if error]
    for error in errors:
        print(error, file=sys.stderr)
    return 1 if errors else 0


if __name__ == "__main__":
    sys.exit(main())
