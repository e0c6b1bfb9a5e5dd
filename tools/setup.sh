# Steps that ./run and ./test share; they source this file.
set -euo pipefail
trap '[ $? = 0 ] || echo "$0 did not succeed: the reason stands above." >&2' EXIT

packages="
    build-essential ccache cmake ninja-build pkg-config python3
    libbenchmark-dev libfftw3-dev libflac-dev libfontconfig-dev libfreetype-dev libgmock-dev libgtest-dev libmpg123-dev
    libpixman-1-dev libpng-dev libpulse-dev libsndfile1-dev zlib1g-dev
    libxcb1-dev libxcb-randr0-dev libxcb-render0-dev libxcb-xfixes0-dev libxkbcommon-dev
    libxkbcommon-x11-dev
    fonts-dejavu-core fonts-roboto-unhinted locales openbox xauth xvfb"

if [ "${1:-}" = --help ]; then
    sed -n '2,/^[^#]/s/^# //p' "$(basename "$0")"
    exit
fi

if [[ $PWD == *[][*?\;#\"\\\<\>\|\$]* ]]; then
    printf '%s\n' "CMake can't build in $PWD. Rename the folder that has one of these characters in its name:" \
        '    [ ] * ? ; # " \ < > | $' >&2
    exit 1
fi

PATH=/usr/bin:$PATH   # others bring tools of the same names, and libraries that Debian's don't run with
unset LD_LIBRARY_PATH PYTHONHOME

# Installs the Debian packages that this machine lacks. On another Linux CMake tells what is missing.
install_packages() {
    local installed missing line as_root=
    command -v apt-get >/dev/null || return 0
    installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $packages 2>/dev/null | sed -n 's/^installed //p') ||
        true   # it fails when it knows nothing of one of them
    missing=$(export LC_ALL=C; comm -23 <(printf '%s\n' $packages | sort) <(sort -u <<<"$installed") | tr '\n' ' ')
    [ -n "$missing" ] || return 0

    [ "$(id -u)" = 0 ] || as_root=sudo
    echo "Installing Debian packages: $missing"
    # A source that can't be read matters only if a package comes from it alone. Without input nothing asks, and what is
    # on a disc that would have to be inserted comes from the net.
    line="apt-get update -q; DEBIAN_FRONTEND=noninteractive APT_LISTBUGS_FRONTEND=none apt-get install -yq"
    line+=" --no-install-recommends -o DPkg::Lock::Timeout=600 -o DPkg::Options::=--force-confold $missing</dev/null"
    # It waits for other programs that install, but not for those that fetch.
    if ! $as_root sh -c "
        while lslocks -no COMMAND,PATH | grep '/var/.*/apt/.*/lock'; do echo 'Waiting for this program'; sleep 5; done
        $line"; then
        printf '%s\n' "" "They could not be installed. Somebody who may do so runs this as root:" \
            "    sh -c '$line'" >&2
        return 1
    fi
}

# Ends where the build would have to write what belongs to somebody else, and says what helps.
check_owner() {
    local other
    if [ ! -w . ] || ! mkdir -p build out 2>/dev/null; then
        echo "You may not write in $PWD. Copy it to a folder of yours and start it there." >&2
        return 1
    fi
    # Another start may be building: what vanishes meanwhile has no links.
    other=$(find "$PWD"/{build,out} -ignore_readdir_race ! -uid "$UID" -links +0 ! -writable \
        ! -name "install_manifest*" -printf '%p belongs to %u' -quit 2>/dev/null) || true
    if [ -n "$other" ]; then
        printf '%s\n' "$other, perhaps since \"sudo ./run\". This line gives it back to you:" \
            "    sudo chown -R $(id -un) ${PWD@Q}" >&2
        return 1
    fi
}

# The compiler cache lets everything fail that it can't store.
can_cache() {
    local cache
    cache=$(ccache --get-config cache_dir) && mkdir -p "$cache" &&
        [ -z "$(find "$cache" -type d ! -writable -print -quit)" ]
}

# build PRESET TARGET...: also makes the folder out
build() (
    preset=$1 folder=build/$1 fresh=
    shift
    # Others' variables name compilers, options and libraries. Who wants them calls CMake.
    export -n $(compgen -e | grep -vE '^(PATH|HOME|TERM|TMPDIR|LANG|(LC|XDG|CCACHE)_.*|CMAKE_BUILD_PARALLEL_LEVEL)$')
    check_owner
    can_cache 2>/dev/null || export CCACHE_DISABLE=1
    mkdir -p "$folder"
    exec 9<"$folder"
    flock --nonblock 9 || { echo "Waiting for another start that builds in $folder" && flock 9; }
    echo "Building $* in $folder"
    [ -e "$folder/build.ninja" ] && grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt" ||
        fresh=--fresh   # new, moved, or it never came to building: then the cache may hold wrong paths
    log=$(cmake --preset "$preset" $fresh 2>&1) || { echo "$log" && return 1; }
    cmake --build --preset "$preset" --target "$@"
)
