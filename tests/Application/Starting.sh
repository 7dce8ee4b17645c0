#!/usr/bin/env bash
# The program as it is started from a shell: what it says, and how it ends.
set -u
program=$1
project=$PWD
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
unset DISPLAY WAYLAND_DISPLAY SDL_VIDEODRIVER
export TMPDIR=$folder SDL_AUDIODRIVER=dummy
unseen=(env SDL_VIDEODRIVER=offscreen "$program")
wrong=0

# ends CODE PATTERN COMMAND...: the command must end with this code, and all that it prints must fit the pattern.
ends() {
    local code=$1 pattern=$2 said
    shift 2
    said=$("$@" 2>&1)
    if [[ $? != "$code" || $said != $pattern ]]; then
        printf '%s\nshould end with %s and say %s, but said:\n%s\n\n' "$*" "$code" "$pattern" "$said"
        wrong=1
    fi
}

# tour CODE PATTERN LINE...
tour() {
    printf '%s\n' "${@:3}" >my.tour
    ends "$1" "$2" "$program" --tour my.tour --screenshots pictures
}

ends 1 "Error: The game's content is not in $folder/nothing" "$program" --content nothing
ends 1 "Error: There is no display to show the game on; --tour and --simulate need none" "$program" --data player
ends 1 "Error: There is no folder for temporary files*TMPDIR*" env TMPDIR=nowhere "$program" --tour first
# Without the leak check: the message bus, which the window system opens, never frees its memory.
ends 1 "Error: No window could be opened: x11 not available" \
    env DISPLAY=:4711 ASAN_OPTIONS=detect_leaks=0 "$program" --data player
ends 1 "Error: Tarrowby is already running, with the saved files in player/data" \
    flock player/data "$program" --data player --frames 1

# If the backend can't start, the game tells the player, but not if he plays offline anyway.
mkdir -p blocked/data && touch blocked/data/backend
ends 0 "*The backend can't start, so the game plays offline*" "${unseen[@]}" --data blocked --frames 5
ends 0 "" "${unseen[@]}" --data blocked --frames 5 --backend none

# Two games whose saved backends have the same port can start at the same time.
ends 0 "" "${unseen[@]}" --data first --frames 1
cp -r first second
both() {
    "${unseen[@]}" --data first --frames 1 &
    "${unseen[@]}" --data second --frames 1
    wait $!
}
ends 0 "" both

cp -r "$project/content" other
cp other/levels/001.json other/levels/999.json
ends 0 "*" "$program" --content other --simulate 999 --games 1
echo '{' >other/levels/999.json
ends 1 "Error: levels/999.json:*Level 999 has faults" "$program" --content other --simulate 999

printf '{"type":"Sprite",\n"size":2.0}' >plain.json
ends 0 "plain.json" "$program" --format plain.json
ends 0 '{ "type": "Sprite", "size": 2 }' cat plain.json
ends 1 "other/levels/999.json: Unexpected EOS" "$program" --format other/levels

# No file may grow, as on a full disk.
without_room() (trap '' XFSZ && ulimit -f 0 && "$@")
ends 0 "Error: Progress cannot be saved in full/data: File too large" \
    without_room "${unseen[@]}" --data full --frames 30

tour 1 "my.tour:2: tap*fits none of*tap PLACE*" "start" "tap"
tour 1 "my.tour:2: wait a while*with \$round = 1 of my.tour:1*" "repeat 2:" "  wait a while"
tour 1 "my.tour:1: repeat 2:*only its steps are indented" "repeat 2:" "start"
tour 1 "*The script runs itself" "run my.tour"
tour 1 "*themeSets.0.endTime can't be set: themeSets is a list*" "set config theme.themeSets.0.endTime to 1"
tour 1 "*my.tour: at its end*\"never\" has not come*" 'an error will say "never"' "kill"
tour 1 "*my.tour:3: tap Covered*is covered by Screen/Lid*Far too much*Picture: pictures/failure.png*" \
    "use the content obstacles" "start the demo obstacles" "tap Covered"
ends 0 "" test -s pictures/failure.png

# One process plays several tours, also after one has failed and another has killed the game.
echo "tap" >wrong.tour
printf 'kill\nskip 1h\n' >killed.tour
echo "skip 1h" >last.tour
ends 1 "wrong.tour*wrong.tour:1: tap*killed.tour*last.tour" "$program" --tour wrong.tour killed.tour last.tour

# Killing the game leaves other files beside the saved ones alone.
mkdir own && echo mine >own/notes && ln -s own linked
ends 0 "" "$program" --tour killed.tour --data linked
ends 0 "" "$program" --tour killed.tour --data own/
ends 0 "mine" cat own/notes

# The game and other tours go on with what a tour has left, which includes the backend's players.
printf 'start\nwait 2s\n' >begin.tour
echo "expect backend state unlockedLevel is 1" >again.tour
ends 0 "" "$program" --tour begin.tour --data kept
ends 0 "" "${unseen[@]}" --data kept --frames 5
ends 0 "" "$program" --tour again.tour --data kept

# A signal ends a tour at once, though the sound library is open.
stop_playing() {
    "$program" --tour long.tour --screenshots pictures &
    while kill -0 $! && [[ ! -e pictures/playing.png ]]; do sleep 0.1; done
    kill $!
    wait $!
}
printf 'start\npicture playing\nwait 20m\n' >long.tour
ends 143 "" stop_playing

# Runs repeat exactly, whether they are drawn or not. Only the backend's port is whichever was free, and reports on
# their way name the device, which is new each time.
ends 0 "" "$program" --autoplay --data drawn --screenshots pictures
ends 0 "" "$program" --autoplay --data unseen
ends 0 "" diff -r --exclude="__identifiers.*" --exclude="gs.analytics.*" drawn/data/store unseen/data/store
exit $wrong
