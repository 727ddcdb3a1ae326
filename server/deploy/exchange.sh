#!/usr/bin/env bash
# Puts the version in whose folder it stands in the place of the one in use, or the data of a backup, or both:
#
#   /opt/korvane-new/server/deploy/exchange.sh                                 a new version
#   /opt/korvane/server/deploy/exchange.sh /var/backups/korvane-2027-01-31     the data of a backup
#   /opt/korvane-before/server/deploy/exchange.sh                              the former version again
#
# What takes long happens while people play; then the server is away for some seconds. If it doesn't answer afterwards,
# everything goes back to where it was. What was replaced stays beside as "-before" until the next time. Whatever breaks
# this off halfway, the next run first brings to an end what it finds.
umask 022

refuse() {
  echo "$*" >&2
  exit 1
}
# What systemd knows of the server, and what the settings say.
ask() { systemctl show korvane --property="$1" --value; }
setting() { sed -n "s/^$1=//p" "$settings" | tr -d "\"'"; }

tree=$(cd "$(dirname "${BASH_SOURCE[0]}")/../.." && pwd -P)
program=$(realpath -m "$(ask WorkingDirectory)")
settings=$(ask EnvironmentFiles)
settings=${settings%% (*}
[ "$program" ] && [ -r "$settings" ] || refuse 'There is no service korvane whose settings this user may read.'
data=$(setting KORVANE_DATA)
[ "${data#/}" != "$data" ] || refuse "KORVANE_DATA in $settings has to name the data folder."
data=$(realpath -m "$data")
backup=${1:+$(realpath -e "$1")} || exit 1
case $tree in
  "$program") [ "$backup" ] || refuse "This version is in use. A new one is put into $program-new, and started from there." ;;
  "$program"-*) ;;
  *) refuse "Put this version into $program-new, and start it from there." ;;
esac

# The folder around the program is the lock. The server must not inherit it.
exec 9< "$(dirname "$program")"
flock -n 9 || refuse 'Another exchange is under way.'
start() { systemctl start korvane 9<&-; }

answers() {
  local scheme=http host port
  [ ! "$(setting KORVANE_CERTIFICATE)" ] || scheme=https
  host=$(setting KORVANE_ADDRESS)
  port=$(setting PORT)
  [ "${host#*:}" = "$host" ] || host="[$host]"
  # A large database that has to be changed takes its time.
  for _ in {1..500}; do
    NODE_TLS_REJECT_UNAUTHORIZED=0 node --no-warnings -e '
      fetch(process.argv[1]).then(({ ok }) => process.exit(ok ? 0 : 1), () => process.exit(1))
    ' "$scheme://${host:-localhost}:${port:-8080}/health" && return
    # It has given up, or begins again and again.
    [ "$(ask ActiveState)" != failed ] && [ "$(ask NRestarts)" -lt 3 ] || return 1
    sleep 0.2
  done
  return 1
}

# Starts what is in place now. If it answers it stays, otherwise what was there before comes back.
settle() {
  local place
  if [ -d "$program" ] && [ -d "$data" ] && start && answers; then
    for place in "$program" "$data"; do
      rm -rf "$place-failed"
      [ -d "$place-leaving" ] || continue
      rm -rf "$place-before"
      mv -T "$place-leaving" "$place-before"
    done
    return 0
  fi
  systemctl stop korvane
  journalctl -u korvane -n 20 -o cat --no-pager
  for place in "$program" "$data"; do
    [ -d "$place-leaving" ] || continue
    rm -rf "$place-failed"
    [ ! -d "$place" ] || mv -T "$place" "$place-failed"
    mv -T "$place-leaving" "$place"
  done
  start
  answers || echo 'What was there before does not answer either: journalctl -u korvane'
  return 1
}

if [ -d "$program-leaving" ] || [ -d "$data-leaving" ]; then
  echo 'The last exchange was broken off. It is brought to an end first.'
  settle
  [ -d "$tree" ] || refuse "Done. This version stands in another folder beside $program now: start again from there."
fi

# What stands in the program's folder would stay behind with the former version.
cd "$program" || exit 1
for value in $(setting 'KORVANE_[A-Z_]*'); do
  path=$(realpath -ms -- "$value")
  [[ $path != "$program"/* || ! -e $path ]] || refuse "Move $path out of the program's folder, and say so in $settings."
done

cd "$tree" || exit 1
if [ "$tree" = "$program-before" ]; then
  # It is complete. Pages that are open now go on finding their parts in it.
  cp -n "$program"/dist/bundle/* dist/bundle/
elif [ "$tree" != "$program" ]; then
  # The build keeps the parts of the former one, which it finds in its place.
  rm -rf dist
  cp -a "$program/dist" . && NODE_ENV=production nice npm ci && nice npm run build || refuse 'Nothing has changed: this version could not be built.'
fi

# Copies data to where they can take their place, if there is room for them and for what players do meanwhile.
copy() {
  local size free
  size=$(du -sk "$1" | cut -f 1)
  free=$(df -k --output=avail "$(dirname "$data")" | tail -n 1)
  [ "$free" -gt $((size + 200000)) ] || { echo "There is no room for $((size / 1000)) MB beside $data." >&2 && return 1; }
  cp -r --reflink=auto "$1" "$data-coming" && chmod 700 "$data-coming" && chown -R --reference="$data" "$data-coming"
}
rm -rf "$data-coming"
trap 'rm -rf "$data-coming"' EXIT
fit=$(npm run --silent fit "${backup:-$data}") || exit 1
[ "$fit" != newer ] || refuse "A newer version has changed the data in ${backup:-$data}. This one needs others: $0 $data-before"
[ ! "$backup" ] || copy "$backup" || exit 1

# From here on a terminal that closes leaves nothing half done.
trap '' HUP INT TERM PIPE
systemctl stop korvane || refuse 'Nothing has changed: the server could not be stopped.'
# A new version that changes the database gets a copy: the former one can't read it afterwards.
if [ "$fit" = older ] && [ ! "$backup" ] && ! copy "$data"; then
  start
  refuse 'Nothing has changed.'
fi
[ "$tree" = "$program" ] || { mv -T "$program" "$program-leaving" && mv -T "$tree" "$program"; }
[ ! -d "$data-coming" ] || { mv -T "$data" "$data-leaving" && mv -T "$data-coming" "$data"; }
settle || refuse "The server didn't answer, and everything is as it was before. What failed stands beside as \"-failed\"."
echo 'The server answers.'
