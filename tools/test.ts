import { spawnSync } from 'node:child_process';
import { ensureChromium } from './chromium';

/** Everything, in the order in which it fails fastest. Every step runs to its end or stops the rest. */
const steps: [name: string, command: string, ...args: string[]][] = [
  ['types, lint and imports', 'npm', 'run', 'check'],
  ['build', 'npm', 'run', 'build'],
  ['unit tests', 'npx', 'vitest', 'run'],
  ['browser tests', 'npx', 'playwright', 'test'],
];

for (const [name, command, ...args] of steps) {
  if (name === 'browser tests') ensureChromium();
  console.log(`\n== ${name}`);
  const { status } = spawnSync(command, args, { stdio: 'inherit' });
  if (status !== 0) {
    console.error(`\n${name}: failed`);
    process.exit(1);
  }
}
