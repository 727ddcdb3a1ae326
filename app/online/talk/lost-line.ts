import { sayAloud } from '../../core/aloud';
import { state } from '../../core/state';

/** Most lines are back before anybody has missed them. */
const PATIENCE = 4000;

let telling: ReturnType<typeof setTimeout> | undefined;
let isTold = false;

function tell(): void {
  isTold = true;
  sayAloud('La connexion au salon est perdue. Reconnexion en cours…');
}

/** Says what the mark for the connection shows; called with every drawing of the page. */
export function followLine(): void {
  const { connection } = state.online;
  if (connection === 'reconnecting') telling ??= setTimeout(tell, PATIENCE);
  // Between two attempts nothing is decided.
  if (connection !== 'connected' && connection !== 'disconnected') return;
  clearTimeout(telling);
  telling = undefined;
  if (isTold && connection === 'connected') sayAloud('La connexion est rétablie.');
  isTold = false;
}
