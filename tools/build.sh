# Sourced by the build scripts, in the checkout's folder: installs missing packages and builds a CMake preset.
cd -P .   # CMake doesn't know the checkout by a symbolic link's name

# The packages to install, in which $clang stands for the compiler's version. A script may set other lists.
package_lists=(tools/packages_server.txt tools/packages.txt)

fail() {
    echo "$@" >&2
    exit 1
}

# The newest installed clang from 16 on, or else the system's default one, or else the oldest that the system offers.
# The newest on offer may be one that nobody has tried: Debian adds compilers to its stable releases.
find_clang() {
    local version default
    for version in $(compgen -c clang++- | sed -n 's/^clang++-\([0-9]*\)$/\1/p' | sort -rnu); do
        if [ "$version" -ge 16 ] && hash "ld.lld-$version" 2> /dev/null; then
            echo "$version"
            return
        fi
    done
    hash apt-cache 2> /dev/null || return 0
    default=$(apt-cache depends clang 2> /dev/null | sed -n 's/.*Depends: clang-\([0-9]*\)$/\1/p')
    { echo "$default"; apt-cache pkgnames clang- 2> /dev/null | sed -n 's/^clang-\([0-9]*\)$/\1/p' | sort -n; } |
        awk '$1 >= 16 { print; exit }'
}

as_root() {
    if [ "$(id -u)" = 0 ]; then "$@"; else sudo "$@"; fi
}

missing_packages() {
    local wanted
    wanted=$(sed "s/\$clang/${clang:-16}/" "${package_lists[@]}")
    # shellcheck disable=SC2086  # word splitting is intended
    comm -23 <(sort -u <<< "$wanted") \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2> /dev/null | sed -n 's/^installed //p' | sort)
}

install() {
    echo "Installing" "$@"
    as_root env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends "$@"
}

install_missing() {
    local missing
    clang=$(find_clang)
    if ! hash dpkg-query 2> /dev/null; then
        [ -n "$clang" ] || fail "Install clang and lld, version 16 or newer, as clang++-16 and ld.lld-16, for example."
        return   # CMake names any library that this system lacks
    fi
    missing=$(missing_packages)
    [ -n "$missing" ] || return 0
    if [ "$(id -u)" != 0 ]; then   # name them before sudo asks for a password, which not everybody has
        echo "These packages are missing:" $missing >&2
        [[ $missing != *lld-* ]] || echo "Any version of clang and lld from 16 on will do." >&2
        hash sudo 2> /dev/null || fail "Let root install them, after 'apt-get update', or install sudo."
    fi
    as_root apt-get update -q
    clang=$(find_clang)   # only now is it certain what the system offers
    [ -n "$clang" ] || fail "Skyrovant builds with clang 16 or newer, which this system doesn't offer."
    # shellcheck disable=SC2046  # word splitting is intended
    install $(missing_packages)
}

# A build folder holds absolute paths, so a checkout that was moved or copied needs a new one.
configure() {
    if [ ! -f "build/$1/build.ninja" ] || ! grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "build/$1/CMakeCache.txt"; then
        cmake --fresh --preset "$1" -D CMAKE_CXX_COMPILER="clang++-$clang" > /dev/null
    fi
}

# Clang refuses a precompiled header after an update of the system's headers. Ninja doesn't notice those, as packages
# keep the dates of their files, but dpkg writes their list anew.
drop_outdated_headers() {
    local header
    find "build/$1" -name '*.pch' | while read -r header; do
        [ -z "$(find /var/lib/dpkg/info -name '*-dev*.list' -newer "$header" -print -quit 2> /dev/null)" ] || rm "$header"
    done
}

build() {
    local preset=$1
    shift
    install_missing
    { mkdir -p "build/$preset" && [ -w "build/$preset" ]; } || fail "The build can't write to $PWD/build."
    drop_outdated_headers "$preset"
    if ! { configure "$preset" && ninja -C "build/$preset" "$@"; }; then
        [ "$(df --output=avail . | tail -n 1)" -gt 200000 ] || fail "The disk is full: the build needs up to 2 GB."
        return 1
    fi
}
