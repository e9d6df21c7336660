# Read by ./run and ./test: installs what is missing and builds. Expects to be in the project's folder.

say() { echo "kelvaro: $*" >&2; }

# Debian packages from tools/packages.txt, and any that are named, that aren't there yet.
install_packages() {
    local missing
    missing=$(comm -23 <(printf '%s\n' "$@" | cat tools/packages.txt - | grep . | sort -u) \
        <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [ -z "$missing" ] && return
    say "installing $(echo $missing)"
    local as_root=
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || { say "please install these packages as root, then try again"; exit 1; }
        as_root=sudo
    fi
    $as_root apt-get update -q >&2
    $as_root env DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends $missing >&2 ||
        { say "the packages could not be installed"; exit 1; }
}

# build FOLDER TARGETS -- CMAKE OPTIONS: prints the compiler's words only when something is wrong.
build() {
    local folder=$1 targets=() log
    shift
    while [ $# -gt 0 ] && [ "$1" != -- ]; do targets+=("$1"); shift; done
    [ $# -gt 0 ] && shift
    log=$(mktemp)
    # A copy of the project in another place starts afresh.
    grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt" || rm -rf "$folder"
    [ -f "$folder/build.ninja" ] || say "building; the first time this takes some minutes"
    if ! { { [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "$@"; } &&
        cmake --build "$folder" --target "${targets[@]}"; } >"$log" 2>&1; then
        grep -vE '^\[[0-9]+/[0-9]+\]' "$log" | head -n 100 >&2
        rm -f "$log"
        say "the build failed"
        exit 1
    fi
    rm -f "$log"
}
