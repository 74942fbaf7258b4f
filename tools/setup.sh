# Functions that install what is missing, and build. Scripts such as `run` source this in the project's folder.
. tools/program/prepare.sh

# With sudo, files would belong to root: the user's next start would fail, and a child's work would be in root's home.
# But if root has already built here, the user may not be able to write to build/, so let sudo continue. The manifest
# only means that the app has been installed for everybody.
if [ "${SUDO_USER:-root}" != root ] && [ ! -O . ] &&
    [ -z "$(find build/ -user root ! -name install_manifest.txt -print -quit 2>/dev/null)" ]; then
  echo "Run this without sudo. It asks for your password when it needs it." >&2
  exit 2
fi

# in_turn NAME COMMAND…: runs the command. If another one has build/NAME.lock, waits for it first.
in_turn() {
  local lock=build/$1.lock; shift
  mkdir -p build
  (flock -n 9 || { echo "Waiting for another command to finish in this folder"; flock 9; }; "$@") 9>"$lock"
}

# install_packages [FILE…]: installs the packages listed in tools/packages.txt and in these files
install_packages() {
  if ! command -v dpkg-query >/dev/null; then
    echo "This needs Debian 12 or 13, because it installs Debian's packages." >&2
    return 1
  fi
  in_turn packages install_alone "$@"
}
install_alone() {
  begin_anew_after_upgrade
  local missing installed
  installed=$(dpkg-query -W -f='${Package} ${Status}\n' | sed -n 's/ .* ok installed$//p')
  missing=($(cat tools/packages.txt "$@" | tr -s ' ' '\n' | grep . | grep -vxF "${installed:-none}" || true))
  [ ${#missing[@]} -eq 0 ] && return
  # Where the app has been built before, it starts without xdg-utils, because the user may not be able to install it.
  if [ "${missing[*]}" = xdg-utils ] && [ -e build/release/kelvra ]; then
    echo "To open links from the app, install xdg-utils."
    return
  fi
  echo "Installing: ${missing[*]}"
  local sudo=; [ "$(id -u)" = 0 ] || sudo=sudo
  trap 'exit 130' INT  # sudo treats a Ctrl-C like a wrong password
  # Only call sudo once, or it could ask for the password again. Services that a package starts mustn't keep the lock.
  $sudo bash -c "$(declare -f install_as_root); install_as_root \"\$@\"" - "${missing[@]}" 9>&- && return
  # With exit code 100, apt has already said why, and 130 was a Ctrl-C.
  [[ $? = 1[03]0 ]] || echo "If you can't use sudo, this command asks for root's password instead:
  su - -c 'apt-get update; apt-get install -y --no-install-recommends ${missing[*]} </dev/null'" >&2
  return 1
}

# install_as_root PACKAGE…: fails with apt's exit code 100
install_as_root() {
  export DEBIAN_FRONTEND=noninteractive PATH=$PATH:/usr/sbin:/sbin  # plain `su` leaves out these folders
  others_install() { lslocks -no PATH | grep -qE '^/var/(lib/dpkg|lib/apt/lists|cache/apt/archives)/lock'; }
  if others_install; then echo "Waiting for another installer to finish, such as the software centre"; fi
  while others_install; do sleep 2; done
  dpkg --configure -a >/dev/null  # finishes what a power cut has interrupted
  apt-get update -qq || true  # a source may be gone, such as Debian's installation DVD, but the others will do
  local install=(apt-get install -qq --no-install-recommends -o DPkg::Lock::Timeout=600)
  "${install[@]}" --print-uris "$@" 2>/dev/null |
    awk '{ bytes += $3 } END { if (bytes) printf "Downloading %d MB\n", bytes / 1e6 + 1 }'
  "${install[@]}" -y "$@" </dev/null  # or apt would wait for that DVD, although it can download everything
}

# After an upgrade of Debian, removes what was compiled before, because it no longer works, and the links to fonts,
# which may be gone. Keeps the clips, because speaking them took an hour.
begin_anew_after_upgrade() {
  local system; system=$(. /etc/os-release; echo "$PRETTY_NAME")
  [ "$system" = "$(cat build/system 2>/dev/null)" ] && return
  if compgen -G "build/*/" >/dev/null; then echo "Rebuilding for $system"; fi
  rm -rf build/{release,test,browser,browser-libraries,alone} build/content/fonts build/content-of-*.made
  echo "$system" >build/system
}

# build PRESET TARGET…: builds the targets with a preset from CMakePresets.json, in build/PRESET
build() { in_turn "$1" build_alone "$@"; }
build_alone() {
  local preset=$1; shift
  # Other programs come last, because with an active Conda, CMake would mix its libraries with Debian's.
  export PATH=/usr/bin:/bin:$PATH
  export CCACHE_BASEDIR="$PWD" CCACHE_NOHASHDIR=1
  export CCACHE_SLOPPINESS=pch_defines,time_macros  # or ccache wouldn't keep files that use a precompiled header
  # A build folder only works where it was made, so start again if the checkout was moved or copied.
  local home; home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$preset/CMakeCache.txt" 2>/dev/null || true)
  [ "$home" -ef . ] && [ -s "build/$preset/build.ninja" ] || cmake --fresh --preset "$preset" >/dev/null
  # After a power cut, files from the last half minute may be empty, and programs may be all zeros. Delete them, or they
  # would count as finished. On some disks, such as those of Windows, every file is executable, but only our programs
  # have no file extension.
  find "build/$preset" -ignore_readdir_race -type f \( -empty -regex '.*\.\(o\|obj\|pch\|js\)' -o \
    -regex '.*/[^.]*\(\.wasm\)?' -perm /100 ! -exec grep -q '[a-z]' {} \; \) -delete
  cmake --build "build/$preset" --target "$@"
}

# install_into FOLDER: installs the apps, as root if this user can't write there, as in /usr/local
install_into() {
  local sudo=
  umask 022  # other users may start the apps, too
  mkdir -p "$1" 2>/dev/null && [ -w "$1" ] || sudo=sudo
  rm -f build/release/install_manifest.txt  # it may belong to root
  # Install all files again, because after a power cut, some may be empty although their time is right.
  $sudo env CMAKE_INSTALL_ALWAYS=1 cmake --install build/release --prefix "$1" >/dev/null
  # Earlier versions may have made these readable only for the installing user. Other users' folders stay unchanged.
  $sudo chmod --silent a+rx "$1"/lib/kelvra{,/bin} \
    "$1"/share/{applications,doc{,/kelvra},icons{,/hicolor{,/scalable{,/apps}}}} || true
  sync -f "$1"  # or a power cut in the next half minute would leave empty files
}

# make_content FOLDER [OPTION…]: makes the packaged catalogue, with the content-builder in build/FOLDER
make_content() {
  local folder=build/$1; shift
  ASAN_OPTIONS=detect_leaks=0 flock build/content.lock "$folder/content-builder" build/content "$@"
}

# make_site: makes the app as a web page in build/site, with the content that is already built
make_site() {
  tools/browser/prepare
  build browser kelvra
  tools/browser/make-site build/site
}

# make_spoken_content PRODUCT: makes the catalogue with the clips for a child's first days. The others are spoken in the
# background. If that is interrupted, the next launch continues. If the app needs a clip before it's spoken, the local
# services speak it.
make_spoken_content() {
  local made=build/content-of-$1.made
  # Look for changes first, because the builder takes a second even if there's nothing to do.
  if [ ! -f "$made" ] || [ ! -f build/content/index ] ||
    [ -n "$(find content src tools/content -newer "$made" -print -quit)" ]; then
    touch "$made.$$"  # files that are edited in the meantime count as newer
    make_content release --first-days "$1" || [ $? = 4 ]
    (sync -f build/content && mv "$made.$$" "$made") &  # after a power cut, files could be empty
  fi
  all_is_spoken || flock build/speech.lock nice -n 19 sh -c 'touch build/speech.begun
    build/release/content-builder build/content --speak-all "$1" && sync -f build/content &&
      mv build/speech.begun build/speech.whole' - "$1" >>build/speech.log 2>&1 </dev/null &
}

# all_is_spoken: returns true if all clips have been spoken since their list last changed. The time of speech.whole is
# when the speaker began, because the list may have changed since then.
all_is_spoken() { [ build/speech.whole -nt build/content/speech/texts ]; }

# make_whole_content: makes the catalogue with all clips
make_whole_content() {
  make_content release --first-days maths
  build/release/content-builder build/content --speak-all maths
}

# The demo has its own data, addresses and key pair.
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
    echo "While an app is open, the parents' dashboard is at $LOCAL_SERVICES"
    return
  fi
  if [ "$1" = none ] || has_real_backend; then
    all_is_spoken || ! use_services build/release/services "$(services_port)" ||
      export LOCAL_SPEECH=$LOCAL_SERVICES
    unset LOCAL_SERVICES
    return
  fi
  if use_services build/release/services "$(services_port)"; then
    echo "Accounts stay on this machine; any email address will do. No account? Try ./run --demo or ./run --offline."
  else
    echo "Starting offline."
  fi
}
