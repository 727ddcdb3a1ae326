import { VOICE_PROTOCOL } from '../../../shared/conversation';
import type { VoiceList, VoicePresence } from '../../../shared/protocol/talk';
import { api } from '../../core/api';
import { acceptParticipants } from '../../core/held-room';
import { pageId } from '../../core/page-id';
import { hearOfRoom } from '../../core/room-record';
import { currentIdentity } from '../../core/server';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';
import { policy, talk } from '../talk/state';
import { showConversation } from '../talk/view';
import { closeMicrophone } from './capture';
import { repairBudget, syncPeers } from './connect';
import { forgetRetired, removeAllPeers } from './peers';
import { forgetSignals, takeEarlySignals } from './signals';
import { canListenNow, participants, voice } from './state';

const RETRY_PAUSE = 3000;

let request: Promise<void> | undefined;
/** Presence is told in the order in which it was; whoever comes back waits until the room knows that they left. */
let reports: Promise<unknown> = Promise.resolve();
let farewell: Promise<unknown> = Promise.resolve();
let retryTimer: ReturnType<typeof setTimeout> | undefined;
let retryAt = 0;

type Listener = () => void;
const listeners = { joined: [] as Listener[], left: [] as Listener[] };

/** The monitors run from the one moment to the other. */
export const onVoice = (moment: keyof typeof listeners, listener: Listener): void =>
  void listeners[moment].push(listener);

/** Each voice has one place: the page that has opened it last, here or on another device. */
const isElsewhere = () => participants().some(({ id, page }) => id === currentIdentity() && page !== pageId);

const tell = (code: string, presence: VoicePresence) =>
  api(`/v1/rooms/${code}/voice/presence`, 'POST', presence);
const tellJoined = (code: string, muted: boolean) =>
  tell(code, { joined: true, page: pageId, protocol: VOICE_PROTOCOL, muted });
const tellLeft = (code: string) => tell(code, { joined: false, page: pageId }).catch(() => {});

const isSameVisit = () => unchanged(() => [talk.code, voice.liveEpoch]);

const mayJoin = () => policy().live && canListenNow() && state.online.connection === 'connected';

/** Who may listen does: the player hears the others without having to ask for it, and is not heard. */
export function joinByItself(): void {
  if (voice.isJoined || voice.isJoining || !mayJoin() || isElsewhere() || Date.now() < retryAt) return;
  ensureListening().catch(() => {});
}

/** Resolves when this device takes part in the room's live voice, or no longer has to. */
export async function ensureListening(): Promise<void> {
  if (voice.isJoined) return;
  if (!request) {
    if (!talk.code || !policy().live) throw new Error('L’hôte a désactivé le vocal direct.');
    if (!('RTCPeerConnection' in window)) {
      throw new Error('Le vocal direct n’est pas disponible sur cet appareil.');
    }
    request = join();
  }
  await request;
}

async function join(): Promise<void> {
  const { code } = talk;
  const counts = isSameVisit();
  voice.isJoining = true;
  voice.error = '';
  clearTimeout(retryTimer);
  showConversation();
  try {
    await farewell;
    const reply = await tellJoined(code, !voice.microphone);
    if (counts() && canListenNow()) enter(reply);
    // A newer visit to the same room is the one that the room has to go by.
    else if (counts() || talk.code !== code || !(request || voice.isJoined)) takeBack(code);
  } catch (error) {
    if (counts()) tryLater(error as Error, counts);
    throw error;
  } finally {
    if (counts()) {
      request = undefined;
      voice.isJoining = false;
      showConversation();
    }
  }
}

function enter(list: VoiceList): void {
  voice.isJoined = true;
  if (!voice.microphone) voice.isMuted = true;
  for (const listener of listeners.joined) listener();
  hearOfRoom({ type: 'voice-presence', ...list });
  followVoices();
  takeEarlySignals();
}

/** The room has let somebody in who is gone; nobody must wait for that voice. */
function takeBack(code: string): void {
  farewell = tellLeft(code);
}

function tryLater(error: Error, counts: () => boolean): void {
  voice.error = error.message;
  retryAt = Date.now() + RETRY_PAUSE;
  forgetSignals();
  retryTimer = setTimeout(() => {
    if (counts() && mayJoin()) ensureListening().catch(() => {});
  }, RETRY_PAUSE);
}

/** Tells the room how the microphone stands, once it knows everything told before. */
export function reportMicrophone(muted: boolean): Promise<unknown> {
  const { code } = talk;
  const counts = isSameVisit();
  const report = reports.then(() => (voice.isJoined && counts() ? tellJoined(code, muted) : undefined));
  reports = report.catch(() => {});
  return report;
}

/** What ends with every visit, whether the player goes or the connection is lost. */
function endVisit(): void {
  voice.liveEpoch++;
  request = undefined;
  voice.isJoining = false;
  voice.isJoined = false;
  forgetSignals();
  repairBudget.clear();
  clearTimeout(retryTimer);
  for (const listener of listeners.left) listener();
  removeAllPeers();
}

function endWithMicrophone(): void {
  endVisit();
  forgetRetired();
  voice.microphoneEpoch++;
  voice.isMuted = true;
  closeMicrophone(voice.microphone);
  voice.microphone = undefined;
}

/** The room has said who takes part. A page whose line was lost may learn only now that the voice is elsewhere. */
export function followVoices(): void {
  const hasVoice = voice.isJoined || (voice.microphone !== undefined && !voice.isJoining);
  if (!hasVoice || !isElsewhere()) {
    syncPeers();
    return;
  }
  endWithMicrophone();
  voice.error = 'Le vocal continue dans un autre onglet ou appareil.';
  showConversation();
}

/** Leaves at once; resolves when the room has heard of it too. */
export async function leaveLive(): Promise<void> {
  const { code } = talk;
  const wasJoined = voice.isJoined;
  endWithMicrophone();
  const { room } = state.online;
  const listed = room?.voice?.participants;
  if (listed) {
    acceptParticipants(
      room,
      listed.filter(({ id }) => id !== currentIdentity()),
    );
  }
  showConversation();
  if (wasJoined && code) {
    farewell = reports.then(() => tellLeft(code));
  }
  await farewell;
}

/** The room's stream is lost. The microphone stays as it is: the player comes back with it. */
export function suspendVoiceNetwork(): void {
  if (!talk.code) return;
  endVisit();
  retryAt = 0;
  voice.error = 'Reconnexion vocale…';
  showConversation();
}
