#!/usr/bin/env bash
# The makers' program: builds content, bakes levels, takes pictures, measures. Run it bare for the list.
set -euo pipefail
source "$(dirname "$0")/scripts/common.sh"
install_libraries
build_tool
case "${1:-}" in
  content | levels) export "${baking[@]}" ;;
  package) "$root/scripts/licence-texts" ;;
  interview | monkey | playkill | warmup) export "${unseen[@]}" ;;
  shaders) install_packages glslang-tools ;;
esac
# What these tell of is the game as it is published.
if [ "$*" = code ] || [ "${1:-} ${2:-}" = "bench stalls" ]; then
  when_changed compiled "engine wire game bakery tools Directory.*.props" publish tools compiled
  tool_program="$root/artifacts/compiled/Vantor.Tools.dll"
fi
exec dotnet "$tool_program" "$@"
