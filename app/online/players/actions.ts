/*
 * Connects the buttons, the search and the report form around players to the server. Most actions
 * are a `Change` wrapped by `changing`: it sends its request, asks `isHere` before it touches
 * shared data, brings the lists up to date and returns a sentence, or undefined when there is
 * nothing to say. Friendships go into the online state, notices and found players into the cache
 * that the change is given. Events pass on what other modules must do, such as joining a room or
 * reading the friends again.
 */
import type { FriendAction } from '../../../shared/protocol/friends';
import { registerControls, registerFields, registerForms } from '../../core/actions';
import { api } from '../../core/api';
import { emit } from '../../core/events';
import { state } from '../../core/state';
import { addPlayerActions, type Change, changing } from './change';
import { keepNotices, load } from './network';
import { followFriendships } from './relation';
import { openReport, sendReport } from './report';
import { search, searchMore, searchWhileTyping } from './search';
import { closeSheet, openSheet } from './sheet';

/**
 * Builds one handler for each kind of answer; they differ only in the action sent and the sentence
 * returned.
 */
const changeFriendship = (action: FriendAction, told: string) =>
  changing(async ({ playerId = '' }, { isHere }) => {
    const friends = await api('/v1/friends', 'POST', { action, targetId: playerId });
    // Asked after the wait and before the list is stored, so that a late answer does not overwrite
    // the state.
    if (!isHere()) return undefined;
    state.online.friendsData = friends;
    followFriendships(friends);
    await load('notices', true);
    return told;
  });

/**
 * Starts both readings at once and fails if either fails. `answerInvitation` also hands it to
 * `changing` as a second argument.
 */
const readInvitations = () => Promise.all([load('notices', true), load('invitations', true)]);

const answerInvitation = (action: 'accept' | 'decline' | 'cancel') =>
  changing(async ({ invitation = '' }, { isHere }) => {
    // Encoding keeps the id within one part of the path: "a/b" becomes "a%2Fb". `as const` keeps
    // the literal pattern as the type instead of plain `string`.
    const path = `/v1/game-invitations/${encodeURIComponent(invitation)}/respond` as const;
    const { roomCode } = await api(path, 'POST', { action });
    if (!isHere()) return undefined;
    await readInvitations();
    if (action === 'cancel') return 'Invitation annulée.';
    if (action === 'decline') return 'Invitation refusée.';
    // Only `accept` gets this far. The answer can succeed without a room code, and then there is
    // nowhere to go.
    if (!roomCode) return 'Invitation acceptée, mais ce salon n’est plus disponible.';
    // Asked a second time because the lists were awaited in between; nobody should be taken into a
    // room after leaving. No sentence follows, as the event itself leads on.
    if (isHere()) emit('korvane-discovery-join', roomCode);
    return undefined;
  }, readInvitations);

const invite: Change = async ({ playerId }, { isHere }) => {
  await api('/v1/game-invitations', 'POST', { targetId: playerId, roomCode: state.online.room?.code });
  if (isHere()) await load('invitations', true);
  return 'Invitation envoyée. Elle reste valable cinq minutes.';
};

const markRead: Change = async ({ notification }, { cache, isHere }) => {
  // The reply is already the new list of notices, so it is kept directly without a second request.
  const notices = await api('/v1/social-notifications', 'POST', { id: notification });
  if (isHere()) keepNotices(cache, notices);
  return undefined;
};

const block: Change = async ({ playerId = '', blocked }, { cache, isHere }) => {
  // Data attributes hold text, and the text "false" would count as true. Only "true" blocks;
  // "false" or a missing value unblocks.
  const isBlocked = blocked === 'true';
  await api(`/v1/players/${encodeURIComponent(playerId)}/block`, 'POST', { blocked: isBlocked });
  if (!isHere()) return undefined;
  closeSheet();
  // Takes the player out of the results already found, when blocking and when unblocking alike.
  cache.players = cache.players.filter(({ id }) => id !== playerId);
  // The old list may still name the player, so it is dropped. The event below makes `friends.ts`
  // fetch a new one by force.
  state.online.friendsData = undefined;
  await Promise.all([load('blocked', true), readInvitations()]);
  if (isHere()) emit('korvane-social', { type: 'friends-updated' });
  return isBlocked ? 'Ce joueur est bloqué.' : 'Ce joueur est débloqué.';
};

// The keys are the action names. The builders run once, while the module loads, and each leaves a
// handler with its action already fixed.
addPlayerActions({
  'search-more': searchMore,
  'refresh-notices': () => load('notices', true),
  // Only opens the report; sending it belongs to the form registered at the end.
  report: ({ dataset }) => openReport(dataset.playerId!, dataset.playerName!),
  'friend-request': changeFriendship('request', 'Demande d’amitié envoyée.'),
  'friend-accept': changeFriendship('accept', 'Vous êtes maintenant amis.'),
  'friend-decline': changeFriendship('decline', 'Demande refusée.'),
  'invite-accept': answerInvitation('accept'),
  'invite-decline': answerInvitation('decline'),
  'invite-cancel': answerInvitation('cancel'),
  invite: changing(invite),
  'read-notice': changing(markRead),
  block: changing(block),
});
registerControls({ playerOpen: openSheet });
// Searching has two ways in: typing goes through `searchWhileTyping`, while submitting the form
// calls `search` with the text of its field `q`.
registerFields({ playerSearch: { input: (_, { value }) => searchWhileTyping(value) } });
registerForms({
  '#player-search-form': (_, values) => search(String(values.get('q'))),
  '#player-network-report': sendReport,
});
