import type { GameView, PlayerView } from '../../../shared/game';
import { state } from '../../core/state';
import { mascotAsset } from '../../core/theme';
import { html, icon, type Markup, raw } from '../../kit';
import { participantAvatar, participantName } from '../../people/participants';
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

/** From so many others on the cards get smaller, and then only strips with number and name are left of them. */
const MANY = 4;
const CROWD = 5;

const PACKED = 10;

const sizeFor = (others: number) => {
  if (others < CROWD) return others < MANY ? 'few' : 'many';
  return others < PACKED ? 'crowd' : 'crowd packed';
};

/** The players as cards at the edge of a table, the first of them in the light. Pimlo stands by whoever needs him. */
export function places(game: GameView, me: string): Markup {
  const [first, ...others] = finishingOrder(game);
  const isOut = ({ id }: PlayerView) => game.phase === 'roundOver' && id === game.loserId;
  const consoled = others.find(
    (player) => player.id === me && (game.phase === 'tournamentOver' || isOut(player)),
  );
  // Between many small cards he would be in the way.
  const company = others.length < MANY ? (consoled ?? first) : first;
  const card = (player: PlayerView, index: number) => {
    const { id } = player;
    const name = participantName(player, me);
    const isAccompanied = player === company && state.settings.mascot;
    const classes = ['place', id === me && 'own', isOut(player) && 'out', isAccompanied && 'accompanied']
      .filter(Boolean)
      .join(' ');
    return html`<li class="${classes}" data-place="${id}"><b>${index + 1}</b>${!index && CROWN}${participantAvatar(player, me)}${
      isOut(player) && html`<span class="place-eye" role="img" aria-label="Spectateur">${icon('eye')}</span>`
    }<span class="place-foot"><span class="place-name" title="${name}">${name}</span>${
      isAccompanied && html`<img class="result-pimlo" src="${mascotAsset()}" alt="">`
    }</span></li>`;
  };
  return html`<div class="result-stage${others.length >= CROWD && ' crowded'}"><div class="result-light"></div><div class="result-felt"></div>
<ol class="places first">${first && card(first, 0)}</ol>
<ol class="places others ${sizeFor(others.length)}" start="2" style="--count:${others.length};--lit:${others.filter((player) => !isOut(player)).length}">${others.map(
    (player, index) => card(player, index + 1),
  )}</ol></div>`;
}
