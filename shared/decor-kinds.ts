interface DecorFacts {
  /** Of its category, as the others of `LEGACY_MODEL_CATEGORIES` have them. */
  name: string;
  icon: string;
  none: string;
  /** Without a wall it would hang in the air. Curtains have a rod of their own. */
  needsWall?: true;
}

/**
 * What a salon can be decorated with. A new kind begins here: the compiler then asks for its drawing, and for its place in
 * the room.
 */
export const DECOR_KINDS = {
  plant: { name: 'Plantes', icon: 'leaf', none: 'Sans plante' },
  floorlamp: { name: 'Lampadaires', icon: 'sun', none: 'Sans lampadaire' },
  sconces: { name: 'Appliques', icon: 'sun', none: 'Sans applique', needsWall: true },
  sideboard: { name: 'Meubles d’appoint', icon: 'layers', none: 'Sans meuble ajouté' },
  vase: { name: 'Vases', icon: 'diamond', none: 'Sans vase' },
  books: { name: 'Livres', icon: 'book', none: 'Sans livre ajouté' },
  frame: { name: 'Cadres', icon: 'copy', none: 'Sans cadre', needsWall: true },
} as const satisfies Record<string, DecorFacts>;

export type DecorKind = keyof typeof DECOR_KINDS;

export const isDecorKind = (kind: unknown): kind is DecorKind =>
  typeof kind === 'string' && Object.hasOwn(DECOR_KINDS, kind);

export const needsWall = (kind: string): boolean => isDecorKind(kind) && 'needsWall' in DECOR_KINDS[kind];
