import { sRGBEncoding, type Texture, TextureLoader } from 'three';

const FAMILIES = ['spades', 'hearts', 'clubs', 'diamonds'];
const COURTS: Record<string, string> = { jack: 'J', queen: 'Q', king: 'K' };
const JOKERS: Record<string, string> = { black_joker: 'joker-black', red_joker: 'joker-red' };
export const RANKS = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K'];

/** Where the application keeps the picture of one of its card faces. */
export const faceAddress = (name: string): string =>
  new URL(`../assets/cards/${name}.webp`, location.href).href;

function faceName(rank: string, family: string): string {
  const suit = FAMILIES.includes(family) ? family : 'spades';
  return JOKERS[rank] ?? `${suit}-${COURTS[rank] ?? (RANKS.includes(rank) ? rank : 'A')}`;
}

const textures = new Map<string, Texture>();

/** The application's own face of a card; it appears once its picture has arrived. */
export function classicFaceTexture(rank: string, family: string): Texture {
  const name = faceName(rank, family);
  let texture = textures.get(name);
  if (!texture) {
    texture = new TextureLoader().load(faceAddress(name));
    texture.encoding = sRGBEncoding;
    textures.set(name, texture);
  }
  return texture;
}

export function releaseFaces(): void {
  for (const texture of textures.values()) texture.dispose();
  textures.clear();
}
