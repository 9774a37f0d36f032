#!/usr/bin/env bash
# Draws the README's picture anew: the lobby, a level and a furnished room. Wants Debian's package imagemagick.
set -euo pipefail
root=$(cd "$(dirname "$0")/.." && pwd)
scratch=$(mktemp -d)
trap 'rm -r "$scratch"' EXIT

draw() { # NAME OPTION...
    "$root/play" --seed 1 --size 1200x900 --picture "$scratch/$1.png" --at 4.5 "${@:2}"
}
draw lobby --scene TransitionScene --level 160
draw level --level 160
draw room --scene MapScene --data "$scratch" # begins a game, in which all ten boxes are then open
sed -i 's/"status":false/"status":true/g; s/"stars":0,"roomAssets"/"stars":10,"roomAssets"/' "$scratch/Player.json"
draw room --scene MapScene --data "$scratch"

montage "$scratch"/{lobby,level,room}.png -tile 3x1 -geometry 480x360+3+0 -strip -quality 85 "$root/docs/game.jpg"
