/*
 * Checks that a payment module is examined while it is being loaded, by writing small modules into
 * a temporary folder and naming them in the settings.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { businessPartners } from './outside';
import { readSettings } from './settings';

it('refuses a payment module that could take money and not tell of it', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'korvane-outside-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // Each module needs a file name of its own: import keeps what it has loaded under an address and
  // would not read a changed file again.
  const settingsFor = (module: string, text: string) => {
    const file = join(folder, module);
    writeFileSync(file, text);
    return readSettings({ KORVANE_DATA: folder, KORVANE_PAYMENTS: file });
  };
  // Here check is missing and read is there but no function; the message must name both.
  const half = settingsFor('half.mjs', 'export const provider = { open() {}, read: true };');
  await expect(businessPartners(half)).rejects.toThrow('no function provider.check, provider.read');
  const whole = settingsFor('whole.mjs', 'export const provider = { open() {}, check() {}, read() {} };');
  expect((await businessPartners(whole)).payments).toBeTruthy();
});
