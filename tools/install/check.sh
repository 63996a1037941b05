#!/usr/bin/env bash
# Installs the optimised build into a temporary folder and plays that copy from elsewhere. A missing file is a logged
# error, which fails a scripted run.
set -euo pipefail
prefix=$(mktemp -d)
trap 'rm -rf "$prefix"' EXIT
cmake --install build/play --prefix "$prefix" > /dev/null
cd /
export SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy XDG_DATA_HOME=$prefix/saves
for options in "--fresh" "--fight Diptera" "--screen leaderboard --language Korean"; do
    # shellcheck disable=SC2086  # word splitting is intended
    "$prefix/bin/skyrovant" $options --frames 300 --picture "$prefix/last.png"
done
echo "The installed copy runs."
