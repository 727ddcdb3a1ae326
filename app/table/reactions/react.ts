/*
 * Sends the player's emoji reactions and shows everybody's as short-lived bubbles over the table.
 * A press in the tray reaches send, which draws the bubble itself offline but online only posts to
 * the room and waits for the social event to bring it back. Both ways end in showReaction, which
 * drops unknown emojis, repeated ids and senders who are not in the game. The time of the last
 * reaction, the sending flag and the ids already shown live in the module, so they outlast
 * redraws. Leaving the table closes the tray and clears the bubbles.
 */
import { REACTIONS } from '../../../shared/conversation';
import { html, type Markup } from '../../../shared/markup';
import type { TableReaction } from '../../../shared/protocol/room';
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { on } from '../../core/events';
import { gameView } from '../../core/game-view';
import { currentIdentity } from '../../core/server';
import { gameSound } from '../../core/sound';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { element } from '../../kit/fill';
import { icon } from '../../kit/icon';
import { placeAbove, placeAnchor, seatAnchor, spareTopLine } from '../calls/place';
import { whenTableLeft } from '../when-left';
import { rememberEmoji } from './emojis';
import { closeReactionTray, isTrayOpen, toggleReactionTray } from './tray';
import './react.css';

const PAUSE_BETWEEN = 1000;
const BUBBLE_LIFE = 2200;
const MOST_BUBBLES = 5;
const IDS_KEPT = 100;

export function reactionButton(): Markup {
  // Only an explicit false switches reactions off. A room that has not loaded, or has no
  // conversation settings, leaves the button enabled.
  const isOff = state.page.mode === 'online' && state.online.room?.conversation?.reactions === false;
  const label = isOff ? 'Réactions désactivées par l’hôte' : 'Réagir avec un émoji';
  return html`<button type="button" class="icon-button raised reaction-trigger" data-reaction-toggle aria-expanded="${String(isTrayOpen())}" aria-label="${label}" title="${label}"${
    isOff && html` disabled`
  }>${icon('smile')}</button>`;
}

export const reactionChoices = (): Markup =>
  html`${REACTIONS.map(
    ({ emoji, label }) =>
      html`<button type="button" data-reaction="${emoji}" aria-label="${label}">${emoji}</button>`,
  )}`;

/**
 * Blocks a second press while the request is still under way, when lastSent has not moved yet.
 */
let isSending = false;
let lastSent = 0;

/** Whoever has gone back to the lobby of the room still cheers for those at the table. */
export const canReact = (): boolean =>
  Boolean(state.page.mode === 'online' ? state.online.room?.game : gameView());

async function send(emoji: string) {
  // A refused press leaves the tray open, so the player can simply press again. Online, canReact
  // also guarantees the room whose code is read below.
  if (isSending || Date.now() - lastSent < PAUSE_BETWEEN || !canReact()) return;
  isSending = true;
  try {
    // Online the sender's own bubble comes back with everybody else's.
    if (state.page.mode === 'online')
      await api(`/v1/rooms/${state.online.room!.code}/reaction`, 'POST', { emoji });
    else showReaction({ id: `local-${Date.now()}`, playerId: currentIdentity(), emoji });
    // Set only after success, so a failed request can be repeated at once, and online the pause
    // counts from the answer.
    lastSent = Date.now();
    rememberEmoji(emoji);
    closeReactionTray(true);
  } catch (error) {
    toast((error as Error).message, 'error');
  } finally {
    isSending = false;
  }
}

const shownIds = new Set<string>();

function isNew(id: string) {
  if (shownIds.has(id)) return false;
  shownIds.add(id);
  // A Set keeps the order of insertion, so its first value is the oldest id. The 101st id pushes
  // out the first.
  if (shownIds.size > IDS_KEPT) shownIds.delete(shownIds.values().next().value!);
  return true;
}

const bubbles = () => document.getElementById('game-reactions');

function bubbleLayer() {
  const layer = bubbles() ?? element(html`<div id="game-reactions" role="log" aria-live="polite"></div>`);
  if (!layer.isConnected) document.body.append(layer);
  return layer;
}

function showReaction({ id, playerId, emoji }: TableReaction) {
  const game = state.page.route === 'game' && gameView();
  const reaction = REACTIONS.find((choice) => choice.emoji === emoji);
  // isNew comes last because it records the id: a reaction dropped for want of a game or a known
  // emoji does not use it up.
  if (!game || !reaction || !isNew(id)) return;
  const player = game.players.find((candidate) => candidate.id === playerId);
  const anchor = placeAnchor(playerId) ?? seatAnchor(playerId) ?? document.querySelector('.hand-title');
  if (!player || !anchor) return;
  const layer = bubbleLayer();
  // Makes room before adding, so there are at most five: with five shown, one goes and the new one
  // follows.
  while (layer.childElementCount >= MOST_BUBBLES) layer.firstElementChild!.remove();
  const bubble = element(
    html`<div class="game-reaction" role="img" aria-label="${player.name} : ${reaction.label}"><span>${emoji}</span><small>${
      playerId === currentIdentity() ? 'Vous' : player.name
    }</small></div>`,
  );
  layer.append(bubble);
  placeAbove(bubble, anchor, { rise: 48, side: 55, top: 60, bottom: 100 });
  spareTopLine(bubble);
  gameSound('message');
  // Removing a bubble that was already pushed out or cleared does nothing, so the timer needs no
  // cancelling.
  setTimeout(() => bubble.remove(), BUBBLE_LIFE);
}

on('korvane-social', (message) => {
  if (message.type === 'reaction') showReaction(message.reaction);
});

registerControls({
  reactionToggle: (_, control) => toggleReactionTray(control),
  emojiClose: () => closeReactionTray(true),
  reaction: send,
});

whenTableLeft(() => {
  // Focus is not sent back to the button here, as the table is being left.
  closeReactionTray();
  bubbles()?.replaceChildren();
});
