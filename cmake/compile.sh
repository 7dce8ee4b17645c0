#!/usr/bin/env bash
# compile.sh COMMAND ARGUMENT... -o FILE ...: makes the file, and dates it back to when that began. A source that somebody
# saves meanwhile is newer then, and the next build makes the file again.
began=@$EPOCHREALTIME
"$@" || exit
while [[ $1 != -o ]]; do shift; done
touch -d "$began" "$2"
