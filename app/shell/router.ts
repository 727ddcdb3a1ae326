import { refreshAccountDetails } from '../account/door';
import { navigationDecision } from '../core/game-session';
import { gameView } from '../core/game-view';
import { hub, type NavigateOptions } from '../core/hub';
import { currentIdentity } from '../core/server';
import { stopGuide } from '../core/sound';
import { type State, state } from '../core/state';
import { toast } from '../core/toast';
import { leaveOnlineTable, persistSession } from '../online/room/session';
import { closeSocial } from '../online/talk/door';
import { exitGameDialog, pendingExit } from '../play/exit-dialog';
import { navigation, recordRoute } from './navigation';
import { isRoute } from './routes';

/** The ordinary way to another screen. True when the route changed, or will as soon as the browser has moved. */
export function navigate(route: string, options: NavigateOptions = {}): boolean {
  if (!isRoute(route) || !mayGo(route, options)) return false;
  leaveScreen(route);
  const { historyTarget, fromPop, replace, snapshot } = options;
  if (historyTarget !== undefined) {
    navigation.go(historyTarget);
    return true;
  }
  if (route === 'rules') takeRoomRules();
  if (route === 'profile' && state.route !== 'profile') state.profileView = 'overview';
  // Whoever goes back while in a room stays in it, and must be called when its game begins.
  if (snapshot?.mode && !state.room) state.mode = snapshot.mode as State['mode'];
  if (snapshot?.accountMode) state.accountMode = snapshot.accountMode;
  if (snapshot?.legalTab !== undefined) state.legalTab = snapshot.legalTab;
  if (route === 'online') state.mode = 'online';
  // Nobody goes back to the first run.
  const replaces = replace ?? [state.route, route].includes('welcome');
  state.route = route;
  if (!fromPop) recordRoute(replaces);
  persistSession();
  hub.render();
  if (route === 'account') void showAccountDetails();
  return true;
}

/** A table in play, or one that is being found again, is not left by accident. */
function mayGo(route: string, options: NavigateOptions): boolean {
  if (state.recoveringActive && route !== 'game' && !giveUpRecovery()) {
    return refuse('Retrouvons votre table avant de quitter le tournoi.');
  }
  const { mode, room } = state;
  const online = mode === 'online';
  const game = gameView();
  if (online && room && !game && route === 'game') return refuse('Rejoignez la table depuis votre salon.');
  switch (navigationDecision({ route: state.route, target: route, game, id: currentIdentity() })) {
    case 'confirm-exit':
      pendingExit.target = {
        route,
        snapshot: options.snapshot,
        historyIndex: options.historyTarget ?? options.popIndex,
      };
      exitGameDialog();
      return false;
    case 'withdrawn':
      return refuse('Vous avez quitté ce tournoi. Attendez la fin de toutes les manches.');
  }
  const watches = online && game && state.route === 'game' && route !== 'game';
  if (watches)
    hub.pending('Retour au salon…', leaveOnlineTable).catch(({ message }) => toast(message, 'error'));
  return !watches;
}

function refuse(sentence: string): false {
  toast(sentence);
  return false;
}

/** Only a running attempt holds the player. The table stays noted, so that the next start tries again. */
function giveUpRecovery(): boolean {
  if (!state.recoveryError || state.busy) return false;
  state.recoveringActive = false;
  state.recoveryError = undefined;
  state.mode = 'offline';
  // A game against robots may wait on the same route, and it is not the table that the player leaves.
  state.route = 'home';
  return true;
}

function leaveScreen(route: string): void {
  state.familyChoice = undefined;
  stopGuide();
  closeSocial();
  hub.closeModal();
  state.mascotOpen = false;
  state.selected = [];
  if (route === 'shop' || route === 'salon') return;
  state.preview = undefined;
  state.libraryInspect = undefined;
}

/** The host of a waiting room edits the room's settings on the rules screen, not the last own ones. */
function takeRoomRules(): void {
  const { room, setup } = state;
  if (!room || room.game || room.hostId !== currentIdentity()) return;
  state.rules = { ...room.rules };
  setup.players = room.capacity ?? room.discovery?.capacity ?? room.members.length;
  setup.decks = room.deckCount;
}

async function showAccountDetails(): Promise<void> {
  const details = await refreshAccountDetails().catch(() => undefined);
  if (details && state.route === 'account' && !document.activeElement?.closest('form')) hub.render();
}
