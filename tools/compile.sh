#!/usr/bin/env bash
# Compiler launcher that lets all checkouts on a machine share one ccache. Usage: compile.sh SOURCE_ROOT COMPILER ARGS...
#
# A precompiled header records the absolute paths of its checkout, so it is never cached, and ccache must not hash it.
# Instead we write a checksum of the files that went into it, which ccache reads in its place (pch_external_checksum).
set -euo pipefail
export CCACHE_BASEDIR=$1 CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
export CCACHE_PREFIX=relative_dependencies.sh PATH=$PATH:$1/tools   # runs the compiler
export CCACHE_EXTRAFILES=$1/tools/relative_dependencies.sh           # what it writes is cached too
shift

if [[ " $* " != *" -emit-pch "* ]]; then
    # ccache makes most paths relative itself, but not those behind -Xclang.
    exec ccache "${@/#"$PWD"\//}"
fi

relative_dependencies.sh "$@"
while [ $# -gt 1 ]; do
    case $1 in
        -MF) dependencies=$2 ;;
        -o) output=$2 ;;
    esac
    shift
done
# The dependency file is in Make syntax, "target: file file \". xargs undoes its escaping of spaces, and needs it for quotes.
sed -e '1s/^[^:]*://' -e 's/\\$//' -e "s/['\"]/\\\\&/g" "$dependencies" | xargs cat | sha256sum > "$output.sum"
