#!/usr/bin/env bash
# Sets this machine up to serve the game under a name that leads to it:
#
#   /opt/korvane/server/deploy/install.sh game.example.org
#
# After whatever went wrong it can be run again. What you have filled in stays, and your other sites go on.
set -euo pipefail
umask 022
name=${1:?'Say under which name players find this server, like game.example.org.'}
cd /opt/korvane

# Takes the sample $1 as file $2, unless that is the game's already.
take() {
  grep -qsi korvane "$2" ||
    sed "s/game\.example\.org/$name/g; s/CHANGE-THIS/$secret/" "server/deploy/$1" |
    install --backup "${@:3}" /dev/stdin "$2"
}

apt-get install -y nginx coturn certbot python3-certbot-nginx
# Before anything of the game's: without its certificate nginx would start no more.
certbot certonly --nginx --keep-until-expiring -d "$name"

NODE_ENV=production npm ci
npm run build

secret=$(openssl rand -hex 32)
take korvane.env /etc/korvane.env -m 600
secret=$(sed -nE 's/^KORVANE_TURN_SECRET\s*=\s*//p' /etc/korvane.env)
take turnserver.conf /etc/turnserver.conf -m 640 -g turnserver
id korvane &> /dev/null || useradd --system korvane
cp server/deploy/korvane.service /etc/systemd/system/
systemctl daemon-reload
systemctl enable korvane
systemctl restart korvane coturn

# As Debian sets it up nginx has room for 360 players on each core, and turns the others away.
sed -i -e '1i worker_rlimit_nofile 40000;' -e '/^worker_rlimit_nofile/d' \
  -e 's/worker_connections .*/worker_connections 20000;/' /etc/nginx/nginx.conf
take nginx.conf /etc/nginx/sites-enabled/korvane -m 644
nginx -t || { mv /etc/nginx/sites-enabled/korvane /etc/nginx/sites-available/ && exit 1; }
systemctl reload-or-restart nginx
