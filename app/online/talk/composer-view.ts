/*
 * Brings the message composer in line with the room's policy and the current recording step. It
 * changes the controls already in the panel, so the panel must have been drawn before. What may be
 * written, recorded or sent follows from the same two values on each call, and the focus is handed
 * on last, when the buttons have their final state.
 */
import { LONGEST_RECORDING } from '../../../shared/protocol/talk';
import { html, icon, iconButton, nothing } from '../../kit';
import { secondsOf } from './entries';
import { refill } from './refill';
import { panelPart, policy, talk } from './state';

function recordingStatus(): string {
  const { text, recorded } = policy();
  if (talk.recording === 'running') {
    // The time shown stops at the longest allowed recording, even if a drawing comes late; 12,750
    // ms reads as 12 s.
    const passed = Math.min(LONGEST_RECORDING, Date.now() - talk.recordingSince);
    return `Enregistrement · ${Math.floor(passed / 1000)} s`;
  }
  if (talk.recording === 'ready') return 'Audio prêt à envoyer';
  if (text) return '';
  return recorded ? 'Messages vocaux uniquement' : 'Messages désactivés par l’hôte';
}

const preview = () =>
  html`${iconButton('Écouter mon enregistrement (facultatif)', 'play', html`data-social="preview-recording"`)}<b>${secondsOf(talk.recordingLength)} s</b>${iconButton('Annuler cet enregistrement', 'close', html`data-social="cancel-recording"`)}`;

/** Each step of a recording takes away the button that led to it; the button for the next step has the focus then. */
let holdsFocus = false;

function passFocusOn(next: HTMLButtonElement): void {
  const { activeElement } = document;
  // Focus on another usable element means the player has moved on, so the claim is dropped. A
  // disabled next button keeps it: while a recording is starting the record button can't take the
  // focus, and gets it on the drawing that finds it running.
  if (activeElement !== document.body && !activeElement?.matches(':disabled')) holdsFocus = false;
  if (!holdsFocus || next.disabled) return;
  next.focus({ preventScroll: true });
  holdsFocus = false;
}

export function showComposer(): void {
  // Has to be read before the changes below, which disable or remove the very button that may have
  // the focus.
  holdsFocus ||= Boolean(document.activeElement?.closest('.conversation-composer button'));
  const { text, recorded } = policy();
  const { recording, isSending } = talk;
  const hasAudio = recording === 'running' || recording === 'ready';
  const emojis = panelPart<HTMLButtonElement>('[data-social="emojis"]')!;
  emojis.disabled = hasAudio || !text || isSending;
  if (emojis.disabled) panelPart('#chat-emoji-picker')!.hidden = true;
  panelPart('form > label')!.hidden = hasAudio || !text;

  const record = panelPart<HTMLButtonElement>('[data-social="record"]')!;
  const isRunning = recording === 'running';
  // Stays enabled while a recording runs, because the same button ends it.
  record.disabled = recording === 'starting' || recording === 'ready' || isSending || !recorded;
  record.ariaLabel = isRunning ? 'Terminer l’enregistrement' : 'Enregistrer un message vocal';
  record.classList.toggle('recording', isRunning);
  refill(record, icon(isRunning ? 'stop' : 'mic'));

  refill(panelPart('.recording-preview')!, recording === 'ready' ? preview() : nothing);
  const status = panelPart('form > [role="status"]')!;
  const sentence = recordingStatus();
  // Writing the same sentence again could make a screen reader repeat the status.
  if (status.textContent !== sentence) status.textContent = sentence;

  const send = panelPart<HTMLButtonElement>('[type="submit"]')!;
  // In a room for voice messages alone, sending stays disabled until there is audio.
  send.disabled = isSending || recording === 'starting' || !(hasAudio ? recorded : text);
  send.ariaLabel = hasAudio ? 'Envoyer le message vocal' : 'Envoyer le message écrit';
  passFocusOn(recording === 'ready' ? send : record);
}
