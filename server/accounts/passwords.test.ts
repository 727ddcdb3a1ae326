/*
 * Checks that a password digest matches its own password alone, and that turns are shared out
 * fairly among askers who are named by a path from the network down to the single name.
 */
import { expect, it } from 'vitest';
import { fairTurns } from './fair-turns';
import { hashPassword, isPassword } from './passwords';

it('knows a password again, and takes no other one for it', async () => {
  const hash = await hashPassword('une nuit de cartes', ['here']);
  expect(await isPassword('une nuit de cartes', hash, ['here'])).toBe(true);
  expect(await isPassword('une nuit de carte', hash, ['here'])).toBe(false);
  // Without a hash the password is digested all the same, against a random one, and the answer is
  // no.
  expect(await isPassword('une nuit de cartes', undefined, ['here'])).toBe(false);
});

it('lets nobody wait for those who ask a lot, neither in another network nor beside them', () => {
  const turns = fairTurns<string>();
  const served = (count: number) => Array.from({ length: count }, () => turns.next());
  // Thirty jobs come from one network under thirty names. Ten are served, so a further stranger
  // there has 20 ahead, while another network or an owner has 1.
  for (let job = 0; job < 30; job++) turns.add(['busy', 'stranger', `invented ${job}`], 'busy');
  served(10);
  expect(turns.ahead(['quiet', 'stranger', 'phone'])).toBe(1);
  expect(turns.ahead(['busy', 'owner', 'Ana'])).toBe(1);
  expect(turns.ahead(['busy', 'stranger', 'phone'])).toBe(20);
  turns.add(['quiet', 'stranger', 'phone'], 'quiet');
  turns.add(['busy', 'owner', 'Ana'], 'owner');
  expect(served(4)).toContain('quiet');
  expect(served(20)).toHaveLength(20);
  expect(turns.next()).toBeUndefined();

  for (let job = 0; job < 20; job++) turns.add(['busy', 'stranger', 'same'], 'again');
  turns.add(['busy', 'stranger', 'phone'], 'once');
  expect(served(2)).toContain('once');
});
