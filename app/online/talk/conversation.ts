import type { Member, Room } from '../../../shared/protocol/room';
import { registerControls, registerFields, registerForms } from '../../core/actions';
import { sayAloud } from '../../core/aloud';
import { on } from '../../core/events';
import { hub } from '../../core/hub';
import { onDemand } from '../../core/on-demand';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { keepFocusInside } from '../../kit/focus-cycle';
import { voice } from '../voice/state';
import { closeEmojis, isChoosingEmoji, openEmojis, writeEmoji } from './emojis';
import { HOST_COMMANDS } from './host-commands';
import { listenByItself, live } from './live';
import { followLine } from './lost-line';
import { hearMessages, sendMessage } from './messages';
import { isTextOnly, maySpeakNow, newMessages, panelPart, policy, talk } from './state';
import { fitConversation, showConversation } from './view';

const recording = onDemand(() => import('./recording'));
const playing = onDemand(() => import('./playing'));

const FAILURE_SHOWN = 4200;

/** Binds the conversation to the room that the player is in now; called with every drawing of the page. */
export function syncSocial(room?: Room): void {
  const code = (state.page.mode === 'online' && room?.code) || '';
  const isNew = code !== talk.code;
  if (isNew) {
    stopCommunications();
    playing.now()?.forgetAudio();
    talk.code = code;
    talk.known.clear();
    newMessages();
    document.getElementById('social-root')?.replaceChildren();
    if (!code) talk.isOpen = false;
  }
  if (code) {
    hearMessages();
    tellMembers(room!.members, isNew);
    followPolicy();
    live.now()?.followVoices();
  }
  showConversation();
  listenByItself();
  followLine();
}

let present: readonly Member[] = [];

/** Places at the table fill and empty before everybody's eyes. */
function tellMembers(members: readonly Member[], isNew: boolean): void {
  const missingIn = (others: readonly Member[]) => (one: Member) => !others.some(({ id }) => id === one.id);
  const isOther = ({ id }: Member) => id !== currentIdentity();
  if (!isNew) {
    for (const { name } of members.filter(missingIn(present)).filter(isOther))
      sayAloud(`${name} a rejoint le salon.`);
    for (const { name } of present.filter(missingIn(members)).filter(isOther))
      sayAloud(`${name} a quitté le salon.`);
  }
  present = members;
}

let followed = '';

/** What the host closes, or the game takes from a player, ends at once on this device too. */
function followPolicy(): void {
  const rules = policy();
  const current = JSON.stringify([talk.code, rules, isTextOnly()]);
  if (current === followed) return;
  followed = current;
  if (isTextOnly()) {
    voice.mediaEpoch++;
    recording.now()?.cancelRecording();
    playing.now()?.forgetAudio();
  }
  const voices = live.now();
  if (!maySpeakNow()) void voices?.muteMicrophone();
  if (!rules.live) void voices?.leaveLive();
  if (!rules.recorded) void recording.now()?.stopRecording();
  voices?.applyLevels();
}

export const isSocialOpen = (): boolean => talk.isOpen;

export function openSocial(): void {
  if (!talk.code) {
    toast('Rejoignez un salon entre amis pour discuter.');
    return;
  }
  // It is opened from dialogs too, and they would lie over it.
  if (hub.dialogKind()) hub.closeModal();
  talk.isOpen = true;
  talk.unread = 0;
  showConversation();
  panelPart('.social-panel')!.focus({ preventScroll: true });
  live.now()?.resumePlayback();
  listenByItself();
}

export function closeSocial(): void {
  if (!talk.isOpen) return;
  closeEmojis();
  voice.mediaEpoch++;
  if (talk.recording !== 'ready') recording.now()?.cancelRecording();
  talk.isOpen = false;
  showConversation();
  const opener = '[data-action="chat"], #voice-dock [data-social="open"]';
  document.querySelector<HTMLElement>(opener)?.focus();
}

export function stopCommunications(): void {
  voice.mediaEpoch++;
  recording.now()?.cancelRecording();
  void live.now()?.leaveLive();
  for (const audio of document.querySelectorAll<HTMLAudioElement>('.social-panel audio')) audio.pause();
}

export const resumeCommunications = (): void => live.now()?.resumeVoice();

addEventListener('pagehide', ({ persisted }) => {
  if (!persisted) stopCommunications();
});
window.kvMuteMicrophone = () => {
  // A microphone that is only being opened must not open after this.
  voice.mediaEpoch++;
  recording.now()?.cancelRecording();
  void live.now()?.muteMicrophone();
};

on('korvane-social', (message) => {
  if (!talk.code || !state.online.room) return;
  if (message.type === 'conversation-policy') followPolicy();
  else if (message.type === 'chat') hearMessages();
  else if (message.type === 'voice-presence') {
    live.now()?.followVoices();
    listenByItself();
  } else return;
  showConversation();
});

function toggleOptions(control: HTMLElement): void {
  const options = panelPart('#conversation-options')!;
  options.hidden = !options.hidden;
  control.ariaExpanded = String(!options.hidden);
}

type Run = (control: HTMLElement) => unknown;

const COMMANDS: Record<string, Run> = {
  open: openSocial,
  close: closeSocial,
  options: toggleOptions,
  emojis: () => (isChoosingEmoji() ? closeEmojis(true) : openEmojis()),
  'close-emojis': () => closeEmojis(true),
  'insert-emoji': ({ dataset }) => writeEmoji(dataset.emoji!),
  record: async () => (await recording.load()).startRecording(),
  'cancel-recording': () => recording.now()?.cancelRecording(),
  'preview-recording': () => recording.now()?.previewRecording(),
  'play-message': async (control) => (await playing.load()).playMessage(control as HTMLButtonElement),
  'mute-live': async () => (await live.load()).toggleMicrophone(),
  'toggle-listening': async () => (await live.load()).toggleListening(),
  'resume-audio': () => live.now()?.resumePlayback(true),
  ...HOST_COMMANDS,
};

/** What has failed stands in the status line for as long as the message of the page that tells it. */
function showFailure({ message }: Error): void {
  if (voice.error === message) return;
  voice.error = message;
  showConversation();
  setTimeout(() => {
    if (voice.error === message) voice.error = '';
    showConversation();
  }, FAILURE_SHOWN);
}

registerControls({
  social: async (command, control) => {
    try {
      await COMMANDS[command]?.(control);
    } catch (error) {
      const isSentence = !(error instanceof TypeError || error instanceof DOMException);
      const failure = isSentence ? (error as Error) : new Error('La conversation est indisponible.');
      showFailure(failure);
      throw failure;
    }
  },
});
registerForms({
  '.conversation-composer': async () => {
    if (talk.isSending || talk.recording === 'starting') return;
    if (talk.recording) await (await recording.load()).sendRecording();
    else await sendMessage();
  },
});
registerFields({
  draft: {
    input(_, { value }) {
      talk.draft = value;
    },
  },
});

// The reaction appears at the table, behind the panel.
document.addEventListener('click', ({ target }) => {
  if (talk.isOpen && (target as Element).closest('#social-root [data-reaction]')) closeSocial();
});

// A tap on the send button leaves the focus in the field, and with it the keyboard of a phone on the screen.
document.addEventListener('pointerdown', (event) => {
  if ((event.target as Element).closest('.conversation-composer [type="submit"]')) event.preventDefault();
});

/**
 * A message at the table is one line long; for another one the key is held with Shift. The keyboard on a touch screen
 * has no such key: there the line breaks, and the button sends.
 */
function sendByKey(event: KeyboardEvent): void {
  const { target, shiftKey, isComposing } = event;
  if (
    shiftKey ||
    isComposing ||
    matchMedia('(pointer: coarse)').matches ||
    !(target instanceof HTMLTextAreaElement)
  )
    return;
  event.preventDefault();
  panelPart<HTMLButtonElement>('.conversation-composer [type="submit"]')!.click();
}

document.addEventListener(
  'keydown',
  (event) => {
    // A dialog that lies over the conversation has the keys.
    if (!talk.isOpen || hub.dialogKind()) return;
    if (event.key === 'Enter') sendByKey(event);
    if (event.key === 'Tab') keepFocusInside(panelPart('.social-panel')!, event);
    if (event.key !== 'Escape') return;
    event.stopImmediatePropagation();
    event.preventDefault();
    if (isChoosingEmoji()) closeEmojis(true);
    else closeSocial();
  },
  true,
);

window.visualViewport?.addEventListener('resize', fitConversation);
window.visualViewport?.addEventListener('scroll', fitConversation);
window.addEventListener('resize', fitConversation);
