/*
 * Draws the room around a game that has begun: the heading says how things stand for the player,
 * the scene shows the round and the members, and the buttons below lead on to the next round or
 * back to the table. Everything is derived from the room passed in, except the identity and the
 * connection, which come from the shared state. The functions return markup and change nothing;
 * the buttons carry action names or a route that are handled elsewhere.
 */
import type { GameView, PlayerView } from '../../../shared/game';
import type { Member, Room } from '../../../shared/protocol/room';
import { tournamentRunning } from '../../core/game-session';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { button, header, html, icon, type Markup, pill } from '../../kit';
import { conversationButton } from '../../table/conversation-button';
import { memberCard, seats } from './member-cards';
import './lobby.css';

/** The room while its members are at the table or wait for the next game: where they sat before it began. */
export function tableLobby(room: Room): Markup {
  const { members, discovery, name, inLobby: isWaiting, game } = room;
  // Undefined without a game, and also for a member who is not among its players; the functions
  // below accept both.
  const player = game?.players.find(({ id }) => id === currentIdentity());
  const talk = html`<div class="cluster">${conversationButton()}${
    isWaiting && button('Quitter le salon', 'leave-room', { icon: 'logOut' })
  }</div>`;
  return html`<div class="waiting-room private table-lobby">${header(
    discovery?.name || name || 'Votre salon',
    whereabouts(Boolean(isWaiting), game, player),
    talk,
  )}
<div class="lobby-table"><section class="lobby-scene">${game && progress(game)}<div class="lobby-felt"><div class="felt-heading"><h2>Dans le salon</h2>${pill(`${members.length} / ${seats(room)}`)}</div>
<ul class="member-cards with-standing">${members.map((member) => lobbyMember(member, room))}</ul></div></section>
<div class="lobby-start">${game && ways(room, game, player)}</div></div></div>`;
}

const progress = (game: GameView) =>
  html`<div class="room-invitation"><div class="code-plate"><p class="room-code">Manche ${game.round}</p><p>${stage(game)}</p></div></div>`;

/**
 * Whether the player waits in the lobby is asked first, then whether the tournament still runs. A
 * withdrawn player who waits reads about the replacement during a running tournament, and gets the
 * general sentence once it is over.
 */
function whereabouts(isWaiting: boolean, game?: GameView | null, player?: PlayerView): string {
  const isRunning = tournamentRunning(game);
  if (!isWaiting)
    return isRunning ? 'La partie continue à votre table.' : 'Les résultats vous attendent à votre table.';
  return isRunning && player?.withdrawn
    ? 'Votre remplaçant poursuit la partie. Vous restez membre du salon.'
    : 'Vous restez dans le salon et pouvez retrouver la table.';
}

/**
 * A bot counts as seated even without atTable. Spectating comes before being at the table, so a
 * member with both flags is placed at the table but described as watching.
 */
function lobbyMember(member: Member, room: Room): Markup {
  const { id, bot, atTable, spectating } = member;
  const place = bot ? 'Robot à la table' : atTable ? 'À la table' : 'Au salon';
  const role = spectating ? 'Observe la partie' : bot || atTable ? 'En partie' : 'Au salon';
  return memberCard(member, room, `${id === room.hostId ? 'Hôte · ' : ''}${place}`, pill(role));
}

function stage({ phase }: GameView): string {
  if (phase === 'tournamentOver') return 'Partie terminée';
  if (phase === 'roundOver') return 'Manche terminée. La progression du tournoi est conservée.';
  return 'La table revient en préparation quand tous les joueurs l’ont quittée.';
}

/**
 * The button for the next round comes first when the round is over and the room allows it; it then
 * takes the primary style, and the way back to the table goes without.
 */
function ways(
  { inLobby, canStartNextRound, canJoinTable }: Room,
  { phase }: GameView,
  player?: PlayerView,
): Markup {
  // Disables the buttons that send an action; the plain route back to the table below stays usable
  // without a connection.
  const disabled = state.online.connection !== 'connected';
  const next =
    phase === 'roundOver' &&
    canStartNextRound &&
    button('Manche suivante', 'next-round', { class: 'primary', icon: 'arrow', disabled });
  // A player who is not in the lobby just changes the page, while one who waits there has to go
  // through the rejoin action.
  if (!inLobby) {
    return html`${next}<button type="button" class="btn${!next && ' primary'}" data-route="game">${icon('play')}Revenir à la table</button>`;
  }
  if (!canJoinTable) {
    return html`${next}<p class="notice">Vous pourrez rejouer lorsque le groupe aura quitté la table.</p>`;
  }
  let label = 'Revenir à la table';
  // The end of the tournament outranks the player's own state: a finished player is offered the
  // results then, and watching in any earlier phase.
  if (phase === 'tournamentOver') label = 'Voir les résultats';
  else if (player?.finished || player?.eliminated) label = 'Observer la table';
  return html`${next}${button(label, 'rejoin-table', { class: next ? '' : 'primary', icon: 'play', disabled })}`;
}
