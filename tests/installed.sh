#!/usr/bin/env bash
# installed.sh BUILD: installs that build into a folder of its own, and starts the app there out of sight.
set -euo pipefail
folder=$(mktemp -d)
trap 'kill ${app:-} 2>/dev/null || :; rm -rf "$folder"' EXIT
cmake --install "$1" --prefix "$folder/usr" >/dev/null
export HOME=$folder/home SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy
export ASAN_OPTIONS=detect_leaks=0  # those of the libraries aren't ours
mkdir "$HOME"
cd /
"$folder/usr/bin/kelvaro" --data "$HOME/data" &
app=$!

log=$HOME/data/kelvaro.log
for _ in {1..300}; do
    grep -qs "OnSceneLoaded.* Onboarding_Quorvan_Current" "$log" && break
    kill -0 $app
    sleep 0.1
done
grep -q "OnSceneLoaded.* Onboarding_Quorvan_Current" "$log" || { cat "$log"; exit 1; }
kill -TERM $app
wait $app
if grep -E "\[(error|critical)\]" "$log"; then exit 1; fi
test -f "$folder/usr/lib/kelvaro/libverovio.so"
readelf -d "$folder/usr/bin/kelvaro" | grep -F '$ORIGIN/../lib/kelvaro' >/dev/null  # where it looks for that library
