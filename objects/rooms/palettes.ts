import { mix, type Palette } from '../kit/model';

const parts = (colour: number) => [(colour >> 16) & 255, (colour >> 8) & 255, colour & 255] as const;

const brightness = (colour: number) => {
  const [red, green, blue] = parts(colour);
  return red * 0.3 + green * 0.59 + blue * 0.11;
};

/** A colour on its way to another one that is as light as itself: pale walls stay pale, and night stays night. */
function tinted(colour: number, tint: number, share: number): number {
  const strength = brightness(colour) / brightness(tint);
  const [red, green, blue] = parts(tint).map((part) => Math.min(255, Math.round(part * strength)));
  return mix(colour, (red! << 16) | (green! << 8) | blue!, share);
}

/**
 * The warmer and the cooler dye of a room. Its walls are most of what one sees, so they take only a part of either: each
 * room has to stay itself.
 */
export const roomDyes = ({ wood, accent, metal, stone, light }: Palette): Palette[] => [
  {
    wood: tinted(wood, 0xb05a2a, 0.6),
    accent: tinted(accent, 0xe0502a, 0.85),
    metal: mix(metal, 0xf7b733, 0.5),
    stone: tinted(stone, 0xe0704c, 0.5),
    light: mix(light, 0xffc878, 0.6),
  },
  {
    wood: tinted(wood, 0x8a8c90, 0.6),
    accent: tinted(accent, 0x4f9ab0, 0.9),
    metal: mix(metal, 0xc9d2d8, 0.7),
    stone: tinted(stone, 0x8fa6ba, 0.6),
    light: mix(light, 0xf2f4ff, 0.6),
  },
];
