import type { GameView, PlayerView } from '../../../shared/game';
import { state } from '../../core/state';
import { mascotAsset } from '../../core/theme';
import { html, icon, type Markup, raw } from '../../kit';
import { participantAvatar, participantName } from '../../people/participants';
import './stage.css';
import './places.css';

/** Who came in first, and so on. After the tournament those count who lost earlier rounds, the last of them first. */
export function finishingOrder(game: GameView): PlayerView[] {
  const { phase, players, finishedIds, eliminatedIds, winnerId, loserId } = game;
  const order =
    phase === 'tournamentOver' ? [winnerId, ...[...eliminatedIds].reverse()] : [...finishedIds, loserId];
  return [...new Set(order)].flatMap((id) => players.find((player) => player.id === id) ?? []);
}

const CROWN = raw(
  '<svg viewBox="0 0 46 27" aria-hidden="true"><path d="M4 27 0 5l12 8L23 0l11 13 12-8-4 22Z"/></svg>',
);

/** From so many others on, their cards are small, and Pimlo would be in the way between them. */
const MANY = 4;
/** From so many on, names need the room of the portraits. */
const PACKED = 10;

const sizeFor = (others: number) => {
  if (others < MANY) return '';
  return others < PACKED ? ' many' : ' many packed';
};

/**
 * The players as cards at the edge of a table, the first of them in the light. Pimlo stands by whoever needs him, or
 * by the first where the others are only listed.
 */
export function places(game: GameView, me: string): Markup {
  const [first, ...others] = finishingOrder(game);
  const isOut = ({ id }: PlayerView) => game.phase === 'roundOver' && id === game.loserId;
  const consoled = others.find(
    (player) => player.id === me && (game.phase === 'tournamentOver' || isOut(player)),
  );
  const company = state.settings.mascot && (others.length < MANY ? (consoled ?? first) : first);
  const card = (player: PlayerView, index: number) => {
    const { id } = player;
    const name = participantName(player, me);
    const isAccompanied = player === company;
    return html`<li class="place${id === me && ' own'}${isOut(player) && ' out'}${isAccompanied && ' accompanied'}" data-place="${id}"><span class="place-card"><b>${index + 1}</b>${!index && CROWN}${participantAvatar(player, me)}${
      isOut(player) && html`<span class="place-eye" role="img" aria-label="Spectateur">${icon('eye')}</span>`
    }</span><span class="place-foot"><span class="place-name" title="${name}">${name}</span>${
      (isAccompanied || (company && !index)) && html`<img class="result-pimlo" src="${mascotAsset()}" alt="">`
    }</span></li>`;
  };
  const lit = others.filter((player) => !isOut(player)).length / others.length;
  return html`<div class="result-stage"><div class="spotlight"><div class="result-felt"></div>
<ol class="places first">${first && card(first, 0)}</ol></div>
<ol class="places others${sizeFor(others.length)}" start="2" style="--lit:${lit}">${others.map(
    (player, index) => card(player, index + 1),
  )}</ol></div>`;
}
