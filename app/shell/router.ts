import { endAdvice } from '../../older/door';
import { refreshAccountDetails } from '../account/door';
import { navigationDecision } from '../core/game-session';
import { gameView } from '../core/game-view';
import { hub, type NavigateOptions } from '../core/hub';
import { change } from '../core/persist';
import { currentIdentity } from '../core/server';
import { stopGuide } from '../core/sound';
import { type PageState, state } from '../core/state';
import { toast } from '../core/toast';
import { setMode, setRoute } from '../core/whereabouts';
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
  if (route === 'profile' && state.page.route !== 'profile') state.account.profileView = 'overview';
  // Whoever goes back while in a room stays in it, and must be called when its game begins.
  if (snapshot?.mode && !state.online.room) setMode(snapshot.mode as PageState['mode']);
  if (snapshot?.accountMode) state.account.accountMode = snapshot.accountMode;
  if (snapshot?.legalTab !== undefined) state.account.legalTab = snapshot.legalTab;
  if (route === 'online') setMode('online');
  // Nobody goes back to the first run.
  const replaces = replace ?? [state.page.route, route].includes('welcome');
  setRoute(route);
  if (!fromPop) recordRoute(replaces);
  persistSession();
  hub.render();
  if (route === 'account') void showAccountDetails();
  return true;
}

/** A table in play, or one that is being found again, is not left by accident. */
function mayGo(route: string, options: NavigateOptions): boolean {
  if (state.online.recoveringActive && route !== 'game' && !giveUpRecovery()) {
    return refuse('Retrouvons votre table avant de quitter le tournoi.');
  }
  const { mode } = state.page;
  const { room } = state.online;
  const online = mode === 'online';
  const game = gameView();
  if (online && room && !game && route === 'game') return refuse('Rejoignez la table depuis votre salon.');
  switch (navigationDecision({ route: state.page.route, target: route, game, id: currentIdentity() })) {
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
  const watches = online && game && state.page.route === 'game' && route !== 'game';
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
  if (!state.online.recoveryError || state.page.busy) return false;
  state.online.recoveringActive = false;
  state.online.recoveryError = undefined;
  setMode('offline');
  // A game against robots may wait on the same route, and it is not the table that the player leaves.
  setRoute('home');
  return true;
}

function leaveScreen(route: string): void {
  state.table.familyChoice = undefined;
  stopGuide();
  closeSocial();
  hub.closeModal();
  endAdvice();
  state.table.selected = [];
  if (route === 'shop' || route === 'salon') return;
  state.studio.preview = undefined;
  state.studio.libraryInspect = undefined;
}

/** The host of a waiting room edits the room's settings on the rules screen, not the last own ones. */
function takeRoomRules(): void {
  const { room } = state.online;
  if (!room || room.game || room.hostId !== currentIdentity()) return;
  change((shared) => {
    shared.rules = { ...room.rules };
    shared.setup.players = room.capacity ?? room.discovery?.capacity ?? room.members.length;
    shared.setup.decks = room.deckCount;
  });
}

async function showAccountDetails(): Promise<void> {
  const details = await refreshAccountDetails().catch(() => undefined);
  if (details && state.page.route === 'account' && !document.activeElement?.closest('form')) hub.render();
}
