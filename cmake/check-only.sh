#!/usr/bin/env bash
# check-only.sh COMPILER ARGUMENT...: compiles without making code, which takes most of the time, and leaves an empty object.
"$@" -fsyntax-only || exit
while [[ $1 != -o ]]; do shift; done
touch "$2"
