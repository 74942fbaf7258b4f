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

# Where the services are, and the key pair of the stored names. Made once and kept: without the same pair, names that
# were stored earlier cannot be read again. DEPLOYMENT_KEYS="KEY VECTOR" gives a fixed pair, for tests.
make_deployment() {
  local file=${XDG_CONFIG_HOME:-$HOME/.config}/kelvra/deployment.json nowhere=${SERVICES:-127.0.0.1:9} key vector name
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

# All services on this machine, until the shell that called it ends.
use_stand_in_backend() {
  build release "-DCMAKE_BUILD_TYPE=Release" backend
  build/release/backend 8099 & stand_in=$!
  export XDG_CONFIG_HOME=$PWD/build/backend/config XDG_DATA_HOME=$PWD/build/backend/data
  SERVICES=http://127.0.0.1:8099 DEPLOYMENT_KEYS="000102030405060708090a0b0c0d0e0f 0001020304050607" make_deployment
}
