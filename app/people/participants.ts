import { state } from '../core/state';
import { standInIds } from '../core/turn-clock-state';
import { botAvatar, type Markup } from '../kit';
import { profileAvatar } from './avatar';

/** Anybody at a table or in its room: a player of the game or a member of the room. */
export interface Participant {
  id: string;
  name: string;
  bot?: boolean;
  temporaryBot?: boolean;
  avatar?: string;
  avatarRevision?: string;
}

/** A robot plays this seat for the moment; it stays its player's. */
const isStandIn = ({ id, temporaryBot }: Pick<Participant, 'id' | 'temporaryBot'>): boolean =>
  temporaryBot || standInIds().includes(id);

export const participantName = ({ id, name }: Participant, localId: string): string =>
  id === localId ? state.profile.name : name;

export function participantAvatar(player: Participant, localId: string): Markup {
  if (player.id === localId) return profileAvatar();
  if (player.bot && !isStandIn(player)) return botAvatar(player);
  // The game knows the seat, but only the room's member list knows the latest photo.
  const member = state.online.room?.members.find(({ id }) => id === player.id);
  return profileAvatar({ ...player, ...member }, 'participant-avatar', 'remote');
}
