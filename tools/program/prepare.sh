# Prepares what the app needs: its speech clips, its addresses and key pair, and the local services. Sourced by
# tools/setup.sh and by the launcher of an installed app.

# link_speech CONTENT: links the speech clips of questions and lessons to the folder CEA, where the app looks for them.
link_speech() {
  local product folder
  for product in kelvramaths kelvraenglish kelvratables kelvraspell; do
    folder=${XDG_DATA_HOME:-$HOME/.local/share}/$product
    mkdir -p "$folder"
    chmod 700 "$folder"
    [ -L "$folder/CEA" ] || rmdir "$folder/CEA" 2>/dev/null || true
    [ -d "$folder/CEA" ] && [ ! -L "$folder/CEA" ] || ln -sfn "$1/speech/CEA" "$folder/CEA"
  done
}

# mark_old_questions CONTENT: the app only updates its questions when its version changes. If they have changed without
# that, this puts a mark next to the app's working copy, which can't just be replaced, as it also holds the assignments.
mark_old_questions() {
  local product folder name sum
  for product in maths english tables spell; do
    folder=${XDG_DATA_HOME:-$HOME/.local/share}/kelvra$product name=questions${product^}.db
    [ -d "$folder" ] || continue
    sum=$(cksum <"$1/databases/$name")
    [ "$sum" = "$(cat "$folder/$name.source" 2>/dev/null)" ] && continue
    touch "$folder/$name.outdated" && echo "$sum" >"$folder/$name.source"
  done
  return 0
}

# deployment_text KEY VECTOR: prints the file with the services' addresses
deployment_text() {
  local nowhere=127.0.0.1:9 name  # nothing listens at this address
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
  echo "  \"encryptionKey\": \"$1\","
  echo "  \"encryptionIV\": \"$2\""
  echo "}"
}

# Writes the file with the services' addresses and the key pair that encrypts stored names. It's only made once, because
# names can't be read again with another pair. For tests, DEPLOYMENT_KEYS="KEY VECTOR" sets a fixed pair.
make_deployment() {
  local file=${XDG_CONFIG_HOME:-$HOME/.config}/kelvra/deployment.json key vector text
  [ -s "$file" ] && return  # a power cut may have left an empty file
  read -r key vector <<<"${DEPLOYMENT_KEYS:-$(random_digits 16) $(random_digits 8)}"
  text=$(deployment_text "$key" "$vector")
  mkdir -p "$(dirname "$file")" || return
  # If two apps are opened for the first time at the same moment, one waits, and uses the other's pair.
  (
    umask 077
    exec 9>>"$file" || exit
    flock 9 || true  # some network shares don't support locks
    [ -s "$file" ] && exit
    echo "$text" >"$file.new" || exit
    sync "$file.new" || true
    mv "$file.new" "$file"
  )
}

# random_digits BYTES: prints two hexadecimal digits per byte
random_digits() { od -An -N"$1" -tx1 /dev/urandom | tr -d ' \n'; }

services_folder() { echo "${XDG_DATA_HOME:-$HOME/.local/share}/kelvra-services"; }

# Gives each user of this machine a different port, because several can be signed in at the same time.
services_port() { echo "${SERVICES_PORT:-$((8099 + UID % 1000))}"; }

# use_services PROGRAM PORT: starts the local services, or joins those already running, and puts their address into
# LOCAL_SERVICES. This shell holds a lock that its apps inherit, and the services end when nobody holds it any more. If
# they can't be used, says why and fails.
use_services() {
  local folder; folder=$(services_folder)
  # Must be open for reading and writing, or a network share refuses the lock.
  mkdir -p "$folder" && exec 9<>"$folder/in-use" && flock --shared 9 || return
  # Only one start at a time. The program prints its address once it's ready, and a Ctrl-C here must not stop it.
  LOCAL_SERVICES=$(exec 8>>"$folder/starting"; flock 8; setsid --fork "$1" serve "$folder" "$2" </dev/null 8>&- 9>&- | cat)
  export LOCAL_SERVICES
  [ -n "$LOCAL_SERVICES" ] || { exec 9>&-; return 1; }
}

# ask_for_secret --pin|--password PROGRAM EMAIL
ask_for_secret() {
  local secret prompt="New PIN, four digits: "
  [ "$1" = --pin ] || prompt="New password: "
  IFS= read -r -s -p "$prompt" secret; echo
  "$2" "${1#--}" "$(services_folder)" "$3" <<<"$secret"
}

has_real_backend() {
  tr -d ' \t\r\n' <"${XDG_CONFIG_HOME:-$HOME/.config}/kelvra/deployment.json" |
    grep -oE '"production":\{[^}]*' | grep -oE '"api":"[^"]*"' | grep -qv '"127.0.0.1:9"'
}
