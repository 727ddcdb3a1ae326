import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { gameSalonReady } from '../../core/game-salon';
import { hub } from '../../core/hub';
import { installRoom } from '../../core/room-record';
import { currentSession } from '../../core/server';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';
import { button, html, icon, type Markup } from '../../kit';
import './salon-gate.css';

const REJOIN_AFTER = 1200;
const PATIENCE = 12_000;

/** The table that the gate waits for. One wait at a time; another server, player or room begins a new one. */
interface Wait {
  scope: string;
  since: number;
  timer?: ReturnType<typeof setTimeout>;
  error: string;
  working: boolean;
}

let wait: Wait | undefined;

const scope = () => [state.server, currentSession()?.id, state.online.room?.code].join('|');

function start(task: () => void, delay: number): void {
  const mine = wait!;
  mine.timer = setTimeout(() => {
    mine.timer = undefined;
    task();
  }, delay);
}

/**
 * An online table is dressed in the salon that its room chose. Until that salon is there, this view stands in
 * front of the table; nothing once it is.
 */
export function gameSalonGate(): Markup | undefined {
  if (gameSalonReady()) {
    clearTimeout(wait?.timer);
    wait = undefined;
    return undefined;
  }
  if (wait?.scope !== scope()) {
    clearTimeout(wait?.timer);
    wait = { scope: scope(), since: Date.now(), error: '', working: false };
    start(() => void rejoin(), REJOIN_AFTER);
  }
  const waited = Date.now() - wait.since;
  const failed = !!wait.error || waited > PATIENCE;
  if (!wait.timer && !failed && !wait.working) {
    start(() => hub.render(), Math.max(100, PATIENCE + 100 - waited));
  }
  return view(wait, failed);
}

const view = ({ error, working }: Wait, failed: boolean) =>
  html`<section class="salon-gate" role="status">${failed ? icon('offline') : html`<span class="spinner"></span>`}<h1>${
    failed ? 'Le salon ne peut pas encore s’afficher' : 'Retrouvons le salon choisi'
  }</h1><p class="muted">${
    error || 'La table, les sièges et les objets du salon arrivent depuis le serveur.'
  }</p>${
    failed &&
    html`<button type="button" class="btn primary" data-game-salon-retry${working && html` disabled`}>${icon('refresh')}${
      working ? 'Reconnexion…' : 'Réessayer'
    }</button>`
  }${button('Revenir au salon', 'exit-game')}</section>`;

/** Joins the room once more, for a fresh record of it. */
async function rejoin(): Promise<void> {
  const { room } = state.online;
  const mine = wait;
  if (!mine || mine.working || !room || gameSalonReady()) return;
  const same = unchanged(() => [scope(), currentSession()]);
  mine.working = true;
  mine.error = '';
  hub.render();
  try {
    const joined = await api(`/v1/rooms/${encodeURIComponent(room.code)}/join`, 'POST', {});
    if (!same()) return;
    installRoom(joined);
    // Whoever has gone elsewhere meanwhile is not fetched back.
    if (state.page.route === 'game' && (joined.inLobby || !joined.game)) hub.navigate('online');
    if (!gameSalonReady()) mine.error = 'Le salon choisi n’a pas encore été transmis par le serveur.';
  } catch (error) {
    if (same()) mine.error = (error as Error).message || 'La connexion au salon est interrompue.';
  } finally {
    mine.working = false;
    if (wait === mine) hub.render();
  }
}

registerControls({ gameSalonRetry: rejoin });
