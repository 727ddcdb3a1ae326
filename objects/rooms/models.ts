import type { RoomModel } from './look';
import { airship } from './places/airship';
import { lagoon } from './places/lagoon';
import { manorHall } from './places/manor-hall';
import { neonLoft } from './places/neon-loft';
import { observatory } from './places/observatory';
import { queensSalon } from './places/queens-salon';
import { spaceStation } from './places/space-station';
import { worldTree } from './places/world-tree';

export const ROOMS: RoomModel[] = [
  worldTree,
  observatory,
  lagoon,
  airship,
  neonLoft,
  spaceStation,
  queensSalon,
  manorHall,
];
