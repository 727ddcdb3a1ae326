/*
 * Decides whether one player may see or do something with another. A block in either direction
 * refuses first; then the stored choice counts, or the default if there is none.
 */
import type { Store } from '../core/database';
import type { Relations } from './relations';

const DEFAULTS = {
  search: 'everyone',
  visit: 'friends',
  presence: 'friends',
  invites: 'friends',
  photo: 'friends',
};

export type PrivacyQuestion = keyof typeof DEFAULTS;

/** Whether the player lets the other one see or do what the question is about. */
export type Allows = (playerId: string, question: PrivacyQuestion, otherId: string) => boolean;

export function privacyChoices(store: Store, { areFriends, isBlocked }: Relations): Allows {
  const choice = store.prepare(`SELECT profile ->> ('$.privacy.' || ?) FROM players WHERE id = ?`).pluck();
  return (playerId, question, otherId) => {
    if (isBlocked(playerId, otherId)) return false;
    // Any value other than these two, such as 'nobody', refuses even friends.
    const who = choice.get(question, playerId) ?? DEFAULTS[question];
    return who === 'everyone' || (who === 'friends' && areFriends(playerId, otherId));
  };
}
