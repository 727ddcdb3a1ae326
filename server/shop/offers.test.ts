/*
 * Runs a whole server and follows one chair through successive versions of the object list, as
 * seen by an owner who claimed it in a free pack and by a guest who has nothing. Each `publish`
 * replaces the list, and the rules and offers are then read back over HTTP.
 */
import { expect, it } from 'vitest';
import type { Me } from '../../shared/protocol/session';
import type { CommerceCatalog } from '../../shared/protocol/shop';
import { member, player, servePublishing } from '../test-kit';

const [CHAIR, TABLE] = ['atelier-seats-06', 'atelier-tables-10'];
const gift = { id: 'cadeau', name: 'Cadeau', description: '', objects: [CHAIR], price: 0 };
const both = { id: 'soiree', name: 'Soirée', description: '', objects: [CHAIR, TABLE], price: 8000 };

it('keeps what was sold once from becoming free by a missing line or price', async () => {
  const { origin, publish } = await servePublishing();
  const [owner, guest] = [await member(origin, 'Ana'), await player(origin, 'Bo')];
  publish('shop-packs', [gift, both]);
  await owner.post('/v1/commerce/claim', { offerId: gift.id });
  const ruleFor = async (person: typeof owner) => {
    const { catalogPublication = [], inventoryOverrides } = (await person.get<Me>('/v1/me')).data;
    const rule = (catalogPublication as { id: string; availability: string }[]).find(
      ({ id }) => id === CHAIR,
    );
    return [rule?.availability, inventoryOverrides];
  };
  const offered = async () =>
    (await owner.get<CommerceCatalog>('/v1/commerce/catalog')).data.offers.map(({ id }) => id);

  const table = { id: TABLE, price: 9000 };
  expect(await offered()).toEqual(expect.arrayContaining([CHAIR, TABLE, gift.id, both.id]));
  // Three ways to withdraw the chair: no line, a line without a price, and `listed: false`. Each
  // must leave it premium for the guest and granted to the owner, and take both packs out with it.
  for (const line of [undefined, { id: CHAIR }, { id: CHAIR, price: 6500, listed: false }]) {
    publish('shop-objects', [table, ...(line ? [line] : [])]);
    expect(await ruleFor(guest)).toEqual(['premium', []]);
    expect(await ruleFor(owner)).toEqual(['premium', [{ objectId: CHAIR, state: 'granted' }]]);
    expect(await offered()).toEqual([TABLE]);
  }
  publish('shop-objects', [table, { id: CHAIR, price: 6500, availability: 'blocked' }]);
  expect([await ruleFor(guest), await offered()]).toEqual([['blocked', []], [TABLE]]);
  // Only the explicit word frees an object that once had a price: its rule disappears, and both
  // packs are offered again.
  publish('shop-objects', [table, { id: CHAIR, availability: 'free' }]);
  expect([await ruleFor(guest), await offered()]).toEqual([
    [undefined, []],
    [TABLE, gift.id, both.id],
  ]);
});
