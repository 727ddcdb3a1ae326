/*
 * Decides whether a new game against robots can begin, and deals it. `startOffline` takes the
 * obstacles one after another: an open room, a tournament that was given up, a game still being
 * played, a deal that leaves no bank, and packs that aren't owned. Each of them ends the attempt
 * with a message, a dialog or an error, except the abandoned tournament, which is brought to its
 * end first. A running game that is only watched is replaced after a question.
 */
import { createBotRoster } from '../../shared/bots';
import { deckCapacity } from '../../shared/catalog';
import { createGame, hasWithdrawn, isSpectator, LOCAL_PLAYER } from '../../shared/game';
import { feedback } from '../core/feedback';
import { tournamentRunning } from '../core/game-session';
import { hub } from '../core/hub';
import { persistSoon } from '../core/persist';
import { state } from '../core/state';
import { takeBackToast, toast } from '../core/toast';
import { uuid } from '../core/uuid';
import { setMode } from '../core/whereabouts';
import { button, html } from '../kit';
import { buyDeckDialog } from '../services/shop/door';
import { exitGameDialog, pendingExit } from './exit-dialog';
import { finishTournament, TOURNAMENT_OVER } from './robots';

/** Starts a game against robots as the new-game screen describes it, or says what stands in its way. */
export async function startOffline(): Promise<void> {
  const { setup, rules, ownedDecks } = state;
  const { room } = state.online;
  if (room) {
    toast('Quittez votre salon avant de lancer une partie contre les robots.');
    hub.navigate('online');
    return;
  }
  // This has to come before `offline` is read below: it puts a finished game into the state, which
  // then no longer counts as running.
  if (tournamentRunning(state.offline) && hasWithdrawn(state.offline)) finishTournament(state.offline!);
  const { offline } = state;
  const running = tournamentRunning(offline);
  if (running && !isSpectator(offline)) {
    returnToTable();
    pendingExit.target = undefined;
    exitGameDialog();
    return;
  }
  // A bank of exactly 0 is refused too. The check comes before the question below, so nobody is
  // asked to give up a game for one that can't be dealt.
  if (deckCapacity(setup.players, rules.cardsPerPlayer, setup.decks).bank <= 0) {
    throw new Error('Ajoutez un paquet ou réduisez la distribution pour garder des cartes dans la banque.');
  }
  if (setup.decks > ownedDecks) await buyDeckDialog();
  else if (running) askToReplace();
  else dealNewGame();
}

/** Back to the local game as it was left. */
export function returnToTable(): void {
  setMode('offline');
  hub.navigate('game');
}

function askToReplace(): void {
  hub.modal(
    'Recommencer une partie ?',
    html`<p>Votre partie hors ligne en cours sera remplacée. Vous pouvez aussi la reprendre depuis l’accueil.</p>${button(
      'Nouvelle partie',
      'confirm-new-game',
      { class: 'wide primary', icon: 'play' },
    )}${button('Conserver ma partie', 'close-modal', { class: 'wide' })}`,
    'new-game',
  );
}

export function dealNewGame(): void {
  const { setup, rules, profile } = state;
  // The local player is one of `setup.players`, so a game for four gets three robots.
  const players = [
    { id: LOCAL_PLAYER, name: profile.name },
    ...createBotRoster(setup.players - 1, setup.botProfiles),
  ];
  // The rules may refuse the set-up, and the old game must survive that.
  const game = createGame({ players, rules, deckCount: setup.decks });
  takeBackToast(TOURNAMENT_OVER);
  setMode('offline');
  state.offline = game;
  // Results are counted once for each id and round. Under the old id, round 1 of the new game
  // could pass for one already counted.
  state.offlineId = uuid();
  persistSoon();
  feedback('shuffle');
  hub.navigate('game');
}
