# Shared by play, tool and check: installs what the machine lacks and builds what is stale.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
export DOTNET_NOLOGO=1 DOTNET_CLI_TELEMETRY_OPTOUT=1
tool_program="$root/artifacts/bin/Vantor.Tools/release/Vantor.Tools.dll"

# OpenGL with a software driver, and the libraries that a window needs.
install_libraries() {
  [ -e "$root/artifacts/libraries.stamp" ] && return 0
  install_packages libgl1 libegl1 libegl-mesa0 libgl1-mesa-dri libx11-6 libxext6 libxcursor1 libxi6 libxrandr2 libxfixes3
  mkdir -p "$root/artifacts" && touch "$root/artifacts/libraries.stamp"
}

# Those of the Debian packages that are missing.
install_packages() {
  command -v dpkg-query >/dev/null || return 0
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
  mkdir -p "$root/artifacts"
  # A host starts ./serve and ./play side by side: two builds at once would spoil each other's files. What is published has files of its own.
  local lock=building
  [ "$1" != publish ] || lock=publishing
  (
    wait_for_turn
    is_fresh "$stamp" "$folders" || run_stamped "$stamp" "$@" 9>&-
  ) 9> "$root/artifacts/$lock.lock"
}

is_fresh() {
  [ -e "$1" ] && [ -z "$(cd "$root" && find $2 -newer "$1" -print -quit 2>&1)" ]
}

# Waits for the lock behind descriptor 9, where the system has such locks.
wait_for_turn() {
  command -v flock >/dev/null || return 0
  flock -n 9 && return 0
  echo "Waiting for another build to end" >&2
  flock 9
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

# Building changes "built", which is watched too, so the stamp is set anew afterwards.
build_content() {
  when_changed content "engine wire game bakery tools content built" env "${baking[@]}" dotnet "$tool_program" content &&
    touch "$root/artifacts/content.stamp"
}

# publish PROJECT FOLDER. Compiled ahead of time a program starts in half the time; without that compiler it runs all the same.
publish() {
  local command=(dotnet publish "$root/$1" --use-current-runtime --no-self-contained -v quiet
    -p:ArtifactsPath="$root/artifacts/publishing" -o "$root/artifacts/$2")
  echo "Building $1"
  "${command[@]}" -p:PublishReadyToRun=true || "${command[@]}"
}

build_server() {
  when_changed server "wire server Directory.*.props" publish server server
}
