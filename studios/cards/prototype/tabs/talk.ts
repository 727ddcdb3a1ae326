/*
 * Supplies the pieces of conversation around the table: a reactions bar, a voice panel with the
 * host's powers, and a chat panel with a recorder. They are exported separately so that a screen
 * can place them apart from one another. Reactions and host switches are generated from tables;
 * the other controls are written out. Limits such as 60 messages or 45 seconds are only text here,
 * so changing them in the markup changes no behaviour.
 */
import { html } from '../../../../shared/markup';

/**
 * The second entry is the button's visible wording and the third goes into data-label, and they
 * can differ: 🔥 shows "Coup fort" but carries "Coup marquant".
 */
const REACTIONS: [emoji: string, text: string, label: string][] = [
  ['👍', 'Encourager', 'Approbation'],
  ['😂', 'Rire', 'Rire'],
  ['😮', 'Surprise', 'Surprise'],
  ['👏', 'Bravo', 'Félicitations'],
  ['🔥', 'Coup fort', 'Coup marquant'],
  ['❤️', 'Soutien', 'Soutien'],
];

/**
 * The data attributes let a single listener on the bar serve all the buttons, reading the emoji
 * and label from the one pressed instead of parsing its text.
 */
export const reactionsBar = html`<div class="reactions">
  <div class="reaction-row">
    <span>Réactions :</span>
    ${REACTIONS.map(
      ([emoji, text, label]) =>
        html`<button type="button" class="reaction-btn" data-emoji="${emoji}" data-label="${label}">${emoji} ${text}</button>`,
    )}
  </div>
  <span id="reactionCooldownLabel" role="status">Sons &amp; animations actifs</span>
</div>`;

/**
 * There is no starting value in these rows: the markup below checks every switch, so the host
 * begins with everything allowed.
 */
const HOST_SWITCHES: [id: string, text: string][] = [
  ['chkHostAllowText', 'Autoriser Écrit'],
  ['chkHostAllowVoiceNotes', 'Autoriser Vocaux'],
  ['chkHostAllowLiveVoice', 'Autoriser Direct'],
  ['chkHostAllowReactions', 'Autoriser Réactions'],
];

/**
 * Icon and wording are separate elements so that each can be replaced alone; the icon is hidden
 * from screen readers, which hear the wording. Microphone and listening have separate buttons and
 * labels, so one can change without the other.
 */
export const voicePanel = html`<section class="panel voice">
  <h2>🎙️ Canal Vocal &amp; Modération Hôte</h2>
  <span id="voiceChannelBadge" class="pill">Micro fermé à l'entrée</span>
  <div class="voice-buttons">
    <button type="button" id="btnToggleMic" class="btn">
      <span id="iconMicState" aria-hidden="true">🔇</span> <span id="lblMicState">Micro : Coupé</span>
    </button>
    <button type="button" id="btnToggleSpeaker" class="btn success">
      <span id="iconSpeakerState" aria-hidden="true">🔊</span> <span id="lblSpeakerState">Écoute : Active</span>
    </button>
  </div>
  <small>Indépendance Micro / Écoute garantie</small>
  <button
    type="button"
    id="btnSimulateBackground"
    class="btn small"
    title="Simuler le passage de l'application en arrière-plan (coupe automatiquement la capture micro)"
  >
    📱 Tester Arrière-plan
  </button>
  <details class="host-powers">
    <summary>🛡️ Pouvoirs de discussion de l'Hôte</summary>
    ${HOST_SWITCHES.map(
      ([id, text]) => html`<label class="switch-row">
        <span>${text}</span> <input type="checkbox" role="switch" id="${id}" checked />
      </label>`,
    )}
    <button type="button" id="btnHostLockAllMics" class="btn small wide">🔒 Bloquer tous les micros (y compris Hôte)</button>
  </details>
</section>`;

/**
 * The recorder stays outside chatForm, so its buttons cannot send the written message. Listening
 * again and cancelling are hidden at first, as there is no recording yet. The 220 limit applies to
 * typing and pasting, not to a value set by script.
 */
export const chatPanel = html`<section class="panel chat">
  <h2>💬 Discussions Salon (Max 60 msg)</h2>
  <small id="chatCountBadge"></small>
  <ol id="chatMessagesList" tabindex="0" aria-label="Messages du salon"></ol>
  <div class="recorder">
    <p><span id="voiceRecStatusDot" class="record-dot"></span> <span id="voiceRecTimerText">Vocal : Prêt (max 45s)</span></p>
    <div class="cluster">
      <button type="button" id="btnVoiceRecStartStop" class="btn small">🎙️ Enregistrer</button>
      <button type="button" id="btnVoiceRecPreview" class="btn small hidden">▶️ Réécouter</button>
      <button type="button" id="btnVoiceRecCancel" class="btn small hidden">✖ Annuler</button>
      <button type="button" id="btnVoiceRecDirectSend" class="btn small">📤 Envoyer Vocal</button>
    </div>
  </div>
  <form id="chatForm">
    <input
      id="chatInputText"
      maxlength="220"
      placeholder="Écrire aux membres de la table..."
      aria-label="Message"
      autocomplete="off"
    />
    <button class="btn">Envoyer</button>
  </form>
</section>`;
