# What the app needs around it: its clips, its addresses and key pair, and the local services. Sourced by
# tools/setup.sh and by the launcher of an installed app.

# link_speech CONTENT: the app looks for the clips of its questions and lessons in the folder CEA beside its data.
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

# mark_old_questions CONTENT: the app renews its questions only with a new version. They also change without one, so it
# is told by a file beside its working copy, which has the assignments, too.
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

# Where the services are, and the key pair of the stored names. Made once and kept: without the same pair, names that
# were stored earlier cannot be read again. DEPLOYMENT_KEYS="KEY VECTOR" gives a fixed pair, for tests.
make_deployment() {
  local file=${XDG_CONFIG_HOME:-$HOME/.config}/kelvra/deployment.json nowhere=127.0.0.1:9 key vector name text
  [ -s "$file" ] && return  # a power cut may have left an empty one
  read -r key vector <<<"${DEPLOYMENT_KEYS:-$(random_digits 16) $(random_digits 8)}"
  text=$(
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
  )
  mkdir -p "$(dirname "$file")" || return
  # Two apps can be opened for the first time at the same moment: one waits, and takes the other's pair.
  (
    umask 077
    exec 9>>"$file" || exit
    flock 9 || true  # some network shares have no locks
    [ -s "$file" ] && exit
    echo "$text" >"$file.new" || exit
    sync "$file.new" || true
    mv "$file.new" "$file"
  )
}

# random_digits BYTES: two hexadecimal digits for each
random_digits() { od -An -N"$1" -tx1 /dev/urandom | tr -d ' \n'; }

services_folder() { echo "${XDG_DATA_HOME:-$HOME/.local/share}/kelvra-services"; }

# The people of one machine can be signed in at once, each with services of their own.
services_port() { echo "${SERVICES_PORT:-$((8099 + UID % 1000))}"; }

# use_services PROGRAM PORT: starts the local services, or joins those that run, and names them in LOCAL_SERVICES.
# They end when nobody holds the lock that this shell takes here and hands down to its apps. Fails, saying why, when
# they can't be had.
use_services() {
  local folder; folder=$(services_folder)
  # Open for reading and writing, or a home on a network share refuses the lock.
  mkdir -p "$folder" && exec 9<>"$folder/in-use" && flock --shared 9 || return
  # One start at a time. The program prints its address once it answers, and a Ctrl-C here is not meant for it.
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
