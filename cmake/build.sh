# What ./play and ./test share: they need nothing but a Debian machine.

# Installs those of the named packages that are missing.
install_packages() {
    local missing log
    missing=$(comm -23 <(printf '%s\n' "$@" | sort) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' "$@" 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [[ $missing ]] || return 0

    echo "Installing packages:" $missing
    local as_root=()
    ((EUID == 0)) || as_root=(sudo)
    log=$(mktemp)
    if ! { "${as_root[@]}" apt-get update &&
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
            apt-get install -y --no-install-recommends -o DPkg::Lock::Timeout=600 $missing; } >"$log" 2>&1 </dev/null; then
        cat "$log" >&2
        return 1
    fi
    rm "$log"
}

# In such a folder CMake fails, with words that help nobody.
require_plain_folder() {
    [[ $PWD == *[\"\;\#\<\>\\]* ]] || return 0
    echo "Nothing can be built in a folder whose path has one of these in it: \" ; # < > \\" >&2
    return 1
}

# Somebody else's files in build/ would stop the compiler or ninja with a mere "Permission denied".
require_own_files() {
    mkdir -p build
    [[ $(find build ! -writable -print -quit 2>/dev/null) ]] || return 0
    echo "Not all of build/ is yours, as after \"sudo ./play\". This mends it:" >&2
    printf 'sudo chown -R %s %q\n' $EUID "$PWD/build" >&2
    return 1
}

# Where the cache can't be written, as in a container that runs under any user's number, or after "sudo -E ./play",
# ccache would fail each compile.
find_cache() {
    local cache
    cache=$(ccache --get-config cache_dir 2>/dev/null || true)
    { mkdir -p "$cache" && [[ ! $(find "$cache" -maxdepth 1 ! -writable -print -quit) ]]; } 2>/dev/null ||
        export CCACHE_DIR=$PWD/build/ccache
}

# build PRESET [TARGET...]: brings the targets in build/PRESET up to date, or everything there.
build() {
    require_plain_folder
    require_own_files
    mkdir -p "build/$1"
    # Two builds at once in the same folder would take each other's files away. Where locks don't work, none waits.
    {
        flock --nonblock 9 || { echo "Waiting for another build in build/$1"; flock 9 || true; }
        build_alone "$@"
    } 9>"build/$1/lock"
}

build_alone() {
    local preset=$1 quiet=() place fresh=()
    shift
    install_packages $(sed 's/#.*//' packages.txt)
    find_cache
    # Configuring afresh also removes what was compiled, which is of no use only where the project has moved.
    place=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$preset/CMakeCache.txt" 2>/dev/null || true)
    [[ $place -ef . ]] || fresh=(--fresh)
    if [[ ${fresh-} || CMakePresets.json -nt build/$preset/build.ninja ]]; then
        echo "Configuring build/$preset"
        cmake "${fresh[@]}" --preset "$preset" >/dev/null
        # Where the preset names another compiler than before, the first time has forgotten all else that it says.
        cmake --preset "$preset" >/dev/null
    fi
    [[ -t 1 ]] || quiet=(--quiet)
    # Ninja starts two compilers more than there are processors, and these then take each other's cache away: a tenth.
    local -x CMAKE_BUILD_PARALLEL_LEVEL=${CMAKE_BUILD_PARALLEL_LEVEL:-$(nproc)}
    # The second time compiles what was saved during the first one. Else it has nothing to do, which takes 0.2 s and
    # needs no word.
    cmake --build "build/$preset" ${1:+--target "$@"} -- "${quiet[@]}" &&
        (set -o pipefail; cmake --build "build/$preset" ${1:+--target "$@"} -- --quiet | sed '/^ninja: no work/d')
}
