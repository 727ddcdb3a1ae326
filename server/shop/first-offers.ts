/** What a new server's shop sells. The window comes first, in this order; the rest follows by collection. */
export const FIRST_OBJECTS = [
  { id: 'atelier-seats-06', price: 6500, featured: true },
  { id: 'atelier-tables-10', price: 9000, featured: true },
  { id: 'atelier-horizons-17', price: 3500, featured: true },
  { id: 'atelier-cards-04', featured: true },
  { id: 'atelier-horizons-23', price: 2500, featured: true },
  { id: 'atelier-rooms-13', price: 12000, featured: true },
  { id: 'atelier-horizons-15', price: 1500, featured: true },
  { id: 'atelier-horizons-27', price: 3000, featured: true },
  { id: 'atelier-seats-13', featured: true },

  { id: 'atelier-tables-01', price: 12000 },
  { id: 'atelier-tables-02', price: 11000 },
  { id: 'atelier-tables-03', price: 11000 },
  { id: 'atelier-tables-04', price: 9500 },
  { id: 'atelier-tables-05', price: 9500 },
  { id: 'atelier-tables-06', price: 10000 },
  { id: 'atelier-tables-07', price: 9000 },
  { id: 'atelier-tables-08', price: 7500 },
  { id: 'atelier-tables-12', price: 6500 },

  { id: 'atelier-seats-01', price: 7000 },
  { id: 'atelier-seats-02', price: 6500 },
  { id: 'atelier-seats-03', price: 6500 },
  { id: 'atelier-seats-04', price: 5500 },
  { id: 'atelier-seats-05', price: 5500 },
  { id: 'atelier-seats-07', price: 5500 },
  { id: 'atelier-seats-08', price: 4500 },
  { id: 'atelier-seats-10', price: 4500 },
  { id: 'atelier-seats-12', price: 4000 },

  { id: 'atelier-rooms-01', price: 15000 },
  { id: 'atelier-rooms-02', price: 14000 },
  { id: 'atelier-rooms-03', price: 14000 },
  { id: 'atelier-rooms-04', price: 12000 },
  { id: 'atelier-rooms-05', price: 12000 },
  { id: 'atelier-rooms-06', price: 12000 },
  { id: 'atelier-rooms-07', price: 11000 },
  { id: 'atelier-rooms-10', price: 11000 },

  ...cardPrices(21, 1500),
  ...cardPrices(31, 2500),
  ...cardPrices(41, 4500),

  { id: 'atelier-horizons-01', price: 7000 },
  { id: 'atelier-horizons-03', price: 9000 },
  { id: 'atelier-horizons-04', price: 8000 },
  { id: 'atelier-horizons-05', price: 5000 },
  { id: 'atelier-horizons-07', price: 6000 },
  { id: 'atelier-horizons-08', price: 5500 },
  { id: 'atelier-horizons-09', price: 12000 },
  { id: 'atelier-horizons-10', price: 13000 },
  { id: 'atelier-horizons-12', price: 12000 },
  { id: 'atelier-horizons-18', price: 2000 },
  { id: 'atelier-horizons-20', price: 1500 },
  { id: 'atelier-horizons-22', price: 5500 },
  { id: 'atelier-horizons-24', price: 2000 },
  { id: 'atelier-horizons-28', price: 2000 },
  { id: 'atelier-horizons-30', price: 3500 },
];

/** The ranges of the card models hold ten each. */
function cardPrices(from: number, price: number) {
  // Used by the list above its own declaration, which works because function declarations are
  // hoisted. The number goes into the id without padding, so `from` needs two digits to match ids
  // such as `atelier-cards-04` in length. `cardPrices(21, 1500)` gives `atelier-cards-21` to
  // `atelier-cards-30`, and the next call starts at 31: two calls whose starts lie less than ten
  // apart would name the same card twice.
  return Array.from({ length: 10 }, (_, index) => ({ id: `atelier-cards-${from + index}`, price }));
}

/**
 * Each id must differ from the ids of all objects, and each object named here must be in the
 * library, or the entry doesn't pass `packEntry`. The prices are set by hand and don't follow
 * `FIRST_OBJECTS`. The objects of `ligne-bleue` cost 12000 + 8000 + 5500 + 5500 + 2000 = 33000 one
 * by one, against 26000 together; those of `cercle-monte-carlo` come to 9000 + 4500 + 11000 =
 * 24500, against 19000, as `atelier-cards-13` has no price above. Whoever changes an object's
 * price has to look at its packs too. The 0 is written out because a pack without a price costs
 * the sum of its objects.
 */
export const FIRST_PACKS = [
  {
    id: 'cercle-monte-carlo',
    name: 'Le cercle Monte-Carlo',
    description: 'Le salon, la table, les fauteuils et les cartes des soirées habillées.',
    objects: ['atelier-tables-10', 'atelier-seats-10', 'atelier-rooms-10', 'atelier-cards-13'],
    price: 19000,
  },
  {
    id: 'ligne-bleue',
    name: 'Le voyage de la Ligne Bleue',
    description: 'Un wagon-salon complet, de la banquette à l’affiche.',
    objects: [
      ...['atelier-horizons-12', 'atelier-horizons-04', 'atelier-horizons-08'],
      ...['atelier-horizons-22', 'atelier-horizons-28'],
    ],
    price: 26000,
  },
  {
    id: 'premiere-soiree',
    name: 'Votre première soirée',
    description:
      'Une lanterne, une amphore et la pile des règles que l’on conteste : un cadeau pour commencer.',
    objects: ['atelier-horizons-20', 'atelier-horizons-24', 'atelier-horizons-26'],
    price: 0,
  },
];
