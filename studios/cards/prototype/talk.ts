/*
 * Runs the chat, the reactions, the microphone and speaker switches, the voice-note recorder and
 * the host's permissions on the prototype page. Handlers attached by wireTalk change appState and
 * then redraw the affected controls, while text and voice notes both end in post, which appends a
 * message and redraws the list. The host's switches only set flags in voice, and each action
 * checks its flag at the moment it is used. Nothing here captures audio: microphone and recorder
 * consist of flags, a one-second timer and labels.
 */
import { html } from '../../../shared/markup';
import { byId, onClick, onSubmit, onSwitch, setPimloSpeech, show, write } from './page';
import { redraw } from './redraw';
import { playSynthSound } from './sound';
import { appState, audioSettings, type ChatMessage } from './state';

/**
 * Taken once at import, so voice must be changed in place. Assigning a new object to
 * appState.voice would leave this module working on the old one.
 */
const { voice } = appState;

/**
 * Limits the drawing, not the storage: of 75 messages the last 60 are drawn, while the badge
 * counts all 75.
 */
const SHOWN_MESSAGES = 60;
let drawnMessages = 0;
/** Under whatever name the player wrote them. */
const own = new Set<ChatMessage>();

export function renderChat(): void {
  const { chatMessages } = appState;
  redraw(
    'chatMessagesList',
    html`${chatMessages.slice(-SHOWN_MESSAGES).map(
      ({ author, time, text, type }) => html`<li class="${type}">
        <b>${author}</b> <small>${time} • ✓ Envoyé</small>
        <p>${text}</p>
      </li>`,
    )}`,
  );
  // Whoever reads further up is left alone until somebody writes.
  if (chatMessages.length !== drawnMessages) byId('chatMessagesList').scrollTop = 1e6;
  // Remembers the full length rather than the drawn one. Past 60 messages the drawn number stays
  // at 60 and could no longer show that something new had arrived.
  drawnMessages = chatMessages.length;
  write('chatCountBadge', `${chatMessages.length} / 60 messages • 0.2 / 16 Mo`);
}

function post(text: string, type: ChatMessage['type']): void {
  const message: ChatMessage = { author: appState.profile.pseudo, time: '05:05', text, type };
  // Remembered by object identity, so the very object that goes into chatMessages must be added
  // here. A copy would not be recognised by forgetTalk.
  own.add(message);
  appState.chatMessages.push(message);
  renderChat();
}

/** The player's own messages and reactions go with the account; what the others have said stays. */
export function forgetTalk(): void {
  // The label is matched by the current name, so this has to run before the profile gets another
  // one. The messages do not depend on the name.
  const { pseudo } = appState.profile;
  // Puts a new array in place of the old one, which is why renderChat reads chatMessages afresh at
  // each call.
  appState.chatMessages = appState.chatMessages.filter((message) => !own.has(message));
  own.clear();
  const label = byId('reactionCooldownLabel');
  if (label.textContent?.startsWith(`${pseudo} :`)) label.textContent = '';
  renderChat();
}

function sendText(): void {
  // Checked before the field is read, so a refused text stays in the field and can be sent later.
  if (!voice.hostAllowText) {
    setPimloSpeech(
      'L’hôte a désactivé l’envoi de nouveaux messages écrits (l’historique reçu reste consultable).',
    );
    return;
  }
  const field = byId<HTMLInputElement>('chatInputText');
  const text = field.value.trim();
  // Text of nothing but spaces is dropped without a message, and the field keeps it.
  if (!text) return;
  field.value = '';
  post(text, 'text');
}

/**
 * Both times are in milliseconds. A pill outlives the pause, so quick reactions can overlap: those
 * at 0, 900 and 1800 are all still afloat at 2000.
 */
const REACTION_PAUSE = 900;
const FLOATING = 2200;
let lastReactionTime = 0;

function react(emoji: string, label: string): void {
  if (!voice.hostAllowReactions) {
    setPimloSpeech('L’hôte a temporairement désactivé les réactions dans ce salon.');
    return;
  }
  const now = Date.now();
  // Refused clicks do not move lastReactionTime, so the pause runs from the last accepted one:
  // after a reaction at 0, a click at 899 is refused and one at 900 passes, however many came
  // between.
  if (now - lastReactionTime < REACTION_PAUSE) {
    write('reactionCooldownLabel', '⏳ Anti-spam : patiente 1s');
    return;
  }
  lastReactionTime = now;
  playSynthSound('reaction');
  const { pseudo } = appState.profile;
  write('reactionCooldownLabel', `${pseudo} : ${emoji} ${label}`);
  if (!audioSettings.reduceAnim) float(emoji, `${pseudo} (${label})`);
}

function float(emoji: string, caption: string): void {
  const pill = document.createElement('div');
  pill.className = 'floating-reaction';
  pill.innerHTML = html`<span>${emoji}</span><b>${caption}</b>`.toString();
  byId('floatingReactionsContainer').append(pill);
  setTimeout(() => pill.remove(), FLOATING);
}

/**
 * Draws from the flags alone, so whoever changes micOpen, speakerOpen or hostAllMicsLocked has to
 * call it afterwards.
 */
export function updateVoiceButtonsUI(): void {
  const { micOpen, speakerOpen, hostAllMicsLocked } = voice;
  // The lock is shown only while the microphone is closed; an open one is always labelled as open.
  const isLocked = !micOpen && hostAllMicsLocked;
  write('iconMicState', micOpen ? '🎙️' : '🔇');
  write('lblMicState', `Micro : ${micOpen ? 'Ouvert' : isLocked ? 'Bloqué Hôte' : 'Coupé'}`);
  byId('btnToggleMic').classList.toggle('success', micOpen);
  write(
    'voiceChannelBadge',
    micOpen ? 'En direct (Capture active)' : isLocked ? 'Micros verrouillés par l’Hôte' : 'Micro fermé',
  );
  byId('voiceChannelBadge').classList.toggle('good', micOpen);
  write('iconSpeakerState', speakerOpen ? '🔊' : '🔈');
  write('lblSpeakerState', `Écoute : ${speakerOpen ? 'Active' : 'Coupée'}`);
  byId('btnToggleSpeaker').classList.toggle('success', speakerOpen);
  byId('btnToggleSpeaker').classList.toggle('danger', !speakerOpen);
}

function closeMicrophone(): void {
  voice.micOpen = false;
  updateVoiceButtonsUI();
}

function toggleMicrophone(): void {
  // This refuses closing as well as opening. That traps nobody, because toggleLock and the
  // live-voice switch close the microphone themselves.
  if (!voice.hostAllowLiveVoice || voice.hostAllMicsLocked) {
    setPimloSpeech('Le canal vocal direct ou ton micro est actuellement verrouillé par l’hôte.');
    return;
  }
  voice.micOpen = !voice.micOpen;
  updateVoiceButtonsUI();
}

function toggleSpeaker(): void {
  voice.speakerOpen = !voice.speakerOpen;
  setPimloSpeech(
    voice.speakerOpen
      ? 'Écoute locale réactivée.'
      : 'Écoute locale coupée sur ton appareil : cela ne modifie ni ton micro ni ce que les autres participants entendent.',
  );
  updateVoiceButtonsUI();
}

function toggleLock(): void {
  voice.hostAllMicsLocked = !voice.hostAllMicsLocked;
  write(
    'btnHostLockAllMics',
    voice.hostAllMicsLocked
      ? '🔓 Lever le blocage des micros (Sans les activer)'
      : '🔒 Bloquer tous les micros (y compris Hôte)',
  );
  setPimloSpeech(
    voice.hostAllMicsLocked
      ? 'L’hôte a verrouillé tous les microphones (y compris le sien). L’écoute reste disponible.'
      : 'Blocage levé par l’hôte : conformément aux règles de confidentialité, aucun micro n’est activé automatiquement.',
  );
  // Runs in both directions, so lifting the lock never opens a microphone. It also redraws the
  // labels and therefore comes after the flag has changed.
  closeMicrophone();
}

/** In seconds. */
const LONGEST_NOTE = 45;

/** Draws the recorder: ready, at work or with a note that waits to be sent. */
function drawRecorder(text: string): void {
  // An active recording takes precedence over a held clip. The flags must be settled before this
  // is called, as the text is the only thing passed in.
  const { recordingActive, hasRecordedClip } = voice;
  write(
    'btnVoiceRecStartStop',
    recordingActive ? '⏹️ Arrêter' : hasRecordedClip ? '🎙️ Réenregistrer' : '🎙️ Enregistrer',
  );
  byId('voiceRecStatusDot').className =
    `record-dot ${recordingActive ? 'recording' : hasRecordedClip ? 'held' : ''}`;
  write('voiceRecTimerText', text);
}

function showNoteButtons(areShown: boolean): void {
  show(byId('btnVoiceRecPreview'), areShown);
  show(byId('btnVoiceRecCancel'), areShown);
}

/**
 * The one place where the timer is cleared, with the flags changed alongside it. It may be called
 * with no recording running, since recInterval is then null.
 */
function endRecording(hasClip: boolean): void {
  if (voice.recInterval !== null) clearInterval(voice.recInterval);
  voice.recInterval = null;
  voice.recordingActive = false;
  voice.hasRecordedClip = hasClip;
}

function dropNote(text: string): void {
  endRecording(false);
  voice.recordedSeconds = 0;
  showNoteButtons(false);
  drawRecorder(text);
}

function startRecording(): void {
  const tell = () => drawRecorder(`Enregistrement... ${voice.recordedSeconds}s / ${LONGEST_NOTE}s`);
  // The count begins at 1, so 44 ticks lead to 45 and to stopRecording. A second timer cannot
  // start beside the first, because toggleRecording comes here only when recordingActive is false.
  Object.assign(voice, { recordingActive: true, recordedSeconds: 1, hasRecordedClip: false });
  tell();
  voice.recInterval = setInterval(() => {
    voice.recordedSeconds++;
    tell();
    if (voice.recordedSeconds >= LONGEST_NOTE) stopRecording();
  }, 1000);
}

function stopRecording(): void {
  // Keeps recordedSeconds, unlike dropNote, because the label, the preview and sendNote still need
  // the length.
  endRecording(true);
  showNoteButtons(true);
  drawRecorder(`Audio prêt (${voice.recordedSeconds}s / ${LONGEST_NOTE}s)`);
}

function toggleRecording(): void {
  if (!voice.hostAllowVoiceNotes) {
    setPimloSpeech('Les messages vocaux enregistrés sont désactivés par l’hôte.');
  } else if (voice.recordingActive) stopRecording();
  else startRecording();
}

function sendNote(): void {
  if (!voice.hostAllowVoiceNotes) {
    setPimloSpeech('Envoi bloqué : l’hôte a désactivé les messages vocaux.');
    return;
  }
  // Read before dropNote sets the seconds to 0. A count of 12 gives 12, 1 is raised to 2, and 0,
  // when nothing was recorded, gives 4.
  const length = Math.max(2, voice.recordedSeconds || 4);
  dropNote('Vocal envoyé ! (Prêt max 45s)');
  playSynthSound('card');
  post(
    `🔊 Message vocal enregistré (${length}s / 45s max) — Envoyé directement sans sélection de fichier.`,
    'voice',
  );
}

function wireHostPowers(): void {
  onSwitch('chkHostAllowText', (isOn) => {
    voice.hostAllowText = isOn;
  });
  onSwitch('chkHostAllowReactions', (isOn) => {
    voice.hostAllowReactions = isOn;
  });
  onSwitch('chkHostAllowLiveVoice', (isOn) => {
    voice.hostAllowLiveVoice = isOn;
    if (!isOn) voice.micOpen = false;
    updateVoiceButtonsUI();
  });
  onSwitch('chkHostAllowVoiceNotes', (isOn) => {
    voice.hostAllowVoiceNotes = isOn;
    // Only a running recording is thrown away. A finished clip stays, and sendNote refuses it
    // until the host allows notes again.
    if (!isOn && voice.recordingActive) dropNote('Vocal interdit par l’hôte');
  });
  onClick('btnHostLockAllMics', toggleLock);
}

export function wireTalk(): void {
  // Reaches only the buttons that exist now, so the markup must be in place first. Call it once: a
  // second call would add a second listener to each button.
  for (const button of document.querySelectorAll<HTMLElement>('.reaction-btn')) {
    button.addEventListener('click', () => react(button.dataset.emoji!, button.dataset.label!));
  }
  onClick('btnToggleMic', toggleMicrophone);
  onClick('btnToggleSpeaker', toggleSpeaker);
  onClick('btnSimulateBackground', () => {
    closeMicrophone();
    setPimloSpeech(
      '📱 Passage en arrière-plan simulé : la capture du microphone a été immédiatement arrêtée et ne se réactive jamais toute seule au retour.',
    );
  });
  wireHostPowers();
  onClick('btnVoiceRecStartStop', toggleRecording);
  onClick('btnVoiceRecPreview', () => {
    playSynthSound('reaction');
    setPimloSpeech(`Réécoute locale du message vocal (${voice.recordedSeconds}s) avant envoi.`);
  });
  onClick('btnVoiceRecCancel', () => dropNote('Vocal annulé (Prêt max 45s)'));
  onClick('btnVoiceRecDirectSend', sendNote);
  onSubmit('chatForm', sendText);
  document.addEventListener('visibilitychange', () => {
    // Only ever closes. Nothing reopens the microphone when the page becomes visible again.
    if (document.hidden && voice.micOpen) closeMicrophone();
  });
}
