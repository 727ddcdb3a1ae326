/*
 * Draws the end of a round or tournament: the places, who won or is out, what this means for the
 * viewer, and the buttons that lead on. roundSummary works out the viewer's standing once and
 * hands it to small helpers, each of which adds one sentence or button. What is offered depends on
 * whether the game is online and, there, on whether the viewer is the host or the room allows the
 * next round.
 */
import type { GameView } from '../../../shared/game';
import { isHandSpectator } from '../../core/game-session';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { standInIds } from '../../core/turn-clock-state';
import { button, html, type Markup } from '../../kit';
import { part } from '../../kit/parts';
import { spectatorTalk } from '../hand/hand';
import { finishingOrder, places } from './places';
import './summary.css';

/** The result of a round or of the whole tournament, and what can be done next. */
export function roundSummary(game: GameView): Markup {
  const me = currentIdentity();
  const { phase, players, winnerId, loserId, eliminatedIds } = game;
  const isOver = phase === 'tournamentOver';
  const winner = players.find(({ id }) => id === winnerId);
  const loser = players.find(({ id }) => id === loserId);
  const robotWon = Boolean(winner?.bot) && !standInIds().includes(winner!.id);
  const robot = winner?.withdrawn ? 'Robot remplaçant de ' : 'Robot ';
  const victor = winner ? `${robotWon ? robot : ''}${winner.name}` : 'Le vainqueur';
  const hasWon = winnerId === me && !robotWon;
  const heading = isOver ? (hasWon ? 'Vous remportez la partie !' : 'Partie terminée') : 'Manche terminée';

  const isWaiting = isOver && !canRestart();
  // Covers those out since earlier rounds as well as the loser of this one.
  const isOut = eliminatedIds.includes(me) || loserId === me;
  // The win is tested first, since the game is over then too. A qualified player after a round
  // gets "warm", a beaten one "low".
  const light = hasWon ? 'won' : isOver || isOut ? 'low' : 'warm';

  return part(
    'result',
  )`<section class="end-round" data-light="${light}" aria-label="Résultat de la manche">${places(game, me)}
<div class="result-words"><h2 tabindex="-1">${heading}</h2>
<p>${isOver ? `${victor} remporte Korvane.` : `${loser?.name ?? 'Le dernier joueur'} ne jouera pas la prochaine manche.`}</p>
${!isOver && ownRole(isOut)}${standIns(game, me)}${isWaiting && html`<small>Seul l’hôte peut relancer la partie.</small>`}</div>
<div class="end-round-actions">${nextStep(isOver)}${isHandSpectator(game, me) && spectatorTalk()}${wayBack(isOver)}</div></section>`;
}

/** Whose place a robot had taken in the end. Of a winner who has left, the first line says so. */
function standIns(game: GameView, me: string): Markup | undefined {
  const away = finishingOrder(game).filter(({ id, withdrawn }) =>
    withdrawn ? id !== game.winnerId : standInIds().includes(id),
  );
  if (!away.length) return undefined;
  // French joins the last name with "et", as in "NOE, vous et MILO".
  const names = new Intl.ListFormat('fr').format(away.map(({ id, name }) => (id === me ? 'vous' : name)));
  return html`<small>${away.length > 1 ? 'Des robots ont' : 'Un robot a'} joué pour ${names}.</small>`;
}

/**
 * Offline the player can always go on. Online a room that is not there, or does not say so, means
 * waiting.
 */
const canAdvance = () => state.page.mode !== 'online' || Boolean(state.online.room?.canStartNextRound);
const canRestart = () => state.page.mode !== 'online' || state.online.room?.hostId === currentIdentity();

function ownRole(isOut: boolean): Markup {
  return html`<p class="muted">${
    isOut
      ? 'Vous restez dans le salon en spectateur : observez les mains et continuez à discuter.'
      : 'Vous êtes qualifié pour la prochaine manche.'
  }</p>${!canAdvance() && html`<small>L’hôte prépare la manche suivante. Vous pouvez aussi retourner au salon.</small>`}`;
}

function nextStep(isOver: boolean): Markup | false {
  // Between rounds, a player who cannot go on gets no button at all, as ownRole explains the wait.
  // After the tournament the rematch button stays visible but disabled.
  if (!isOver)
    return canAdvance() && button('Manche suivante', 'next-round', { class: 'primary', icon: 'arrow' });
  if (state.page.mode !== 'online')
    return button('Nouvelle partie', 'setup', { class: 'primary', icon: 'play' });
  return button('Rejouer ensemble', 'rematch-start', {
    class: 'primary',
    icon: 'play',
    disabled: !canRestart(),
  });
}

function wayBack(isOver: boolean): Markup {
  const online = state.page.mode === 'online';
  return button(
    online ? 'Retour au salon' : 'Retour à l’accueil',
    online && isOver ? 'return-lobby' : 'round-lobby',
    {
      icon: 'back',
    },
  );
}
