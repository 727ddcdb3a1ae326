#!/usr/bin/env bash
# Puts the version in whose folder it stands in the place of the one in use, or the data of a backup, or both:
#
#   /opt/korvane-new/server/deploy/exchange.sh                                 a new version
#   /opt/korvane/server/deploy/exchange.sh /var/backups/korvane-2027-01-31     the data of a backup
#   /opt/korvane-before/server/deploy/exchange.sh                              the former version again
#
# If the server doesn't answer afterwards, what was in use before comes back.
#
# It may end at any line, and the machine with it. The data folder never moves, so it may be a disk of its own, and it
# has a database at every moment. Data that were in use stay in it as "before-…" or "failed-…" until a person deletes
# them; only those of earlier updates, which have gone on in what is in use now, go by themselves.
umask 022

refuse() {
  echo "$*" >&2
  exit 1
}
# What systemd knows of the server, and what the settings say: of several lines the last, without blanks around it.
ask() { systemctl show korvane --property="$1" --value; }
values() { sed -nE "s/^\s*$1=//p" "$settings" | tr -d "\"'"; }
setting() { values "$1" | tail -n 1 | xargs; }

tree=$(cd "$(dirname "${BASH_SOURCE[0]}")/../.." && pwd -P)
program=$(realpath -m "$(ask WorkingDirectory)")
settings=$(ask EnvironmentFiles)
settings=${settings%% (*}
[ "$program" ] && [ -r "$settings" ] || refuse 'There is no service korvane whose settings this user may read.'
data=$(setting KORVANE_DATA)
[ "${data#/}" != "$data" ] || refuse "KORVANE_DATA in $settings has to name the data folder."
data=$(realpath -m "$data")

# The folder around the program is the lock. The server must not inherit it.
exec 9< "$(dirname "$program")"
flock -n 9 || refuse 'Another exchange is under way.'
start() { systemctl start korvane 9<&-; }

# An exchange that ended between two moves has left the version that was in use as "-leaving".
if [ -d "$program-leaving" ] && [ -d "$program" ]; then
  rm -rf "$program-before"
  mv -T "$program-leaving" "$program-before"
elif [ -d "$program-leaving" ]; then
  mv -T "$program-leaving" "$program"
fi
# One that ended before it had replaced the data has left copies, and the database a second name.
rm -rf "$data"/coming{,.unfinished*}
for copy in "$data"/*/korvane.sqlite; do
  [ ! "$copy" -ef "$data/korvane.sqlite" ] || rm -rf "${copy%/*}"
done
# Earlier forms of this script took the data away for a moment.
[ -e "$data/korvane.sqlite" ] || [ ! -d "$data-leaving" ] || mv -T "$data-leaving" "$data" || exit 1
[ -d "$data" ] || refuse "There is no folder $data. The server makes it when it starts."

[ $# -le 1 ] || refuse 'Name one folder of data.'
backup=${1:+$(realpath -e "$1")} || exit 1
case $tree in
  "$program") [ "$backup" ] || refuse "This version is in use. A new one is put into $program-new, and started from there." ;;
  "$program"-*) ;;
  *) refuse "Put this version into $program-new, and start it from there." ;;
esac

# What stands in the program's folder would stay behind with the former version.
cd "$program" || exit 1
for value in $(values 'KORVANE_[A-Z_]*'); do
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

# Whether this version would change the data in a folder: they are the "same", "older", or "newer" than it can read.
fit() { npm run --silent fit "$1"; }
fit=$(fit "${backup:-$data}") || exit 1
if [ "$fit" = newer ]; then
  echo "A newer version has changed the data in ${backup:-$data}. This one needs a backup from before that, or:"
  for copy in "$data"/before-* "$data-before"; do
    fit "$copy" 2> /dev/null | grep -qE 'same|older' && echo "$0 $copy"
  done
  exit 1
fi >&2

answers() {
  local scheme=http host port
  [ ! "$(setting KORVANE_CERTIFICATE)" ] || scheme=https
  host=$(setting KORVANE_ADDRESS)
  port=$(setting PORT)
  [ "${host#*:}" = "$host" ] || host="[$host]"
  address=$scheme://${host:-localhost}:${port:-8080}/health
  # A large database that has to be changed takes its time.
  for _ in {1..500}; do
    NODE_TLS_REJECT_UNAUTHORIZED=0 node --no-warnings -e '
      fetch(process.argv[1]).then(({ ok }) => process.exit(ok ? 0 : 1), () => process.exit(1))
    ' "$address" && return
    # It has given up, or begins again and again.
    [ "$(ask ActiveState)" != failed ] && [ "$(ask NRestarts)" -lt 3 ] || return 1
    sleep 0.2
  done
  return 1
}

# Opens the database of a killed server, which merges its log. Under the same name that would get into the next database
# and damage it. A backup under way holds it up.
merge_log() {
  for _ in {1..100}; do
    [ -e "$data/korvane.sqlite" ] && [ -e "$data/korvane.sqlite-wal" ] || return 0
    fit "$data" &> /dev/null
  done
  echo 'The log of the database could not be merged. Is a backup under way?' >&2
  return 1
}
# Takes the data in folder $1 into use. Those that were stay in folder $2.
take_data() {
  merge_log && chown -R --reference="$data" "$1" && mkdir -m 700 "$2" || return 1
  [ ! -e "$data/korvane.sqlite" ] || ln "$data/korvane.sqlite" "$2" || return 1
  [ ! -e "$data/published" ] || cp -a "$data/published" "$2" || return 1
  sync -f "$data"
  mv -T "$1/korvane.sqlite" "$data/korvane.sqlite" || return 1
  former_data=$2
  rm -f "$data"/korvane.sqlite-*
  cp -a --remove-destination "$1/published" "$data" && rm -rf "$1"
}
# Takes the version in folder $1 into use. The one that was stays in folder $2.
take_program() {
  mv -T "$program" "$program-leaving" && mv -T "$1" "$program" && mv -T "$program-leaving" "$2" && former_program=$2
}
former_program=
former_data=

exchange() {
  [ ! -d "$data/coming" ] || take_data "$data/coming" "$data/before-$reason-$now" || return 1
  [ "$tree" != "$program" ] || return 0
  # The way back is this script too.
  cp server/deploy/exchange.sh "$program/server/deploy/"
  [ "$tree" = "$program-before" ] || rm -rf "$program-before"
  take_program "$tree" "$program-before"
}
list_former() {
  echo 'Besides what is in use there are, until you delete them:'
  du -sh "$program"-{before,failed} "$data"/{before,failed}-* "$data"-{before,leaving,failed,coming} 2> /dev/null
}

reason=update
[ ! "$backup" ] || reason=restore
now=$(date +%F-%H.%M.%S.%2N)
# After a power cut the new version has to be complete.
sync
# From here on a terminal that closes leaves nothing half done.
trap '' HUP INT TERM PIPE
systemctl stop korvane || refuse 'Nothing has changed: the server could not be stopped.'
# A version that changes the database works on a copy, since the former one can't read it afterwards.
if [ "$backup" ] || [ "$fit" = older ]; then
  KORVANE_DATA=${backup:-$data} npm run --silent backup "$data/coming" > /dev/null || { start; refuse 'Nothing has changed.'; }
fi
if exchange && start && answers; then
  # What earlier updates replaced has gone on in what this one has.
  [ ! "$former_data" ] || [ "$reason" != update ] ||
    find "$data" -maxdepth 1 -name 'before-update-*' ! -path "$former_data" -exec rm -rf {} +
  echo 'The server answers.'
  list_former
  exit 0
fi

systemctl stop korvane
journalctl -u korvane -n 20 -o cat --no-pager
# Nothing has taken its place: the new version may have a disk of its own, which can't move.
[ -d "$program" ] || mv -T "$program-leaving" "$program"
[ ! "$former_program" ] || take_program "$former_program" "$tree"
[ ! "$former_data" ] || take_data "$former_data" "$data/failed-$now"
rm -rf "$data/coming"
start
answers || echo 'What was in use before does not answer either: journalctl -u korvane'
list_former
refuse "The server didn't answer at $address, and everything is as it was before."
