/*
 * Holds the fixed catalogue of salon objects: the categories, and for many of them the models on
 * offer with their French texts. A category id is the key into the rows, and its property or slot
 * tells where the chosen value is written. The categories for decorations are not listed by hand
 * but derived from DECOR_KINDS, so a new kind there appears here by itself.
 */
import { DECOR_KINDS } from './decor-kinds';

/** A category of salon objects. It writes either a field of the salon or a slot of its decorations. */
export interface ModelCategory {
  /**
   * Also the key into LEGACY_MODEL_ROWS. Not every category has rows there: looking up table gives
   * undefined, although the type does not say so.
   */
  id: string;
  name: string;
  icon: string;
  /** The choice that takes its object out of the salon. Tables and cards can be exchanged, never taken away. */
  none?: string;
  /**
   * The salon field that receives the chosen value. In the list below a category has either this
   * or a slot, never both.
   */
  property?: string;
  /**
   * The place among the decorations, for categories that come from DECOR_KINDS; there it equals
   * the category id.
   */
  slot?: string;
}

/**
 * The order is fixed: table, seats, curtains, carpet, interior and exterior come first, then the
 * decorations in the key order of DECOR_KINDS. Only table lacks a none label among the entries
 * written out here, which marks it as something that cannot be taken away. Model values are unique
 * only within their category: linen is a chair, a pair of curtains and a set of books, and garden
 * is both an interior and an exterior, so a value must be kept together with its category id.
 */
export const LEGACY_MODEL_CATEGORIES: readonly ModelCategory[] = [
  { id: 'table', name: 'Tables', icon: 'layers', property: 'table' },
  { id: 'furniture', name: 'Chaises & fauteuils', icon: 'user', none: 'Sans siège', property: 'furniture' },
  { id: 'curtains', name: 'Rideaux', icon: 'layers', none: 'Sans rideaux', property: 'curtains' },
  { id: 'carpet', name: 'Moquettes & tapis', icon: 'layers', none: 'Sans tapis ajouté', property: 'carpet' },
  { id: 'interior', name: 'Intérieurs', icon: 'home', none: 'Studio d’origine', property: 'interior' },
  {
    id: 'exterior',
    name: 'Extérieurs',
    icon: 'leaf',
    none: 'Vue du modèle d’intérieur',
    property: 'exterior',
  },
  ...Object.entries(DECOR_KINDS).map(([id, { name, icon, none }]) => ({ id, name, icon, none, slot: id })),
];

/** By category: value, name and description. The first row of a slot is what the slot shows unless told. */
export const LEGACY_MODEL_ROWS: Readonly<Record<string, readonly (readonly [string, string, string])[]>> = {
  furniture: [
    ['oak', 'Chaise Atelier', 'Chêne, cannage et assise en tissu.'],
    ['club', 'Fauteuil Club', 'Bois naturel et coussins de cuir noir.'],
    ['linen', 'Fauteuil Cocon', 'Assise enveloppante en tissu naturel.'],
    ['dining', 'Chaise de salon', 'Dossier haut et cuir brun capitonné.'],
    ['lounge', 'Fauteuil Lounge', 'Coque de bois et cuir patiné.'],
  ],
  curtains: [
    ['linen', 'Rideaux en lin', 'De grands plis droits, du lin écru.'],
    ['sage', 'Rideaux à embrasses', 'Un drapé retenu sur les côtés, vert sauge.'],
    ['velvet', 'Rideaux de salon', 'Velours profond et cantonnière drapée.'],
  ],
  carpet: [
    ['wool', 'Moquette naturelle', 'Un revêtement textile pour toute la pièce.'],
    ['jute', 'Tapis en jute', 'Tissage naturel, bord cousu et franges.'],
    ['heritage', 'Tapis de salon', 'Un motif tissé et une bordure classique.'],
  ],
  interior: [
    ['atelier', 'Atelier · Chêne & lin', 'Bois clair, grandes fenêtres et murs minéraux.'],
    ['walnut', 'Salon · Noyer', 'Boiseries profondes et panneaux de salon.'],
    ['garden', 'Verrière végétale', 'Structure vitrée et lumière ouverte sur l’extérieur.'],
  ],
  exterior: [
    ['garden', 'Patio en journée', 'Terrasse en volume et panorama de jardin.'],
    ['courtyard', 'Cour de nuit', 'Balcon en volume et panorama nocturne éclairé.'],
  ],
  plant: [
    ['terracotta', 'Plante en terre cuite', 'Feuillage détaillé et pot en terre cuite.'],
    ['ceramic', 'Plante en céramique', 'Un cache-pot galbé et émaillé.'],
    ['basket', 'Plante en panier', 'Panier tressé en volume, avec ses poignées.'],
  ],
  floorlamp: [
    ['brass', 'Lampadaire en laiton', 'Pied tourné et abat-jour conique.'],
    ['tripod', 'Lampadaire trépied', 'Trois pieds de bois et abat-jour tambour.'],
    ['arc', 'Lampadaire arc', 'Tige courbée, socle minéral et coupole.'],
  ],
  sconces: [
    ['brass', 'Applique en laiton', 'Bras courbe et petit abat-jour textile.'],
    ['ceramic', 'Applique en céramique', 'Une coupe creuse tournée vers le haut.'],
    ['modern', 'Applique opaline', 'Un tube lumineux sur sa platine sombre.'],
  ],
  sideboard: [
    ['walnut', 'Buffet en noyer', 'Trois portes cannelées et poignées en laiton.'],
    ['oak', 'Buffet en chêne', 'Panneaux de bois et niches centrales.'],
    ['console', 'Console de salon', 'Deux tiroirs, des pieds fins et une tablette basse.'],
  ],
  vase: [
    ['ceramic', 'Vase en céramique', 'Vase à anses et tabouret en bois.'],
    ['glass', 'Vase en verre', 'Verre, eau et branches sur piètement métallique.'],
    ['stone', 'Vase minéral', 'Vase annulaire sur son socle en travertin.'],
  ],
  books: [
    ['leather', 'Reliures de cuir', 'Une pile de quatre livres reliés.'],
    ['linen', 'Livres et serre-livres', 'Des reliures textiles rangées debout.'],
    ['open', 'Le livre ouvert', 'Pages courbes, texte et marque-page en ruban.'],
  ],
  frame: [
    ['oak', 'Cadre de paysage', 'Peinture originale et cadre en chêne.'],
    ['brass', 'Cadre botanique', 'Illustration botanique et fine bordure dorée.'],
    ['gallery', 'Galerie murale', 'Une composition de trois tableaux en volume.'],
  ],
};
