#!/usr/bin/env bash
# Runs clang-tidy with the checks in .clang-tidy. Exits with a non-zero code on any finding.
#
#   tools/tidy.sh [BASE]   the files changed since this branch left BASE (default: main), committed or not
#   tools/tidy.sh --all    every source file; takes a few seconds of CPU time per file
#
# A changed header is checked through one source file that includes it. JOBS sets the number of processes (default: 3).
set -euo pipefail
cd "$(dirname "$0")/.."
. tools/build.sh

# Prints the header's own source file, or else the first one that includes it, directly or through other headers.
source_for_header() {
    local header=$1 includers
    if [ -f "${header%.h}.cpp" ]; then
        echo "${header%.h}.cpp"
        return
    fi
    includers=$(git grep --untracked -lE "^#include [\"<](${header#*/}|${header##*/})[\">]" -- '*.cpp' '*.h') || return 0
    grep -m1 '\.cpp$' <<< "$includers" || source_for_header "${includers%%$'\n'*}"
}

changed_sources() {
    local file
    { git diff --name-only --diff-filter=d "$1"; git ls-files --others --exclude-standard; } | while read -r file; do
        case $file in
            *.cpp) echo "$file" ;;
            *.h) source_for_header "$file" ;;
        esac
    done | sort -u
}

if [ "${1:-}" = --all ]; then
    sources=$(git ls-files --cached --others --exclude-standard '*.cpp')
else
    base=$(git merge-base "${1:-main}" HEAD)
    sources=$(changed_sources "$base")
fi
if [ -z "$sources" ]; then
    echo "clang-tidy: no C++ files changed"
    exit 0
fi

# The compile commands load the precompiled headers, so those must be up to date.
package_lists+=(tools/packages_check.txt)
build play --quiet CMakeFiles/{platform,game,tests}.dir/cmake_pch.hxx.pch
# Without carets clang doesn't print a count of the warnings that it suppressed in system headers.
nice xargs -d '\n' -n 1 -P "${JOBS:-3}" "clang-tidy-$clang" -p build/play --quiet --extra-arg=-fno-caret-diagnostics <<< "$sources"
echo "clang-tidy: no findings in $(wc -l <<< "$sources") files"
