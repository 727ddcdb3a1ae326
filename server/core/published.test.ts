import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { z } from 'zod';
import { manualTimers } from '../test-kit';
import { openPublished, writtenMoment } from './published';

it('follows its file, refuses one with a mistake and keeps what it said before, also after a restart', () => {
  const data = mkdtempSync(join(tmpdir(), 'korvane-published-'));
  onTestFinished(() => rmSync(data, { recursive: true }));
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  const entry = z.strictObject({ id: z.string(), at: writtenMoment });
  const first = [{ id: 'start', at: '2027-01-01 08:00' }];
  const open = () => {
    const timers = manualTimers();
    const list = openPublished(data, timers).list('things', {
      about: 'Things.\n\n[{ "id": "x" }]',
      entry,
      first,
    });
    return { ids: () => list().map(({ id }) => id), pass: () => timers.pass(5000) };
  };
  const file = join(data, 'published', 'things.jsonc');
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
    ['[{ "id": "a", "at": "2027-01-01", "att": 1 }]', '"att"'],
    ['[{ "id": "a", "at": "2027-01-01" }, { "id": "a", "at": "2027-01-01" }]', 'id "a"'],
  ]) {
    log.mockClear();
    writeFileSync(file, text);
    things.pass();
    expect(log).toHaveBeenCalledOnce();
    expect(log.mock.lastCall![0]).toContain(complaint);
    expect(things.ids()).toEqual(['https://second']);
  }
  expect(open().ids()).toEqual(['https://second']);
});
