/*
 * Builds the coming game's table in the frame while no screen is using it. The salon's objects are
 * prepared first, then the frame's page is loaded if need be, and show() sends the configuration.
 * Each wait may let a screen take the frame or the salon change, so the work asks again before it
 * goes on.
 */
import type { StudioConfiguration } from '../../../shared/protocol/studio';
import { gameSalon } from '../../core/game-salon';
import { gameView } from '../../core/game-view';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { libraryReady } from '../../library/library';
import { wantsMotion } from '../../table/calls/place';
import { studioConfiguration } from './configuration';
import { show } from './configure';
import { prepareLibrary } from './prepared-library';
import { rosterOf } from './roster';
import { load, makeHolder } from './studio-frame';
import { message, studio } from './studio-state';
import { studioTable } from './tables';

/** Who will sit at the table, as far as that can be told before the game begins. */
function expectedRoster(): string[] {
  const { setup } = state;
  const { mode, route } = state.page;
  const { room } = state.online;
  // During setup a game still in the state is passed over: the settings being chosen decide the
  // seats.
  const game = route !== 'setup' && gameView();
  if (game) return rosterOf(game);
  const me = currentIdentity();
  if (mode === 'online' && room) {
    // The player comes first and is taken out of the members, so no id appears twice.
    return [me, ...room.members.map(({ id }) => id).filter((id) => id !== me)];
  }
  // With 4 players this gives the player, robot-0, robot-1 and robot-2.
  return [me, ...Array.from({ length: setup.players - 1 }, (_, index) => `robot-${index}`)];
}

/** Builds the table of the next game while the player is still choosing. A failure shows when the game needs it. */
export async function prepareTable(): Promise<void> {
  const salon = gameSalon();
  // Compares the salon by identity, so a new record ends the work even if its contents are equal.
  const isFree = () => !studio.host && gameSalon() === salon;
  if (!salon?.table || !isFree()) return;
  try {
    await libraryReady().catch(() => {});
    const preparation = await prepareLibrary(salon);
    if (!isFree()) return;
    const table = studioTable(salon.table);
    studio.table = table;
    makeHolder();
    // A page that already shows this collection is kept; otherwise the next line waits for the new
    // one.
    if (studio.collection !== table.studio.collection) load(table.studio.collection);
    if (!studio.isLoaded) await studio.loading?.result;
    if (!isFree() || !studio.isLoaded) return;
    const playerIds = expectedRoster();
    studio.roster = playerIds;
    const configuration = studioConfiguration({
      salon,
      table,
      mode: 'game',
      playerIds,
      seatCount: playerIds.length,
      reduceMotion: !wantsMotion(),
      graphics: state.settings.graphics as StudioConfiguration['graphics'],
    });
    await show({ ...configuration, universe: false }, preparation);
    // Skipped once a screen has the frame, since that screen tells the page itself whether it is
    // active.
    if (isFree()) message('active', { value: false });
  } catch {}
}
