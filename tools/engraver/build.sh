#!/usr/bin/env bash
# Makes the engraving library, unless it is there already: Verovio's WebAssembly build, turned into C.
# That way, for in the native build a faulty score ends the whole app; here it is an error that the app catches.
# That takes some minutes, so the result is kept in the user's cache folder, for every copy of the project
# and every kind of build, under a name that changes with the version and with the files of this folder.
#   build.sh          makes it
#   build.sh --path   only tells where it is, or will be
set -euo pipefail
version=6.3.0
checksum=503fa08873eea0b49208bed2450835603c49835abf0faacca5357bb9a9ca0a41
here=$(dirname "$(readlink -f "$0")")
recipe=$(cd "$here" && cat build.sh host.cpp runtime.h split.awk unpack.mjs | sha256sum | cut -c1-12)
folder=${XDG_CACHE_HOME:-$HOME/.cache}/kelvaro/verovio-$version-$recipe
library=$folder/libverovio.so
if [ "${1:-}" = --path ]; then
    echo "$library"
    exit
fi

[ -f "$library" ] && exit
mkdir -p "$folder"
exec 9>"$folder/lock"
flock 9
[ -f "$library" ] && exit
work=$(mktemp -d "$folder/work.XXXXXX")
trap 'rm -rf "$work"' EXIT
cd "$work"

npm pack --silent "verovio@$version" >/dev/null
sha256sum --check --quiet <<<"$checksum  verovio-$version.tgz"
tar xzf "verovio-$version.tgz"
node "$here/unpack.mjs" package
wasm2c --enable-exceptions -n verovio verovio.wasm -o verovio.c
awk -f "$here/split.awk" verovio.c
cp /usr/share/wabt/wasm2c/wasm-rt-impl.[ch] "$here/runtime.h" .

# gcc makes the quicker code, but only clang gets through the largest functions in reasonable time.
export flags="-w -I. -fPIC -fvisibility=hidden -DWASM_RT_MEMCHECK_SIGNAL_HANDLER=0 -DWASM_RT_MAX_CALL_STACK_DEPTH=4000"
compile() {
    case $1 in
    big_* | main.c) clang-19 -O0 -fbracket-depth=2048 $flags -c "$1" ;;
    *) gcc -O1 $flags -c "$1" ;;
    esac
}
export -f compile
clang++-19 -std=c++20 -O1 $flags -c "$here/host.cpp"
ls -S big_*.c main.c part_*.c wasm-rt-impl.c | xargs -P "$(nproc)" -I{} bash -c 'compile {}'
clang++-19 -shared -s -Wl,-z,defs,-Bsymbolic -o libverovio.so ./*.o
mv libverovio.so "$library"
