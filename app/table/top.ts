/*
 * Builds the header of the game table as markup: the way out, the round with its clock, the
 * table's name, the connection and the tools. Most buttons only carry a `data-action` and have no
 * handler here; the fullscreen button gets callbacks instead, for a toast on errors and an event
 * that asks for help. The clock arrives hidden and shows once `syncTurnClock` has run on the page.
 */
import { emit } from '../core/events';
import { gameSalon } from '../core/game-salon';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { html, icon, iconButton, type Markup, pill } from '../kit';
import { part } from '../kit/parts';
import { tableName } from '../library/table-name';
import { unreadBadge } from './conversation-button';
import { gameFullscreenButton } from './full-screen/full-screen';
import type { Moment } from './moment';
import { turnClockHTML } from './turn-clock-badge';
import './top.css';

/** Where the player is, how the connection stands, and what can be opened beside the table. */
export function topLine(moment: Moment): Markup {
  const { game, roster, isFinished, isEliminated, isSpectator } = moment;
  const back = isFinished || isEliminated ? 'Retourner au salon' : 'Quitter la table';
  return part('top')`<header class="table-top">
${iconButton(back, 'back', html`data-action="exit-game"`, 'table-back')}
<div class="table-title"><div><h1>Manche ${game.round}</h1>${turnClockHTML()}</div>
<p>${roster.length} à la table${isSpectator && ' · Spectateur'} · ${tableName(gameSalon()?.table) ?? 'Émeraude'}</p></div>
<div class="table-tools">${connection(moment.online)}${gameFullscreenButton({
    notify: (message) => toast(message, 'error'),
    showHelp: (help) => emit('korvane-fullscreen-help', help),
  })}
${iconButton('Son de la partie', 'volume', html`data-action="game-audio"`)}
${iconButton('Aide pour mon tour', 'help', html`data-action="game-help"`)}
${iconButton(`Voir les ${game.players.length} joueurs`, 'users', html`data-action="roster"`)}
${chatTrigger()}</div></header>`;
}

/**
 * A moment that is not online gets the offline pill whatever the shared state says. Otherwise
 * anything but `connected` counts as reconnecting, so a first attempt reads the same as a lost
 * connection.
 */
function connection(online: boolean): Markup {
  if (!online) return pill('Hors ligne', '', 'offline');
  return state.online.connection === 'connected'
    ? pill('En ligne', 'good', 'wifi')
    : pill('Reconnexion…', 'warn', 'wifi');
}

/**
 * The microphone mark starts hidden and can be found by its `data-voice-active` attribute.
 */
const chatTrigger = () =>
  html`<button type="button" class="icon-button chat-trigger" data-action="chat">${icon('chat')}<span class="visually-hidden">Conversation de la partie</span>${unreadBadge}<span class="voice-mark" data-voice-active hidden>${icon('mic')}</span></button>`;
