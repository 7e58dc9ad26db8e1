#!/usr/bin/env bash
# The makers' program: builds content, bakes levels, takes pictures, measures. Run it bare for the list.
set -euo pipefail
source "$(dirname "$0")/scripts/common.sh"
install_libraries
build_tool
case "${1:-}" in
  content | levels) export "${baking[@]}" ;;
  monkey | playkill) export "${unseen[@]}" ;;
esac
exec dotnet "$tool_program" "$@"
