/*
 * Draws the label of one seat and, once labels are laid out, shrinks the names that are too long.
 * playerLabel works out once whether the player is finished or active, and uses the result for the
 * classes, the state attribute and the spoken status, so that these agree. fitLongNames is a
 * separate second step, because it works on elements in the page and not on markup.
 */
import type { GameView, PlayerView } from '../../shared/game';
import { state } from '../core/state';
import { html, icon, type Markup } from '../kit/index';
import { part } from '../kit/parts';
import { type Participant, participantAvatar, participantName } from '../people/participants';
import { isLongName, SMALL_LETTERS } from './long-names';
import './seat-labels.css';

/**
 * The game fields are optional, so a participant about whom only the person is known can have a
 * seat as well. A missing flag counts as false.
 */
type Seat = Participant & Partial<Pick<PlayerView, 'cardCount' | 'finished' | 'eliminated' | 'withdrawn'>>;
type Table = Pick<GameView, 'phase' | 'currentPlayerId' | 'finishedIds' | 'hand'>;

export const cardCount = (count: number): string => `${count} carte${count === 1 ? '' : 's'}`;

/** A player's seat on the table: portrait, name, number of cards and what the player is doing. */
export function playerLabel(player: Seat, game: Table, localId: string): Markup {
  const { id } = player;
  const isLocal = id === localId;
  // Either source is enough: the player's own flag or the table's list.
  const isFinished = player.finished || game.finishedIds.includes(id);
  // currentPlayerId alone is not enough: outside the 'playing' phase nobody is shown as thinking,
  // whoever it names.
  const isActive =
    game.phase === 'playing' &&
    game.currentPlayerId === id &&
    !(isFinished || player.eliminated || player.withdrawn);
  const name = participantName(player, localId);
  // Only the local player's cards are in the view, so only that seat can fall back on the length
  // of the hand. For others the count may stay undefined, and then both badge and spoken count are
  // left out.
  const count = countOf(player, isLocal ? game.hand.length : undefined);
  const status = statusOf(player, { isFinished, isActive, isLocal });
  const classes = [
    'opponent',
    isLocal && 'local-player',
    isActive && 'current',
    isFinished && 'finished',
  ].filter(Boolean);

  // The count is compared with undefined because 0 is a real count and must appear as '0 cartes'.
  // The name is a button only for other people in online mode; for robots, offline games and the
  // player's own seat it is plain text.
  return part(id)`<span class="${classes.join(' ')}" role="group" data-player="${id}" data-player-state="${
    isFinished ? 'finished' : isActive ? 'thinking' : 'waiting'
  }"${isActive && html` aria-current="true"`} aria-label="${name} · ${status}${
    count !== undefined && ` · ${cardCount(count)}`
  }">${participantAvatar(player, localId)}<b class="player-name" title="${name}">${
    isLocal || player.bot || state.page.mode !== 'online' ? html`<span>${name}</span>` : nameButton(id, name)
  }</b>${
    count !== undefined &&
    html`<span class="player-card-count" role="img" data-card-count="${count}" aria-label="${cardCount(count)}">${count}</span>`
  }${isActive && html`<span class="thinking-dots" aria-hidden="true"><i></i><i></i><i></i></span>`}${
    isFinished && html`<span class="player-finished" aria-hidden="true">${icon('check')}</span>`
  }</span>`;
}

const nameButton = (id: string, name: string) =>
  html`<button type="button" class="table-player-name" data-action="player-details" data-player-id="${id}">${name}</button>`;

/** Long names go on in a second line, in smaller letters. The labels must have their widths. */
export function fitLongNames(labels: readonly HTMLElement[]): void {
  // All names are sorted out before the first style is written, so no label is judged after a
  // neighbour has changed. The query relies on playerLabel putting a span or a button inside the
  // name.
  const long = labels.filter((label) => isLongName(label.querySelector('.player-name > *')!));
  for (const { style } of long) style.setProperty('--player-label-font', SMALL_LETTERS);
}

/**
 * An empty hand passes as the integer 0; a test for truth would replace it with the fallback.
 */
const countOf = ({ cardCount }: Seat, handSize: number | undefined) =>
  Number.isInteger(cardCount) ? cardCount : handSize;

function statusOf(
  { withdrawn }: Seat,
  { isFinished, isActive, isLocal }: Record<'isFinished' | 'isActive' | 'isLocal', boolean>,
): string {
  // The order decides when several things hold: a player who finished and then left still reads
  // 'Main terminée'.
  if (isFinished) return 'Main terminée';
  if (withdrawn) return 'A quitté';
  if (isActive) return isLocal ? 'À vous de jouer' : 'Réfléchit';
  return 'En attente';
}
