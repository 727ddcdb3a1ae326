import type { MatchmakingTicket } from '../../../shared/protocol/discovery';
import { isSignedIn, isWelcome } from '../../core/account-session';
import { registerFields, registerForms } from '../../core/actions';
import { api, apiOnce } from '../../core/api';
import { emit, on } from '../../core/events';
import { hub } from '../../core/hub';
import { onOwnerChange, sameOwner } from '../../core/owner';
import { change } from '../../core/persist';
import { roomMessage } from '../../core/room-message';
import { createScopedRefresh } from '../../core/scoped-refresh';
import { currentIdentity } from '../../core/server';
import { session } from '../../core/session';
import { state } from '../../core/state';
import { resting } from '../../kit/resting';
import { hasEnded } from '../room/gone';
import { forsakeRoom } from '../room/session';
import { takePlace } from '../room/take-place';
import { redrawSearchTable } from './search-view';
import { discoveryPayload, type Values, valuesOf } from './wishes';

const NO_ACCOUNT = 'Connectez-vous à votre compte pour jouer avec des adversaires ou publier un salon.';
const ENDED = 'Votre recherche a expiré ou a été arrêtée. Vous pouvez la relancer.';

const refresh = createScopedRefresh(() => state.page.route === 'online');

/** The room that the shell has been asked to enter, so that a ticket asks only once however often it is read. */
let joining = '';
/** Rises with each wish of the player: an answer to an earlier question no longer tells how things are. */
let wish = 0;
let isAsking = false;
let hasFailedToAsk = false;

function enterRoom(code: string): void {
  joining = code;
  emit('korvane-discovery-join', code);
}

function accept(ticket: MatchmakingTicket, isAnswer = false): void {
  const before = state.discovery.searchTicket;
  const said = state.discovery.searchError;
  const hasEnded = before?.status === 'searching' && ticket.status === 'idle' && !isAnswer;
  state.discovery.searchTicket = ticket;
  if (hasEnded) state.discovery.searchError = ENDED;
  else if (isAnswer || hasFailedToAsk) state.discovery.searchError = '';
  hasFailedToAsk = false;
  const { roomCode } = ticket;
  if (roomCode && !state.online.room) {
    const { departedRoom } = state;
    // The player has left it without a connection, and the server is about to hear of that.
    const isLeaving = departedRoom?.pending && departedRoom.code === roomCode;
    if (joining !== roomCode && !isLeaving) enterRoom(roomCode);
    return;
  }
  const hasChanged =
    JSON.stringify(ticket) !== JSON.stringify(before) || said !== state.discovery.searchError;
  if (hasChanged && !isAnswer) refresh();
}

/** Asks the server how the player's search stands. */
export async function updateSearch(): Promise<void> {
  if (isAsking || !isWelcome()) return;
  isAsking = true;
  const isSame = sameOwner();
  const mine = wish;
  try {
    const ticket = await api('/v1/matchmaking');
    if (isSame() && mine === wish) accept(ticket);
  } catch (error) {
    if (isSame() && mine === wish) {
      hasFailedToAsk = true;
      state.discovery.searchError = (error as Error).message;
      refresh();
    }
  } finally {
    isAsking = false;
    if (!isSame()) setTimeout(updateSearch);
  }
}

/** Asks for something that only the signed-in player may want; nothing comes back once the player has changed. */
async function ask<Reply>(question: () => Promise<Reply>): Promise<Reply | undefined> {
  if (!isSignedIn()) throw new Error(NO_ACCOUNT);
  const isSame = sameOwner();
  await session();
  if (!isSame()) return undefined;
  const reply = await question();
  return isSame() ? reply : undefined;
}

/** The player leaves the people in `replacedRoom` for others, or stays with them if the server refuses. */
const search = (wishes: object, replacedRoom?: string): Promise<void> =>
  takePlace(async (word) => {
    wish++;
    const ticket = await ask(() => api('/v1/matchmaking', 'POST', { ...wishes, replacedRoom, ...word }));
    wish++;
    if (!ticket) return;
    if (replacedRoom && state.online.room?.code === replacedRoom) forsakeRoom();
    accept(ticket, true);
  });

const keepWishes = (values: Values) => change((shared) => (shared.matchmakingPreferences = values));
const keepDraft = (values: Values) => change((shared) => (shared.publicRoomDraft = values));

function searchFor(values: Values): Promise<void> {
  keepWishes(values);
  return search(discoveryPayload(values));
}

async function publish(values: Values): Promise<void> {
  keepDraft(values);
  await takePlace(async (word) => {
    const input = { ...discoveryPayload(values), ...word };
    const room = await ask(() => apiOnce('/v1/public-rooms', input, hasEnded));
    if (room) enterRoom(room.code);
  });
}

/** The button of the form turns while the server answers; then a refusal beneath it or the searching table is seen. */
function send(form: HTMLFormElement, task: () => Promise<void>, say: (text: string) => void) {
  const submit = form.querySelector<HTMLButtonElement>('[type="submit"]')!;
  return resting(submit, async () => {
    submit.setAttribute('aria-busy', 'true');
    say('');
    try {
      await task();
    } catch (error) {
      say((error as Error).message);
    }
    hub.render();
    const answer = document.querySelector(`.searching, #${form.id} [role="status"]:not([hidden])`);
    answer?.scrollIntoView({ block: 'nearest' });
  });
}

registerForms({
  '#matchmaking-form': (form) =>
    send(
      form,
      () => searchFor(valuesOf(form)),
      (text) => {
        state.discovery.searchError = text;
      },
    ),
  '#public-room-form': (form) =>
    send(
      form,
      () => publish(valuesOf(form)),
      (text) => {
        state.discovery.publicRoomNotice = text;
      },
    ),
});

/** What is typed survives whatever draws the page anew. */
registerFields({
  wish: {
    input: (form, field) => {
      const values = valuesOf(field.form!);
      if (form === 'public') {
        keepDraft(values);
        return;
      }
      keepWishes(values);
      if (field.name === 'players') redrawSearchTable();
    },
  },
});

async function cancel(): Promise<void> {
  wish++;
  const ticket = await ask(() => api('/v1/matchmaking/cancel', 'POST', {}));
  wish++;
  if (ticket) accept(ticket, true);
  hub.render();
}

async function confirmReady(): Promise<void> {
  const { ready, revision } = state.online.room!.discovery!;
  await roomMessage({ type: 'ready', ready: !ready.includes(currentIdentity()), revision });
  hub.render();
}

/** Leaves these people for a search that wants the same game. What the player has chosen in the form stays. */
async function searchAnother(): Promise<void> {
  const { discovery, rules: customRules, deckCount, code } = state.online.room!;
  const { capacity: players, language, voice } = discovery!;
  // The packs on the table may be the host's.
  const decks = Math.min(deckCount, state.ownedDecks);
  await search({ players, rules: 'custom', customRules, decks, language, voice }, code);
  hub.render();
}

export const SEARCH_ACTIONS = { cancel, ready: confirmReady, another: searchAnother };

on('korvane-discovery-error', (sentence) => {
  joining = '';
  state.discovery.searchError = sentence;
  hub.render();
});
onOwnerChange(() => {
  joining = '';
  wish++;
  state.discovery.searchTicket = undefined;
  state.discovery.searchError = '';
  state.discovery.publicRoomNotice = '';
  state.discovery.discoveryChecked = false;
});
on('korvane-discovery-left', () => {
  joining = '';
  wish++;
  state.discovery.searchTicket = { status: 'idle' };
});
