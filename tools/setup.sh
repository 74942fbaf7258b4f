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

# make_content FOLDER [--no-speech]: the packaged catalogue, with the target content-builder of that build folder
make_content() {
  local folder=build/$1; shift
  ASAN_OPTIONS=detect_leaks=0 "$folder/content-builder" build/content "$@"
}

# make_spoken_content PRODUCT: the catalogue with the clips of this product. A child can switch apps, so those of the
# others follow in the background.
make_spoken_content() {
  make_content release --speech-of "$1"
  flock -n build/speech.lock nice -n 19 build/release/content-builder build/content >>build/speech.log 2>&1 </dev/null &
}

# The app looks for the clips of its questions and lessons in the folder CEA beside its data.
link_speech() {
  local product folder
  for product in kelvramaths kelvraenglish kelvratables kelvraspell; do
    folder=${XDG_DATA_HOME:-$HOME/.local/share}/$product
    mkdir -p "$folder"
    chmod 700 "$folder"
    [ -L "$folder/CEA" ] || rmdir "$folder/CEA" 2>/dev/null || true
    [ -d "$folder/CEA" ] && [ ! -L "$folder/CEA" ] || ln -sfn "$PWD/build/content/speech/CEA" "$folder/CEA"
  done
}

# The app renews its questions only with a new version. Here they change without one, so the working copy goes.
forget_old_questions() {
  local product folder name sum
  for product in maths english tables spell; do
    folder=${XDG_DATA_HOME:-$HOME/.local/share}/kelvra$product name=questions${product^}.db
    [ -d "$folder" ] || continue
    sum=$(cksum <"build/content/databases/$name")
    [ "$sum" = "$(cat "$folder/$name.source" 2>/dev/null)" ] && continue
    # Not under a running app, which holds its folder's lock.
    flock -n "$folder" rm -f "$folder/$name" "$folder/$name"-{journal,wal,shm} && echo "$sum" >"$folder/$name.source"
  done
  return 0
}

# Where the services are, and the key pair of the stored names. Made once and kept: without the same pair, names that
# were stored earlier cannot be read again. DEPLOYMENT_KEYS="KEY VECTOR" gives a fixed pair, for tests.
make_deployment() {
  local file=${XDG_CONFIG_HOME:-$HOME/.config}/kelvra/deployment.json nowhere=127.0.0.1:9 key vector name
  [ -f "$file" ] && return
  read -r key vector <<<"${DEPLOYMENT_KEYS:-$(random_digits 16) $(random_digits 8)}"
  mkdir -p "$(dirname "$file")"
  (
    umask 077
    {
      echo "{"
      for name in local dev staging qa production usDev usStaging usQa usProduction; do
        echo "  \"$name\": {\"api\": \"$nowhere\", \"graphQL\": \"$nowhere\"," \
          "\"parents\": \"$nowhere\", \"students\": \"$nowhere\", \"schools\": \"$nowhere\"},"
      done
      for name in website companyWebsite teachersPortal parentsPortal educatorsPortal familiesPortal \
        userLocation userLocationPreproduction appVersionService contentCatalogue contentTestCatalogue \
        contentApi stagingParentsPortal \
        speechBucket spellingSpeechBucket conceptSpeechBucket conceptBucket \
        speechTestBucket spellingSpeechTestBucket conceptSpeechTestBucket conceptTestBucket; do
        echo "  \"$name\": \"$nowhere\","
      done
      echo "  \"ukDomain\": \"kelvra-uk.example\","
      echo "  \"usDomain\": \"kelvra-us.example\","
      echo "  \"encryptionKey\": \"$key\","
      echo "  \"encryptionIV\": \"$vector\""
      echo "}"
    } >"$file.new"
  )
  mv "$file.new" "$file"
}

# random_digits BYTES: two hexadecimal digits for each
random_digits() { od -An -N"$1" -tx1 /dev/urandom | tr -d ' \n'; }

services_folder() { echo "${XDG_DATA_HOME:-$HOME/.local/share}/kelvra-services"; }

# use_services PROGRAM PORT: starts the local services, or joins those that run, and names them in LOCAL_SERVICES.
# They end when nobody holds the lock that this shell takes here and hands down to its apps. Fails, saying why, when
# they can't be had.
use_services() {
  local folder; folder=$(services_folder)
  mkdir -p "$folder" && exec 9>>"$folder/in-use" && flock --shared 9 || return
  # One start at a time. The program prints its address once it answers, and a Ctrl-C here is not meant for it.
  LOCAL_SERVICES=$(exec 8>>"$folder/starting"; flock 8; setsid --fork "$1" serve "$folder" "$2" </dev/null 8>&- 9>&- | cat)
  export LOCAL_SERVICES
  [ -n "$LOCAL_SERVICES" ] || { exec 9>&-; return 1; }
}

has_real_backend() {
  tr -d ' \t\r\n' <"${XDG_CONFIG_HOME:-$HOME/.config}/kelvra/deployment.json" |
    grep -oE '"production":\{[^}]*' | grep -oE '"api":"[^"]*"' | grep -qv '"127.0.0.1:9"'
}

# The demo stands apart: its own data, and its own addresses and key pair.
use_demo_folders() {
  local demo=${XDG_DATA_HOME:-$HOME/.local/share}/kelvra-demo
  export XDG_DATA_HOME=$demo/data XDG_CONFIG_HOME=$demo/config
  make_deployment
}

fill_demo() {
  build release "-DCMAKE_BUILD_TYPE=Release" demo
  build/release/demo "$XDG_DATA_HOME"
}

# connect local|demo|none
connect() {
  unset LOCAL_SERVICES
  if [ "$1" = demo ]; then use_services build/release/services "${DEMO_PORT:-8098}"; return; fi
  if [ "$1" = none ] || has_real_backend; then return; fi
  if use_services build/release/services "${SERVICES_PORT:-8099}"; then
    echo "Accounts stay on this machine, and any e-mail address will do. ./run --demo and ./run --offline need none."
  else
    echo "Starting offline."
  fi
}

# ask_for_pin EMAIL
ask_for_pin() {
  local pin
  build release "-DCMAKE_BUILD_TYPE=Release" services
  read -r -s -p "New PIN, four digits: " pin; echo
  build/release/services pin "$(services_folder)" "$1" <<<"$pin"
}
