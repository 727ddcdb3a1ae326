/*
 * Gathers the room definitions into one list and gives each entry two further palettes, which
 * roomDyes works out from the room's own one. The map builds new objects, so the definitions
 * imported from the places stay as they are.
 */
import type { RoomModel } from './look';
import { roomDyes } from './palettes';
import { airship } from './places/airship';
import { concreteGallery } from './places/concrete-gallery';
import { fjordCabin } from './places/fjord-cabin';
import { indigoHouse } from './places/indigo-house';
import { joinery } from './places/joinery';
import { lagoon } from './places/lagoon';
import { library } from './places/library';
import { manorHall } from './places/manor-hall';
import { musicRoom } from './places/music-room';
import { neonLoft } from './places/neon-loft';
import { observatory } from './places/observatory';
import { privateClub } from './places/private-club';
import { queensSalon } from './places/queens-salon';
import { riad } from './places/riad';
import { spaceStation } from './places/space-station';
import { summerTerrace } from './places/summer-terrace';
import { teaHouse } from './places/tea-house';
import { villageBarn } from './places/village-barn';
import { whiteRoom } from './places/white-room';
import { worldTree } from './places/world-tree';

/**
 * The order follows the rooms' own numbers: airship says 4 and stands at index 3, indigoHouse says
 * 13 and stands at index 12. otherPalettes comes after the spread, so it would win over a value
 * the room brought along.
 */
export const ROOMS: RoomModel[] = [
  worldTree,
  observatory,
  lagoon,
  airship,
  neonLoft,
  spaceStation,
  queensSalon,
  manorHall,
  riad,
  privateClub,
  library,
  musicRoom,
  indigoHouse,
  joinery,
  fjordCabin,
  summerTerrace,
  teaHouse,
  concreteGallery,
  villageBarn,
  whiteRoom,
].map((room) => ({ ...room, otherPalettes: roomDyes(room.palette) }));
