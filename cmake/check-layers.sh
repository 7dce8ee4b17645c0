#!/usr/bin/env bash
# Reports includes that point the wrong way, and directories of events that don't have the name of the event's content.
# Arguments: the modules, from the lowest to the highest.
set -euo pipefail
wrong=0

# forbid WHY PATTERN PLACE...
forbid() {
    local why=$1 pattern=$2
    shift 2
    # grep ends with 2 if a directory is missing, and has reported that itself.
    grep -rnP "#include [<\"]($pattern)" "$@" || (($? == 2)) || return 0
    echo "^ $why"
    wrong=1
}

forbid "only Hostside uses these libraries" 'SDL|epoxy/|GL/|ft2build|freetype|hb[.-]|harfbuzz|librsvg|box2d|curl/' \
    source --exclude-dir=Hostside
forbid "the board's rules run without scene objects" 'Hostside/' source/MatchGame --exclude-dir={Levels,Presentation}
forbid "the two puzzle engines don't know each other" 'MatchGame/' source/SecondEngine
forbid "the two puzzle engines don't know each other" 'SecondEngine/' source/MatchGame
forbid "only Application and tests know the stand-ins" 'StandIns/' source --exclude-dir={StandIns,Application}

# The floors of Game, from the lowest. Every directory that is not named is a feature.
floors=("Events" "Player Configuration" "Rewards Themes UI" "Launch Flow Map Hud Levels Boosters Tuning Tutorials Cards"
    "EventKit")
listeners="Analytics Debug"
features=
for directory in $(basename -a source/Game/*/); do
    [[ " ${floors[*]} $listeners " == *" $directory "* ]] || features+=" $directory"
done
floors+=("$features" "$listeners")
for ((floor = 0; floor < ${#floors[@]} - 1; ++floor)); do
    above="Game/($(xargs <<<"${floors[*]:floor+1}" | tr ' ' '|'))/"
    for directory in ${floors[floor]}; do
        if [[ $directory == Events ]]; then
            forbid "Game/Events includes nothing above it" "$above" source/Game/Events
        else
            forbid "Game/$directory knows higher floors only by their interfaces (IName.h)" \
                "$above(?!(.*/)?I[A-Z]\w*\.h)" "source/Game/$directory"
        fi
    done
done

# Two classes of the same name: a handler or cast for the wrong one compiles, but never works. Only the names in
# `meant` are wanted twice.
declared() { grep -rhoP --include=*.{h,cpp} '^(class|struct|enum class) \K\w+(?=[^;]*(\{|$))' "$@" | sort -u; }
meant=" BasePVPEvent DisableSelfOnHide IInputHandler IPurchaseHandler LabelTextUpdater LevelDefinition PendingPurchases "
meant+="TargetRule TargetRuleDefinition TutorialManagerInstaller UiBindableEffect "
meant+="BoardView BoardViewMask UiBindableEffectController WorldSpaceCanvasView "
for name in $(sort <(declared source/Engine) <(declared source/MatchGame) <(declared source/Game) \
    <(declared source/LevelEditor) | uniq -d); do
    # A class of the game may have the name of the general class from which it derives.
    if [[ $meant != *" $name "* ]] &&
        ! grep -rqPzo "\n(class|struct|enum class) $name\b[^;{]*::$name\b" source/Game; then
        grep -rnP "^(class|struct|enum class) $name\b" source/{Engine,MatchGame,Game,LevelEditor}
        echo "^ one name, one type"
        wrong=1
    fi
done

# The directories within each of these places must not include each other in a circle. Interfaces don't count.
concrete='(?!/(\w+/)*I[A-Z]\w*\.h")'
for place in Game Game/LiveEvents LevelEditor; do
    circles=$(grep -roP "#include \"$place/\K\w++$concrete" "source/$place" |
        sed -E "s|source/$place/(\w+)/.*:|\1 |" | sort -u | tsort 2>&1 >/dev/null | awk '
            /input contains a loop/ { if (last) print last, first; last = ""; next }
            { if (last) print last, $2; else first = $2; last = $2 }
            END { if (last) print last, first }' | sort -u) || true
    while read -r from to && [[ $from ]]; do
        forbid "a circle of the directories in $place" "$place/$to$concrete/" "source/$place/$from"
    done <<<"$circles"
done

for directory in {source,tests}/Game/LiveEvents/*/; do
    name=$(basename "$directory")
    if [[ ! -d content/events/$(sed 's/\B[A-Z]/-&/g' <<<"$name" | tr '[:upper:]' '[:lower:]') ]] &&
        ! grep -q "^| \`$name\` |" content/events/README.md; then
        echo "$directory"
        echo "^ an event's code has the name of its folder in content/events; the README there lists what serves several"
        wrong=1
    fi
done

while (($# > 1)); do
    module=$1
    shift
    forbid "$module stands below these modules" "($(IFS='|'; echo "$*"))/" "source/$module"
done
exit $wrong
