# Shared by ./play and ./check: installs what is missing and builds. Sourced, not run.

packages="cmake ninja-build g++ pkg-config ccache libsdl2-dev libfreetype-dev libpng-dev
    libcurl4-openssl-dev libgtest-dev fonts-dejavu-extra fonts-vlgothic"

fail() {
    echo "$1" >&2
    exit 1
}

# install_missing PACKAGE...: asks the package manager only for packages that were not there the last
# time; build/packages remembers them.
install_missing() {
    known=$(cat build/packages 2>/dev/null || true)
    unknown=""
    for package in "$@"; do
        case " $known " in
        *" $package "*) ;;
        *) unknown="$unknown $package" ;;
        esac
    done
    [ -n "$unknown" ] || return 0

    command -v dpkg-query >/dev/null || fail "This needs a Debian machine with:$unknown"
    missing=""
    for package in $unknown; do
        state=$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null || true)
        [ "$state" = installed ] || missing="$missing $package"
    done
    [ -z "$missing" ] || install $missing
    mkdir -p build
    echo "$known$unknown" >build/packages
}

install() {
    echo "Installing: $*" >&2
    root=""
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail "Install these packages as root, then start again: $*"
        root=sudo
    fi
    $root apt-get update -q >&2 || echo "The package lists could not be renewed." >&2
    $root env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends \
        "$@" >&2 || fail "These packages could not be installed: $*"
}

# build FOLDER TARGET [cmake option...]: configures once, then builds what has changed. It is silent
# when nothing has.
build() {
    folder=$1
    target=$2
    shift 2
    if command -v ccache >/dev/null; then
        set -- "$@" -DCMAKE_CXX_COMPILER_LAUNCHER=ccache
        export CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1
    fi
    if [ ! -f "$folder/build.ninja" ]; then
        echo "Building for the first time; this takes a few minutes." >&2
        cmake -S . -B "$folder" -G Ninja "$@" >&2 || build_failed "The build could not be set up."
    fi
    output=$(cmake --build "$folder" --target "$target" -- --quiet 2>&1) || {
        echo "$output" >&2
        build_failed "The build failed."
    }
}

# Perhaps a package has been removed since: the next start looks again.
build_failed() {
    rm -f build/packages
    fail "$1"
}
