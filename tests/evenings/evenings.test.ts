/*
 * Plays the evenings of seeds 1 to 12, forty steps each, and expects no failure text.
 */
import { expect, it } from 'vitest';
import { tellFailure } from './evening';
import { pageCode } from './page-code';

it('loses, brings back and doubles nothing, however a player’s devices and tabs are used', async () => {
  const code = await pageCode();
  for (let seed = 1; seed <= 12; seed++) expect(await tellFailure(seed, 40, code)).toBeUndefined();
});
