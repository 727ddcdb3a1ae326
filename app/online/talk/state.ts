import { maySpeak, normalizeConversation } from '../../../shared/conversation';
import { canUseVoice } from '../../../shared/game';
import type { ChatMessage, Conversation } from '../../../shared/protocol/room';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';

/** What the conversation knows beside the room's record; none of it outlives the page. */
export const talk = {
  /** The room whose conversation this is; empty without one. */
  code: '',
  /** Messages that have already been heard or counted. */
  known: new Set<string>(),
  isOpen: false,
  unread: 0,
  /** The text that is being written. */
  draft: '',
  isSending: false,
  isChanging: false,
  /** How far a recorded message is; nothing when there is none. */
  recording: undefined as 'starting' | 'running' | 'ready' | undefined,
  /** When the running one began, and how long the finished one is, in milliseconds. */
  recordingSince: 0,
  recordingLength: 0,
};

/** What the host allows. */
export const roomPolicy = (): Conversation =>
  normalizeConversation(
    state.online.room?.conversation,
    state.online.room?.members.map(({ id }) => id) ?? [],
  );

/** Who only watches the game, or has withdrawn from it, writes; so does everybody whom the server lets do no more. */
export const isTextOnly = (): boolean =>
  state.online.room?.voice?.allowed === false || !canUseVoice(state.online.room?.game, currentIdentity());

/** What the local player can use of that. */
export const policy = (): Conversation =>
  isTextOnly() ? { ...roomPolicy(), live: false, recorded: false } : roomPolicy();

/** Whether the others may hear the local player. */
export const maySpeakNow = (): boolean => maySpeak(policy(), currentIdentity());

export const isHost = (): boolean => state.online.room?.hostId === currentIdentity();

const isShown = ({ kind }: ChatMessage): boolean => kind === 'text' || !isTextOnly();

export const shownMessages = (): ChatMessage[] => state.online.room?.messages?.filter(isShown) ?? [];

/** Shown messages that the player has not met yet. From then on they are known, as all others of the room. */
export function newMessages(): ChatMessage[] {
  const fresh = state.online.room?.messages?.filter(({ id }) => !talk.known.has(id)) ?? [];
  for (const { id } of fresh) talk.known.add(id);
  return fresh.filter(isShown);
}

export const memberName = (id: string): string =>
  state.online.room?.members.find((member) => member.id === id)?.name ?? 'Joueur';

export const panelPart = <E extends HTMLElement>(selector: string): E | null =>
  document.querySelector<E>(`#social-root ${selector}`);
