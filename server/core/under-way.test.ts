/*
 * Destroying a fake connection only records its name, so the list shows which ones the limit of
 * 100 bytes ended.
 */
import { expect, it } from 'vitest';
import { underWay } from './under-way';

it('ends what has taken longest when too much waits for one network, and nothing of the others', () => {
  const ended: string[] = [];
  const connection = (name: string) => ({ destroy: () => void ended.push(name) });
  const [slow, quick, large, neighbour] = ['slow', 'quick', 'large', 'neighbour'].map(connection);
  const note = underWay(100);
  note('far', neighbour!, 100);
  note('home', quick!, 40);
  note('home', slow!, 30);
  note('home', quick!, 0);
  note('home', quick!, 60);
  expect(ended).toEqual([]);
  // Its zero took quick out and put it back behind slow: 30 + 60 + 20 is 110, and ending slow
  // leaves 80.
  note('home', large!, 20);
  expect(ended).toEqual(['slow']);
  note('home', slow!, 0);
  // 60 + 40 is exactly the limit, which is still allowed.
  note('home', large!, 40);
  expect(ended, 'what has ended takes nothing any more').toEqual(['slow']);
});
