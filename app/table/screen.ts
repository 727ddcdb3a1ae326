/*
 * Puts together the markup of the whole game screen from one player's view of a game. The view is
 * turned once into a moment, which the top line, the table, the hand and the side panel all
 * receive, so that they describe the same situation. Veil, round summary and reconnection notice
 * are added only when the state calls for them. Nothing here changes the state; buttons carry data
 * attributes instead of handlers.
 */
import type { GameView } from '../../shared/game';
import type { Member, Room } from '../../shared/protocol/room';
import { state } from '../core/state';
import { mascotAsset } from '../core/theme';
import { header, html, icon, type Markup } from '../kit';
import { countdown } from '../kit/countdown';
import { part } from '../kit/parts';
import { tableArea } from './arena';
import { handArea } from './hand/hand';
import { momentOf } from './moment';
import { roundSummary } from './result/summary';
import { sidePanel } from './side';
import { topLine } from './top';
import './table.css';

/** The screen of the game. */
export function tableScreen(game: GameView | null | undefined): Markup {
  // momentOf needs a game, so the invitation has to be returned before it is called.
  if (!game) return emptyTable();
  const moment = momentOf(game);
  return part('table')`<div class="game-table">${state.table.tablePreparing && preparation()}
${part('room')`<div class="game-room-background"><div class="room3d-host" data-room3d="game"></div></div>`}
${topLine(moment)}
${game.phase !== 'playing' && roundSummary(game)}
${moment.online && state.online.room && reconnections(state.online.room)}
${tableArea(moment)}
${handArea(moment)}
${sidePanel(moment)}</div>`;
}

const emptyTable = () =>
  html`<div class="empty-table">${header('Votre table vous attend')}<img src="${mascotAsset()}" alt="Pimlo" width="150" height="177"><h2>Prenez place à la table</h2><p class="muted">Choisissez vos adversaires et votre rythme de jeu.</p><button type="button" class="btn primary big" data-route="setup">${icon('play')}Préparer la partie</button></div>`;

/** All that is seen of a table until it can be seen whole. */
export const veiledTable = (): Markup => html`<div class="game-table">${preparation()}</div>`;

/**
 * Serves both as a veil over a table that is already drawn and, through veiledTable, as all there
 * is to see. Its image has an empty alt text because the status text says everything.
 */
const preparation = () =>
  part(
    'veil',
  )`<div class="table-preparation" role="status" aria-live="polite"><img src="assets/card-mascot.webp" alt="" width="120" height="142"><span class="spinner" aria-hidden="true"></span><b>Préparation de la table</b></div>`;

/** Players who have lost the connection, with the time that is left to them before a robot takes over. */
function reconnections(room: Room): Markup | undefined {
  // A member without a deadline is not being waited for, and one marked as a bot needs no warning
  // that a robot will come.
  const away = room.members.filter(({ reconnectUntil, bot }) => reconnectUntil && !bot);
  if (!away.length) return undefined;
  // The deadline is in the server's time, so countdown also gets the room, which holds the
  // server's clock reading. A deadline 9,500 ms after that reading starts at 10 s.
  const warning = ({ id, name, reconnectUntil }: Member) =>
    html`<span data-away="${id}">${name} : retour possible, robot dans ${countdown(reconnectUntil!, room)} s. </span>`;
  return part(
    'notice',
  )`<p class="reconnections">${away.map(warning)}<small>Le joueur pourra reprendre sa main après le relais.</small></p>`;
}
