/*
 * Lists what furnishes a player's salon and derives from it what the store sells. Studio tables
 * are built by crossing collections with themes and then open the catalogue, ahead of the items
 * written out by hand. The product ids are gathered from the items that carry one, from the paid
 * card tiers and from the extra pack, so a new item with a `productId` is on sale without a second
 * list to update. Apart from that, a small calculation tells whether a number of packs is enough
 * for a table of players.
 */
import { PAID_TIERS } from './catalog-tiers';
import type { StudioTheme } from './object-registry';

/**
 * Each id in the catalogue starts with its kind and a hyphen, as in `chair-club`; a new item
 * should keep to that.
 */
export type CatalogKind = 'chair' | 'background' | 'table' | 'back' | 'object' | 'mascot';

/**
 * `productId` alone decides between sold and given away. The description may say that an item is
 * offered, but no code here reads it, so the two have to be kept in step by hand.
 */
export interface CatalogItem {
  /**
   * Has to be unique across the whole catalogue, the generated studio tables included.
   */
  id: string;
  kind: CatalogKind;
  name: string;
  description: string;
  /**
   * Main colour and accent are both given as hex texts with six digits, also for items that have a
   * picture.
   */
  color: string;
  accent: string;
  /** Base name of a picture under `assets/`: drawn (`.svg`) for card backs, photographed (`.webp`) otherwise. */
  image?: string;
  /** What the store sells it as; an item without one is given away. */
  productId?: string;
  /**
   * Required even beside an `image`, so an item without a picture still has something to show.
   */
  icon: string;
  /** The 3D scene that shows a studio table. */
  studio?: StudioTheme;
}

/**
 * Makes `studio` compulsory, so code that works on studio tables needn't check for a missing scene
 * as it must with a plain item.
 */
export interface StudioTable extends CatalogItem {
  studio: StudioTheme;
}

/**
 * `as const` keeps the two names as literal types instead of plain strings. A further name here
 * would add one table for each theme.
 */
const STUDIO_COLLECTIONS = ['signature', 'interactive'] as const;

/**
 * One look for each theme, shared by both collections: a change of name or colour here shows on
 * two tables. The `theme` word goes into the table's id, so changing it changes both ids.
 */
const STUDIO_THEMES = [
  {
    theme: 'casino',
    name: 'Monte-Carlo',
    description: 'Feutrine émeraude, acajou verni et laiton.',
    color: '#19604c',
    accent: '#e4c386',
    icon: 'diamond',
  },
  {
    theme: 'tavern',
    name: 'Forge & Runes',
    description: 'Chêne brut, fer martelé et runes de magma.',
    color: '#653621',
    accent: '#f7aa64',
    icon: 'sun',
  },
  {
    theme: 'cyber',
    name: 'Nexus 2099',
    description: 'Carbone, verre fumé et lumière cyan.',
    color: '#113950',
    accent: '#83e7fa',
    icon: 'cpu',
  },
  {
    theme: 'zen',
    name: 'Pavillon de Kyoto',
    description: 'Bambou, jardin de quartz et ardoise.',
    color: '#555d47',
    accent: '#ded4a9',
    icon: 'leaf',
  },
  {
    theme: 'occult',
    name: 'Sanctuaire d’Obsidienne',
    description: 'Obsidienne, velours cramoisi et astrolabe.',
    color: '#4e203b',
    accent: '#e9a6af',
    icon: 'moon',
  },
];

/**
 * Two collections by five themes give ten tables, the five of `signature` first. For `signature`
 * and `casino` the id is `table-signature-casino`. Taking `theme` out of the rest keeps it from
 * landing on the item as a stray field; it lives on inside `studio`. No `productId` is set, so
 * these tables are given away and stay out of the product list.
 */
export const STUDIO_TABLES: readonly StudioTable[] = STUDIO_COLLECTIONS.flatMap((collection) =>
  STUDIO_THEMES.map(({ theme, ...look }) => ({
    id: `table-${collection}-${theme}`,
    kind: 'table' as const,
    ...look,
    studio: { collection, theme },
  })),
);

/**
 * Where an item is sold, its product id repeats its own id with dots: `chair-royal` is
 * `korvane.chair.royal`. Items without one add nothing to `PRODUCT_IDS`, because the missing value
 * becomes an empty list that `flatMap` dissolves. The order mixes the kinds, so a reader that
 * wants one kind has to filter by `kind` rather than rely on a stretch of the list.
 */
export const CATALOG: readonly CatalogItem[] = [
  ...STUDIO_TABLES,
  {
    id: 'chair-club',
    kind: 'chair',
    name: 'Fauteuil Club',
    description: 'Velours émeraude, noyer et pieds de laiton. Votre siège offert.',
    color: '#17604c',
    accent: '#D8B66E',
    image: 'chair-club',
    icon: 'layers',
  },
  {
    id: 'chair-royal',
    kind: 'chair',
    name: 'Fauteuil Minuit',
    description: 'Une silhouette courbe et du velours bleu nuit pour votre salon.',
    color: '#203847',
    accent: '#EAC375',
    image: 'chair-royal',
    productId: 'korvane.chair.royal',
    icon: 'award',
  },
  {
    id: 'background-aurora',
    kind: 'background',
    name: 'La verrière boréale',
    description: 'Le ciel boréal au-dessus de votre salon de collection.',
    color: '#163e46',
    accent: '#9bd4c6',
    image: 'room-aurora',
    productId: 'korvane.background.aurora',
    icon: 'star',
  },
  {
    id: 'table-lagoon',
    kind: 'table',
    name: 'Lagon privé',
    description: 'Feutre turquoise et noyer, une nouvelle table offerte.',
    color: '#166a70',
    accent: '#D8B66E',
    icon: 'layers',
  },
  {
    id: 'table-ruby',
    kind: 'table',
    name: 'Grenat feutré',
    description: 'Un tapis grenat profond, offert pour vos soirées.',
    color: '#702e43',
    accent: '#D8B66E',
    icon: 'layers',
  },
  {
    id: 'table-obsidian',
    kind: 'table',
    name: 'Obsidienne & or',
    description: 'Feutre presque noir, noyer poli et laiton de collection.',
    color: '#172826',
    accent: '#EAC375',
    productId: 'korvane.table.obsidian',
    icon: 'diamond',
  },
  {
    id: 'back-azur',
    kind: 'back',
    name: 'Azur géométrique',
    description: 'Des lignes turquoise et une composition dessinée, offertes.',
    color: '#174e66',
    accent: '#abe5e2',
    image: 'back-azur',
    icon: 'diamond',
  },
  {
    id: 'back-ivory',
    kind: 'back',
    name: 'Ivoire gravé',
    description: 'Un dos crème aux fines gravures émeraude, offert.',
    color: '#e8dfc4',
    accent: '#224638',
    image: 'back-ivory',
    icon: 'feather',
  },
  {
    id: 'back-artdeco',
    kind: 'back',
    name: 'Art déco de minuit',
    description: 'Un dessin de collection aux éventails et filets dorés.',
    color: '#102a29',
    accent: '#e1bd74',
    image: 'back-artdeco',
    productId: 'korvane.back.artdeco',
    icon: 'award',
  },
  {
    id: 'object-hourglass',
    kind: 'object',
    name: 'Le sablier émeraude',
    description: 'Verre, noyer et sable lumineux pour votre table.',
    color: '#389e83',
    accent: '#d6b366',
    image: 'object-hourglass',
    productId: 'korvane.object.hourglass',
    icon: 'clock',
  },
  {
    id: 'mascot-gala',
    kind: 'mascot',
    name: 'Pimlo Gala',
    description: 'Veste de soirée bleu nuit, revers émeraude et détails de laiton.',
    color: '#203847',
    accent: '#e2bd75',
    image: 'card-mascot-gala',
    productId: 'korvane.mascot.gala',
    icon: 'award',
  },
  {
    id: 'background-lounge',
    kind: 'background',
    name: 'Le salon de l’accueil',
    description: 'Le même décor de noyer, de plantes et de laiton, avec vos meubles.',
    color: '#17372c',
    accent: '#D8B66E',
    image: 'room-signature',
    icon: 'home',
  },
  {
    id: 'background-garden',
    kind: 'background',
    name: 'La terrasse des amis',
    description: 'Une terrasse végétale lumineuse, offerte pour changer d’air.',
    color: '#49694e',
    accent: '#d5c5a0',
    image: 'room-garden',
    icon: 'leaf',
  },
  {
    id: 'background-night',
    kind: 'background',
    name: 'Nuit panoramique',
    description: 'Une vue nocturne et des lumières ambrées pour votre salon.',
    color: '#163D63',
    accent: '#BBD4EF',
    image: 'room-night',
    productId: 'korvane.background.night',
    icon: 'moon',
  },
  {
    id: 'table-classic',
    kind: 'table',
    name: 'Émeraude',
    description: 'Le salon original de Korvane.',
    color: '#105342',
    accent: '#D8B66E',
    icon: 'layers',
  },
  {
    id: 'back-classic',
    kind: 'back',
    name: 'Le classique',
    description: 'Noyer, grenat et motifs traditionnels.',
    color: '#7B3141',
    accent: '#E9D6AA',
    icon: 'copy',
  },
  {
    id: 'table-midnight',
    kind: 'table',
    name: 'Minuit',
    description: 'Feutre bleu profond et finitions argentées.',
    color: '#163D63',
    accent: '#BBD4EF',
    productId: 'korvane.table.midnight',
    icon: 'moon',
  },
  {
    id: 'table-royal',
    kind: 'table',
    name: 'Salon Royal',
    description: 'Velours prune et touches de laiton.',
    color: '#533151',
    accent: '#EAC375',
    productId: 'korvane.table.royal',
    icon: 'award',
  },
  {
    id: 'back-jade',
    kind: 'back',
    name: 'Jade impérial',
    description: 'Un dos de cartes vert jade et or.',
    color: '#206854',
    accent: '#E9C675',
    productId: 'korvane.back.jade',
    icon: 'hexagon',
  },
  {
    id: 'back-noir',
    kind: 'back',
    name: 'Nuit étoilée',
    description: 'Un dos de cartes bleu nuit et argent.',
    color: '#202D4A',
    accent: '#C8D6ED',
    productId: 'korvane.back.noir',
    icon: 'star',
  },
  {
    id: 'object-lamp',
    kind: 'object',
    name: 'Lampe d’ambiance',
    description: 'Une lumière chaleureuse au bord de votre table.',
    color: '#E6BF6C',
    accent: '#FFE6A9',
    productId: 'korvane.object.lamp',
    icon: 'sun',
  },
  {
    id: 'object-plant',
    kind: 'object',
    name: 'Jardin de table',
    description: 'Une plante animée offerte pour votre salon.',
    color: '#529A6E',
    accent: '#B1CFA1',
    icon: 'feather',
  },
  {
    id: 'object-robot',
    kind: 'object',
    name: 'Compagnon de salon',
    description: 'La mascotte animée accompagne vos parties.',
    color: '#2B947A',
    accent: '#D8B66E',
    productId: 'korvane.object.robot',
    icon: 'cpu',
  },
  {
    id: 'mascot-classic',
    kind: 'mascot',
    name: 'Pimlo',
    description: 'Votre carte complice, offerte dès le départ.',
    color: '#D8B66E',
    accent: '#EBD9AB',
    icon: 'smile',
  },
  {
    id: 'mascot-mint',
    kind: 'mascot',
    name: 'Nœud menthe',
    description: 'Une touche fraîche pour votre compagnon.',
    color: '#8DE3B4',
    accent: '#D8F7E4',
    icon: 'smile',
  },
  {
    id: 'mascot-royal',
    kind: 'mascot',
    name: 'Pimlo Royal',
    description: 'Une tenue royale pour votre carte complice.',
    color: '#D2AE64',
    accent: '#F2D795',
    productId: 'korvane.mascot.royal',
    icon: 'award',
  },
];

/** One more pack of 54 cards. */
export const EXTRA_DECK = 'korvane.extra_deck';

/** Everything that the store sells, apart from the objects of the library. */
export const PRODUCT_IDS: readonly string[] = [
  ...CATALOG.flatMap((item) => item.productId ?? []),
  ...PAID_TIERS.map((tier) => `korvane.cards.${tier}`),
  EXTRA_DECK,
];

/**
 * The answer keeps two questions apart: `minimumDecks` says what the deal needs at the least,
 * whatever number of packs was asked about, while `comfortable` judges the packs that were given.
 */
export interface DeckCapacity {
  total: number;
  distributed: number;
  /**
   * What is left to draw once the hands are dealt and one card is turned up. It goes below zero
   * when the packs fall short: 5 players with 13 cards on one pack give 54 - 65 - 1 = -12.
   */
  bank: number;
  /**
   * Counts two cards beyond the hands, the one that opens the discard pile and at least one to
   * draw. So 52 dealt cards fit in one pack, and 53 need two.
   */
  minimumDecks: number;
  /**
   * Asks for 12 cards in the bank or two for each player, whichever is more; the second rule takes
   * over from the seventh player on.
   */
  comfortable: boolean;
}

/** Can so many packs serve so many players? One card opens the discard pile. */
export function deckCapacity(players: number, cardsEach: number, decks: number): DeckCapacity {
  // Eight players with 13 cards on two packs: 108 in total, 104 dealt, 3 in the bank. The minimum
  // is ceil(106 / 54) = 2, so the deal works, yet 3 is below the 16 wanted and `comfortable` is
  // false.
  const total = 54 * decks;
  const distributed = players * cardsEach;
  const bank = total - distributed - 1;
  return {
    total,
    distributed,
    bank,
    minimumDecks: Math.max(1, Math.ceil((distributed + 2) / 54)),
    comfortable: bank >= Math.max(12, 2 * players),
  };
}
