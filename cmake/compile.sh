#!/usr/bin/env bash
# compile.sh COMPILER ARGUMENT...: compiles, and dates the object back to when that began. A header that somebody saves
# meanwhile is newer then, and the next build compiles the file again.
began=@$EPOCHREALTIME
"$@" || exit
while [[ $1 != -o ]]; do shift; done
touch -d "$began" "$2"
