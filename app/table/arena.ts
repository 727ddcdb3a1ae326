/*
 * Builds the markup of the table from one Moment: chairs, felt, mascot, seat labels, both piles,
 * the caption and the decor. tableArea puts the pieces together and hands the game view to the
 * helpers for the piles, while the mascot and the decor read the settings, the theme and the salon
 * themselves. Nothing is changed here; buttons only carry a data-action name. The part() names
 * mark off the pieces that make up the arena.
 */
import { cardColor, cardLabel, type GameView, SUIT_NAME } from '../../shared/game';
import type { Content } from '../../shared/markup';
import { gameSalon } from '../core/game-salon';
import { state } from '../core/state';
import { mascotAsset, mascotClass } from '../core/theme';
import { cardImage, html, type Markup, raw } from '../kit';
import { part } from '../kit/parts';
import { gameChairs } from './game-chairs';
import type { Moment } from './moment';
import { cardCount, playerLabel } from './seat-labels';
import './arena.css';

/** From this many seats on, a label is a single line. */
const CROWD = 5;

/**
 * Each row holds the object id, the picture file and the alternative text. The id also serves as
 * part name and CSS class; the picture is listed apart because it can differ, as with object-robot
 * and robot-mascot.
 */
export const DECOR = [
  ['object-plant', 'object-plant', 'Plante du salon de la partie'],
  ['object-lamp', 'object-lamp', 'Lampe du salon de la partie'],
  ['object-hourglass', 'object-hourglass', 'Sablier émeraude du salon de la partie'],
  ['object-robot', 'robot-mascot', 'Compagnon de salon'],
] as const;

/** Thin woven lines that touch the stitch of the felt whatever its shape. */
const LOZENGES = raw(
  '<svg viewBox="0 0 100 100" preserveAspectRatio="none"><path d="M50 0 100 50 50 100 0 50Z"/><path class="dotted" d="M50 12 88 50 50 88 12 50Z"/></svg>',
);

/** The table itself: seats around it, both piles in the middle. */
export function tableArea({ game, me, roster, canReclaim }: Moment): Markup {
  // With a CROWD of 5, four seats leave the data-crowd attribute out and five set it.
  return part(
    'arena',
  )`<section class="table-arena" aria-label="Table de jeu"${roster.length >= CROWD && html` data-crowd`}>
${gameChairs(roster.length)}
${part('felt')`<div class="flat-table" aria-hidden="true"><div class="felt">${LOZENGES}</div></div>`}
${state.settings.mascot && mascot()}
${part('seats')`<div class="opponents">${roster.map((player) => playerLabel(player, game, me))}</div>`}
${part('piles')`<div class="table-center">${bank(game, canReclaim)}${topCard(game)}</div>`}
${part('caption')`<p class="action-caption" data-action-caption role="status" aria-live="off"></p>`}
${decor()}</section>`;
}

const mascot = () =>
  part(
    'mascot',
  )`<button type="button" class="table-mascot" data-action="mascot" aria-label="Aide de Pimlo"><img class="${mascotClass()}" src="${mascotAsset()}" alt="Pimlo"></button>`;

/**
 * The second argument receives canReclaim: while a robot plays the hand, the bank stays disabled
 * even if canDraw is true.
 */
function bank({ attack, canDraw, bankCount }: GameView, isRobotPlaying: boolean): Markup {
  // The same button pays a penalty and makes a normal draw, so its spoken label has to tell which
  // of the two a press will do.
  const label = attack
    ? `Piocher la pénalité de ${cardCount(attack.amount)}`
    : 'Piocher une carte, même avec une carte jouable';
  return part('bank')`<button type="button" class="pile bank-pile" data-action="draw" aria-label="${label}"${
    (!canDraw || isRobotPlaying) && html` disabled`
  }><span class="deck-back"><b>KV</b></span><small id="bank-count">Banque · ${bankCount}</small></button>`;
}

/**
 * The suit picture has an empty alt because asked() already writes the suit's name in the line
 * below.
 */
const topCard = (game: GameView) =>
  part(
    'top',
  )`<div class="pile" id="top-card" role="group" aria-label="Dernière carte posée : ${cardLabel(game.top)}">${cardImage(game.top)}${
    game.requiredSuit &&
    html`<span class="asked-suit"><img src="assets/suit-${game.requiredSuit}.svg" alt=""></span>`
  }<small>${asked(game)}</small></div>`;

/** What the next card has to fit. */
function asked({ requiredSuit, freePlay, top }: GameView): Content {
  // A requested suit outranks free play, and both outrank the card itself. After a jack that asks
  // for hearts the line names hearts, not the last card.
  if (requiredSuit) return `Famille : ${SUIT_NAME[requiredSuit]}`;
  if (freePlay) return 'Famille libre';
  if (top.rank !== 'JOKER') return 'Dernière carte';
  return cardColor(top) === 'red'
    ? html`<span>Joker rouge ·</span> cœur ou carreau`
    : html`<span>Joker noir ·</span> pique ou trèfle`;
}

function decor(): Markup[] {
  // Without a salon the list is empty and no decor is drawn.
  const objects = gameSalon()?.objects ?? [];
  // Filtering DECOR rather than the salon's own list keeps a fixed order and passes over objects
  // that have no picture here.
  const standing = DECOR.filter(([id]) => objects.includes(id));
  return standing.map(
    ([id, picture, name]) =>
      part(id)`<img class="table-decor ${id}" src="assets/${picture}.webp" alt="${name}">`,
  );
}
