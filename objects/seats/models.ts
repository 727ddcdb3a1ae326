/*
 * Lists the seats to choose from, pairing the texts and colours of each with the design that draws
 * it. Nothing is drawn here: an entry holds a reference to a design object, and its draw method
 * runs only when some caller asks for it. Importing the list does load the twenty design modules,
 * since they are ordinary imports. Shape and wording are therefore kept apart, with names,
 * descriptions, materials and palette here and geometry in the module behind `design`. The two
 * meet only in the entry, so a change to a shape may call for a second look at the description and
 * materials that speak of it.
 */
import type { Dyed, ModelTexts } from '../kit/model';
import { birchStool } from './birch-stool';
import { chiefMechanic } from './chief-mechanic';
import { clubBarrel } from './club-barrel';
import { courtLily } from './court-lily';
import type { SeatDesign } from './draw';
import { firesideWing } from './fireside-wing';
import { fjordHoop } from './fjord-hoop';
import { ivyThrone } from './ivy-throne';
import { joinerLadder } from './joiner-ladder';
import { latticeChair } from './lattice-chair';
import { manorCathedra } from './manor-cathedra';
import { moonWatch } from './moon-watch';
import { musicMedallion } from './music-medallion';
import { neonAlley } from './neon-alley';
import { orbitalBubble } from './orbital-bubble';
import { patioPeacock } from './patio-peacock';
import { saddleStitch } from './saddle-stitch';
import { sirenShell } from './siren-shell';
import { steelSledge } from './steel-sledge';
import { teaBlock } from './tea-block';
import { villageHeart } from './village-heart';

/**
 * Joins the texts and the dyes that come from the kit with the one field that belongs to seats,
 * the design. Being an intersection, it asks an entry to satisfy the three parts at once, so a
 * field added to either kit type as required has to be filled in for each seat below. The design
 * is held as a value and not looked up by name, so a seat cannot point to a design that does not
 * exist.
 */
export type SeatModel = ModelTexts & Dyed & { design: SeatDesign };

/**
 * Kept in order of `number`, from 1 to 20 without a gap, so the seat with number n stands at index
 * n - 1. The percentage in `complexity` falls by 5 from one entry to the next, which makes it 105
 * - 5 * number: seat 8 has 65% and seat 20 has 5%. Styles stand in unbroken runs: Fantasy 1 to 3,
 * Sci-Fi 4 to 6, Classique 7 to 13, Simple 14 to 20. The compiler checks the fields but not this
 * order, nor that a number is used once, so inserting a seat means renumbering those after it by
 * hand.
 */
export const SEATS: SeatModel[] = [
  {
    number: 1,
    name: 'Trône de Lierre de la Clairière',
    description: 'Des branches vivantes se sont tressées en dossier ; le coussin est de mousse, ou presque.',
    style: 'Fantasy',
    complexity: '100% Fantasy',
    materials: ['Branches tressées', 'Velours de mousse', 'Feuilles de cuivre verdi'],
    palette: { wood: 0x6a4426, accent: 0x2f7d4f, metal: 0xd4af37, stone: 0x1f4d38, light: 0x9fe0a5 },
    design: ivyThrone,
  },
  {
    number: 2,
    name: 'Fauteuil Croissant des Veilleurs de Lune',
    description:
      'Un croissant de laiton dans le dos, des étoiles au fil ivoire : on y triche peu, on y rêve beaucoup.',
    style: 'Fantasy',
    complexity: '95% Fantasy',
    materials: ['Noyer bleui', 'Velours de nuit', 'Laiton martelé'],
    palette: { wood: 0x41314f, accent: 0x24398a, metal: 0xe0b04e, stone: 0x17245c, light: 0xfbe2a6 },
    design: moonWatch,
  },
  {
    number: 3,
    name: 'Conque des Sirènes',
    description: "Grande ouverte dans votre dos, la coquille garde pourtant le secret d'une main de jokers.",
    style: 'Fantasy',
    complexity: '90% Fantasy',
    materials: ['Nacre façonnée', 'Corail poli', 'Satin rose thé'],
    palette: { wood: 0xd0694e, accent: 0xf0a48e, metal: 0x86b5a5, stone: 0xf9dcc8, light: 0xfff0e2 },
    design: sirenShell,
  },
  {
    number: 4,
    name: 'Fauteuil du Chef Mécanicien',
    description: "Cuir fauve, rivets de cuivre et un dossier qui se règle d'un quart de tour de clé.",
    style: 'Sci-Fi',
    complexity: '85% Rétro-Futuriste',
    materials: ['Cuir fauve riveté', 'Cuivre patiné', 'Acajou verni'],
    palette: { wood: 0x5d2d1b, accent: 0x9a5428, metal: 0xc78a42, stone: 0x6d371e, light: 0xffd08a },
    design: chiefMechanic,
  },
  {
    number: 5,
    name: 'Siège Ruelle de Néo-Tokyo',
    description: "Encre mate et liseré rouge, comme une enseigne qui s'allume sous la pluie.",
    style: 'Sci-Fi',
    complexity: '80% Sci-Fi',
    materials: ['Composite encre', 'Maille technique', 'Liseré lumineux'],
    palette: { wood: 0x1c2540, accent: 0x2a3a66, metal: 0x59668a, stone: 0x10183a, light: 0xff7257 },
    design: neonAlley,
  },
  {
    number: 6,
    name: 'Bulle Orbitale',
    description: "Une sphère ouverte, doublée de laine orange : le bruit de la table s'arrête au bord.",
    style: 'Sci-Fi',
    complexity: '75% Sci-Fi',
    materials: ['Coque ivoire laquée', 'Laine bouclée', 'Pied en aluminium'],
    palette: { wood: 0xf3ead7, accent: 0xe8672c, metal: 0xaab3c2, stone: 0xd9531e, light: 0xffe2b8 },
    design: orbitalBubble,
  },
  {
    number: 7,
    name: 'Fauteuil de Cour aux Lys Dorés',
    description: 'Bois doré, velours cramoisi et la juste hauteur pour regarder les autres piocher.',
    style: 'Classique',
    complexity: '70% Baroque Royal',
    materials: ['Hêtre doré à la feuille', 'Velours cramoisi', 'Clous de bronze'],
    palette: { wood: 0xbe913c, accent: 0x9c2430, metal: 0xf0c765, stone: 0x7d1c28, light: 0xfff0cf },
    design: courtLily,
  },
  {
    number: 8,
    name: 'Cathèdre du Manoir',
    description:
      "Un haut dossier en arc brisé, taillé pour qu'aucun courant d'air n'arrive jusqu'aux cartes.",
    style: 'Classique',
    complexity: '65% Historique Dramatique',
    materials: ['Chêne noirci', 'Drap de laine prune', 'Fer forgé'],
    palette: { wood: 0x6d4833, accent: 0x8a2f63, metal: 0xa9a4ad, stone: 0x5c2446, light: 0xffc678 },
    design: manorCathedra,
  },
  {
    number: 9,
    name: 'Chaise Moucharabieh',
    description: 'Le bois découpé laisse passer la lumière du patio et dessine des losanges sur les genoux.',
    style: 'Classique',
    complexity: '60% Artisanal Riche',
    materials: ['Cèdre ajouré', 'Coussin de laine rouge', 'Incrustations de nacre'],
    palette: { wood: 0x8c4e2c, accent: 0xb33a24, metal: 0xd9a24e, stone: 0x1f6f68, light: 0xffe3ac },
    design: latticeChair,
  },
  {
    number: 10,
    name: 'Fauteuil de Cercle Monte-Carlo',
    description: 'Un dossier rond où poser les coudes, un cuir vert qui a vu passer des fortunes en jetons.',
    style: 'Classique',
    complexity: '55% Cercle de Jeu',
    materials: ['Cuir vert bouteille', 'Noyer massif', 'Clous de laiton'],
    palette: { wood: 0x7a4529, accent: 0x1b6e57, metal: 0xe4c386, stone: 0x0f4a3a, light: 0xfff0c2 },
    design: clubBarrel,
  },
  {
    number: 11,
    name: 'Bergère au Coin du Feu',
    description: "Deux oreilles pour garder la chaleur, un coussin profond et jamais l'envie de se lever.",
    style: 'Classique',
    complexity: '50% Grand Confort',
    materials: ['Laine bouillie rouille', 'Hêtre teinté', 'Passepoil ivoire'],
    palette: { wood: 0x5f3821, accent: 0xb5532c, metal: 0xd8a75a, stone: 0x8d3c20, light: 0xfff1da },
    design: firesideWing,
  },
  {
    number: 12,
    name: 'Chaise Médaillon du Salon de Musique',
    description: 'Un médaillon de velours bleu, tendu comme une peau de tambour entre deux violons.',
    style: 'Classique',
    complexity: '45% Marqueterie',
    materials: ['Citronnier ciré', 'Velours bleu roi', 'Filet de palissandre'],
    palette: { wood: 0xa9683a, accent: 0x2b4a9b, metal: 0xe0bb63, stone: 0x1d3374, light: 0xffeac2 },
    design: musicMedallion,
  },
  {
    number: 13,
    name: 'Fauteuil Indigo aux Points Sellier',
    description: 'La toile bleue de la maison, ses gros points blancs, et un pli exactement là où il faut.',
    style: 'Classique',
    complexity: '40% Textile Cousu',
    materials: ['Toile indigo', 'Fil de lin blanc', 'Noyer huilé'],
    palette: { wood: 0x8a5330, accent: 0x2b4396, metal: 0xf7b733, stone: 0x1a2a60, light: 0xfff6e3 },
    design: saddleStitch,
  },
  {
    number: 14,
    name: 'Chaise Menuisière',
    description:
      'Trois lattes, quatre pieds, des chevilles apparentes : elle raconte comment elle a été faite.',
    style: 'Simple',
    complexity: '35% Atelier',
    materials: ['Chêne massif', 'Assise de paille', 'Huile-cire dure'],
    palette: { wood: 0xb07a45, accent: 0xd9b46b, metal: 0x3a3f46, stone: 0x8a5a30, light: 0xfff1d2 },
    design: joinerLadder,
  },
  {
    number: 15,
    name: 'Chaise Cintrée des Fjords',
    description: 'Une seule branche de frêne, pliée à la vapeur, et un coussin couleur de mer froide.',
    style: 'Simple',
    complexity: '30% Nordique',
    materials: ['Frêne cintré', 'Laine bleu givré', 'Laiton mat'],
    palette: { wood: 0xd9b27c, accent: 0x5c86a8, metal: 0xc7a563, stone: 0x3f6580, light: 0xffffff },
    design: fjordHoop,
  },
  {
    number: 16,
    name: 'Chaise de Patio en Cannage',
    description: "Le cannage laisse passer l'air du soir ; le coussin rouge rentre quand il pleut.",
    style: 'Simple',
    complexity: '25% Méditerranée',
    materials: ['Rotin tressé', 'Hêtre foncé', 'Coton terre cuite'],
    palette: { wood: 0x7b4a2c, accent: 0xc2502e, metal: 0x4d4a45, stone: 0xd8b27a, light: 0xfff2d0 },
    design: patioPeacock,
  },
  {
    number: 17,
    name: 'Assise Basse de la Maison de Thé',
    description: 'Un bloc de cèdre et un coussin noué aux quatre coins. Le silence est compris.',
    style: 'Simple',
    complexity: '20% Maison de Thé',
    materials: ['Cèdre rouge', 'Coton noué', 'Corde de chanvre'],
    palette: { wood: 0x8f4d33, accent: 0x2f3350, metal: 0x9c8a63, stone: 0x6c3825, light: 0xffe7c4 },
    design: teaBlock,
  },
  {
    number: 18,
    name: 'Chaise Luge en Acier & Cuir',
    description:
      "Une ligne d'acier pliée deux fois, une sangle de cuir, et l'on s'assoit sur un trait de crayon.",
    style: 'Simple',
    complexity: '15% Minéral',
    materials: ['Acier plié', 'Cuir sellier', 'Patins de feutre'],
    palette: { wood: 0x4a4f57, accent: 0x7a4326, metal: 0xb9bec6, stone: 0x5b321d, light: 0xffffff },
    design: steelSledge,
  },
  {
    number: 19,
    name: 'Chaise de Kermesse Rouge',
    description: 'Repeinte chaque été dans ce qui reste du pot de peinture de la grange.',
    style: 'Simple',
    complexity: '10% Fête de Village',
    materials: ['Bois peint rouge', 'Assise ivoire', 'Visserie zinguée'],
    palette: { wood: 0xc93a22, accent: 0xfff1d6, metal: 0xa7adb3, stone: 0xe7d3ab, light: 0xfff6e3 },
    design: villageHeart,
  },
  {
    number: 20,
    name: 'Tabouret Épure en Bouleau',
    description: "Trois pieds, un disque de bois. Pour jouer, il n'en faut pas davantage.",
    style: 'Simple',
    complexity: '5% Essentiel',
    materials: ['Bouleau clair', 'Vernis mat', 'Patins de feutre'],
    palette: { wood: 0xe3c593, accent: 0xd2341f, metal: 0xb9b3a6, stone: 0xcfae78, light: 0xffffff },
    design: birchStool,
  },
];
