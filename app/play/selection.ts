/*
 * Turns a tap on a hand card into a new selection and shows it on the page. The tap is checked
 * against the current game first: a refused card only brings a message, an accepted one leads to a
 * new `state.table.selected`. That list holds card ids in the order in which they were chosen.
 * Buttons, preview and play button are all worked out from it afterwards, so it has to be stored
 * before anything is shown.
 */
import type { Card, GameView } from '../../shared/game';
import { feedback } from '../core/feedback';
import { gameView } from '../core/game-view';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { takeBackToast, toast } from '../core/toast';
import { canReclaimTurn } from '../core/turn-clock-state';
import { spaced } from '../core/typography';
import { html, icon } from '../kit';
import { fill } from '../kit/fill';
import { touch } from '../kit/parts';
import { selectionPreview, unavailableCard } from '../table/hand/refusals';
import {
  canAppendSelection,
  canPlaySelected,
  isPlayable,
  isSelectableCard,
  selectedCards,
} from '../table/hand/selection';

/** Why the last tap was refused. */
let refusal = '';

/** What a tap on a hand card does. The table is changed in place: a render would restart what moves on it. */
export function selectCard(id: string): void {
  // Taps count for nothing while the table is veiled or the deal is still running. Without a
  // `dealUntil` the limit is 0, which has long passed.
  if (state.table.tablePreparing || Date.now() < (state.table.dealUntil ?? 0)) return;
  state.table.familyChoice = undefined;
  const game = gameView();
  const card = game?.hand.find((held) => held.id === id);
  if (!game || !card) return;
  if (!isSelectable(game, card)) {
    refusal = unavailableCard(game, currentIdentity(), card);
    toast(refusal);
    return;
  }
  // The text of the last refusal is kept so that this very message can be withdrawn as soon as a
  // tap succeeds.
  takeBackToast(refusal);
  state.table.selected = selectionAfter(game, card);
  feedback('tap');
  showSelection(game);
}

const isSelectable = (game: GameView, card: Card) =>
  game.currentPlayerId === currentIdentity() &&
  !canReclaimTurn() &&
  isSelectableCard(game, state.table.selected, card);

/**
 * With `[a, b]` chosen, a tap on `a` leaves `[b]`. A tap on `c` gives `[a, b, c]` if it can be
 * added, `[c]` if it can only be played by itself, and otherwise changes nothing. The old array is
 * never altered.
 */
function selectionAfter(game: GameView, card: Card): string[] {
  const { selected } = state.table;
  if (selected.includes(card.id)) return selected.filter((id) => id !== card.id);
  if (canAppendSelection(game, selectedCards(game, selected), card)) return [...selected, card.id];
  return isPlayable(game, card) ? [card.id] : selected;
}

function showSelection(game: GameView): void {
  const { selected } = state.table;
  for (const control of document.querySelectorAll<HTMLElement>('button[data-card]')) {
    const card = game.hand.find(({ id }) => id === control.dataset.card);
    if (!card) continue;
    // `indexOf` gives -1 for a card that isn't chosen, so 0 means "not selected" and the first
    // chosen card gets 1.
    const position = selected.indexOf(card.id) + 1;
    control.setAttribute('aria-pressed', String(position > 0));
    // Unlike `disabled`, this leaves the button clickable, so a tap on an unsuitable card can
    // still be answered with the reason.
    control.setAttribute('aria-disabled', String(!isSelectableCard(game, selected, card)));
    // Numbers shift when an earlier card is taken out: after `a` leaves `[a, b, c]`, `b` changes
    // from 2 to 1. The old badge goes first, or the button would carry two.
    control.querySelector('.select-number')?.remove();
    if (position) control.append(numberBadge(position));
  }
  const preview = document.querySelector('.selection-preview');
  if (preview) preview.textContent = spaced(selectionPreview(game, selected));
  showPlayButton(selected.length, canPlaySelected(game, selected));
  touch(preview);
}

function numberBadge(position: number): HTMLElement {
  const badge = document.createElement('span');
  badge.className = 'select-number';
  badge.textContent = String(position);
  return badge;
}

function showPlayButton(count: number, canPlay: boolean): void {
  const button = document.querySelector<HTMLButtonElement>('[data-action="play-cards"]');
  if (!button) return;
  button.disabled = !canPlay;
  button.setAttribute('aria-label', count ? `Poser ${count} carte(s)` : 'Choisir une carte à poser');
  fill(button, html`${icon('up')}Poser${count > 1 && ` ${count}`}`);
}
