# Sourced by the build scripts: installs missing Debian packages and builds a CMake preset.

# The packages to install. A script may set other lists after sourcing this file.
package_lists=(tools/packages_server.txt tools/packages.txt)

missing_packages() {
    local package
    while read -r package; do
        [ "$(dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || echo "$package"
    done < <(cat "${package_lists[@]}")
}

install_missing() {
    local missing
    missing=$(missing_packages)
    [ -n "$missing" ] || return 0
    echo "Installing" $missing
    local as_root=""
    [ "$(id -u)" = 0 ] || as_root=sudo
    $as_root apt-get update -q
    # shellcheck disable=SC2086  # word splitting is intended
    $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends $missing
}

build() {
    local preset=$1
    shift
    install_missing
    [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset" > /dev/null
    ninja -C "build/$preset" "$@"
}
