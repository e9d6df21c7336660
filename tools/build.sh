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

# Has the engraving library made beside whatever else is going on, unless it is there. It goes on when the
# script ends; `wait_for_engraver` is for those who can't do without it.
engraver=
start_engraver() {
    local library
    library=$(tools/engraver/build.sh --path)
    [ -f "$library" ] && return
    # Debian's npm conflicts with other makers' nodejs, which bring their own.
    command -v npm >/dev/null || install_packages npm
    mkdir -p "${library%/*}"
    say "making the engraver in the background; that takes some minutes, once"
    { nice bash -x tools/engraver/build.sh >"${library%/*}/log" 2>&1 || {
        say "the engraver could not be fetched or made, so no new notes can be written; see ${library%/*}/log"
        false
    }; } </dev/null >/dev/null &
    engraver=$!
}

wait_for_engraver() { [ -z "$engraver" ] || wait "$engraver" || exit 1; }

# Passes a build's words on. One that takes more than a few seconds also says how far it is: on a terminal
# in one line, elsewhere in a line now and then.
show_progress() {
    local line shown=$((SECONDS + 2)) ending='\n' pause=15 has_shown=
    [ -t 2 ] && ending='\r' pause=0
    while IFS= read -r line; do
        echo "$line"
        [[ $SECONDS -ge $shown && $line =~ ^\[([0-9]+)/([0-9]+)\]\ (Building|Linking) ]] || continue
        printf "kelvaro: building, step %s of %s$ending" "${BASH_REMATCH[@]:1:2}" >&2
        shown=$((SECONDS + pause)) has_shown=yes
    done
    [ -t 2 ] && [ -n "$has_shown" ] && printf '\033[K' >&2
    return 0
}

# build FOLDER TARGETS -- CMAKE OPTIONS: prints the compiler's words only when something is wrong.
build() {
    local folder=$1 targets=() log
    shift
    while [ $# -gt 0 ] && [ "$1" != -- ]; do targets+=("$1"); shift; done
    [ $# -gt 0 ] && shift
    log=$(mktemp)
    # A copy of the project in another place starts afresh, and so does what another compiler built.
    compgen -G "$folder/CMakeFiles/*/CMakeCXXCompiler.cmake" | xargs -r grep -qs 'COMPILER_ID "Clang"' || rm -rf "$folder"
    grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt" || rm -rf "$folder"
    [ -f "$folder/build.ninja" ] || say "building; the first time this takes a minute or two"
    { { [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "$@"; } &&
        cmake --build "$folder" --target "${targets[@]}"; } 2>&1 | show_progress >"$log"
    if [ "${PIPESTATUS[0]}" != 0 ]; then
        grep -vE '^\[[0-9]+/[0-9]+\]' "$log" | head -n 100 >&2
        rm -f "$log"
        say "the build failed"
        exit 1
    fi
    rm -f "$log"
}
