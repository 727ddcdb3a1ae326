/*
 * Draws the player's tray from a Moment and the current selection: title, warnings, row of cards,
 * preview line and commands. Everything is returned as markup, and presses are answered elsewhere
 * through the data attributes and action names written here. Whether any card can be played is
 * worked out once at the top and passed down, so that the quick guide and the highlighted command
 * agree. Spectators, observed hands and the duel at the end of a round each replace some of these
 * parts.
 */
import { type Card, cardLabel, type GameView } from '../../../shared/game';
import { state } from '../../core/state';
import { button, cardImage, choices, html, icon, iconButton, type Markup } from '../../kit';
import { part } from '../../kit/parts';
import { gameGuidance } from '../advice';
import type { Moment } from '../moment';
import { reactionButton } from '../reactions/react';
import { cardCount } from '../seat-labels';
import { selectionPreview } from './refusals';
import { canPlaySelected, isSelectableCard } from './selection';
import './cards.css';
import './hand.css';

/**
 * Degrees between neighbouring cards of a short hand.
 */
const TILT = 1.4;
const LONGEST_TILTED = 5;
/**
 * From 7 cards on, the player's own row counts as long and the section is marked with data-many.
 */
const LONGEST_BESIDE_TITLE = 6;

/**
 * The player's own part of the table: the hand, what it can do now, and the commands of the turn. A played card
 * and a command that has done its work leave the focus to it, so that the keyboard stays near the cards.
 */
export function handArea(moment: Moment): Markup {
  const { game, me, isFinished, isSpectator, isMyTurn, shown, canReclaim } = moment;
  // During a duel finish the threat is left out, because the duel line tells the player what to
  // answer.
  const danger = isMyTurn && !game.duelFinish && threat(game);
  // Outside the player's turn this is true on purpose: nothing can be played then, but the guide
  // should not tell the player to draw, nor should the highlight move away from Poser.
  const canPlay = !isMyTurn || shown.some((card) => isSelectableCard(game, state.table.selected, card));
  return part(
    'hand',
  )`<section class="my-hand" id="my-hand" tabindex="-1" aria-label="Votre main" data-spectator="${String(isSpectator)}" data-turn="${String(isMyTurn)}"${game.duelFinish && html` data-duel`}${danger && html` data-threat`}${isLong(moment) && html` data-many`}>
${
  isSpectator &&
  html`<p class="spectator-line" role="status">${
    isFinished ? 'Qualifié · Spectateur jusqu’à la prochaine manche' : 'Vous observez le tournoi'
  } · Chat et vocal</p>`
}
${!canReclaim && !state.quickGuideDone && !state.tutorialDone && quickGuide(canPlay || game.canPass)}
${title(moment)}
${game.duelFinish && html`<p class="duel-line${!shown.length && ' alone'}" role="status">${gameGuidance(game, me)}</p>`}
${danger}
${cards(moment)}${moreCards('left')}${moreCards('right')}
<p class="selection-preview" role="status" aria-live="polite">${
    canReclaim ? 'Un robot joue votre main.' : selectionPreview(game, state.table.selected)
  }</p>
${isSpectator && game.phase === 'playing' && html`<div class="hand-actions">${spectatorTalk()}</div>`}
${commands(moment, canPlay)}</section>`;
}

/**
 * The caller also passes true when the turn can be passed, since the draw button the other
 * sentence speaks of is then replaced by the pass button.
 */
const quickGuide = (canPlay: boolean) =>
  html`<div class="quick-guide"><span>${
    canPlay
      ? 'Touchez vos cartes, vérifiez leur ordre, puis appuyez sur Poser.'
      : 'Aucune de vos cartes ne convient : appuyez sur Piocher.'
  }</span>${iconButton('J’ai compris', 'check', html`data-action="quick-guide-done"`)}</div>`;

function title(moment: Moment): Markup {
  const { observed, shown, canReclaim } = moment;
  // French keeps the singular for zero: "0 carte", "1 carte", "2 cartes".
  const count = `${shown.length} carte${shown.length > 1 ? 's' : ''}`;
  return html`<div class="hand-heading">${iconButton('Historique des actions', 'clock', html`data-action="game-history"`)}
<h2 class="hand-title">${heading(moment)}</h2>${watchSelector(moment)}${
    canReclaim &&
    button('Reprendre', 'reclaim-turn', {
      class: 'small primary',
      attrs: html`aria-label="Reprendre ma main au robot temporaire" title="Un robot joue votre main"`,
    })
  }
<span class="hand-count">${count}${observed && ' · Observation'}</span></div>`;
}

/**
 * The first match wins. An observed hand hides the viewer's own state, and a duel finish comes
 * before "Zobra !", so a player who has finished still reads that the answer is pending.
 */
function heading({ game, observed, isMyTurn, isFinished, isEliminated }: Moment): string {
  if (observed) return 'Main observée';
  if (game.duelFinish) return isMyTurn ? 'Réponse au Zobra' : 'Zobra en attente';
  if (isFinished) return 'Zobra !';
  if (isEliminated) return 'Spectateur';
  return isMyTurn ? 'Votre tour' : 'Votre main';
}

function watchSelector({ game, me, observed, isSpectator }: Moment): Markup | undefined {
  // Only others who are still in the round can be watched. With none of them left, or without the
  // right to watch, there is no selector at all.
  const targets = game.players.filter(
    ({ id, finished, eliminated }) => id !== me && !finished && !eliminated,
  );
  if (!game.canWatchHands || !targets.length) return undefined;
  const follow = isSpectator ? 'Suivre le joueur à son tour' : 'Observer une main';
  const entries = targets.map(({ id, name }) => [id, name] as const);
  // The empty value is the first entry of the list. It stands for following the turn as well as
  // for no observed hand, so a player followed automatically is not shown as a fixed choice.
  const chosen = observed && !observed.followingTurn ? observed.playerId : '';
  return html`<select data-watch-player aria-label="Choisir une main à observer">${choices([['', follow], ...entries], chosen)}</select>`;
}

/** What the player must answer now. */
function threat({ attack, aceAttack }: GameView): Markup | undefined {
  // When both are set, the attack is announced and the ace block is not.
  if (attack) {
    return html`<p class="threat penalty"><span><b>Attaque +${attack.amount}<i> ·</i></b> défendez-vous ou piochez.</span></p>`;
  }
  return aceAttack
    ? html`<p class="threat"><span><b>Blocage<i> ·</i></b> répondez avec un As ou passez.</span></p>`
    : undefined;
}

/** A row that takes the whole width of the tray. */
const isLong = ({ observed, shown }: Moment) => !observed && shown.length > LONGEST_BESIDE_TITLE;

/**
 * Observed cards are plain spans without data-card: they can't be pressed, and the scrolling code,
 * which looks for that attribute, never brings one into view.
 */
function cards(moment: Moment): Markup {
  const { game, observed, shown, isSpectator } = moment;
  // The scrolling code uses this label as the name of the hand to restore its position after a
  // redraw. Anything that varies between drawings of the same hand, such as a card count, would
  // send the row back to its start.
  const label = observed
    ? `Main observée de ${observed.name}`
    : isSpectator
      ? 'Observation de la partie'
      : 'Cartes de votre main';
  // The message for an empty row is left out during a duel finish, where the duel line already
  // takes its place.
  return html`<div class="hand-scroller${isLong(moment) && ' many'}" role="group" aria-label="${label}" style="--cards:${shown.length}">${
    observed
      ? observed.cards.map((card) => html`<span class="hand-card">${cardImage(card)}</span>`)
      : shown.map((card, index) => handCard(moment, card, index))
  }${!shown.length && !game.duelFinish && html`<p class="muted">${emptyRow(game)}</p>`}</div>`;
}

/** Shows that the row goes on there, and leads on. Keys reach every card without it. */
const moreCards = (side: 'left' | 'right') =>
  html`<button type="button" class="more-cards ${side}" data-more-cards="${side}" tabindex="-1" aria-hidden="true">${icon('chevron')}</button>`;

const emptyRow = ({ phase }: GameView) =>
  phase === 'playing' ? 'Choisissez une main à observer.' : 'La manche est terminée.';

function handCard({ game, shown, isMyTurn }: Moment, card: Card, index: number): Markup {
  // Counts from 1 in the order of selection. indexOf gives -1 for a card that is not selected, so
  // 0 means unselected and shows no number.
  const position = state.table.selected.indexOf(card.id) + 1;
  // Goes into aria-disabled rather than disabled, so a card that can't be played still takes
  // presses and focus. The scrolling code finds the first playable card by this attribute.
  const isOpen = isMyTurn && isSelectableCard(game, state.table.selected, card);
  // The fan is centred on the middle of the hand. Four cards lean -2.1, -0.7, 0.7 and 2.1 degrees;
  // five lean -2.8 to 2.8 with the middle one upright. From six on all stand straight. The
  // rounding below removes floating-point tails from the style.
  const tilt = shown.length <= LONGEST_TILTED ? (index - (shown.length - 1) / 2) * TILT : 0;
  return html`<button type="button" class="hand-card${card.id === game.drawnCardId && ' free-draw'}" data-card="${card.id}" aria-label="${cardLabel(card)}" aria-pressed="${String(position > 0)}" aria-disabled="${String(!isOpen)}" style="--tilt:${Number(tilt.toFixed(2))}deg">${cardImage(card)}${
    position > 0 && html`<span class="select-number">${position}</span>`
  }</button>`;
}

/** What those can do who only watch. */
export const spectatorTalk = (): Markup =>
  html`${reactionButton()}${button('Chat et vocal', 'chat', { class: 'game-command', icon: 'chat' })}`;

/** The golden button is the one that leads on: without a card to play, that is the other one. */
function commands(
  { game, isMyTurn, isFinished, isEliminated, canReclaim, selected }: Moment,
  canPlay: boolean,
): Markup | undefined {
  const isPlaying = game.phase === 'playing' && !isFinished && !isEliminated && !canReclaim;
  // In a duel finish only the player whose turn it is gets commands. The others have nothing to
  // answer.
  if (!isPlaying || (game.duelFinish && !isMyTurn)) return undefined;
  const count = selected.length;
  // Exactly one of the two buttons is primary. This class goes to whichever of pass and draw is
  // shown; canPass decides between them, so they never appear together.
  const way = canPlay ? 'game-command' : 'game-command primary';
  // In the order in which the keyboard needs them; the styles put them in their places.
  return html`<div class="hand-actions">${button(html`Poser${count > 1 && ` ${count}`}`, 'play-cards', {
    class: canPlay ? 'game-command play primary' : 'game-command play',
    icon: 'up',
    disabled: !isMyTurn || !canPlaySelected(game, state.table.selected),
    attrs: html`aria-label="${count ? `Poser ${count} carte(s)` : 'Choisir une carte à poser'}"`,
  })}${game.canPass ? pass(game, way) : draw(game, way)}${reactionButton()}</div>`;
}

function pass({ duelFinish, aceAttack }: GameView, way: string): Markup {
  // The wording for keeping a card is the default. A duel finish is tested before an ace block,
  // because passing then hands the victory to the opponent, and the button must say so.
  let [text, label] = ['Garder', 'Garder la carte'];
  if (duelFinish) [text, label] = ['Laisser gagner', 'Laisser la victoire à mon adversaire'];
  else if (aceAttack) [text, label] = ['Passer', 'Passer ce tour'];
  return button(text, 'pass', { class: way, icon: 'clock', attrs: html`aria-label="${label}"` });
}

/**
 * Under an attack the button names the whole penalty: an amount of 4 reads "Piocher 4". It stays
 * visible but disabled when drawing is not allowed.
 */
function draw({ attack, canDraw }: GameView, way: string): Markup {
  const [text, label] = attack
    ? [`Piocher ${attack.amount}`, `Piocher ${cardCount(attack.amount)}`]
    : ['Piocher', 'Piocher une carte'];
  return button(text, 'draw', {
    class: way,
    icon: 'plus',
    disabled: !canDraw,
    attrs: html`aria-label="${label}"`,
  });
}
