import type { Context } from 'hono';
import { type Env, Refusal } from '../core/http';
import { EVERYBODY, NETWORK, PLAYER } from '../core/limits';
import { networkOf } from '../core/network';
import { rateLimit } from '../core/rate-limit';
import type { Timers } from '../core/timers';

/**
 * Codes are short: trying them out must not pay. Nobody is refused for what a neighbour has typed, though. When too
 * many wrong codes come from a network, or from everywhere, a player has only a few of them left for the day.
 */
export function wrongCodes(timers: Pick<Timers, 'now'>) {
  const ofPlayer = rateLimit(timers, PLAYER.wrongCodes);
  const ofPlayerInHardTimes = rateLimit(timers, PLAYER.wrongCodesInHardTimes);
  const ofNetwork = rateLimit(timers, NETWORK.wrongCodes);
  const ofAll = rateLimit(timers, EVERYBODY.wrongCodes);
  const areTimesHard = (c: Context<Env>) => ofNetwork.isSpent(networkOf(c)) || ofAll.isSpent('');

  return {
    /** Refuses whoever has tried too many; asked before the code is looked up. */
    check(c: Context<Env>): void {
      const id = c.get('playerId');
      if (ofPlayer.isSpent(id) || (areTimesHard(c) && ofPlayerInHardTimes.isSpent(id)))
        throw new Refusal(429, 'Trop de codes essayés. Patientez une minute.');
    },
    note(c: Context<Env>): void {
      const id = c.get('playerId');
      ofPlayer.spend(id);
      if (areTimesHard(c)) ofPlayerInHardTimes.spend(id);
      ofNetwork.spend(networkOf(c));
      ofAll.spend('');
    },
  };
}
