#!/usr/bin/env bash
# Reports includes that point the wrong way. Arguments: the modules, from the lowest to the highest.
set -euo pipefail
wrong=0

# forbid WHY PATTERN PLACE...
forbid() {
    local why=$1 pattern=$2
    shift 2
    if grep -rnE "#include [<\"]($pattern)" "$@"; then
        echo "^ $why"
        wrong=1
    fi
}

forbid "only Hostside uses these libraries" 'SDL|epoxy/|GL/|ft2build|freetype|hb[.-]|harfbuzz|librsvg|box2d|curl/' \
    source --exclude-dir=Hostside
if [[ -d source/MatchGame ]]; then
    forbid "the board's rules run without scene objects" 'Hostside/' \
        source/MatchGame --exclude-dir={Levels,Presentation}
fi
while (($# > 1)); do
    module=$1
    shift
    forbid "$module stands below these modules" "($(IFS='|'; echo "$*"))/" "source/$module"
done
exit $wrong
