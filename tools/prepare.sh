# For ./play and ./test: installs what is missing, configures and builds. Wants `root`, the project's folder.

give_up() {
    echo "$@" >&2
    exit 1
}

install_packages() {
    command -v dpkg-query > /dev/null || give_up "This script installs packages of Debian 12 and 13; elsewhere install those of tools/packages.txt and use CMake."
    local missing
    missing=$(comm -23 <(sort "$root/tools/packages.txt") \
        <(dpkg-query -W -f '${db:Status-Abbrev}${Package}\n' | sed -n 's/^ii *//p' | sort -u))
    [ -n "$missing" ] || return 0
    local as_root=()
    if [ "$(id -u)" != 0 ]; then
        command -v sudo > /dev/null || give_up "Packages are missing; install them as root and start again:" $missing
        as_root=(sudo)
    fi
    echo "Installing" $missing
    apt_get update
    apt_get install -y --no-install-recommends $missing
}

# Waits where Debian updates itself or another start installs: apt-get would do so for some of its locks only, and silently.
apt_get() {
    local said isTold=
    until said=$("${as_root[@]}" env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -qq "$@" 2>&1 > /dev/null); do
        if [[ $said != *"Could not get lock"* ]]; then
            [ "$1" = update ] && break # one repository of many may fail: what is missing mostly lies in another
            give_up "$said"$'\n'"Installing packages failed: the lines above say why."
        fi
        [ "$isTold" ] || echo "Waiting until another program has finished installing"
        isTold=yes
        sleep 5
    done
    [ -z "$said" ] || echo "$said" >&2 # such as: there is no connection
}

# build PRESET FOLDER TARGET...
build() {
    local preset=$1 folder=$root/$2 log cache
    shift 2
    mkdir -p "$root/build"
    # ccache compiles nothing where it can't write, as in a container whose user has no home.
    cache=$(ccache -k cache_dir)
    mkdir -p "$cache" 2> /dev/null && [ -w "$cache" ] || export CCACHE_DIR=$root/build/ccache
    exec 9> "$root/build/lock" # two builds at once would break each other's files
    flock -n 9 || { echo "Waiting for another build of this folder"; flock 9; }
    # A folder that was moved, or wasn't wholly set up, begins anew: CMake only refuses it.
    [ -e "$folder/build.ninja" ] && grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt" ||
        rm -f "$folder/CMakeCache.txt"
    log=$(mktemp)
    if ! (cd "$root" && cmake --preset "$preset") > "$log" 2>&1; then
        cat "$log" >&2
        rm "$log"
        give_up "The build can't be set up: the lines above say why."
    fi
    rm "$log"
    { sleep 3 > /dev/null; echo "Building ($preset): from nothing this takes a few minutes"; } 9>&- &
    local notice=$! isBuilt=yes
    disown
    ninja -C "$folder" --quiet "$@" | { grep -v 'no work to do' || true; } || isBuilt=
    kill "$notice" 2> /dev/null || true
    [ "$isBuilt" ] || give_up "The build failed: the lines above say why."
    exec 9>&-
}
