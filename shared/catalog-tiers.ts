/** A built-in card back with its box. Price and badge are texts to show, never what a player is charged. */
export interface CardTier {
  /**
   * For a paid tier this is also the end of its product id, as in `korvane.cards.tier_3_epic`, so
   * renaming it changes what the store is asked for.
   */
  id: string;
  /**
   * Counts from 1 and follows the place in the list; the code below goes by the place, not by this
   * number.
   */
  rankNum: number;
  name: string;
  /**
   * Free wording that may name two ways to pay, so it can't be parsed as an amount.
   */
  price: string;
  badge: string;
  boxColor: string;
  boxTrim: string;
  backBg: string;
  backPattern: string;
  edgeColor: string;
  /**
   * Climbs with the rank, from 0.08 for the first tier to 0.92 for the last.
   */
  metalness: number;
  /**
   * Runs the other way, from 0.68 down to 0.12, so higher tiers look glossier.
   */
  roughness: number;
  /**
   * Grows from 0.04 to 0.08 along the ranks.
   */
  thickness: number;
  desc: string;
}

/**
 * The free tier must stay first: the paid ones are found by leaving out the first entry, not by
 * reading price or badge. A tier put before it would be free, and the ivory one would be sold.
 */
export const CARD_TIERS: readonly CardTier[] = [
  {
    id: 'tier_1_free',
    rankNum: 1,
    name: 'Palier 1 — FREE : Classique Ivoire & Émeraude',
    price: 'GRATUIT (Offert à tous)',
    badge: '🟢 FREE',
    boxColor: '#F1F5F9',
    boxTrim: '#059669',
    backBg: '#065F46',
    backPattern: '#34D399',
    edgeColor: '#E2E8F0',
    metalness: 0.08,
    roughness: 0.68,
    thickness: 0.04,
    desc: 'Carton mat classique, dos géométrique vert émeraude, liseré blanc.',
  },
  {
    id: 'tier_2_standard',
    rankNum: 2,
    name: 'Palier 2 — STANDARD : Saphir Royal & Argent',
    price: '1,99 € (ou 500 Jetons)',
    badge: '🔵 STANDARD',
    boxColor: '#1E3A8A',
    boxTrim: '#CBD5E1',
    backBg: '#172554',
    backPattern: '#93C5FD',
    edgeColor: '#CBD5E1',
    metalness: 0.45,
    roughness: 0.35,
    thickness: 0.05,
    desc: 'Finition bleu nuit satinée, cadre en argent brossé et boîte métallisée.',
  },
  {
    id: 'tier_3_epic',
    rankNum: 3,
    name: 'Palier 3 — ÉPIQUE : Velours Rubis & Or Royal',
    price: '3,49 € (Catalogue Épique)',
    badge: '🟣 ÉPIQUE',
    boxColor: '#881337',
    boxTrim: '#F59E0B',
    backBg: '#4C0519',
    backPattern: '#FBBF24',
    edgeColor: '#F59E0B',
    metalness: 0.68,
    roughness: 0.25,
    thickness: 0.06,
    desc: 'Écrin velours carmin, arabesques et couronne dorées à chaud en relief.',
  },
  {
    id: 'tier_4_legendary',
    rankNum: 4,
    name: 'Palier 4 — LÉGENDAIRE : Cyber-Néon Holographique',
    price: '4,99 € (Catalogue Légendaire)',
    badge: '⚡ LÉGENDAIRE',
    boxColor: '#0F172A',
    boxTrim: '#22D3EE',
    backBg: '#090D16',
    backPattern: '#06B6D4',
    edgeColor: '#22D3EE',
    metalness: 0.78,
    roughness: 0.15,
    thickness: 0.065,
    desc: 'Carbone noir, circuits LED cyan/magenta lumineux et tranche néon.',
  },
  {
    id: 'tier_5_mythic',
    rankNum: 5,
    name: 'Palier 5 — MYTHIQUE PREMIUM : Or Massif 24K & Émeraude',
    price: '7,99 € (Édition Collector Ultime)',
    badge: '👑 MYTHIQUE 24K',
    boxColor: '#D97706',
    boxTrim: '#10B981',
    backBg: '#78350F',
    backPattern: '#FDE047',
    edgeColor: '#FACC15',
    metalness: 0.92,
    roughness: 0.12,
    thickness: 0.08,
    desc: 'Cartes lingots en or 24K ciselé, gemmes d’émeraude serties et coffret royal.',
  },
];

/**
 * Same order as the tiers, which the slice below relies on.
 */
export const SHOP_BACKS: readonly string[] = CARD_TIERS.map((tier) => tier.id);
/** All but the first, which everybody has. */
export const PAID_TIERS = SHOP_BACKS.slice(1);

/**
 * The cast only satisfies the compiler. `includes` compares strictly, so null, a number or an
 * unknown text gives false, and a true result narrows the value to a string.
 */
export const isCardTier = (id: unknown): id is string => SHOP_BACKS.includes(id as string);
