#!/usr/bin/env bash
# compile.sh COMMAND ARGUMENT... -o FILE ...: runs the command, and sets the time of FILE to when the command began. So
# a source that is saved while it is compiled is newer than FILE, and the next build compiles it again.
began=@$EPOCHREALTIME
"$@" || exit
while [[ $1 != -o ]]; do shift; done
touch -d "$began" "$2"
