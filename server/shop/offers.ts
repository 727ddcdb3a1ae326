/*
 * Reads the shop's two lists, objects and packs, through `published`, with a schema, an
 * explanation and first contents for each. Every object that ever had a price is remembered in the
 * `priced_objects` table. The object list that others get is derived from the written one and that
 * memory, so a deleted line withdraws an object instead of making it free.
 */
import { z } from 'zod';
import { COSMETIC_AVAILABILITY } from '../../shared/cosmetic-access';
import { objectDefinitions } from '../../shared/object-library';
import type { Availability } from '../../shared/object-registry';
import type { Store } from '../core/database';
import { derived, type Published } from '../core/published';
import { FIRST_OBJECTS, FIRST_PACKS } from './first-offers';

export const OBJECTS = new Map(objectDefinitions().map((definition) => [definition.id, definition]));

const ABOUT_OBJECTS = `
The objects that the shop sells. Prices are whole FCFA. An object that never had a price is everybody's.
  { "id": "atelier-seats-06", "price": 6500, "promotion": 5000, "featured": true }
"promotion" is a lower price for a while. "featured" puts the object first, in the order of this file.

To take an object out of the shop, write "listed": false, or take its line away: whoever has it keeps it, nobody else gets
it. A pack with such an object isn't offered either. Anything else is said in so many words:
  { "id": "atelier-seats-06", "availability": "free" }
"free" makes it everybody's. "blocked" keeps everybody from using it, also those who have paid, who still see it among
their objects. "removed" takes it away from everybody.
`;

const ABOUT_PACKS = `
The packs of the shop: several objects together. Prices are whole FCFA.
  { "id": "soiree-indigo", "name": "Soirée Indigo", "description": "Une table et ses sièges.",
    "objects": ["atelier-tables-13", "atelier-seats-13"], "price": 9000 }
Without a price a pack costs as much as its objects. With the price 0 each account may take it once, for nothing.
What a player has already is taken off the price.
`;

/**
 * Starts at 1, so a plain truth test on an object's price means "has a price". Packs allow 0
 * separately.
 */
const price = z.int().min(1).max(10_000_000);
const object = z.string().refine((id) => OBJECTS.has(id), 'The library has no such object');

/**
 * Strict, so a misspelt field is refused rather than ignored.
 */
const objectEntry = z.strictObject({
  id: object,
  price: price.optional(),
  promotion: price.optional(),
  featured: z.boolean().optional(),
  listed: z.boolean().optional(),
  availability: z.enum(COSMETIC_AVAILABILITY).optional(),
});
const packEntry = z.strictObject({
  id: z
    .string()
    .regex(/^[a-z0-9-]{1,60}$/, 'Only small letters, digits and hyphens')
    .refine((id) => !OBJECTS.has(id), 'An object has this id'),
  name: z.string().min(1).max(80),
  description: z.string().max(400),
  objects: z.array(object).min(1).max(40),
  price: price.or(z.literal(0)).optional(),
});

export type ObjectEntry = z.output<typeof objectEntry>;
export type PackEntry = z.output<typeof packEntry>;

/**
 * The explicit word wins over the price: 6500 with "blocked" is blocked, 6500 alone is premium,
 * neither is free.
 */
export const availabilityOf = ({ availability, price }: ObjectEntry): Availability =>
  availability ?? (price ? 'premium' : 'free');

/**
 * A withdrawn object is premium too, but lacks a price or is unlisted.
 */
export const isForSale = (entry: ObjectEntry): boolean =>
  availabilityOf(entry) === 'premium' && !!entry.price && entry.listed !== false;

/** What the shop sells now, as the people who run the server have written it. */
export interface Offers {
  /** Also those that were sold once; all others of the library are everybody's. */
  objects(): ObjectEntry[];
  packs(): PackEntry[];
}

export function publishedOffers(published: Published, store: Store): Offers {
  const remember = store.prepare('INSERT OR IGNORE INTO priced_objects VALUES (?)');
  const priced = store.prepare('SELECT id FROM priced_objects').pluck();
  let withdrawn: string[] = [];
  const written = published.list('shop-objects', {
    about: ABOUT_OBJECTS,
    entry: objectEntry,
    first: FIRST_OBJECTS,
    follow: store.transaction((entries: ObjectEntry[]) => {
      // Ids are only ever added here; one that is already known is ignored.
      for (const { id, price } of entries) if (price) remember.run(id);
      const told = new Set(
        entries.flatMap(({ id, price, availability }) => (price || availability ? id : [])),
      );
      const former = withdrawn;
      // Kept between calls, so that the message names an object once when it goes, not at every
      // later change of the list.
      withdrawn = (priced.all() as string[]).filter((id) => !told.has(id));
      const news = withdrawn.filter((id) => !former.includes(id));
      return news.length ? `No longer for sale, and not free either: ${news.join(', ')}` : undefined;
    }),
  });
  /** What others have paid for becomes nobody's for nothing because a line, or the price in it, is missing. */
  const objects = derived(written, (entries): ObjectEntry[] => {
    const missing = new Set(priced.all() as string[]);
    const withdrawn = { availability: 'premium', listed: false } as const;
    const known = entries.map((entry) => {
      // `delete` has to come first: it must also run for entries with a price, or they would stay
      // in `missing` and be added again below as withdrawn.
      const wasSold = missing.delete(entry.id) && !entry.price;
      // The entry is spread last, so a written "free" or "blocked" beats the default.
      return wasSold ? { ...withdrawn, ...entry } : entry;
    });
    // What is left in `missing` has no line at all.
    return [...known, ...[...missing].map((id) => ({ id, ...withdrawn }))];
  });
  return {
    objects,
    packs: published.list('shop-packs', { about: ABOUT_PACKS, entry: packEntry, first: FIRST_PACKS }),
  };
}
