#!/usr/bin/env bash
# quote-names.sh -o FILE: writes all names that the code quotes, and those of members that it points to, into a source
# file, a line for each: Application/ContentCheck knows misspelt ones by them.
set -euo pipefail
{
    echo 'extern const char quotedNames[];'
    echo 'const char quotedNames[] = R"names('
    {
        grep -rhoP --include=*.{h,cpp} '"\K[A-Za-z_][\w.:-]*(?=")' source
        grep -rhoP --include=*.{h,cpp} '&[\w:]+::\K\w+' source
    } | LC_ALL=C sort -u
    echo ')names";'
} >"$2"
