/*
 * Turns the selected cards into a play and stops for a dialog when the rules need an answer first.
 * Such a play waits in pendingPlay while the target or suit dialog is open; the buttons come back
 * through the controls registered at the end, and complete adds the answer and performs it. A play
 * that needs no answer goes to perform directly.
 */
import { type GameView, SUIT_NAME, SUIT_SYMBOL, SUITS, type Suit } from '../../shared/game';
import { registerControls } from '../core/actions';
import { gameView } from '../core/game-view';
import { hub } from '../core/hub';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { html, icon } from '../kit';
import { participantAvatar, participantName } from '../people/participants';
import { selectedCards } from '../table/hand/selection';
import { type PlayAction, pendingPlay } from './pending';
import { assertTableStill, perform } from './perform';
import { selectCard } from './selection';
import './perform.css';

/** Plays the selected cards, after asking for what a queen or a jack still needs to know. */
export async function playSelected(): Promise<void> {
  const game = gameView();
  if (!game) return;
  const cards = selectedCards(game, state.table.selected);
  if (!cards.length) return;
  const action: PlayAction = { type: 'play', cardIds: cards.map(({ id }) => id) };
  // A jack that empties the hand asks for no suit: played as the only card left, 1 equals 1 and it
  // goes straight through, while the same jack out of three cards opens the dialog.
  const emptiesHand = cards.length === game.hand.length;
  // The order of the selection matters: the first card decides about passing on a penalty, the
  // last one about the suit. A queen asks for a target only while an attack is running.
  const forTarget = game.attack && cards[0]!.rank === 'Q';
  const forSuit = cards.at(-1)!.rank === 'J' && !emptiesHand;
  if (!forTarget && !forSuit) return perform(action);
  // Refused now, the play can be tried again; refused after the question, the answer would be lost.
  assertTableStill();
  pendingPlay.action = action;
  if (forTarget) askForTarget(game, game.attack!.amount);
  else askForSuit(game);
}

function askForTarget(game: GameView, amount: number): void {
  const me = currentIdentity();
  // Nobody can pass the penalty to themselves or to a player who is out of the round.
  const targets = game.players.filter(
    ({ id, finished, eliminated }) => id !== me && !finished && !eliminated,
  );
  hub.modal(
    'Qui recevra la pénalité ?',
    html`<p>La reine transmet les <b>${amount} cartes</b>. Le jeu reprendra après la cible, une fois sa réponse résolue.</p>
<div class="target-list">${targets.map((player) => {
      const name = participantName(player, me);
      return html`<button type="button" class="btn wide" data-target="${player.id}" title="${name}">${participantAvatar(player, me)}<span>${name}</span>${icon('target')}</button>`;
    })}</div>`,
    'queen',
  );
}

function askForSuit(game: GameView): void {
  state.table.familyChoice = true;
  // Remembers for which version of the game the suit is being asked.
  state.table.familyChoiceVersion = game.version;
  hub.render();
  hub.modal(
    'Choisir une famille',
    html`<div class="suit-choice" role="group" aria-label="Famille demandée">${SUITS.map(suitButton)}</div>`,
    'family',
  );
}

const isRed = (suit: Suit) => suit === 'hearts' || suit === 'diamonds';

const suitButton = (suit: Suit) =>
  html`<button type="button" class="${isRed(suit) ? 'suit red' : 'suit'}" data-family="${suit}"><b aria-hidden="true">${SUIT_SYMBOL[suit]}</b><span>${SUIT_NAME[suit]}</span></button>`;

/** The choice is taken before the dialog closes: closing it otherwise gives the play up. */
async function complete(choice: Partial<PlayAction>, message: string): Promise<void> {
  // Taken out and cleared at once, so a second press finds no action and can't send the play
  // twice. Clearing before closeModal also keeps the closing from touching this play, which by
  // then lives only in the local variable.
  const { action } = pendingPlay;
  pendingPlay.action = undefined;
  state.table.familyChoice = undefined;
  hub.closeModal();
  // The choice is spread last and adds suit or targetId to the stored cards: a jack becomes {
  // type: 'play', cardIds: […], suit: 'hearts' }.
  if (action) await hub.pending(message, () => perform({ ...action, ...choice }));
}

export const chooseSuit = (suit: Suit): Promise<void> => complete({ suit }, 'Validation de votre carte…');

export const chooseTarget = (targetId: string): Promise<void> =>
  complete({ targetId }, 'Transmission de la pénalité…');

registerControls({
  card: selectCard,
  // The value is the text of data-family, which suitButton writes from SUITS; the cast relies on
  // that.
  family: (suit) => chooseSuit(suit as Suit),
  target: chooseTarget,
});
