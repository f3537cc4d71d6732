# Shared by play and check: what must be installed, and how the two builds are made.

packages=(
    clang-19 libclang-rt-19-dev lld cmake ninja-build ccache pkg-config git
    libsdl2-dev libepoxy-dev libgl1-mesa-dri libegl1 libgl1 libgles2
    libbullet-dev librecast-dev libenet-dev libcurl4-openssl-dev libopenal-dev
    libfreetype-dev libicu-dev libsqlite3-dev nlohmann-json3-dev libglm-dev libfmt-dev
    libgtest-dev zlib1g-dev libpng-dev fonts-dejavu-core fonts-lato fonts-tlwg-loma-ttf
    fonts-wqy-microhei
)

install_missing() {
    if ! command -v dpkg-query apt-get >/dev/null; then
        echo "Tarvello is built with Debian's packages, and this system has no apt-get." >&2
        exit 1
    fi
    local package missing=()
    for package in "${packages[@]}"; do
        [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0

    local as_root=()
    if [ "$(id -u)" != 0 ]; then
        if ! command -v sudo >/dev/null; then
            echo "Tarvello needs some packages. Have an administrator run:" >&2
            echo "  apt-get install --no-install-recommends ${missing[*]}" >&2
            exit 1
        fi
        echo "Tarvello needs administrator rights once, to install: ${missing[*]}"
        as_root=(sudo)
    else
        echo "Installing: ${missing[*]}"
    fi
    "${as_root[@]}" apt-get update -q
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends "${missing[@]}"
}

# build PRESET [TARGET]: configures only once, ninja itself sees later changes.
build() {
    [ -f "build/$1/build.ninja" ] || cmake --preset "$1" >"/dev/null"
    cmake --build "build/$1" ${2:+--target "$2"}
}
