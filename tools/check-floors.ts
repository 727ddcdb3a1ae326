import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join, normalize } from 'node:path';

/**
 * An import points down, never up or in a circle. The rooms from the ground up; rooms on the same floor are
 * neighbours that may use each other's leaves as long as no circle arises.
 */
const FLOORS: [pattern: RegExp, floor: number][] = [
  [/^shared\//, 0],
  // The library client is handed the state, so that the core can ask it what the server publishes.
  [/^app\/(core|library)\//, 1],
  [/^app\/(kit|people)\//, 2],
  [/^app\/(play|table|screens|account|online|services|salon)\//, 3],
  [/^app\//, 4],
  // The earlier screens stand on the whole application, which knows their door alone.
  [/^older\//, 4],
  // The server has floors of its own: what everything there stands on, then its features together with the record
  // in which they find each other, then what puts them together.
  [/^server\/core\//, 5],
  [/^server\/([^/]+\/|services\.ts$)/, 6],
  [/^server\//, 7],
  [/^(objects|studios|worker)\//, 5],
];
/** Rooms outside the page stand on `shared` alone. */
const APART = /^(server|objects|studios|worker)\//;

/** The studio pages show the objects and paint with their materials. */
const isShared = (from: string, target: string) =>
  from.startsWith('studios/') && /^objects\/(kit\/|contract\.ts$)/.test(target);

/** What nobody imports from outside. */
const isFenced = (from: string, target: string) =>
  !from.startsWith('older/') && target.startsWith('older/') && target !== 'older/door.ts';

const floorOf = (file: string) => FLOORS.find(([pattern]) => pattern.test(file))?.[1];
const sources = execFileSync('git', ['ls-files', '-co', '--exclude-standard', '*.ts'], { encoding: 'utf8' })
  .split('\n')
  .filter((file) => floorOf(file) !== undefined && !/\.(test|d)\.ts$/.test(file) && existsSync(file));

function resolve(from: string, target: string): string | undefined {
  const path = normalize(join(dirname(from), target));
  return [`${path}.ts`, `${path}/index.ts`, path].find((file) => file.endsWith('.ts') && existsSync(file));
}

const problems: string[] = [];
/** Imports that run when the file is loaded; types and imports on demand cannot close a circle. */
const imports = new Map<string, string[]>();

for (const file of sources) {
  const text = readFileSync(file, 'utf8');
  const targets: string[] = [];
  for (const match of text.matchAll(
    /^(?:import|export)\s(?!type\b)(?:[\w\s{},*$]*\sfrom\s+)?['"](\.[^'"]+)['"]/gm,
  )) {
    const target = resolve(file, match[1]!);
    if (target) targets.push(target);
  }
  imports.set(file, targets);
  for (const match of text.matchAll(/(?:from|import)\s*\(?\s*['"](\.[^'"]+)['"]/g)) {
    const target = resolve(file, match[1]!);
    if (!target) continue;
    const up = floorOf(target) === undefined ? 9 : floorOf(target)!;
    const foreign =
      APART.test(file) &&
      !target.startsWith('shared/') &&
      !isShared(file, target) &&
      target.split('/')[0] !== file.split('/')[0];
    if (up > floorOf(file)! || foreign || isFenced(file, target))
      problems.push(`${file} imports ${target}, which stands above or beside it`);
  }
}

const done = new Set<string>();
function walk(file: string, path: string[]): void {
  const start = path.indexOf(file);
  if (start >= 0) {
    problems.push(`circle: ${[...path.slice(start), file].join(' → ')}`);
    return;
  }
  if (done.has(file)) return;
  for (const target of imports.get(file) ?? []) walk(target, [...path, file]);
  done.add(file);
}
for (const file of sources) walk(file, []);

for (const problem of problems) console.error(problem);
if (problems.length) process.exit(1);
