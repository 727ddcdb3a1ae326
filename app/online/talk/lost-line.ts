import { sayAloud } from '../../core/aloud';
import { state } from '../../core/state';

/** Most lines are back before anybody has missed them. */
const PATIENCE = 4000;
const LOOK_EVERY = 250;

let watch: ReturnType<typeof setInterval> | undefined;
let lostAt = 0;
let isTold = false;

/**
 * Says what the mark for the connection shows; called with every drawing of the page. A page that doesn't show the room
 * isn't drawn when the line comes back, so while it is away this looks by itself.
 */
export function followLine(): void {
  const { connection } = state.online;
  if (connection === 'connected' || connection === 'disconnected') {
    if (isTold && connection === 'connected') sayAloud('La connexion est rétablie.');
    clearInterval(watch);
    watch = undefined;
    isTold = false;
    return;
  }
  if (!watch) {
    // Between two attempts nothing is decided.
    if (connection !== 'reconnecting') return;
    watch = setInterval(followLine, LOOK_EVERY);
    lostAt = Date.now();
  }
  if (isTold || Date.now() - lostAt < PATIENCE) return;
  isTold = true;
  sayAloud('La connexion au salon est perdue. Reconnexion en cours…');
}
