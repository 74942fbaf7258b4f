# Installs what is missing and builds. Sourced by `run` and `test`, which stand in the project's folder.

install_packages() {
  local missing=()
  for package in $(cat tools/packages.txt); do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  echo "Installing: ${missing[*]}"
  local sudo=; [ "$(id -u)" = 0 ] || sudo=sudo
  $sudo apt-get update -qq
  $sudo env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"
}

# build FOLDER "CMAKE OPTIONS" TARGET…
build() {
  local folder=build/$1 options=$2; shift 2
  export CCACHE_BASEDIR="$PWD" CCACHE_NOHASHDIR=1
  if [ ! -f "$folder/build.ninja" ]; then
    cmake -G Ninja -S . -B "$folder" -DCMAKE_C_COMPILER=clang-19 -DCMAKE_CXX_COMPILER=clang++-19 \
      -DCMAKE_CXX_COMPILER_LAUNCHER=ccache $options >/dev/null
  fi
  cmake --build "$folder" --target "$@"
}
