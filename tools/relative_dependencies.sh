#!/usr/bin/env bash
# Runs a compiler, and makes the paths of the checkout ($CCACHE_BASEDIR) relative in the dependency file that it writes.
# ccache does this only for paths without spaces, and else would give them to other checkouts. Ninja can't read the
# apostrophe in an absolute path, and would compile everything anew each time. Paths in the build folder don't name it, as
# ccache gives them to other presets too.
set -euo pipefail
"$@"
while [ $# -gt 1 ]; do
    if [ "$1" = -MF ]; then
        text=$(< "$2")
        text=${text//"${PWD// /\\ }/"/}
        echo "${text//"${CCACHE_BASEDIR// /\\ }/"/"$(realpath --relative-to=. "$CCACHE_BASEDIR")/"}" > "$2"
    fi
    shift
done
