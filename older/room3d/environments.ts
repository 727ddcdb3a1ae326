/*
 * Turns a background id into a finished scene with its walls and a dispose function. Each call
 * opens a fresh site and hands it from builder to builder; finish then merges meshes and lists
 * what to dispose of, so nothing may be built after it. The garden gets a terrace and a landscape,
 * while the other ids share one room with different walls and views.
 */
import {
  layParquet,
  layRug,
  lightAurora,
  placeBookcase,
  raiseGlassRoof,
  raiseWall,
} from './environment/interior';
import { buildCity, buildLandscape } from './environment/outside';
import { openSite, type Site, type Supplies } from './environment/site';
import { buildTerrace } from './environment/terrace';
import type { EnvironmentBuild } from './record';

export const ROOM_ENVIRONMENTS = [
  'background-lounge',
  'background-garden',
  'background-night',
  'background-aurora',
] as const;

type EnvironmentId = (typeof ROOM_ENVIRONMENTS)[number];

const COLOURS: Record<EnvironmentId, { sky: number; light: number }> = {
  'background-lounge': { sky: 0x112a22, light: 0xffdda5 },
  'background-garden': { sky: 0xb3c9c6, light: 0xffedcc },
  'background-night': { sky: 0x081b30, light: 0xc2d7ef },
  'background-aurora': { sky: 0x112d3b, light: 0xaccddb },
};

/**
 * Builds the architecture around the table and what lies beyond it, always alike. The caller disposes of it; the
 * textures and the plant stay the caller's own.
 */
export function createRoomEnvironment(background: string, supplies: Supplies = {}): EnvironmentBuild {
  const id = ROOM_ENVIRONMENTS.find((known) => known === background) ?? 'background-lounge';
  const site = openSite(supplies);
  site.root.name = id;
  site.root.userData = { environment: id, ...COLOURS[id] };
  if (id === 'background-garden') {
    buildTerrace(site, supplies.plant ?? null);
    buildLandscape(site, false);
  } else buildRoom(site, id, supplies);
  return site.finish();
}

function buildRoom(site: Site, id: EnvironmentId, { parquet = null, rug = null }: Supplies): void {
  const isLounge = id === 'background-lounge';
  const isAurora = id === 'background-aurora';
  // The floor comes first, so its tones use the opening numbers of the sequence, which a test
  // pins.
  layParquet(site, parquet);
  layRug(site, rug);
  // The turns point the +z side of each wall to the table: at x = -7, a quarter turn sends +z to
  // +x. The lounge has no glazed wall, the night two and the aurora three.
  raiseWall(site, 0, -7, 0, !isLounge);
  raiseWall(site, -7, 0, Math.PI / 2, isAurora);
  raiseWall(site, 7, 0, -Math.PI / 2, false);
  raiseWall(site, 0, 7, Math.PI, !isLounge);
  placeBookcase(site, 4.6, -6.7, 0);
  placeBookcase(site, -6.7, -3.7, Math.PI / 2);
  if (id === 'background-night') buildCity(site);
  if (isAurora) {
    buildLandscape(site, true);
    raiseGlassRoof(site);
    lightAurora(site);
  }
}
