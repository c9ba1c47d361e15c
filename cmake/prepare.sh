# shellcheck shell=bash disable=SC2086
# What ./run and ./test have in common: Debian's packages and the build.

# install_packages [MORE...]
install_packages() {
    local wanted missing sudo=
    wanted=$({ grep -v '^#' packages.txt; printf '%s\n' "$@"; } | sed '/^$/d' | sort)
    missing=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' |
        sort | comm -13 - <(echo "$wanted"))
    [ "$missing" ] || return 0
    echo "Instaluję pakiety, których tu brakuje:" $missing
    if [ "$(id -u)" != 0 ]; then
        sudo=sudo
        if ! command -v sudo >/dev/null; then
            echo "Może to zrobić tylko administrator: apt-get install --no-install-recommends" $missing >&2
            return 1
        fi
    fi
    $sudo apt-get update
    $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends $missing
}

# build [TARGET...]
build() {
    # A compiler takes up to a gigabyte of memory.
    local jobs=$(($(sed -n 's/^MemAvailable: *\([0-9]*\).*/\1/p' /proc/meminfo) / 1000000 + 1))
    [ "$jobs" -lt "$(nproc)" ] || jobs=$(nproc)
    if [ ! -f build/release/build.ninja ]; then
        echo "Buduję program. Za pierwszym razem trwa to kilka minut."
        cmake --preset release
    fi
    cmake --build --preset release -j "$jobs" ${1:+--target "$@"}
}
