import type { Material, Object3D } from 'three';
import type { Palette } from '../../kit/model';
import type { Workshop } from '../../kit/workshop';

export interface Paints {
  timber: Material;
  metal: Material;
  accent: Material;
  body: Material;
  glow: Material;
}

/** Built on the floor, or around the nail it hangs from; `size` is its height. */
export type Decor = (shop: Workshop, paints: Paints, palette: Palette, size: number) => Object3D[];
