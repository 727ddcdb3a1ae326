/*
 * Runs published lists against real files in a temporary folder: a test writes a file, lets the
 * hand-driven timers pass, and compares the ids that hold with what was logged. Opening the same
 * folder again stands for a restart, as only the files carry over. Most tests turn on what
 * survives a mistake, a failed read or a deletion; the others check how moments are read and how
 * often entries are validated.
 */
import fs, { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { z } from 'zod';
import { manualTimers } from '../test-kit';
import { writtenMoment } from './moments';
import { openPublished, refusedFiles } from './published';

/** A published list in a folder of its own, which any number of servers open one after the other. */
function publish() {
  // Both spies also keep the console quiet. In the tests, refusals arrive at `log` and accepted
  // changes at `events`.
  const data = mkdtempSync(join(tmpdir(), 'korvane-published-'));
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const events = vi.spyOn(console, 'log').mockImplementation(() => {});
  onTestFinished(() => {
    rmSync(data, { recursive: true });
    for (const spy of [log, events]) spy.mockRestore();
  });
  const entry = z.strictObject({ id: z.string(), at: writtenMoment });
  const first = [{ id: 'start', at: '2027-01-01 08:00' }];
  // The explanation holds a list itself, after an empty line: each of its lines must become a
  // comment, or that list would be read as the content.
  const about = 'Things.\n\n[{ "id": "x" }]';
  const open = () => {
    const timers = manualTimers();
    const list = openPublished(data, timers).list('things', { about, entry, first });
    // Five seconds span at least two looks, which come every 2000 ms. A missing file is written
    // again only at the second one.
    return { ids: () => list().map(({ id }) => id), pass: () => timers.pass(5000) };
  };
  return { data, file: join(data, 'published', 'things.jsonc'), open, log, events };
}

it('follows its file, refuses one with a mistake and keeps what it said before, also after a restart', () => {
  const { data, file, open, log, events } = publish();
  const things = open();
  expect(things.ids()).toEqual(['start']);
  const comment = readFileSync(file, 'utf8').split('[\n')[0];

  // The two slashes within the id must not be taken for the start of a comment.
  writeFileSync(file, `${comment}[{ "id": "https://second", "at": "2027-01-02" }]`);
  things.pass();
  expect(things.ids()).toEqual(['https://second']);
  expect(log).not.toHaveBeenCalled();
  // Opening has logged nothing, because the file it wrote says just what already held.
  expect(events.mock.calls).toEqual([[expect.stringContaining('things.jsonc holds now: 1 entry')]]);

  for (const [text, complaint] of [
    [`${comment}[\n{ "id": "a", }]`, 'Line 5: Expected double-quoted property name'],
    // A second mistake like the first one is told as well.
    [`${comment}[\n\n{ "id": "a", }]`, 'Line 6: Expected double-quoted property name'],
    ['[\n{ "id": “a” }\n]', 'Line 2: Unexpected token'],
    ['[\n{ "id": "a" }', "Line 2: Expected ',' or ']'"],
    [
      '[{ "id": "b", "at": "2027-01-01" },\n{ "id": "a",\n"at": "soon" }]',
      'Line 3: "at": "soon" is no moment',
    ],
    ['[{ "id": "a", "at": "05/02/2027" }]', '"05/02/2027" is no moment'],
    ['[{ "id": "a", "at": "2027-02-31" }]', '"2027-02-31" is no moment'],
    ['[\n{ "id": "a", "at": "2027-01-01", "att": 1 }]', 'Line 2: Unrecognized key: "att"'],
    [
      '[{ "id": "a", "at": "2027-01-01" },\n{ "id": "a", "at": "2027-01-01" }]',
      'Line 2: another entry has the id "a"',
    ],
    [Buffer.from('[\n{ "id": "été", "at": "2027-01-01" }]', 'latin1'), 'Line 2 is not in UTF-8'],
    [`[{ "id": "${'a'.repeat(3e6)}", "at": "2027-01-01" }]`, 'more than 2 MB'],
  ] as const) {
    log.mockClear();
    writeFileSync(file, text);
    things.pass();
    // A refused file is tried again at the next look, but the same complaint about the same text
    // is not repeated.
    expect(log).toHaveBeenCalledOnce();
    expect(log.mock.lastCall![0]).toContain(complaint);
    expect(log.mock.lastCall![0]).not.toContain('\n');
    expect(refusedFiles(data)).toEqual([expect.stringContaining(complaint)]);
    expect(things.ids()).toEqual(['https://second']);
  }
  // The file still has the text that is too long, so this answer can come only from the copy of
  // what was accepted last.
  expect(open().ids()).toEqual(['https://second']);

  // Some programs write a mark before the text.
  writeFileSync(file, '\uFEFF[{ "id": "third", "at": "2027-01-01" }]');
  things.pass();
  expect(things.ids()).toEqual(['third']);
  // Accepting a file also removes the complaint beside its copy.
  expect(refusedFiles(data)).toEqual([]);
});

it.each(['readFileSync', 'statSync'] as const)(
  'looks again at a file that nobody changes after %s has failed',
  (name) => {
    const { file, open } = publish();
    const things = open();
    writeFileSync(file, '[{ "id": "ban", "at": "2027-01-01" }]');
    // It was written a while ago.
    const date = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
    const failing = vi.spyOn(fs, name).mockImplementation(() => {
      throw new Error('It cannot be read');
    });
    // Named imports of `node:fs` see the replaced function only after this call, and the restored
    // one only after the next.
    syncBuiltinESMExports();
    things.pass();
    failing.mockRestore();
    syncBuiltinESMExports();
    things.pass();
    date.mockRestore();
    expect(things.ids()).toEqual(['ban']);
  },
);

// The hours around the change show why the offset is worked out twice. For 01:30 in Paris the
// first guess is 01:30Z, already summer time, which gives 23:30Z the day before; the offset at
// that moment is +01:00, and the result 00:30Z.
it.each([
  ['2027-01-31 18:00 Europe/Paris', '2027-01-31T17:00Z'],
  ['2027-07-14 9:30 Europe/Paris', '2027-07-14T07:30Z'],
  // Within the hours around a change of the clocks.
  ['2027-03-28 03:30 Europe/Paris', '2027-03-28T01:30Z'],
  ['2027-03-28 01:30 Europe/Paris', '2027-03-28T00:30Z'],
  ['2027-01-31 18:00 UTC', '2027-01-31T18:00Z'],
  ['2027-01-31T18:00:00Z', '2027-01-31T18:00Z'],
  ['2027-01-31 18:00 -05:00', '2027-01-31T23:00Z'],
  ['2027-01-31 18:00 Europe/Lutece', undefined],
])('takes %s for the moment that is meant there', (text, moment) => {
  // A zone that does not exist is refused, which leaves `data` undefined.
  expect(writtenMoment.safeParse(text).data).toBe(moment && Date.parse(moment));
});

it('looks a long list through once for each change, and again only for what may come later', () => {
  const { data, file } = publish();
  const timers = manualTimers();
  const published = openPublished(data, timers);
  let looks = 0;
  let isThere = false;
  // Counts each validation of an entry, and fails it until `isThere` is set.
  const entry = z.object({}).refine(() => ++looks && isThere, 'What it names is not there');
  const list = published.list('things', { about: 'Things.', entry });
  const later = published.list('later', { about: 'Things.', entry, namesFiles: true });
  const entries = JSON.stringify(Array(100).fill({}));
  for (const name of ['things', 'later']) writeFileSync(file.replace('things', name), entries);
  timers.pass(2000);
  // One look at each of the two lists, with 100 entries each.
  expect(looks).toBe(200);
  isThere = true;
  timers.pass(10_000);
  // The text has not changed, so `things` repeats its remembered refusal without validating
  // anything and stays empty. `later` is validated anew, accepted at the first look, and then left
  // alone: 200 + 100 = 300.
  expect([list().length, later().length, looks]).toEqual([0, 100, 300]);
});

it('says that a moment lacks its zone, unless it stands in a comment', () => {
  const { file, open, events } = publish();
  const things = open();
  for (const [zone, isTold] of [
    [' UTC', false],
    ['', true],
  ] as const) {
    // The comment lacks a zone in both rounds, so only the entry can make the difference.
    writeFileSync(file, `// "2027-01-01 12:00"\n[{ "id": "a", "at": "2027-01-01 12:00${zone}" }]`);
    things.pass();
    expect(events.mock.lastCall![0].includes('Times without a zone')).toBe(isTold);
  }
});

it('goes on with what an earlier version has accepted, but for the entries that no longer count', () => {
  const { file, open } = publish();
  const text = '[{ "id": "ban", "at": "2027-01-01" }, { "id": "old", "at": "05/02/2027" }]';
  const copy = join(dirname(file), '.accepted', 'things.jsonc');
  mkdirSync(dirname(copy), { recursive: true });
  // The copy is what makes the good entry count. With the file alone nothing would hold, since its
  // second entry gets it refused as a whole.
  for (const path of [file, copy]) writeFileSync(path, text);
  expect(open().ids()).toEqual(['ban']);
});

it('brings back a deleted file: what it said holds before and after a restart', () => {
  const { file, open } = publish();
  const things = open();
  writeFileSync(file, '[{ "id": "ban", "at": "2027-01-01" }]');
  things.pass();
  rmSync(file);
  // The new opening finds no file and writes it again from the accepted copy.
  expect(open().ids()).toEqual(['ban']);
  // This takes the copy away too, so the running list has only its memory to restore the file
  // from.
  rmSync(dirname(file), { recursive: true });
  things.pass();
  // The order matters: opening writes a missing file by itself, so whether the running list has
  // brought it back must be asked before.
  expect([things.ids(), existsSync(file), open().ids()]).toEqual([['ban'], true, ['ban']]);
});
