#!/usr/bin/env bash
# Writes all names that the code quotes, and those of members that it points to, into a source file, a line for each:
# Application/ContentCheck knows misspelt ones by them. The file changes only when they do.
set -euo pipefail
{
    echo 'extern const char quotedNames[];'
    echo 'const char quotedNames[] = R"names('
    {
        grep -rhoP --include=*.{h,cpp} '"\K[A-Za-z_][\w.:-]*(?=")' source
        grep -rhoP --include=*.{h,cpp} '&[\w:]+::\K\w+' source
    } | LC_ALL=C sort -u
    echo ')names";'
} >"$1.new"
if cmp -s "$1.new" "$1"; then rm "$1.new"; else mv "$1.new" "$1"; fi
