import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const freePort = () =>
  new Promise<number>((found) => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as { port: number };
      probe.close(() => found(port));
    });
  });

/**
 * Puts nginx before a game server, with the file that people get for theirs. Only what this machine lacks is left out: a
 * name, its certificate, and addresses of other networks, which a header names here.
 */
export async function startNginx(origin: string, program: string) {
  const folder = mkdtempSync(join(tmpdir(), 'korvane-nginx-'));
  const port = await freePort();
  const file = readFileSync(join(program, 'server/deploy/nginx.conf'), 'utf8');
  const site = file
    .slice(file.indexOf('upstream korvane'))
    .replace('127.0.0.1:8080', new URL(origin).host.replace('localhost', '127.0.0.1'))
    .replace('listen 443 ssl http2', `listen 127.0.0.1:${port}`)
    .replace(/^ *(listen \[::\]|ssl_).*\n/gm, '');
  const around = `
    daemon off; master_process off; pid ${folder}/pid; error_log ${folder}/error.log;
    worker_rlimit_nofile 40000;
    events { worker_connections 20000; }
    http {
      access_log off; gzip on;
      client_body_temp_path ${folder}/body; proxy_temp_path ${folder}/proxy;
      fastcgi_temp_path ${folder}/f; uwsgi_temp_path ${folder}/u; scgi_temp_path ${folder}/s;
      set_real_ip_from 127.0.0.1; real_ip_header X-Soak-From;
      ${site}
    }`;
  writeFileSync(join(folder, 'nginx.conf'), around);
  const nginx = spawn('nginx', ['-p', folder, '-c', join(folder, 'nginx.conf')], { stdio: 'inherit' });
  const kill = () => void nginx.kill('SIGKILL');
  process.on('exit', kill);
  const address = `http://127.0.0.1:${port}`;
  while (!(await fetch(address).catch(() => undefined))) await new Promise((later) => setTimeout(later, 50));
  return {
    origin: address,
    end() {
      kill();
      process.off('exit', kill);
      rmSync(folder, { recursive: true, force: true });
    },
  };
}
