# Sourced by ./play, ./check and .ci/run: makes sure that the packages of tools/packages.txt are installed.

ensure_packages() {
  local list missing=() package root=()
  list=$(grep -v '^#' "$(dirname "${BASH_SOURCE[0]}")/packages.txt")
  local installed
  installed=$(dpkg-query -W -f '${db:Status-Abbrev} ${Package}\n' 2>/dev/null | sed -n 's/^ii *//p')
  for package in $list; do
    grep -qx "$package" <<<"$installed" || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return 0

  echo "Velora needs these packages: ${missing[*]}"
  if [ "$(id -u)" -ne 0 ]; then
    if ! command -v sudo >/dev/null; then
      echo "Install them as root: apt-get install ${missing[*]}" >&2
      return 1
    fi
    root=(sudo)
  fi
  if [ -t 0 ] && [ -z "${CI:-}" ]; then
    local answer
    read -r -p "Install them now? [Y/n] " answer
    case "$answer" in [nN]*) return 1 ;; esac
  fi
  "${root[@]}" apt-get update -qq &&
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}
