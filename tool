#!/usr/bin/env bash
# The makers' program: builds content, bakes levels, takes pictures, measures. Run it bare for the list.
set -euo pipefail
source "$(dirname "$0")/scripts/common.sh"
install_libraries
build_tool
# Bakes are over before the runtime would get round to optimising them; doing it at once halves their work.
case "${1:-}" in content | levels) export DOTNET_TC_QuickJit=0 ;; esac
exec dotnet "$tool_program" "$@"
