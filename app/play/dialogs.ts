/*
 * Fills the dialogs that open over the table. The exported functions read the shared state at the
 * moment of the call and pass a title and markup to `hub.modal`, so nothing is kept here between
 * two openings. A row of the player list comes from `playerRow`, which leaves the line below the
 * name to `statusOf`.
 */
import type { GameView, PlayerView } from '../../shared/game';
import { gameView } from '../core/game-view';
import { hub } from '../core/hub';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { button, html, pill } from '../kit';
import { refreshFriends } from '../online/friends/door';
import { openSocial } from '../online/talk/door';
import { participantActions } from '../people/participant-actions';
import { participantAvatar, participantName } from '../people/participants';
import { comfortSettings } from '../screens/settings/comfort';
import { soundSettings } from '../screens/setup/panels';
import { mascotHint } from '../table/advice';

/**
 * Without a game no dialog opens. The refresh is started but not awaited, and its failure is
 * dropped, so a slow or broken connection does not hold up the list.
 */
export function showPlayers(): void {
  // The buttons beside the names follow by themselves.
  if (state.page.mode === 'online') refreshFriends(true).catch(() => {});
  const game = gameView();
  if (!game) return;
  hub.modal(
    'Autour de la table',
    html`<div class="rows">${game.players.map((player) => playerRow(player, game))}</div>`,
  );
}

/**
 * Being `currentPlayerId` does not earn the pill by itself: the game must be running, and a seat
 * that has finished or been eliminated goes without it.
 */
function playerRow(player: PlayerView, game: GameView) {
  const me = currentIdentity();
  const name = participantName(player, me);
  const { id, finished, eliminated } = player;
  const onTurn = game.phase === 'playing' && id === game.currentPlayerId && !finished && !eliminated;
  return html`<div class="player-row">${participantAvatar(player, me)}<span><b title="${name}">${name}</b><small>${statusOf(player, me)}</small></span>${
    onTurn && pill('À son tour', 'good')
  }${participantActions(player)}</div>`;
}

/**
 * The first match wins, so the order ranks the states: your own seat with `skipTurns` at 2 reads
 * "Bloqué 2 tour(s)" and not "Vous", while 0 falls through to the last line.
 */
function statusOf({ id, finished, eliminated, skipTurns }: PlayerView, me: string): string {
  if (eliminated) return 'Éliminé';
  if (finished) return 'Main terminée';
  if (skipTurns) return `Bloqué ${skipTurns} tour(s)`;
  return id === me ? 'Vous' : 'En attente';
}

/** Every render of the table brings the advice up to date while the dialog is open. */
export function showAdvice(): void {
  hub.modal(
    'Votre tour avec Pimlo',
    html`<p data-game-help>${mascotHint()}</p>${button('Revenir aux cartes', 'close-modal', { class: 'wide primary' })}`,
    'game-help',
  );
}

export function showConversation(): void {
  if (state.page.mode === 'online' && state.online.room) {
    openSocial();
    return;
  }
  hub.modal(
    'Discussion entre joueurs',
    html`<p>Le chat écrit, les messages vocaux et le vocal en direct sont disponibles dans les salons Entre amis. Cette table hors ligne est composée de robots.</p>${button(
      'Revenir à la partie',
      'close-modal',
      { class: 'wide primary' },
    )}`,
  );
}

export function showSound(): void {
  hub.modal('Son et confort de la partie', html`${soundSettings()}${comfortSettings()}`, 'game-audio');
}
