# Shared by play, tool and check: installs what the machine lacks and builds what is stale.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
# The first keeps numbers and dates alike everywhere, also where the player has set it otherwise.
export DOTNET_SYSTEM_GLOBALIZATION_INVARIANT=1 DOTNET_NOLOGO=1 DOTNET_CLI_TELEMETRY_OPTOUT=1
tool_program="$root/artifacts/bin/Vantor.Tools/release/Vantor.Tools.dll"

# OpenGL with a software driver, and the libraries that a window needs. Where they can't be installed, the system may have them all the same.
install_libraries() {
  [ -e "$root/artifacts/libraries.stamp" ] && return 0
  mkdir -p "$root/artifacts"
  if (install_packages libgl1 libegl1 libegl-mesa0 libgl1-mesa-dri libx11-6 libxext6 libxcursor1 libxi6 libxrandr2 libxfixes3); then
    touch "$root/artifacts/libraries.stamp"
  else
    echo "That failed. If the game does not open, install OpenGL and X11 by hand." >&2
  fi
}

# Those of the Debian packages that are missing.
install_packages() {
  command -v dpkg-query >/dev/null && command -v apt-get >/dev/null || return 0
  local missing=() package admin=()
  for package in "$@"; do
    dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done
  if [ ${#missing[@]} -gt 0 ]; then
    echo "Installing ${missing[*]}" >&2
    [ "$(id -u)" = 0 ] || admin=(sudo)
    "${admin[@]}" apt-get update -qq >&2
    "${admin[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq "${missing[@]}" >&2
  fi
}

# when_changed NAME "FOLDERS" COMMAND...: runs the command unless it has succeeded since the folders last changed.
when_changed() {
  local stamp="$root/artifacts/$1.stamp" folders=$2
  shift 2
  is_fresh "$stamp" "$folders" && return 0
  # Only the server's own program waits for a host to close it: the game must not read new content with an old program meanwhile.
  local users=(game)
  [ "$*" != "publish server server" ] || users=(game server)
  if [ "$1" != compile_tool ] && [ -e "$stamp" ] && is_open "${users[@]}"; then
    echo "Vantor or its server is open, so what has changed is built once it has closed." >&2
    return 0
  fi
  # What is published has files of its own.
  local lock=building
  [ "$1" != publish ] || lock=publishing
  alone "$lock" run_unless_fresh "$stamp" "$folders" "$@"
}

is_fresh() {
  [ -e "$1" ] && [ -z "$(cd "$root" && find $2 -newer "$1" -print -quit 2>&1)" ]
}

# alone LOCK COMMAND...: two builds at once would spoil each other's files, and a host starts ./serve and ./play side by side.
alone() {
  mkdir -p "$root/artifacts"
  local lock="$root/artifacts/$1.lock"
  shift
  (
    wait_for_turn
    "$@" 9>&-
  ) 9> "$lock"
}

# Waits for the lock behind descriptor 9, where the system has such locks.
wait_for_turn() {
  command -v flock >/dev/null || return 0
  flock -n 9 && return 0
  echo "Waiting for another build to end" >&2
  flock 9
}

# stay_open game|server: from here on nothing is built that this process reads, nor the program that it becomes.
stay_open() {
  command -v flock >/dev/null && [ -w "$root/artifacts" ] || return 0
  exec 8> "$root/artifacts/$1.open"
  flock -s 8
}

is_open() {
  command -v flock >/dev/null || return 1
  local user
  for user in "$@"; do
    [ ! -e "$root/artifacts/$user.open" ] || flock -n "$root/artifacts/$user.open" true || return 0
  done
  return 1
}

run_unless_fresh() {
  local stamp=$1 folders=$2
  shift 2
  is_fresh "$stamp" "$folders" || run_stamped "$stamp" "$@"
}

run_stamped() {
  local stamp=$1
  shift
  rm -f "$stamp" && touch "$stamp.new"
  "$@" >&2 && mv "$stamp.new" "$stamp"
}

build_tool() {
  when_changed tools "engine wire game bakery tools Directory.*.props" compile_tool
}

compile_tool() {
  echo "Building the makers' tools"
  dotnet build "$root/tools" -v quiet -clp:NoSummary
}

# Bakes are over before the runtime would get round to optimising them; doing it at once halves their work.
# Most of what they allocate dies young, so they collect only every 512 MB.
baking=(DOTNET_TC_QuickJit=0 DOTNET_gcConcurrent=0 DOTNET_GCgen0size=20000000)

# Where nobody looks at the pictures, the software renderer need not fill them: random play runs six times as fast.
unseen=(LP_NO_RAST=1)

build_content() {
  # Built files are watched too, so that one that was damaged or deleted is made again.
  [ ! -e "$root/artifacts/content.stamp" ] || is_fresh "$root/artifacts/built.stamp" built || touch -t 200001010000 "$root/artifacts/content.stamp"
  when_changed content "engine wire game bakery tools content" bake
}

bake() {
  env "${baking[@]}" dotnet "$tool_program" content && touch "$root/artifacts/built.stamp"
}

# publish PROJECT FOLDER. Compiled ahead of time a program starts in half the time; without that compiler it runs all the same.
publish() {
  local artifacts=${root//,/%2C}/artifacts    # a comma or a quote would end the property
  artifacts=${artifacts//\'/%27}
  local command=(dotnet publish "$root/$1" --use-current-runtime --no-self-contained -v quiet
    -p:ArtifactsPath="$artifacts/publishing" -o "$artifacts/$2")
  echo "Building $1"
  "${command[@]}" -p:PublishReadyToRun=true || "${command[@]}"
}

build_server() {
  when_changed server "wire server Directory.*.props" publish server server
}
