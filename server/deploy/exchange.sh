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
values() { sed -nE "s/^\s*$1\s*=//p" "$settings" | tr -d "\"'"; }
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

# Whether the version in this folder would change the data in folder $1: they are the "same", "older", or "newer" than
# it can read.
fit() { npm run --silent fit "$1" < /dev/null; }
# The data that were replaced and that it can read, the latest first.
readable() {
  ls -t "$data"/before-*/korvane.sqlite "$data-before/korvane.sqlite" 2> /dev/null | while read -r file; do
    fit "${file%/*}" 2> /dev/null | grep -qE 'same|older' && echo "${file%/*}"
  done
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
# Takes the data in folder $1 into use. Those that were stay in a new folder whose name begins with $2.
take_data() {
  local former
  former=$data/$2-$(date +%F-%H.%M.%S.%2N)
  merge_log && chown -R --reference="$data" "$1" && mkdir -m 700 "$former" || return 1
  [ ! -e "$data/korvane.sqlite" ] || ln "$data/korvane.sqlite" "$former" || return 1
  [ ! -e "$data/published" ] || cp -a "$data/published" "$former" || return 1
  sync
  mv -T "$1/korvane.sqlite" "$data/korvane.sqlite" || return 1
  former_data=$former
  rm -f "$data"/korvane.sqlite-*
  cp -a --remove-destination "$1/published" "$data" && rm -rf "$1"
  sync
}

# Moves the program's folder with ending $1 to where none has ending $2.
move() { [ ! -d "$program$1" ] || [ -d "$program$2" ] || mv -T "$program$1" "$program$2"; }
# Takes this version into use. The one that was is "-before" from then on, and the one before that "-leaving" until this
# one has answered.
take_program() {
  local origin=$tree
  [ "$tree" != "$program-before" ] || origin=$program-leaving
  move -before -leaving && move '' -before && mv -T "$origin" "$program" && taken_from=$origin
}
# Puts back what an exchange has moved. No version stands in the program's place while the data change that it would
# otherwise change itself, or couldn't read.
come_back() {
  if [ ! -d "$program" ]; then
    move -leaving -before
    cd "$program-before" || return 1
    [ "$former_data" ] || [ "$(fit "$data")" != newer ] || former_data=$(readable | head -n 1)
  fi
  [ ! "$former_data" ] || take_data "$former_data" failed || return 1
  move -before ''
  move -leaving -before
}

# What the exchange has done so far, and may have to undo.
former_data=
taken_from=

# One that ended before it had replaced the data has left copies, and the database a second name.
rm -rf "$data"/coming{,.unfinished*}
for copy in "$data"/*/korvane.sqlite; do
  [ ! "$copy" -ef "$data/korvane.sqlite" ] || rm -rf "${copy%/*}"
done
# Earlier forms of this script took the data away for a moment.
[ -e "$data/korvane.sqlite" ] || [ ! -d "$data-leaving" ] || mv -T "$data-leaving" "$data" || exit 1
[ -d "$data" ] || refuse "There is no folder $data. The server makes it when it starts."
come_back || exit 1
former_data=
rm -rf "$program-leaving"

[ $# -le 1 ] || refuse 'Name one folder of data.'
backup=${1:+$(realpath -e "$1")} || exit 1
case $tree in
  "$program" | "$program"-*) ;;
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

fit=$(fit "${backup:-$data}") || exit 1
if [ "$fit" = newer ]; then
  echo "A newer version has changed the data in ${backup:-$data}. This one needs a backup from before that, or:"
  readable | while read -r copy; do printf '%q %q\n' "$tree/server/deploy/exchange.sh" "$copy"; done
  exit 1
fi >&2
if [ "$tree" != "$program" ]; then
  # The way back is this script too.
  cp server/deploy/exchange.sh "$program/server/deploy/"
elif [ ! "$backup" ]; then
  refuse "This version is in use. A new one is put into $program-new, and started from there."
fi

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
exchange() {
  [ ! -d "$data/coming" ] || take_data "$data/coming" before-$reason || return 1
  [ "$tree" = "$program" ] || take_program
}
list_former() {
  echo 'Besides what is in use there are, until you delete them:'
  du -sh "$program"-{before,failed} "$data"/{before,failed}-* "$data"-{before,leaving,failed,coming} 2> /dev/null
}

reason=update
[ ! "$backup" ] || reason=restore
# After a power cut the new version has to be complete.
sync
# From here on a terminal that closes leaves nothing half done.
trap '' HUP INT TERM PIPE
echo "The game closes for a moment. If this breaks off, systemctl start korvane opens it again, or else the same command,
or else $program-before/server/deploy/exchange.sh"
systemctl stop korvane || refuse 'Nothing has changed: the server could not be stopped.'
# A version that changes the database works on a copy, since the former one can't read it afterwards.
if [ "$backup" ] || [ "$fit" = older ]; then
  KORVANE_DATA=${backup:-$data} npm run --silent backup "$data/coming" > /dev/null || { start; refuse 'Nothing has changed.'; }
fi
if exchange && start && answers; then
  rm -rf "$program-leaving"
  # What earlier updates replaced has gone on in what this one has.
  [ ! "$former_data" ] || [ "$reason" != update ] ||
    find "$data" -maxdepth 1 -name 'before-update-*' ! -path "$former_data" -exec rm -rf {} +
  echo 'The server answers.'
  list_former
  exit 0
fi

systemctl stop korvane
journalctl -u korvane -n 20 -o cat --no-pager
[ ! "$taken_from" ] || mv -T "$program" "$taken_from"
come_back || refuse 'Not everything could be put back: the same command again goes on with that.'
rm -rf "$data/coming"
start
answers || echo 'What was in use before does not answer either: journalctl -u korvane'
list_former
refuse "The server didn't answer at $address, and everything is as it was before."
