import { Box3, type Object3D, Vector3 } from 'three';
import type { SeatLayout } from '../../shared/protocol/studio';
import { page } from '../page';
import { COMPOSED_SIZE } from './composer/stage';
import { frameGame } from './seat-framing';
import { visibleBounds } from './visible-bounds';

declare module '../page' {
  interface StudioRuntime {
    /** Shows the table and its seats from above and tells where each player's label belongs. */
    kvFrameGame(
      table: Object3D | undefined,
      camera: typeof page.camera,
      controls: typeof page.controls,
      playerIds?: string[],
    ): SeatLayout | undefined;
    /** Which seat the first player of a seating took. */
    kvGameSeatMapping?: { key: string; offset: number };
  }
}

const seatIndexOf = ({ userData }: Object3D): number =>
  userData.seat === true && Number.isInteger(userData.seatIndex) && userData.seatIndex >= 0
    ? userData.seatIndex
    : -1;

/** The seats by their index; a composed one takes the place of the furnished room's. */
function findSeats(): (Object3D | undefined)[] {
  const seats: (Object3D | undefined)[] = [];
  for (const seat of [...(page.kvNaturalRoomRoot?.children ?? []), ...(page.kvLibrarySeats ?? [])])
    if (seatIndexOf(seat) >= 0) seats[seatIndexOf(seat)] = seat;
  return seats;
}

/** As long as the same people sit at the same table, nobody changes seats, however the window is turned. */
function keepSeats(playerIds: readonly string[], nearest: number): number {
  const roster = playerIds.join('|');
  const key = `${page.kvGameSeatKey || roster}:${roster}`;
  if (page.kvGameSeatMapping?.key !== key) page.kvGameSeatMapping = { key, offset: nearest };
  return page.kvGameSeatMapping.offset;
}

page.kvVisibleGameBounds = visibleBounds;

page.kvFrameGame = (authoredTable, camera, controls, playerIds = []) => {
  const table = page.kvLibraryTable ?? authoredTable;
  const seats = findSeats();
  const [fullWidth, fullHeight] = [innerWidth, innerHeight];
  const { width = 0, height = 0 } = page.kvGameViewport ?? {};
  // A frame that isn't laid out yet has no size; it is framed when it gets one.
  if (!fullWidth || !fullHeight) return undefined;
  const layout = frameGame(
    {
      table: table ? visibleBounds(table) : new Box3(),
      seats: Array.from(seats, (seat) => seat && visibleBounds(seat)),
      surface:
        page.kvLibrarySurfacePoint?.() ??
        new Vector3(0, 0.08, 0).applyMatrix4((table ?? page.rootTableGroup).matrixWorld),
      size: page.kvLibraryState?.table ? COMPOSED_SIZE : 1,
    },
    camera,
    controls,
    playerIds,
    {
      area: width && height ? page.kvGameViewport! : { x: 0, y: 0, width: fullWidth, height: fullHeight },
      fullWidth,
      fullHeight,
    },
    (nearest) => keepSeats(playerIds, nearest),
  );
  if (!layout) return undefined;
  for (const { playerId, seatIndex } of layout.positions) {
    const seat = seats[seatIndex];
    if (seat) seat.userData.playerId = playerId;
  }
  page.kvSeatLayout = layout;
  return layout;
};
