# Installs what is missing and builds. Sourced by `run` and `test`, which stand in the project's folder.
. tools/program/prepare.sh

# Root's files would refuse the user's next start, and a child's work would be in root's home.
if [ "${SUDO_USER:-root}" != root ] && [ ! -O . ]; then
  echo "Start it without sudo: it asks for the password itself." >&2
  exit 2
fi

# in_turn NAME COMMAND…: commands may be started at once. Who comes second waits for build/NAME.lock.
in_turn() {
  local lock=build/$1.lock; shift
  mkdir -p build
  (flock -n 9 || { echo "Waiting for another command in this folder"; flock 9; }; "$@") 9>"$lock"
}

# install_packages [FILE…]: those of tools/packages.txt, and of other lists
install_packages() { in_turn packages install_alone "$@"; }
install_alone() {
  begin_anew_after_upgrade
  local missing installed
  installed=$(dpkg-query -W -f='${Package} ${Status}\n' | sed -n 's/ .* ok installed$//p')
  missing=($(cat tools/packages.txt "$@" | tr -s ' ' '\n' | grep . | grep -vxF "${installed:-none}" || true))
  [ ${#missing[@]} -eq 0 ] && return
  echo "Installing: ${missing[*]}"
  local sudo=; [ "$(id -u)" = 0 ] || sudo=sudo
  trap 'exit 130' INT  # to sudo's question it is a wrong password
  # All at once, or sudo could ask for the password again. What starts on its own afterwards must not keep the lock.
  $sudo bash -c "$(declare -f install_as_root); install_as_root \"\$@\"" - "${missing[@]}" 9>&- && return
  # By 100 apt has said why, and 130 was a Ctrl-C.
  [[ $? = 1[03]0 ]] || echo "If you may not use sudo, this asks for root's password instead:
  su - -c 'apt-get update; apt-get install -y --no-install-recommends ${missing[*]} </dev/null'" >&2
  return 1
}

# install_as_root PACKAGE…: fails with apt's own 100
install_as_root() {
  export DEBIAN_FRONTEND=noninteractive PATH=$PATH:/usr/sbin:/sbin  # plain `su` leaves them out
  others_install() { lslocks -no PATH | grep -qE '^/var/(lib/dpkg|lib/apt/lists|cache/apt/archives)/lock'; }
  if others_install; then echo "Waiting for another program that installs, such as the software centre"; fi
  while others_install; do sleep 2; done
  dpkg --configure -a >/dev/null  # what a power cut has interrupted
  apt-get update -qq || true  # a source may be gone, such as the DVD that Debian came from: the others will do
  local install=(apt-get install -qq --no-install-recommends -o DPkg::Lock::Timeout=600)
  "${install[@]}" --print-uris "$@" 2>/dev/null |
    awk '{ bytes += $3 } END { if (bytes) printf "Downloading %d MB\n", bytes / 1e6 + 1 }'
  "${install[@]}" -y "$@" </dev/null  # or it would wait for that DVD, though all can be downloaded
}

# After an upgrade of Debian, what was compiled before fits no more, and links lead to fonts that have gone. The clips
# stay: speaking them took an hour.
begin_anew_after_upgrade() {
  local system; system=$(. /etc/os-release; echo "$PRETTY_NAME")
  [ "$system" = "$(cat build/system 2>/dev/null)" ] && return
  if compgen -G "build/*/" >/dev/null; then echo "Building anew, for $system"; fi
  rm -rf build/{release,test,browser,browser-libraries,alone} build/content/fonts build/content-of-*.made
  echo "$system" >build/system
}

# build PRESET TARGET…: one of CMakePresets.json, in the folder of that name below build/
build() { in_turn "$1" build_alone "$@"; }
build_alone() {
  local preset=$1; shift
  export CCACHE_BASEDIR="$PWD" CCACHE_NOHASHDIR=1
  export CCACHE_SLOPPINESS=pch_defines,time_macros  # or nothing that reads a precompiled header would be kept
  # A build folder only works where it was made: not after the checkout was moved, or copied with it.
  local home; home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$preset/CMakeCache.txt" 2>/dev/null || true)
  [ "$home" -ef . ] && [ -s "build/$preset/build.ninja" ] || cmake --fresh --preset "$preset" >/dev/null
  # After a power cut, what was made in the last half minute is there, but empty, and programs are all zeros. Both would
  # be taken for finished. On some disks, such as those of Windows, every file counts as a program: ours have no ending.
  find "build/$preset" -ignore_readdir_race -type f \( -empty -regex '.*\.\(o\|obj\|pch\|js\)' -o \
    -regex '.*/[^.]*\(\.wasm\)?' -perm /100 ! -exec grep -q '[a-z]' {} \; \) -delete
  cmake --build "build/$preset" --target "$@"
}

# install_into FOLDER: as root where this user may not write, such as in /usr/local
install_into() {
  local sudo=
  umask 022  # others may start the apps, too
  mkdir -p "$1" 2>/dev/null && [ -w "$1" ] || sudo=sudo
  rm -f build/release/install_manifest.txt  # it may be root's
  # All files anew: after a power cut some can be empty, with the time of whole ones.
  $sudo env CMAKE_INSTALL_ALWAYS=1 cmake --install build/release --prefix "$1" >/dev/null
  # An earlier version may have made these for the installing user alone. Those of somebody else stay as they are.
  $sudo chmod --silent a+rx "$1"/lib/kelvra{,/bin} \
    "$1"/share/{applications,doc{,/kelvra},icons{,/hicolor{,/scalable{,/apps}}}} || true
  sync -f "$1"  # or a power cut in the next half minute would leave empty files
}

# make_content FOLDER [OPTION…]: the packaged catalogue, with the target content-builder of that build folder
make_content() {
  local folder=build/$1; shift
  ASAN_OPTIONS=detect_leaks=0 flock build/content.lock "$folder/content-builder" build/content "$@"
}

# make_site: the app as a web page in build/site, with the content that is there
make_site() {
  tools/browser/prepare
  build browser kelvra
  tools/browser/make-site build/site
}

# make_spoken_content PRODUCT: the catalogue, with the clips of a child's first days. All others follow in the background,
# which may end at any time: the next start goes on. The local services speak what is asked for before.
make_spoken_content() {
  local made=build/content-of-$1.made whole=build/speech.whole
  # Even to find that nothing is to do takes the builder a second.
  if [ ! -f "$made" ] || [ ! -f build/content/index ] ||
    [ -n "$(find content src tools/content -newer "$made" -print -quit)" ]; then
    touch "$made.$$"  # what is edited meanwhile counts as newer
    rm -f $whole
    make_content release --first-days "$1" || [ $? = 4 ]
    (sync -f build/content && mv "$made.$$" "$made") &  # after a power cut, files could be empty
  fi
  [ -f $whole ] || flock build/speech.lock nice -n 19 sh -c \
    'build/release/content-builder build/content --speak-all "$1" && sync -f build/content && touch build/speech.whole' - "$1" \
    >>build/speech.log 2>&1 </dev/null &
}

# make_whole_content: the catalogue with all clips
make_whole_content() {
  make_content release --first-days maths
  build/release/content-builder build/content --speak-all maths
}

# The demo stands apart: its own data, and its own addresses and key pair.
use_demo_folders() {
  local demo=${XDG_DATA_HOME:-$HOME/.local/share}/kelvra-demo
  export XDG_DATA_HOME=$demo/data XDG_CONFIG_HOME=$demo/config
  make_deployment
}

fill_demo() {
  build release demo
  build/release/demo "$XDG_DATA_HOME"
}

# connect local|demo|none
connect() {
  unset LOCAL_SERVICES LOCAL_SPEECH
  if [ "$1" = demo ]; then
    use_services build/release/services "${DEMO_PORT:-8098}" || return
    echo "The parents' dashboard is at $LOCAL_SERVICES, while an app is open."
    return
  fi
  if [ "$1" = none ] || has_real_backend; then
    [ -f build/speech.whole ] || ! use_services build/release/services "$(services_port)" ||
      export LOCAL_SPEECH=$LOCAL_SERVICES
    unset LOCAL_SERVICES
    return
  fi
  if use_services build/release/services "$(services_port)"; then
    echo "Accounts stay on this machine, and any e-mail address will do. ./run --demo and ./run --offline need none."
  else
    echo "Starting offline."
  fi
}

# run_tests PROGRAM [WORD…]: without words, the tests run in shares, side by side. Those that fail are told in full.
# They are shuffled, always alike, so what fails once fails again: GTEST_RANDOM_SEED=8 ./test tries another order.
run_tests() {
  if [ $# -gt 1 ]; then "$@"; return; fi
  local shares=8 share processes=() result=0  # on every machine, so that each has the same tests
  # Each holds up to 1.5 GB, and some a browser for a while. The system needs room, too.
  local atOnce; atOnce=$(awk '/^MemTotal/ { fit = int(($2 / 1e6 - 1) / 1.5); print (fit > 0 ? fit : 1) }' /proc/meminfo)
  export GTEST_SHUFFLE=1 GTEST_RANDOM_SEED=${GTEST_RANDOM_SEED:-7}
  echo "Running $1 in $shares shares"
  for ((share = 0; share < shares; share++)); do
    [ "$share" -lt "$atOnce" ] || wait "${processes[share - atOnce]}" || true
    # What a script starts in the background would otherwise outlive a Ctrl-C.
    GTEST_TOTAL_SHARDS=$shares GTEST_SHARD_INDEX=$share LP_NUM_THREADS=0 \
      env --default-signal=INT "$1" --gtest_brief=1 >"$1-$share.log" 2>&1 &
    processes+=($!)
  done
  for ((share = 0; share < shares; share++)); do
    if wait "${processes[share]}"; then grep -vE '^(info|warning): |^Note: |^Making ' "$1-$share.log" | tail -n 12
    else result=1; grep -vE '^(info|warning): ' "$1-$share.log" | tail -n 200; fi
  done
  if [ $result = 1 ] && [ "$1" = build/release/browser ]; then try_again_alone "$1" || return 1
  else return $result; fi
}

# try_again_alone PROGRAM: browsers work in real time, and one of eight may come too late. What fails alone as well counts.
try_again_alone() {
  local failed; failed=$(sed -n 's/^\[  FAILED  \] \([^ ,]*\).* ms)$/\1/p' "$1"-[0-9].log | sort -u | paste -sd:)
  # Where a share has crashed, others of its tests were never run.
  [ -n "$failed" ] && [ "$(grep -lE '^\[=+\] .* ran\.' "$1"-[0-9].log | wc -l)" = 8 ] || return 1
  echo "Once more, alone: $failed"
  "$1" --gtest_filter="$failed" --gtest_brief=1
}
