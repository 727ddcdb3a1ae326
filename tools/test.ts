import { spawnSync } from 'node:child_process';
import { ensureChromium } from './chromium';

/** The whole check, in the order in which it fails fastest. Every step runs to its end or stops the rest. */
const steps: [name: string, command: string, ...args: string[]][] = [
  ['build', 'npm', 'run', 'build'],
  ['types', 'npx', 'tsc', '-b'],
  ['lint', 'npx', 'biome', 'check', '.'],
  ['floors', 'npx', 'tsx', 'tools/check-floors.ts'],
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
