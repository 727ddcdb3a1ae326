import type { Object3D, Texture } from 'three';

/** Dresses the classic figure as one of its variants; none has been made yet. */
export const dressPimlo = <O extends Object3D>(
  pimlo: O,
  _variant: string,
  _options: { fiber?: Texture | null } = {},
): O => pimlo;
