import type { CameraPreset } from '../../shared/object-registry';

/**
 * The number that ends a model's id, whatever its place in the list. It stays the model's own for good, since saved
 * salons, orders and prices know the model by it.
 */
export interface Numbered {
  number: number;
}

export const byNumber = (one: Numbered, other: Numbered) => one.number - other.number;

export const numberOf = (id: string) => Number(id.slice(-2));

export function modelOf<M extends Numbered>(models: M[], id: string): M {
  const model = models.find(({ number }) => number === numberOf(id));
  if (!model) throw new Error(`No model has the id ${id}`);
  return model;
}

/** What every collection tells the library about one of its models, beside how the model is drawn. */
export interface ModelTexts extends Numbered {
  name: string;
  description: string;
  style: string;
  complexity: string;
  materials: string[];
}

/** The colours of a table, a seat, a room or a decor piece, each as a 24-bit integer. */
export interface Palette {
  wood: number;
  accent: number;
  metal: number;
  stone: number;
  light: number;
}

export interface Dyed {
  palette: Palette;
  /** Only where the two other palettes are not dyed from the first. */
  otherPalettes?: Palette[];
}

export type Views = Record<string, CameraPreset>;

/** A colour on its way to another. */
export const mix = (colour: number, towards: number, share: number) => {
  let result = 0;
  for (const shift of [16, 8, 0]) {
    const from = (colour >> shift) & 255;
    const to = (towards >> shift) & 255;
    result |= Math.round(from + (to - from) * share) << shift;
  }
  return result;
};

const grey = (colour: number) => {
  const value = Math.round(
    ((colour >> 16) & 255) * 0.3 + ((colour >> 8) & 255) * 0.59 + (colour & 255) * 0.11,
  );
  return (value << 16) | (value << 8) | value;
};

/** The three choices of the palette tool: as designed, under a warmer dye, and in mineral tones. */
export const palettesOf = ({
  palette,
  otherPalettes = [warm(palette), mineral(palette)],
}: Dyed): Palette[] => [palette, ...otherPalettes];

const warm = ({ wood, accent, metal, stone, light }: Palette): Palette => ({
  wood: mix(wood, 0xa2521f, 0.45),
  accent: mix(accent, 0xc5331b, 0.55),
  metal: mix(metal, 0xf7b733, 0.5),
  stone: mix(stone, 0x6e2a18, 0.6),
  light: mix(light, 0xfbe2a6, 0.6),
});

const mineral = ({ wood, accent, metal, stone, light }: Palette): Palette => ({
  wood: mix(grey(wood), 0x6d6a66, 0.45),
  accent: mix(grey(accent), 0x4f7f92, 0.6),
  metal: mix(grey(metal), 0xc9d2d8, 0.5),
  stone: mix(grey(stone), 0x35475c, 0.6),
  light: mix(grey(light), 0xe8edf2, 0.6),
});
