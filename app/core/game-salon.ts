import type { RoomDecor } from '../../shared/protocol/room';
import type { Salon } from '../../shared/salon';
import { ownSalon } from './rights';
import { currentSession, serverUrl } from './server';
import { type State, state } from './state';

/** A salon on show; empty while the one of the table has not arrived. */
export type ShownSalon = Readonly<Partial<Salon>>;

type Selection = Pick<RoomDecor['selected'], 'ownerId' | 'revision' | 'salon'>;

const filled = (text: unknown) => typeof text === 'string' && text !== '';

/** The salon that the room chose, once all of it is there. */
export function selectedSalonSnapshot({ online: { room } }: Pick<State, 'online'>): Selection | undefined {
  const selected = room?.decor?.selected;
  const complete = filled(selected?.ownerId) && filled(selected?.revision) && filled(selected?.salon?.table);
  return complete ? selected : undefined;
}

function freeze<T>(value: T): T {
  if (typeof value === 'object' && value !== null) Object.values(Object.freeze(value)).forEach(freeze);
  return value;
}

/** The table shows one unchanging salon for each choice of the room, whatever its owner changes at home. */
export function createGameSalonReader(): (from: State) => Salon | undefined {
  let held: { key: string; salon: Salon } | undefined;
  return (from) => {
    if (from.page.mode !== 'online') return ownSalon();
    const selected = selectedSalonSnapshot(from);
    if (!selected) return undefined;
    const { ownerId, revision, salon } = selected;
    const { code, tournamentId } = from.online.room!;
    const key = JSON.stringify([
      serverUrl(),
      currentSession()?.id,
      code,
      tournamentId,
      ownerId,
      revision,
      salon,
    ]);
    if (held?.key !== key) held = { key, salon: freeze(structuredClone(salon)) };
    return held.salon;
  };
}

const readGameSalon = createGameSalonReader();

export const gameSalon = (): Salon | undefined => readGameSalon(state);

export const gameSalonReady = (): boolean => state.page.mode !== 'online' || !!selectedSalonSnapshot(state);

/** The salon that the page shows now. */
export function displaySalon(): ShownSalon {
  if (state.page.route === 'game') return gameSalon() ?? {};
  if (state.page.route === 'visit' && state.online.visitingSalon) return state.online.visitingSalon.salon;
  return state.studio.preview ?? ownSalon();
}
