import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { z } from 'zod';
import { manualTimers } from '../test-kit';
import { openPublished, writtenMoment } from './published';

/** A published list in a folder of its own, which any number of servers open one after the other. */
function publish() {
  const data = mkdtempSync(join(tmpdir(), 'korvane-published-'));
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => {
    rmSync(data, { recursive: true });
    log.mockRestore();
  });
  const entry = z.strictObject({ id: z.string(), at: writtenMoment });
  const first = [{ id: 'start', at: '2027-01-01 08:00' }];
  const about = 'Things.\n\n[{ "id": "x" }]';
  const open = () => {
    const timers = manualTimers();
    const list = openPublished(data, timers).list('things', { about, entry, first });
    return { ids: () => list().map(({ id }) => id), pass: () => timers.pass(5000) };
  };
  return { file: join(data, 'published', 'things.jsonc'), open, log };
}

it('follows its file, refuses one with a mistake and keeps what it said before, also after a restart', () => {
  const { file, open, log } = publish();
  const things = open();
  expect(things.ids()).toEqual(['start']);
  const comment = readFileSync(file, 'utf8').split('[\n')[0];

  writeFileSync(file, `${comment}[{ "id": "https://second", "at": "2027-01-02" }]`);
  things.pass();
  expect(things.ids()).toEqual(['https://second']);
  expect(log).not.toHaveBeenCalled();

  for (const [text, complaint] of [
    [`${comment}[{ "id": "a", }]`, 'Line 4'],
    ['[{ "id": "a", "at": "soon" }]', '[0].at'],
    ['[{ "id": "a", "at": "05/02/2027" }]', '"05/02/2027" is no moment'],
    ['[{ "id": "a", "at": "2027-02-31" }]', '"2027-02-31" is no moment'],
    ['[{ "id": "a", "at": "2027-01-01", "att": 1 }]', '"att"'],
    ['[{ "id": "a", "at": "2027-01-01" }, { "id": "a", "at": "2027-01-01" }]', 'id "a"'],
    [Buffer.from('[\n{ "id": "été", "at": "2027-01-01" }]', 'latin1'), 'Line 2 is not in UTF-8'],
    [`[{ "id": "${'a'.repeat(3e6)}", "at": "2027-01-01" }]`, 'more than 2 MB'],
  ] as const) {
    log.mockClear();
    writeFileSync(file, text);
    things.pass();
    expect(log).toHaveBeenCalledOnce();
    expect(log.mock.lastCall![0]).toContain(complaint);
    expect(things.ids()).toEqual(['https://second']);
  }
  expect(open().ids()).toEqual(['https://second']);

  // Some programs write a mark before the text.
  writeFileSync(file, '\uFEFF[{ "id": "third", "at": "2027-01-01" }]');
  things.pass();
  expect(things.ids()).toEqual(['third']);
});

it('goes on with what an earlier version has accepted, but for the entries that no longer count', () => {
  const { file, open } = publish();
  const text = '[{ "id": "ban", "at": "2027-01-01" }, { "id": "old", "at": "05/02/2027" }]';
  const copy = join(dirname(file), '.accepted', 'things.jsonc');
  mkdirSync(dirname(copy), { recursive: true });
  for (const path of [file, copy]) writeFileSync(path, text);
  expect(open().ids()).toEqual(['ban']);
});

it('brings back a deleted file: what it said holds before and after a restart', () => {
  const { file, open } = publish();
  const things = open();
  writeFileSync(file, '[{ "id": "ban", "at": "2027-01-01" }]');
  things.pass();
  rmSync(file);
  expect(open().ids()).toEqual(['ban']);
  rmSync(dirname(file), { recursive: true });
  things.pass();
  expect([things.ids(), existsSync(file), open().ids()]).toEqual([['ban'], true, ['ban']]);
});
