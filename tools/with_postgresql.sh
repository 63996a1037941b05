#!/usr/bin/env bash
# Runs a command with a PostgreSQL of its own, whose address is in $TEST_POSTGRESQL. The database lives in a temporary
# folder, listens on a Unix socket only, and is gone afterwards.
#
#   tools/with_postgresql.sh build/play/tests --gtest_filter='*Service*'
set -euo pipefail
programs=$(printf '%s\n' /usr/lib/postgresql/*/bin | sort -V | tail -n 1)
# Not in $TMPDIR: a socket's path must be short, and the user postgres must be able to reach it.
folder=$(mktemp -d /tmp/skyrovant-postgresql.XXXXXX)

# PostgreSQL refuses to run as root.
as_owner() (
    cd "$folder"
    if [ "$(id -u)" = 0 ]; then setpriv --reuid postgres --regid postgres --clear-groups "$@"; else "$@"; fi
)
clean_up() {
    [ ! -f "$folder/data/postmaster.pid" ] || as_owner "$programs/pg_ctl" stop --silent -D data -m immediate || true
    rm -rf "$folder"
}
trap clean_up EXIT
[ "$(id -u)" != 0 ] || chown postgres "$folder"

as_owner "$programs/initdb" -D data --username skyrovant --auth trust --encoding UTF8 --no-locale --no-sync > /dev/null
options="-c listen_addresses='' -k $folder -p 5432 -c max_connections=300 -c shared_buffers=1GB"
as_owner "$programs/pg_ctl" start --silent --timeout 300 -D data -l log -o "$options" || { cat "$folder/log"; exit 1; }
TEST_POSTGRESQL="postgresql:///postgres?user=skyrovant&host=$folder&port=5432" "$@"
