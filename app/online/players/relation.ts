import type { FriendList, Relation } from '../../../shared/protocol/friends';
import { current } from './network';

function relationIn(lists: FriendList, playerId: string): Relation {
  const kinds = ['friends', 'incoming', 'outgoing'] as const;
  return kinds.find((kind) => lists[kind].some(({ id }) => id === playerId)) ?? 'none';
}

/** Players who were found keep up with what has become of the friendship since. */
export function followFriendships(lists: FriendList): void {
  for (const player of current().players) {
    const relation = relationIn(lists, player.id);
    if (relation === player.relation) continue;
    player.relation = relation;
    // Most people let their friends invite them; whoever doesn't is told by the server's answer.
    if (relation === 'friends') player.canInvite = true;
  }
}
