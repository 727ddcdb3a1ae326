import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { rmSync } from 'node:fs';

/**
 * A game server in a process of its own, to be measured from outside. It takes its data folder along when it ends.
 * `program` is the folder of the version to be measured.
 */
export async function startServer(data: string, settings: Record<string, string> = {}, program = '.') {
  const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
    cwd: program,
    env: { ...process.env, PORT: '0', KORVANE_DATA: data, KORVANE_MAIL: 'off', ...settings },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  // A measurement that fails leaves no server behind.
  const kill = () => void server.kill('SIGKILL');
  process.on('exit', kill);
  let origin: string | undefined;
  while (!origin) origin = /http:\/\/localhost:\d+/.exec(String(await once(server.stdout, 'data')))?.[0];
  return {
    origin,
    /** The server's memory in megabytes and the processor time that it has used, in seconds. */
    usage(): { memory: number; processor: number } {
      const report = execFileSync('ps', ['-o', 'rss=,cputimes=', '-p', String(server.pid)], {
        encoding: 'utf8',
      });
      const [kilobytes, processor] = report.trim().split(/\s+/).map(Number);
      return { memory: Math.round(kilobytes! / 1024), processor: processor! };
    },
    /** Tells of the longest stop since the last time: see `longest-stop.ts`. */
    async longestStop(): Promise<string> {
      server.kill('SIGUSR2');
      let told = '';
      while (!told.includes('Longest stop')) told = String(await once(server.stdout, 'data'));
      return told.trim();
    },
    /** Ends it as a power cut does, and leaves its data for another one. */
    async kill() {
      kill();
      process.off('exit', kill);
      if (server.exitCode === null && server.signalCode === null) await once(server, 'exit');
    },
    end() {
      kill();
      process.off('exit', kill);
      rmSync(data, { recursive: true, force: true });
    },
  };
}

export const percentile = (values: number[], share: number): number =>
  values.toSorted((a, b) => a - b)[Math.floor((values.length - 1) * share)] ?? Number.NaN;
