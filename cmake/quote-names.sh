#!/usr/bin/env bash
# quote-names.sh -o FILE: writes a source file with all names that the code has in quotes, and those of all members to
# which it takes a pointer, a line for each. Application/ContentCheck finds misspelt names with it.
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
