import type { DirectoryPage, DirectoryRow } from '../../../shared/protocol/discovery';
import { isWelcome } from '../../core/account-session';
import { registerFields } from '../../core/actions';
import { api } from '../../core/api';
import { on } from '../../core/events';
import { sameOwner } from '../../core/owner';
import { createScopedRefresh } from '../../core/scoped-refresh';
import { session } from '../../core/session';
import { state } from '../../core/state';
import { redrawRooms } from './rooms-view';
import { valuesOf } from './wishes';

/** A pause in the typing that is long enough to ask. */
const PAUSE = 350;

export const showsDirectory = () =>
  state.page.route === 'online' && !state.online.room && state.discovery.communityTab === 'public';

const refresh = createScopedRefresh(showsDirectory);

/** How many pages the player has asked for. Each time all of them are read anew, or the list would shrink again. */
let pages = 1;
/** Rises when what the list is about changes, so that a list on its way is worth nothing any more. */
let generation = 0;

/** Each room once: where it first stood, as it was told last. */
function merged(rows: DirectoryRow[]): DirectoryRow[] {
  const rooms = new Map<string, DirectoryRow>();
  for (const row of rows) rooms.set(row.roomId, row);
  return [...rooms.values()];
}

const shown = () =>
  JSON.stringify([
    state.discovery.publicRooms,
    state.discovery.publicNextCursor,
    state.discovery.publicLoaded,
    state.discovery.publicError,
  ]);

async function readPages(): Promise<DirectoryPage> {
  const query = new URLSearchParams(state.discovery.publicFilters);
  const rooms: DirectoryRow[] = [];
  for (let page = 1; ; page++) {
    const reply = await api(`/v1/room-directory?${query}`);
    rooms.push(...reply.rooms);
    if (page >= pages || !reply.nextCursor) return { rooms: merged(rooms), nextCursor: reply.nextCursor };
    query.set('cursor', reply.nextCursor);
  }
}

/** Reads the directory anew, with one more page when the player wants to see more. */
export async function updatePublicRooms(more = false): Promise<void> {
  if (!isWelcome()) return;
  if (more) pages++;
  if (state.discovery.publicLoading) {
    // The list on its way is a page short of what the player has just asked for.
    if (more) generation++;
    return;
  }
  const isSame = sameOwner();
  const mine = generation;
  const before = shown();
  state.discovery.publicLoading = true;
  try {
    await session();
    const { rooms, nextCursor } = await readPages();
    if (isSame() && mine === generation) {
      state.discovery.publicRooms = rooms;
      state.discovery.publicNextCursor = nextCursor;
      state.discovery.publicLoaded = true;
      state.discovery.publicError = '';
    }
  } catch (error) {
    if (isSame()) state.discovery.publicError = (error as Error).message;
  }
  state.discovery.publicLoading = false;
  // Whoever is typing sees the rooms change at once, and keeps the field.
  if (isSame() && before !== shown() && !refresh()) redrawRooms();
  if (mine !== generation) void updatePublicRooms();
}

function startAnew(): void {
  generation++;
  pages = 1;
}

let pause: ReturnType<typeof setTimeout> | undefined;

registerFields({
  publicFilter: {
    input: (_, field) => {
      state.discovery.publicFilters = valuesOf(field.form!);
      startAnew();
      clearTimeout(pause);
      pause = setTimeout(updatePublicRooms, PAUSE);
    },
  },
});

on('korvane-account-changed', () => {
  startAnew();
  state.discovery.publicRooms = undefined;
  state.discovery.publicNextCursor = undefined;
  state.discovery.publicLoaded = false;
});
on('korvane-discovery-left', () => {
  state.discovery.publicLoaded = false;
});
