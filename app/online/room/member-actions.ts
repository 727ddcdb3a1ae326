/*
 * Carries out the buttons of a room: copying its code, starting, leaving, adding a robot and
 * moving between table and lobby. A handler that sends a room message waits for it before it
 * navigates or redraws, so a message that fails leaves the player where he was. Leaving is split
 * in two, because a running tournament first needs a confirmation.
 */
import { registerActions } from '../../core/actions';
import { isHandSpectator, tournamentRunning } from '../../core/game-session';
import { hub } from '../../core/hub';
import { codeForNewcomers } from '../../core/invitations';
import { roomMessage } from '../../core/room-message';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { button, html } from '../../kit';
import { exitGameDialog } from '../../play/exit-dialog';
import './closed-room';
import { leaveRoom, showLobby } from './session';

async function startRoom(): Promise<void> {
  // The revision comes from the room's discovery record and is undefined when there is none.
  await roomMessage({ type: 'start', revision: state.online.room?.discovery?.revision });
  hub.navigate('game');
}

async function applyRoomRules(): Promise<void> {
  const { rules, setup } = state;
  // The values come from this device's own rules and setup, not from the room. The setup's players
  // and decks become the room's capacity and deckCount.
  await roomMessage({ type: 'configureRoom', rules, capacity: setup.players, deckCount: setup.decks });
  hub.navigate('online');
  toast('Les règles du salon sont mises à jour.');
}

/** The room is left from its lobby; at the table, the table comes first. */
async function leave(): Promise<void> {
  const { room } = state.online;
  const game = room?.game;
  // The order matters: a game outside the lobby gets the exit dialog even during a tournament. The
  // tournament question is thus reached only from the lobby, and a hand spectator skips it and
  // leaves at once.
  if (game && !room.inLobby) exitGameDialog();
  else if (tournamentRunning(game) && !isHandSpectator(game, currentIdentity())) askToLeaveForLong();
  else await leaveRoom();
}

/** Whoever is out of the round may come back to watch; nobody else may before the tournament is over. */
const askToLeaveForLong = () =>
  hub.modal(
    'Quitter le salon ?',
    html`<p>Le tournoi continue. Si vous partez, vous ne pourrez revenir qu’après sa dernière manche, parfois des heures plus tard.</p>${button(
      'Rester dans le salon',
      'close-modal',
      { class: 'wide primary' },
    )}${button('Quitter le salon', 'confirm-leave-room', { class: 'wide' })}`,
  );

/**
 * Calls leaveRoom directly, since going through leave again would only bring back the same
 * question.
 */
async function leaveForLong(): Promise<void> {
  hub.closeModal();
  await leaveRoom();
}

registerActions({
  'copy-code': () => hub.clipboard(codeForNewcomers(state.online.room!)),
  'start-room': { run: startRoom, waiting: 'Distribution des cartes…' },
  'apply-room-rules': { run: applyRoomRules, waiting: 'Enregistrement des règles…' },
  'leave-room': { run: leave, waiting: 'Fermeture du salon…' },
  'confirm-leave-room': { run: leaveForLong, waiting: 'Fermeture du salon…' },
  'add-bot': {
    waiting: 'Ajout du robot…',
    async run() {
      await roomMessage({ type: 'addBot' });
      // Nobody changes page for a robot, so the page is redrawn in place.
      hub.render();
    },
  },
  'rejoin-table': {
    waiting: 'Retour à la table…',
    async run() {
      await roomMessage({ type: 'joinTable' });
      hub.navigate('game');
    },
  },
  'rematch-start': {
    waiting: 'Nouvelle partie…',
    async run() {
      await roomMessage({ type: 'rematch-start' });
      hub.navigate('game');
    },
  },
  'return-lobby': {
    waiting: 'Retour au salon…',
    async run() {
      await roomMessage({ type: 'return-lobby' });
      // Moves the player only if he is still on the game page.
      showLobby();
    },
  },
});
