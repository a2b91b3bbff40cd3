# Shared by ./play and ./check: installs what is missing and builds. Sourced, not run.

packages="cmake ninja-build g++ pkg-config ccache libsdl2-dev libfreetype-dev libpng-dev
    libcurl4-openssl-dev fonts-dejavu-extra fonts-vlgothic"

fail() {
    echo "$1" >&2
    exit 1
}

# install_missing PACKAGE...: asks the package manager only when something is missing.
install_missing() {
    command -v dpkg-query >/dev/null || fail "This needs a Debian machine with: $*"
    missing=""
    for package in "$@"; do
        state=$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null || true)
        [ "$state" = installed ] || missing="$missing $package"
    done
    [ -n "$missing" ] || return 0

    echo "Installing:$missing" >&2
    root=""
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail "Install these packages as root, then start again:$missing"
        root=sudo
    fi
    $root apt-get update -q >&2 || echo "The package lists could not be renewed." >&2
    $root env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends \
        $missing >&2 || fail "These packages could not be installed:$missing"
}

# build FOLDER TARGET [cmake option...]: configures once, then builds what has changed.
build() {
    folder=$1
    target=$2
    shift 2
    if command -v ccache >/dev/null; then
        set -- "$@" -DCMAKE_CXX_COMPILER_LAUNCHER=ccache
        export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1
    fi
    if [ ! -f "$folder/build.ninja" ]; then
        cmake -S . -B "$folder" -G Ninja "$@" >&2 || fail "The build could not be set up."
    fi
    cmake --build "$folder" --target "$target" -- --quiet >&2 || fail "The build failed."
}
