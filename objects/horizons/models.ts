/*
 * Holds the catalogue of the collection and the types that keep its entries consistent. An entry
 * joins descriptive texts and a palette to a `look`, and `kind` decides which type that look has.
 * Tables and seats point to designs imported from their own files, rooms are imported as complete
 * entries, and decor is described here by no more than a variant and a size. Nothing is built in
 * this module: it is plain data, read by whatever draws the pieces.
 */
import type { ModelTexts, Palette } from '../kit/model';
import type { RoomLook } from '../rooms/look';
import { aviaryChair } from '../seats/aviary-chair';
import { caravanCushions } from '../seats/caravan-cushions';
import type { SeatDesign } from '../seats/draw';
import { shipWheel } from '../seats/ship-wheel';
import { wagonBench } from '../seats/wagon-bench';
import type { TableLook } from '../tables/models';
import { caravanserai } from './rooms/caravanserai';
import { nightGlasshouse } from './rooms/night-glasshouse';
import { oceanLiner } from './rooms/ocean-liner';
import { saloonCarriage } from './rooms/saloon-carriage';
import { copperLantern } from './tables/copper-lantern';
import { lilyPad } from './tables/lily-pad';
import { shipsWheel } from './tables/ships-wheel';
import { toyRailway } from './tables/toy-railway';

/** A piece that stands beside the table; `shape` picks one of the variants of its category. */
export interface DecorLook {
  /**
   * Counts from zero within one category, so the same number means different things for different
   * kinds: 1 is the palm among plants and the amphora among vases. The values follow the order of
   * the builders, as in `PLANTS` and `VASES`, which hold three each and are matched by entries
   * with 0, 1 and 2. Reordering such a list therefore calls for changing the entries too. The type
   * accepts any number, so the compiler won't notice a shape that has no builder.
   */
  shape: number;
  /** Height of the piece, or length of a carpet, in metres. */
  size: number;
}

/**
 * These strings double as the `kind` of an entry, so their spelling matters, including which ones
 * are plural: 'sconces', 'books' and 'curtains', but 'plant' and 'frame'. None of them may equal
 * 'table', 'furniture' or 'interior', because `HorizonModel` relies on `kind` alone to tell a
 * decor piece from the other entries. A new category added here is accepted by the catalogue at
 * once, with a `DecorLook` as its look, but it still needs something that can draw it.
 */
export type DecorCategory =
  'plant' | 'floorlamp' | 'sconces' | 'sideboard' | 'vase' | 'books' | 'frame' | 'carpet' | 'curtains';

/**
 * The half of an entry that doesn't depend on its kind. Keeping it apart from the union below
 * means a text field or the palette is declared once and can be read from an entry before its
 * `kind` has been checked. The look is left out on purpose of the type: its shape varies with the
 * kind, so it can only be read precisely after narrowing.
 */
interface HorizonTexts extends ModelTexts {
  /**
   * The colours are written as 0xRRGGBB numbers under five names: wood, accent, metal, stone and
   * light. The names are slots more than substances, and a builder may use them freely. The glass
   * trio, for example, reads accent, metal and stone as the colours of its three bottles, so its
   * `metal` of 0x2a8f8a is a tint of glass. Before changing a colour, look at how the piece's
   * builder uses that slot.
   */
  palette: Palette;
}

/** A room with its texts, in a file of its own. */
export type HorizonRoom = HorizonTexts & { kind: 'interior'; look: RoomLook };

/**
 * A union told apart by `kind`: testing it narrows `look` to the matching type, so code that has
 * seen 'table' can use the look as a `TableLook` without a cast. Once the three named kinds are
 * ruled out, what remains is decor, and `shape` and `size` can be read for all its categories
 * alike. The 'interior' member has the same form as `HorizonRoom`, which is what allows a room
 * imported from its own file to stand in the catalogue unchanged.
 */
export type HorizonModel = HorizonTexts &
  (
    | { kind: 'table'; look: TableLook }
    | { kind: 'furniture'; look: SeatDesign }
    | { kind: 'interior'; look: RoomLook }
    | { kind: DecorCategory; look: DecorLook }
  );

/**
 * Entries stand in the order of their `number`, which is written by hand and not derived from the
 * position. The eight tables and seats run from 1 to 8, the four imported rooms fill the gap from
 * 9 to 12 with their numbers set in their own files (the caravanserai carries 11), and decor
 * continues from 13 to 30. Inserting a piece in the middle therefore means renumbering those after
 * it. Mind two similar names: `shipsWheel` is the table of number 1, `shipWheel` the seat of
 * number 5.
 */
export const HORIZONS: HorizonModel[] = [
  {
    kind: 'table',
    number: 1,
    name: 'Table des Quatre Vents',
    description: 'Une rose des vents cousue au centre : le joueur au nord commence, les autres discutent.',
    style: 'Classique',
    complexity: '50% Voyage',
    materials: ['Teck huilé', 'Toile bleu pétrole', 'Laiton marin'],
    palette: { wood: 0x8d5a35, accent: 0xe8672c, metal: 0xdfb15c, stone: 0x1c5566, light: 0xfff0cf },
    look: shipsWheel,
  },
  {
    kind: 'table',
    number: 2,
    name: 'Table du Caravansérail',
    description:
      'Un plateau de cuivre posé sur un socle ajouré, au carrefour de toutes les routes et de toutes les règles.',
    style: 'Classique',
    complexity: '55% Voyage',
    materials: ['Cuivre repoussé', 'Bois de rose', 'Émail turquoise'],
    palette: { wood: 0x7a3b2a, accent: 0x2a8f8a, metal: 0xd98a4a, stone: 0xb9622f, light: 0xffd99a },
    look: copperLantern,
  },
  {
    kind: 'table',
    number: 3,
    name: 'Table de la Serre Haute',
    description:
      'Du marbre vert, un fer forgé qui imite les lianes, et des gouttes qui tombent quelque part.',
    style: 'Fantasy',
    complexity: '60% Botanique',
    materials: ['Marbre vert', 'Fer forgé', 'Verre coulé'],
    palette: { wood: 0x2f4a3c, accent: 0xd98a5a, metal: 0xc9a85a, stone: 0x5f8f78, light: 0xe9ffe0 },
    look: lilyPad,
  },
  {
    kind: 'table',
    number: 4,
    name: 'Table du Wagon-Salon',
    description: 'Fixée au plancher par quatre boulons : dans les virages, seules les excuses glissent.',
    style: 'Classique',
    complexity: '45% Voyage',
    materials: ['Acajou verni', 'Cuir bordeaux', 'Laiton poli'],
    palette: { wood: 0x6b2f1f, accent: 0xc5331b, metal: 0xe2b562, stone: 0x6a1f27, light: 0xffe2ae },
    look: toyRailway,
  },
  {
    kind: 'furniture',
    number: 5,
    name: 'Fauteuil du Capitaine au Long Cours',
    description: "Il tourne sans grincer et garde le cap, même quand la pioche s'éternise.",
    style: 'Classique',
    complexity: '45% Voyage',
    materials: ['Teck huilé', 'Cuir havane', 'Laiton marin'],
    palette: { wood: 0x8d5a35, accent: 0x8c4a26, metal: 0xdfb15c, stone: 0x5e2f1a, light: 0xfff0cf },
    look: shipWheel,
  },
  {
    kind: 'furniture',
    number: 6,
    name: 'Pouf-Dossier du Caravansérail',
    description: "Des coussins de laine tissée, empilés par quelqu'un qui savait attendre.",
    style: 'Simple',
    complexity: '30% Voyage',
    materials: ['Laine tissée', 'Cuir naturel', 'Pompons de coton'],
    palette: { wood: 0x7a3b2a, accent: 0xc8502d, metal: 0xd98a4a, stone: 0x24736f, light: 0xffe3b0 },
    look: caravanCushions,
  },
  {
    kind: 'furniture',
    number: 7,
    name: 'Chaise Volière',
    description: 'Des barreaux fins, un coussin de plumes, et la porte toujours ouverte.',
    style: 'Fantasy',
    complexity: '55% Botanique',
    materials: ['Fer forgé', 'Velours sauge', 'Feuille de laiton'],
    palette: { wood: 0x36463f, accent: 0x6d9a74, metal: 0xc9a85a, stone: 0x486b52, light: 0xf4ffe6 },
    look: aviaryChair,
  },
  {
    kind: 'furniture',
    number: 8,
    name: 'Banquette du Wagon-Salon',
    description: "Capitonnée, profonde, avec juste ce qu'il faut de place pour cacher un joker.",
    style: 'Classique',
    complexity: '50% Voyage',
    materials: ['Velours bordeaux', 'Acajou verni', 'Clous de laiton'],
    palette: { wood: 0x6b2f1f, accent: 0x8a2430, metal: 0xe2b562, stone: 0x5d1822, light: 0xffe2ae },
    look: wagonBench,
  },
  oceanLiner,
  nightGlasshouse,
  caravanserai,
  saloonCarriage,
  {
    kind: 'plant',
    number: 13,
    name: 'Figuier des Grands Soirs',
    description: 'De larges feuilles qui gardent les secrets de la table voisine.',
    style: 'Simple',
    complexity: '20% Botanique',
    materials: ['Feuillage verni', 'Terre cuite peinte'],
    palette: { wood: 0x6a4426, accent: 0x2f8f5c, metal: 0xfff1d2, stone: 0xc2502e, light: 0x8fd08a },
    look: { shape: 0, size: 1.5 },
  },
  {
    kind: 'plant',
    number: 14,
    name: "Palmier du Jardin d'Hiver",
    description: 'Il penche toujours du côté de celui qui gagne.',
    style: 'Simple',
    complexity: '25% Botanique',
    materials: ['Palmes de soie', 'Panier tressé'],
    palette: { wood: 0x8a5a34, accent: 0x3d8a52, metal: 0xfff1d2, stone: 0xd9b27a, light: 0xa6d88a },
    look: { shape: 1, size: 1.8 },
  },
  {
    kind: 'plant',
    number: 15,
    name: 'Cactus à Deux Bras du Désert Peint',
    description: "Peu d'eau, beaucoup de patience et un sens aigu de la défense.",
    style: 'Simple',
    complexity: '15% Botanique',
    materials: ['Coton piqué', 'Pot émaillé'],
    palette: { wood: 0x8a5a34, accent: 0x3f8a63, metal: 0xfff1d2, stone: 0x24458f, light: 0xff8f6b },
    look: { shape: 2, size: 1.25 },
  },
  {
    kind: 'floorlamp',
    number: 16,
    name: 'Lampadaire du Dernier Tour',
    description: "La seule lampe que l'on n'éteint jamais avant la fin de la manche.",
    style: 'Classique',
    complexity: '30% Lumière',
    materials: ['Laiton poli', 'Abat-jour plissé'],
    palette: { wood: 0x7a4529, accent: 0xf7b733, metal: 0xe0b35a, stone: 0xfff1d2, light: 0xffd47a },
    look: { shape: 0, size: 1.65 },
  },
  {
    kind: 'floorlamp',
    number: 17,
    name: 'Lampadaire Trois Lunes',
    description: 'Trois globes de papier, à trois hauteurs, pour trois sortes de chance.',
    style: 'Simple',
    complexity: '25% Lumière',
    materials: ['Papier huilé', 'Frêne cintré'],
    palette: { wood: 0xc7935a, accent: 0xfff1d2, metal: 0x4e5a66, stone: 0xfff1d2, light: 0xffe3a8 },
    look: { shape: 1, size: 1.75 },
  },
  {
    kind: 'floorlamp',
    number: 18,
    name: 'Lampe Girafe de la Brocante',
    description: 'Elle se penche sur le jeu du voisin. On ne lui en veut pas.',
    style: 'Simple',
    complexity: '35% Lumière',
    materials: ['Acier peint rouge', 'Socle de fonte'],
    palette: { wood: 0x4a4f57, accent: 0xd2442f, metal: 0xd2442f, stone: 0xd2442f, light: 0xffd98a },
    look: { shape: 2, size: 1.8 },
  },
  {
    kind: 'sconces',
    number: 19,
    name: 'Applique Coquille',
    description: "Une coquille de plâtre d'où la lumière monte doucement le long du mur.",
    style: 'Classique',
    complexity: '25% Lumière',
    materials: ['Plâtre ciré', 'Laiton mat'],
    palette: { wood: 0xe6d6b8, accent: 0xfff1d2, metal: 0xd8a75a, stone: 0xfff1d2, light: 0xffd98a },
    look: { shape: 0, size: 0.54 },
  },
  {
    kind: 'sconces',
    number: 20,
    name: 'Lanterne du Quai Numéro Neuf',
    description: "Verre rouge d'un côté, ambre de l'autre : on part ou l'on rejoue.",
    style: 'Classique',
    complexity: '35% Lumière',
    materials: ['Fer forgé', 'Verre ambre'],
    palette: { wood: 0x2b2f3a, accent: 0xd2442f, metal: 0x5d708f, stone: 0xffb84a, light: 0xffc56b },
    look: { shape: 1, size: 0.62 },
  },
  {
    kind: 'sideboard',
    number: 21,
    name: 'Buffet aux Losanges',
    description: 'Quatre portes marquetées ; les jetons sont derrière la troisième, en principe.',
    style: 'Classique',
    complexity: '40% Marqueterie',
    materials: ['Noyer', 'Érable teinté', 'Boutons de laiton'],
    palette: { wood: 0x7a4529, accent: 0xf7b733, metal: 0xe0b35a, stone: 0x24458f, light: 0xfff1d2 },
    look: { shape: 0, size: 0.85 },
  },
  {
    kind: 'sideboard',
    number: 22,
    name: 'Malle-Bar du Grand Départ',
    description: 'Elle a fait trois fois le tour du monde et connaît les règles de partout.',
    style: 'Classique',
    complexity: '45% Voyage',
    materials: ['Toile enduite', 'Cuir havane', 'Coins de laiton'],
    palette: { wood: 0x8c4a26, accent: 0x1c5566, metal: 0xdfb15c, stone: 0x1c5566, light: 0xfff1d2 },
    look: { shape: 1, size: 1.05 },
  },
  {
    kind: 'vase',
    number: 23,
    name: 'Vase aux Branches de Cerisier',
    description: 'Les pétales tombent au rythme des cartes.',
    style: 'Simple',
    complexity: '20% Céramique',
    materials: ['Grès émaillé', 'Branches de soie'],
    palette: { wood: 0x5a3a28, accent: 0xf6a58f, metal: 0xfff1d2, stone: 0x24458f, light: 0xffd6c8 },
    look: { shape: 0, size: 0.95 },
  },
  {
    kind: 'vase',
    number: 24,
    name: 'Amphore du Vieux Port',
    description: 'Repêchée vide, hélas, mais avec tout son sel.',
    style: 'Classique',
    complexity: '30% Céramique',
    materials: ['Terre cuite', 'Frise peinte'],
    palette: { wood: 0x6a4426, accent: 0x17204a, metal: 0x4d4a45, stone: 0xc2602f, light: 0xfff1d2 },
    look: { shape: 1, size: 0.8 },
  },
  {
    kind: 'vase',
    number: 25,
    name: 'Trio de Verre Soufflé',
    description: 'Trois bouteilles, trois couleurs : de quoi choisir une famille sans parler.',
    style: 'Simple',
    complexity: '25% Verre',
    materials: ['Verre soufflé', 'Plateau de noyer'],
    palette: { wood: 0x7a4529, accent: 0xe8672c, metal: 0x2a8f8a, stone: 0x24458f, light: 0xffe3b0 },
    look: { shape: 2, size: 0.55 },
  },
  {
    kind: 'books',
    number: 26,
    name: 'Pile des Règles Contestées',
    description: 'Sept tomes, onze avis, une tasse par-dessus pour clore le débat.',
    style: 'Simple',
    complexity: '20% Lecture',
    materials: ['Toile reliée', 'Papier bouffant', 'Faïence'],
    palette: { wood: 0x7a4529, accent: 0xc5331b, metal: 0xf7b733, stone: 0x24458f, light: 0xfff1d2 },
    look: { shape: 0, size: 0.5 },
  },
  {
    kind: 'frame',
    number: 27,
    name: 'Portrait de la Dame de Cœur',
    description: 'Ses yeux suivent les joueurs, surtout ceux qui mentent.',
    style: 'Classique',
    complexity: '35% Portrait',
    materials: ['Toile peinte', 'Cadre doré'],
    palette: { wood: 0xb98a35, accent: 0xd2341f, metal: 0xf7b733, stone: 0xfbe2a6, light: 0xfff8e8 },
    look: { shape: 0, size: 1.1 },
  },
  {
    kind: 'frame',
    number: 28,
    name: 'Affiche de la Ligne Bleue',
    description: 'Départ tous les soirs à vingt heures, retour après la belle.',
    style: 'Simple',
    complexity: '25% Affiche',
    materials: ['Papier entoilé', 'Baguette de noyer'],
    palette: { wood: 0x7a4529, accent: 0xe8672c, metal: 0xf7b733, stone: 0x24458f, light: 0xfbe2a6 },
    look: { shape: 1, size: 1.2 },
  },
  {
    kind: 'carpet',
    number: 29,
    name: 'Tapis aux Signes Tissés',
    description: 'Losange, chevron, croix : chaque signe veut dire « à vous de jouer ».',
    style: 'Classique',
    complexity: '40% Tissage',
    materials: ['Laine nouée', 'Franges de coton'],
    palette: { wood: 0xa8431f, accent: 0xf7b733, metal: 0xfff1d2, stone: 0x1f2f73, light: 0xfff6e3 },
    look: { shape: 0, size: 3.6 },
  },
  {
    kind: 'curtains',
    number: 30,
    name: 'Rideau de la Dernière Séance',
    description: 'On le tire quand les choses sérieuses commencent.',
    style: 'Classique',
    complexity: '35% Théâtre',
    materials: ['Velours rouge', 'Embrasses dorées', 'Tringle de noyer'],
    palette: { wood: 0x7a4529, accent: 0xb3301f, metal: 0xf7b733, stone: 0x8f2417, light: 0xffd98a },
    look: { shape: 0, size: 2.7 },
  },
];
