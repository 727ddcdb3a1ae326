/*
 * Builds the frame of the conversation as a modal dialog: header, live voice, options, log and
 * composer. Many places start empty and are filled later by code that finds them by class, id or
 * data attribute; showHostSettings, for instance, fills .channels, .all-microphones and
 * .microphones, and openEmojis fills #chat-emoji-picker. Such a name can't be changed here alone.
 * The options and the picker start hidden, and the aria-expanded of their buttons starts as false
 * to match.
 */
import { LONGEST_MESSAGE } from '../../../shared/limits';
import { html, icon, iconButton, type Markup } from '../../kit';
import { reactionChoices } from '../../table/reactions/react';
import './conversation.css';

/**
 * The action is both the name of what a press asks for and a hook for finding the button:
 * emojis.ts looks up its opener by data-social="emojis" to keep aria-expanded in step with the
 * picker.
 */
const control = (action: string) => html`data-social="${action}"`;

/** Drawn once for each room. What changes in it is brought up to date in place, so that nobody loses the line. */
export const conversationPanel = (): Markup =>
  html`<section class="panel social-panel" role="dialog" aria-modal="true" aria-labelledby="conversation-title" tabindex="-1">
<header><h2 id="conversation-title">Conversation</h2>${iconButton(
    'Options de la conversation',
    'settings',
    html`${control('options')} aria-expanded="false" aria-controls="conversation-options"`,
  )}${iconButton('Fermer la conversation', 'close', control('close'))}</header>
<section class="live-voice" aria-label="Vocal du salon"><ul class="voice-people"></ul>
<div class="voice-state"><p role="status"></p><span class="voice-quality"></span><div class="voice-buttons"></div></div></section>
<div id="conversation-options" hidden><div class="conversation-reactions" role="group" aria-label="Réactions rapides">${reactionChoices()}</div>
<details class="disclosure conversation-settings" open><summary>Réglages du salon${icon('chevron', 'row-end')}</summary><div><div class="channels"></div><div class="all-microphones"></div><ul class="microphones"></ul></div></details>
<button type="button" class="btn link" data-report-player>Signaler un comportement</button></div>
<div class="conversation-log" role="log" aria-live="polite" aria-label="Messages du salon" tabindex="0"></div>
<form class="conversation-composer"><section id="chat-emoji-picker" aria-label="Choisir un émoji" hidden></section>
<label><span class="visually-hidden">Votre message</span><textarea rows="1" data-draft maxlength="${LONGEST_MESSAGE}" placeholder="Votre message…"></textarea></label>
<div class="recording-preview"></div><small role="status"></small>
<div>${iconButton(
    'Ajouter un émoji',
    'smile',
    html`${control('emojis')} aria-expanded="false" aria-controls="chat-emoji-picker"`,
  )}<button type="button" class="icon-button" ${control('record')}></button><button type="submit" class="btn primary">${icon('send')}</button></div></form>
</section>`;
