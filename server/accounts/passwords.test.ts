import { expect, it } from 'vitest';
import { hashPassword, isPassword } from './passwords';

it('lets a network that tries many passwords wait behind the others', async () => {
  const order: string[] = [];
  const noted = (network: string, answer: Promise<unknown>) => answer.then(() => order.push(network));
  const busy = Array.from({ length: 30 }, () => noted('busy', isPassword('a guess', undefined, 'busy')));
  await busy[0];
  const honest = hashPassword('une nuit de cartes', 'quiet').then((hash) =>
    isPassword('une nuit de cartes', hash, 'quiet'),
  );
  await noted('quiet', honest);
  expect(await honest).toBe(true);
  await Promise.all(busy);
  // At most four passwords are digested at a time, and the honest player has two of his digested.
  expect(order.indexOf('quiet')).toBeLessThan(20);
});
