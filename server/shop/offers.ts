import { z } from 'zod';
import { objectDefinitions } from '../../shared/object-library';
import type { Published } from '../core/published';
import { FIRST_OBJECTS, FIRST_PACKS } from './first-offers';

export const OBJECTS = new Map(objectDefinitions().map((definition) => [definition.id, definition]));

const ABOUT_OBJECTS = `
The objects that the shop sells. Prices are whole FCFA. An object of the library without a price is everybody's.
  { "id": "atelier-seats-06", "price": 6500, "promotion": 5000, "featured": true }
"promotion" is a lower price for a while. "featured" puts the object first, in the order of this file.
`;

const ABOUT_PACKS = `
The packs of the shop: several objects together. Prices are whole FCFA.
  { "id": "soiree-indigo", "name": "Soirée Indigo", "description": "Une table et ses sièges.",
    "objects": ["atelier-tables-13", "atelier-seats-13"], "price": 9000 }
Without a price a pack costs as much as its objects. With the price 0 each account may take it once, for nothing.
What a player has already is taken off the price.
`;

const price = z.int().min(1).max(10_000_000);
const object = z.string().refine((id) => OBJECTS.has(id), 'The library has no such object');

const objectEntry = z.strictObject({
  id: object,
  price: price.optional(),
  promotion: price.optional(),
  featured: z.boolean().optional(),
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

/** What the shop sells now, as the people who run the server have written it. */
export interface Offers {
  objects(): ObjectEntry[];
  packs(): PackEntry[];
}

export const publishedOffers = (published: Published): Offers => ({
  objects: published.list('shop-objects', { about: ABOUT_OBJECTS, entry: objectEntry, first: FIRST_OBJECTS }),
  packs: published.list('shop-packs', { about: ABOUT_PACKS, entry: packEntry, first: FIRST_PACKS }),
});
