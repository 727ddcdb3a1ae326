import type { Context } from 'hono';
import { regularPlayers } from '../accounts/regulars';
import type { Env } from '../core/http';
import { NETWORK } from '../core/limits';
import { networkOf } from '../core/network';
import { rateLimit } from '../core/rate-limit';
import type { Services } from '../services';

/** Keeps somebody who makes up hundreds of guests from burying one player under their questions. */
export function strangersLimit({ store, timers }: Pick<Services, 'store' | 'timers'>) {
  const limit = rateLimit(timers, NETWORK.questionsToPlayer);
  const regular = regularPlayers(store);
  return (c: Context<Env>, targetId: string): void => {
    if (regular(c.get('playerId'))) return;
    limit.take(`${networkOf(c)} ${targetId}`, 'Ce joueur a déjà beaucoup de demandes. Réessayez plus tard.');
  };
}
