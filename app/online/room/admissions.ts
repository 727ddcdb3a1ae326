import { isActivePlayer } from '../../../shared/game';
import type { OwnRequests } from '../../../shared/protocol/discovery';
import type { PathOf } from '../../../shared/protocol/replies';
import type { AdmissionMode, Room } from '../../../shared/protocol/room';
import { isSignedIn } from '../../core/account-session';
import { registerControls, registerFields } from '../../core/actions';
import { api, apiOnce } from '../../core/api';
import { emit, on } from '../../core/events';
import { gameView } from '../../core/game-view';
import { holdPageWhile } from '../../core/hold-page';
import { hub } from '../../core/hub';
import { onOwnerChange } from '../../core/owner';
import { installRoom } from '../../core/room-record';
import { createScopedRefresh } from '../../core/scoped-refresh';
import { currentIdentity, currentSession } from '../../core/server';
import { session } from '../../core/session';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';
import { clockOffset } from '../../core/table-clock';
import { toast } from '../../core/toast';
import { resting } from '../../kit/resting';
import { isActive, policyOf, standing } from './admissions-view';
import { takePlace } from './take-place';

const INTERVAL = 3000;

/** Whoever has asked for a place is called from any page, for as long as something can come of it. */
const openRequest = () => state.discovery.admissions?.requests.find(isActive);
holdPageWhile(() => {
  const request = openRequest();
  return !!request && request.expiresAt + clockOffset(state.discovery.admissions!) > Date.now();
});

const refresh = createScopedRefresh(() => !state.online.room);

/** A renewed session counts as another one: what was asked under the old one is asked again. */
const sameSession = () =>
  unchanged(() => {
    const { id, token } = currentSession() ?? {};
    return [state.server, id, token];
  });

let isAsking = false;
/** Rises with each change that the player makes: a list asked for before it is out of date. */
let generation = 0;

function show(admissions: OwnRequests): void {
  const [latest] = admissions.requests;
  const known = state.discovery.admissions?.requests[0];
  if (JSON.stringify(latest) === JSON.stringify(known)) return;
  state.discovery.admissions = admissions;
  // The online page says it itself, and neither what the player has done nor what was read before is news.
  const isNews = latest && !['pending', 'cancelled'].includes(latest.state) && !admissions.isTold;
  if (isNews && state.page.route !== 'online') toast(standing(latest));
  refresh();
}

/** Asks what has become of the player's requests. */
export async function updateAdmissionRequests(): Promise<void> {
  if (isAsking || state.online.room || !isSignedIn()) return;
  isAsking = true;
  const isSame = sameSession();
  const mine = generation;
  try {
    const admissions = await api('/v1/room-admissions');
    if (isSame() && mine === generation) show(admissions);
  } catch {
    // The next question comes in three seconds.
  } finally {
    isAsking = false;
  }
}

const post = <Path extends PathOf<'POST'>>(path: Path, body: object = {}) => api(path, 'POST', body);

function enterRoom({ code }: Room): void {
  state.discovery.admissions = undefined;
  emit('korvane-discovery-join', code);
}

/** Sends what the player wants and gives the answer on, unless it comes to somebody else by then. */
async function ask<Reply>(request: () => Promise<Reply>, take: (reply: Reply) => unknown): Promise<void> {
  const isSame = sameSession();
  await session();
  if (!isSame()) return;
  generation++;
  try {
    const reply = await request();
    generation++;
    if (isSame()) await take(reply);
  } catch (error) {
    if (!isSame()) return;
    void updateAdmissionRequests();
    throw error;
  }
}

/** Changes the host's room; the answer counts only for the room that was asked. */
function askRoom(request: (room: Room) => Promise<Room>): Promise<void> {
  const room = state.online.room!;
  return ask(
    () => request(room),
    (latest) => {
      if (state.online.room?.code !== room.code) return;
      installRoom(latest);
      hub.render();
    },
  );
}

const changePolicy = (room: Room, mode: AdmissionMode, open: boolean) =>
  post(`/v1/rooms/${room.code}/admission-policy`, { mode, open });

const DIRECTORY: Record<string, (roomId: string) => Promise<void>> = {
  request: (roomId) =>
    ask(
      () => post(`/v1/room-directory/${roomId}/requests`),
      ({ request, serverTime }) => {
        show({ requests: [request], serverTime });
        toast('Demande envoyée à l’hôte.');
      },
    ),
  join: (roomId) =>
    takePlace((word) => ask(() => post(`/v1/room-directory/${roomId}/join`, word), enterRoom)),
};

const respond = (id: string, action: string) =>
  askRoom(async ({ code }) => {
    await apiOnce(`/v1/room-admissions/${id}/respond`, { action });
    return api(`/v1/rooms/${code}/presence`);
  });

const ADMISSION: Record<string, (id: string) => Promise<void>> = {
  async join(id) {
    // Nobody is taken from their cards: the online page, to which the table leads only after a question, asks again.
    if (isActivePlayer(gameView(), currentIdentity())) hub.navigate('online');
    else await takePlace((word) => ask(() => apiOnce(`/v1/room-admissions/${id}/join`, word), enterRoom));
  },
  cancel: (id) => ask(() => post(`/v1/room-admissions/${id}/cancel`), show),
  accept: (id) => respond(id, 'accept'),
  decline: (id) => respond(id, 'decline'),
  toggle: () =>
    askRoom((room) => {
      const { mode, open } = policyOf(room);
      return changePolicy(room, mode, !open);
    }),
};

registerControls({
  directoryRoom: (roomId, control) =>
    resting(control, () => DIRECTORY[control.dataset.directoryAction!]!(roomId)),
  admissionAction: (action, control) =>
    resting(control, () => ADMISSION[action]!(control.dataset.requestId ?? '')),
});

registerFields({
  async admissionMode(_, field) {
    const { mode } = policyOf(state.online.room!);
    field.disabled = true;
    try {
      // Whoever changes how people come in wants them to come in.
      await askRoom((room) => changePolicy(room, field.value as AdmissionMode, true));
    } catch (error) {
      field.value = mode;
      toast((error as Error).message, 'error');
    } finally {
      field.disabled = false;
    }
  },
});

const announced = new Set<string>();

/** The host may be looking at another part of the room, and the one who asks waits two minutes only. */
function announceRequests(): void {
  for (const { id, user, state: standing } of state.online.room?.admission?.requests ?? []) {
    if (standing === 'pending' && !announced.has(id))
      toast(`${user.name} demande une place dans votre salon.`);
    announced.add(id);
  }
}

function update(): void {
  if ((state.page.route === 'online' || openRequest()) && !document.hidden) void updateAdmissionRequests();
}
setInterval(update, INTERVAL);
setInterval(() => {
  if (!document.hidden) announceRequests();
}, 1000);
document.addEventListener('visibilitychange', update);
on('korvane-discovery-left', update);
onOwnerChange(() => {
  generation++;
  state.discovery.admissions = undefined;
});
