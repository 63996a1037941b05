#!/usr/bin/env bash
# Installs the optimised build into a temporary folder, as if that were ~/.local with an older version, and plays that
# copy from elsewhere. A missing file is a logged error, which fails a scripted run. Deleting the game's data must leave
# the saves.
set -euo pipefail
prefix=$(mktemp -d --suffix=' [1]')
trap 'rm -rf "$prefix"' EXIT
mkdir -p "$prefix/share/skyrovant/Scenes"
cmake --install build/play --prefix "$prefix" > /dev/null
cd /
export SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy XDG_DATA_HOME=$prefix/share
for options in "" "--fight Diptera" "--screen leaderboard --language Korean"; do
    # shellcheck disable=SC2086  # word splitting is intended
    "$prefix/bin/skyrovant" $options --frames 300 --picture "$prefix/last.png"
done
rm -r "$prefix/share/games/skyrovant"
ls "$prefix/share/skyrovant/files/preferences.json" > /dev/null
[ ! -e "$prefix/share/skyrovant/Scenes" ] || { echo "The older version's data is still beside the saves."; exit 1; }
echo "The installed copy runs."
