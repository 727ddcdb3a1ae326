/**
 * What a player does in one page, without its screens. This file runs in the page; it is the only one of the evenings that
 * knows how the page keeps what it keeps.
 */
import '../../app/core/boot';
import { startAccount } from '../../app/account/door';
import { authenticate, logout } from '../../app/account/sign-in/session';
import { chooseAccountData } from '../../app/account/sync/sync';
import { accountSession } from '../../app/core/account-session';
import { changeSetting } from '../../app/core/change-setting';
import { installHub } from '../../app/core/hub';
import { initialSessionRoute } from '../../app/core/initial-state';
import { change } from '../../app/core/persist';
import { session } from '../../app/core/session';
import { state } from '../../app/core/state';
import { setMode, setRoute } from '../../app/core/whereabouts';
import { libraryArrival, loadLibrary } from '../../app/library/lazy';
import { connectOnline, createRoom } from '../../app/online/room/entry';
import { leaveRoom, synchronizeRoomView } from '../../app/online/room/session';
import { recordResults } from '../../app/play/results';
import { equipUniverseObject } from '../../app/salon/universe/equip';
import { followVisibility } from '../../app/shell/lifecycle';
import type { GameView } from '../../shared/game';
import { selectedModel } from '../../shared/object-library';
import type { Salon } from '../../shared/salon';
import { asList, asRecord } from '../../shared/values';

const PASSWORD = 'une longue nuit de jeu';
const EMAIL = 'ana@exemple.fr';

/** Of each of these a player has one; every value that an evening gives them is another one. */
export type Choice = 'volume' | 'voiceVolume' | 'bio' | 'table';
/** Of these a player collects as many as they like. */
export type Collection = 'rulePresets' | 'salonPresets';

/** What somebody who looks at the page can see. */
export interface Look {
  choices: Record<Choice, unknown>;
  things: string[];
}

const namesIn = (list: unknown, kind: Collection) =>
  asList(list).map((entry) => `${kind}/${asRecord(entry).name}`);

const lookAt = (
  profile: unknown,
  settings: unknown,
  salon: unknown,
  rulesets: unknown,
  salons: unknown,
): Look => {
  const { volume, voiceVolume } = asRecord(settings);
  const table = selectedModel(salon as Salon, 'table');
  return {
    choices: { volume, voiceVolume, bio: asRecord(profile).bio ?? '', table },
    things: [...namesIn(rulesets, 'rulePresets'), ...namesIn(salons, 'salonPresets')].sort(),
  };
};

/** What an account keeps, as the server tells it. */
const lookAtAccount = (sections: object): Look => {
  const value = (name: string) => asRecord(asRecord(asRecord(sections)[name]).value);
  const { rulesets, salons } = value('presets');
  return lookAt(value('profile'), value('preferences'), value('salon'), rulesets, salons);
};

const player = {
  look: (): Look => lookAt(state.profile, state.settings, state.salon, state.rulePresets, state.salonPresets),
  lookAtAccount,
  counts() {
    const { played, won, rounds, history } = state.stats;
    return { played, won, rounds, history: history.length };
  },

  choose(choice: Exclude<Choice, 'table'>, value: number): void {
    if (choice === 'bio') change(({ profile }) => (profile.bio = `Texte ${value}`));
    else changeSetting(choice, value);
  },
  /** Puts a table into the salon, as far as this page knows it. */
  equip: equipUniverseObject,
  add(kind: Collection, name: string): void {
    change((shared) => (shared[kind] = [{ name }, ...shared[kind]]));
  },
  remove(kind: Collection, name: string): void {
    change((shared) => (shared[kind] = shared[kind].filter((entry) => asRecord(entry).name !== name)));
  },
  finishGame(won: boolean): void {
    const players = ['you', 'bot'].map((id) => ({ id, name: id, hand: [] }));
    const [winnerId, loserId] = won ? ['you', 'bot'] : ['bot', 'you'];
    const { mode } = state.page;
    setMode('offline');
    state.offlineId = crypto.randomUUID();
    recordResults({
      ...{ phase: 'tournamentOver', round: 1, players, winnerId, loserId },
      ...{ finishedIds: [winnerId], eliminatedIds: [loserId], events: [] },
    } as unknown as GameView);
    setMode(mode);
  },

  /** Whether this page belongs to an account that is signed in. */
  isSignedIn: () => accountSession() !== undefined,
  /** The server has ended the session, and the player must sign in again. */
  isExpired: () => accountSession()?.expired === true,
  /** Whether this device has heard yet what the account has. */
  hasMet: () => state.cloud !== undefined,
  register: () =>
    authenticate('register', {
      ...{ name: 'Ana', email: EMAIL, consent: true },
      ...{ password: PASSWORD, confirmation: PASSWORD },
    }),
  signIn: () => authenticate('login', { identifier: EMAIL, password: PASSWORD, consent: false }),
  signOut: () => logout(),

  isInRoom: () => state.online.room !== undefined,
  enterRoom: createRoom,
  leaveRoom,

  /** The two saves between which the player is asked to choose. */
  question(): { isFirstMeeting: boolean; theirs: Look } | undefined {
    const { cloud } = state;
    return cloud?.remote && accountSession()
      ? { isFirstMeeting: cloud.status === 'choose', theirs: lookAtAccount(cloud.remote.sections) }
      : undefined;
  },
  answer: (keepsOwn: boolean) => chooseAccountData(keepsOwn),
};
export type Player = typeof player;

const nothing = () => {};
installHub({
  ...{ render: nothing, modal: nothing, closeModal: nothing, recordRoute: nothing, synchronizeRoomView },
  navigate: (route: string) => {
    setRoute(route);
    return true;
  },
} as never);
followVisibility();
const first = initialSessionRoute(state);
state.online.recoveringActive = Boolean(first.recoverCode);
setRoute(first.route);
setMode(first.mode);
startAccount();
session().catch(nothing);
void libraryArrival.then((library) => library.startObjectLibrary());
loadLibrary().catch(nothing);
if (first.recoverCode) connectOnline(first.recoverCode).catch(nothing);
Object.assign(globalThis, { player });
