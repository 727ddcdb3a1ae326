/** The colours that the pictures share with the screens. */
export const INK = '#17204A';
export const RED = '#D2341F';
export const DARK = '#1A1430';
export const PAPER = '#FFF8E8';
export const LAMP = '#F7B733';
export const LAMP_EDGE = '#A8690C';
export const HALO = '#FBE2A6';
export const CLOTH = '#111D45';
/**
 * `as const` makes this a tuple of fixed length, so `BRICK[1]` is a plain string to the compiler
 * and needs no check for undefined.
 */
export const BRICK = ['#86301B', '#9A3A1D', '#B04A1C', '#F0982A'] as const;
export const WALNUT = '#7A4529';
export const WALNUT_HIGH = '#A5683F';
export const WALNUT_LOW = '#35190F';
export const FELT = '#1F7359';
export const BRASS = '#E4C386';
